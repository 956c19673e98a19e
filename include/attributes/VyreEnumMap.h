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

// The values from which users can choose for an attribute, and the text that is shown for each value.
//
// A value is a 64-bit number. Depending on the map, it is a member of an enumeration, an index, an atom or an object
// id. Text must match exactly. Maps of objects in a drawing only know the objects that the last call of `getValues`
// found, so call it with the drawing before any other function.
//
// Don't reorder the virtual functions: other modules are compiled against this order.
class VyreEnumMap {
public:
    using Value = std::uint64_t;

    virtual ~VyreEnumMap() = default;
    // Returns the values in the order in which users see them.
    virtual KivULongPtrList getValues(OxDbDatabase* drawing) const = 0;
    // Returns an empty string if the map doesn't contain the value.
    virtual CString getString(Value value) const = 0;
    virtual bool reserved4() const { return false; }
    // Gets the text for a number that the user has typed. Returns false if the map doesn't contain the number. Only
    // maps of blocks support this; all other maps return false.
    virtual bool findString(Value, CString&) const { return false; }
    virtual bool reserved6() const { return false; }
    // Finds the first value with this text. Returns false and leaves the value unchanged if there is none.
    virtual bool findValue(const CString&, Value&) const { return false; }
    // Returns the value with this text. If there is none, the result depends on the class. It is usually 0, which may
    // also be a valid value.
    virtual Value getValue(const CString& text) const = 0;
    // Returns whether the attribute has one of the values that can be chosen in the object's drawing. If it doesn't,
    // `message` is set to the reason. `typed` is the character that the user is typing; no map uses it.
    virtual bool validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                          char16_t typed = 0xFFFF) const;
    virtual std::unique_ptr<VyreEnumMap> clone() const = 0;
    // Returns whether the values are the classifications of user-defined attributes.
    virtual bool listsClassifications() const { return false; }

    // Returns how much memory the map has allocated, in bytes. `includeSelf` adds the size of the map object itself.
    virtual std::uint64_t getMemorySize(bool includeSelf) const { return includeSelf ? sizeof *this : 0; }
};

inline std::uint64_t memoryUsage(const VyreEnumMap& map, bool includeSelf) {
    return map.getMemorySize(includeSelf);
}

// A map whose strings are in a resource module. The table contains their ids.
class VyreEnumMapStatic : public VyreEnumMap {
public:
    using Table = std::vector<std::pair<Value, std::uint32_t>>;

    VyreEnumMapStatic() = default;
    // If a value occurs more than once, its first string is used.
    VyreEnumMapStatic(Table texts, CString module);

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapStatic>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    virtual bool set(const Table& texts, const CString& module);

    // Returns the table, sorted by value.
    const Table& table() const { return texts_; }

private:
    Table texts_;
    CString module_;
};

// A map that stores its strings itself.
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

// A map with two words, for 1 and 0. The words are names of atoms, so they are shown in the user's language, and every
// name of the atom is recognized when it is typed.
class VyreEnumMapBool : public VyreEnumMap {
public:
    VyreEnumMapBool() = default;
    VyreEnumMapBool(std::uint32_t trueAtom, std::uint32_t falseAtom) : trueAtom_(trueAtom), falseAtom_(falseAtom) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    // Returns 1 for the word that means true, and 0 for any other text.
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapBool>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override { return includeSelf ? sizeof *this : 0; }
    // Return false and leave the result unchanged if the value isn't 0 or 1, or if the text isn't one of the two words.
    virtual bool getBoolString(Value value, CString& text) const;
    virtual bool getBoolValue(const CString& text, Value& value) const;

    std::uint32_t trueAtom() const { return trueAtom_; }
    std::uint32_t falseAtom() const { return falseAtom_; }

private:
    std::uint32_t trueAtom_ = 0, falseAtom_ = 0;
};

// A map of names that a user has entered. They are numbered from 0. Objects store these numbers, so add new names only
// at the end.
class VyreEnumMapUserDefined : public VyreEnumMap {
public:
    VyreEnumMapUserDefined() = default;
    explicit VyreEnumMapUserDefined(std::vector<CString> names) : names_(std::move(names)) {}

    KivULongPtrList getValues(OxDbDatabase*) const override;
    CString getString(Value value) const override;
    bool findValue(const CString& text, Value& value) const override;
    // If the text isn't one of the names, returns how many names there are, which isn't a valid value.
    Value getValue(const CString& text) const override;
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<VyreEnumMapUserDefined>(*this); }
    std::uint64_t getMemorySize(bool includeSelf) const override;
    // Returns false and changes nothing if `names` is empty.
    virtual bool setNames(const std::vector<CString>& names);

private:
    std::vector<CString> names_;
};
