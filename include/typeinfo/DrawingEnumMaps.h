#pragma once

#include <utility>
#include <vector>

#include "attributes/VyreEnumMap.h"
#include "runtime/OxDbObjectId.h"

// Enum maps with objects of a drawing, such as its text styles or blocks. Their values are object ids. `getValues`
// reads the current names from the drawing, and the other functions use the names that were read last.

class VyreEnumMapOfTable : public VyreEnumMap {
public:
    CString getString(Value value) const override { return names_->getString(value); }
    Value getValue(const CString& text) const override { return names_->getValue(text); }
    std::uint64_t getMemorySize(bool includeSelf) const override { return names_->getMemorySize(includeSelf); }

protected:
    // Reads the names of all records in a table, and returns the ids of the records.
    KivULongPtrList readNames(OxDbObjectId table) const;

    // The names that were read last. Copies of a map share them, because a drawing may have thousands of records.
    mutable std::shared_ptr<const VyreEnumMapString> names_ = std::make_shared<VyreEnumMapString>();
};

class VyreEnumMapTextStyle : public VyreEnumMapOfTable {
public:
    // Returns an empty list if `drawing` is null.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapTextStyle>(*this); }
};

// All blocks, including those of layouts and of referenced drawings.
class VyreEnumMapBlock : public VyreEnumMapOfTable {
public:
    // Uses the working drawing if `drawing` is null.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    bool findString(Value value, CString& text) const override;
    bool findValue(const CString& text, Value& value) const override { return names_->findValue(text, value); }
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapBlock>(*this); }
};

// The host's arrowheads. `getValues` returns their codes, because a drawing has no block for an arrowhead until it is
// used. The attribute contains the id of the block, so `getString`, `getValue` and `validate` work with this id.
class VyreEnumMapArrowhead : public VyreEnumMapBlock {
public:
    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value blockId) const override;
    // Creates the arrowhead's block in the working drawing if necessary.
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapArrowhead>(*this); }
};

// The classifications of the attributes that users have defined for points. The values are atoms: first "none", then
// the classifications, and "all" at the end.
class VyreEnumMapUDPClassification : public VyreEnumMap {
public:
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value value) const override;
    // Finds any atom with this name, even if it isn't a classification.
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumMapUDPClassification>(*this);
    }
    bool listsClassifications() const override { return true; }
};

// A list of objects, each with a string that is set together with the object.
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
