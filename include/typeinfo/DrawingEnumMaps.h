#pragma once

#include <utility>
#include <vector>

#include "attributes/VyreEnumMap.h"
#include "runtime/OxDbObjectId.h"

// Choices from a drawing's tables. The values are object ids, and `getValues` reads the names anew.

class VyreEnumMapOfTable : public VyreEnumMap {
public:
    CString getString(Value value) const override { return names_->getString(value); }
    Value getValue(const CString& text) const override { return names_->getValue(text); }
    std::uint64_t getMemorySize(bool includeSelf) const override { return names_->getMemorySize(includeSelf); }

protected:
    // Keeps the names of a table's records and answers their ids.
    KivULongPtrList readNames(OxDbObjectId table) const;

    // As last read. Copies share them: a drawing may have thousands of records.
    mutable std::shared_ptr<const VyreEnumMapString> names_ = std::make_shared<VyreEnumMapString>();
};

class VyreEnumMapTextStyle : public VyreEnumMapOfTable {
public:
    // None without a drawing.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapTextStyle>(*this); }
};

// All blocks, those of layouts and references too.
class VyreEnumMapBlock : public VyreEnumMapOfTable {
public:
    // Those of the working drawing, when none is given.
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    bool findString(Value value, CString& text) const override;
    bool findValue(const CString& text, Value& value) const override { return names_->findValue(text, value); }
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapBlock>(*this); }
};

// The host's arrowheads. They are listed by codes, since a drawing has the block of an arrowhead only once it is used.
// The attribute holds the block's id: `getString`, `getValue` and `validate` go by that.
class VyreEnumMapArrowhead : public VyreEnumMapBlock {
public:
    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value blockId) const override;
    // Makes the block in the working drawing.
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapArrowhead>(*this); }
};

// The classifications of the attributes that users have added to points: atoms, with "none" in front and "all" behind.
class VyreEnumMapUDPClassification : public VyreEnumMap {
public:
    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value value) const override;
    // Any atom of that name.
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                  char16_t typed = 0xFFFF) const override;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumMapUDPClassification>(*this);
    }
    bool listsClassifications() const override { return true; }
};

// Objects with names, as its owner gave them.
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
