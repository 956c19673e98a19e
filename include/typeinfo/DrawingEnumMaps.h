#pragma once

#include <utility>
#include <vector>

#include "attributes/VyreEnumMap.h"
#include "runtime/OxDbObjectId.h"

// Lists of a drawing's objects, such as text styles or blocks, from which users choose the value of an attribute. The
// values are object ids. `getValues` reads the names of the objects from the drawing. The other functions use the names
// that `getValues` has read, so call it first.

class VyreEnumMapOfTable : public VyreEnumMap {
public:
    CString getString(Value value) const override { return names_->getString(value); }
    Value getValue(const CString& text) const override { return names_->getValue(text); }
    std::uint64_t getMemorySize(bool includeSelf) const override { return names_->getMemorySize(includeSelf); }

protected:
    // Reads the names of all records in one of the drawing's tables, such as the block table. Returns the ids of the
    // records.
    KivULongPtrList readNames(OxDbObjectId table) const;

    // The names that were last read from the drawing. Copies of this object share the names, because there may be
    // thousands of them.
    mutable std::shared_ptr<const VyreEnumMapString> names_ = std::make_shared<VyreEnumMapString>();
};

class VyreEnumMapTextStyle : public VyreEnumMapOfTable {
public:
    // Returns an empty list if `drawing` is null.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapTextStyle>(*this); }
};

// All blocks of a drawing, including the blocks that contain layouts and referenced drawings.
class VyreEnumMapBlock : public VyreEnumMapOfTable {
public:
    // Uses the working drawing if `drawing` is null.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    bool findString(Value value, CString& text) const override;
    bool findValue(const CString& text, Value& value) const override { return names_->findValue(text, value); }
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapBlock>(*this); }
};

// The arrowheads that the host offers. A drawing has no block for an arrowhead until the arrowhead is used. Therefore,
// `getValues` returns a code for each arrowhead instead of the id of a block. The attribute contains the id of the
// block, so `getString`, `getValue` and `validate` work with block ids.
class VyreEnumMapArrowhead : public VyreEnumMapBlock {
public:
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value blockId) const override;
    // Returns the id of the arrowhead's block, and creates the block if necessary. The block is in the drawing that was
    // last passed to `getValues`, or in the working drawing if that was null.
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapArrowhead>(*this); }

private:
    mutable OxDbObjectId blockTable_;  // identifies the drawing, even if it is closed by now
};

// The classifications (groups) of the attributes that users have defined for points. The values are the ids of atoms:
// first "none", then the classifications, and "all" at the end.
class VyreEnumMapUDPClassification : public VyreEnumMap {
public:
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value value) const override;
    // Finds the atom with this name, even if the atom isn't a classification.
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumMapUDPClassification>(*this);
    }
    bool listsClassifications() const override { return true; }
};

// A list of objects from which users choose, and the text that users see for each object. The constructor or `set` sets
// both.
class VyreEnumListObjectIdToString : public VyreEnumMap {
public:
    using Entries = std::vector<std::pair<OxDbObjectId, CString>>;

    VyreEnumListObjectIdToString() = default;
    explicit VyreEnumListObjectIdToString(Entries entries) : entries_(std::move(entries)) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumListObjectIdToString>(*this);
    }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    virtual bool set(const Entries& entries);

private:
    Entries entries_;
};
