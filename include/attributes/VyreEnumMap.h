#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "Utils/KivULongList.h"
#include "text/CString.h"

class OxDbDatabase;
class OxDbObjectId;
class VyreAttribute;

// The words for the values that an attribute may take, as users see and choose them.
//
// A value is a 64-bit number: a member of an enumeration, an index, an atom or an object id, as the map decides. Texts
// are compared exactly. Maps over the contents of a drawing keep what `getValues` last read; so ask it, with the
// drawing, before anything else.
//
// The order of the operations is part of the interface.
class VyreEnumMap {
public:
    using Value = std::uint64_t;

    virtual ~VyreEnumMap() = default;
    // In the order in which users see them.
    virtual KivULongPtrList getValues(OxDbDatabase* drawing) const = 0;
    // Empty for a value that the map doesn't hold.
    virtual CString getString(Value value) const = 0;
    virtual bool reserved4() const { return false; }
    // Whether the map knows a number that was typed instead of a word, and its text. Only maps of blocks do.
    virtual bool findString(Value, CString&) const { return false; }
    virtual bool reserved6() const { return false; }
    // The first value of that text; `value` stays when there is none.
    virtual bool findValue(const CString&, Value&) const { return false; }
    // For a text that no value shows it answers what the class says: mostly 0, which may also be a value.
    virtual Value getValue(const CString& text) const = 0;
    // Whether the attribute holds one of the values that can be chosen in the object's drawing; if not, why not.
    // The last argument is the character being typed, which no map looks at.
    virtual bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                          char16_t typed = 0xFFFF) const;
    virtual std::unique_ptr<VyreEnumMap> clone() const = 0;
    // Whether the values are the classifications of user-defined attributes.
    virtual bool listsClassifications() const { return false; }

    // What the map owns, for the product's report of its memory; with `includeSelf` also its own size.
    virtual std::uint64_t getMemorySize(bool includeSelf) const { return includeSelf ? sizeof *this : 0; }
};

inline std::uint64_t memoryUsage(const VyreEnumMap& map, bool includeSelf) {
    return map.getMemorySize(includeSelf);
}

// Texts of a resource module, by their ids.
class VyreEnumMapStatic : public VyreEnumMap {
public:
    using Table = std::vector<std::pair<Value, std::uint32_t>>;

    VyreEnumMapStatic() = default;
    // Of several texts for a value the first counts.
    VyreEnumMapStatic(Table texts, CString module);

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapStatic>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    virtual bool set(const Table& texts, const CString& module);

    // By value.
    const Table& table() const { return texts_; }

private:
    Table texts_;
    CString module_;
};

// Texts of its own.
class VyreEnumMapString : public VyreEnumMap {
public:
    using Table = std::map<Value, CString>;

    VyreEnumMapString() = default;
    explicit VyreEnumMapString(Table texts) : texts_(std::move(texts)) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapString>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    virtual bool set(const Table& texts);

private:
    Table texts_;
};

// Two words, for 1 and 0. They are the names of atoms, so a word is shown in the user's language and found by each of
// its names.
class VyreEnumMapBool : public VyreEnumMap {
public:
    VyreEnumMapBool() = default;
    VyreEnumMapBool(std::uint32_t trueAtom, std::uint32_t falseAtom) : trueAtom_(trueAtom), falseAtom_(falseAtom) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    // 0 for every text but the true word.
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapBool>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override { return includeSelf ? sizeof *this : 0; }
    // Only for 1 and 0, and only for the two words; otherwise false, and the result stays.
    virtual bool getBoolString(Value value, CString& text) const;
    virtual bool getBoolValue(const CString& text, Value& value) const;

    std::uint32_t trueAtom() const { return trueAtom_; }
    std::uint32_t falseAtom() const { return falseAtom_; }

private:
    std::uint32_t trueAtom_ = 0, falseAtom_ = 0;
};

// Names that a user gave, numbered from 0. Objects keep the numbers, so new names go to the end.
class VyreEnumMapUserDefined : public VyreEnumMap {
public:
    VyreEnumMapUserDefined() = default;
    explicit VyreEnumMapUserDefined(std::vector<CString> names) : names_(std::move(names)) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    // The count of names for a text that is none of them.
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapUserDefined>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    // False, and no change, without names.
    virtual bool setNames(const std::vector<CString>& names);

private:
    std::vector<CString> names_;
};
