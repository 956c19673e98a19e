#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDwgFiler;
struct VyreAtomDefinition;

// A name as a 32-bit number, for the whole process. 0 means no atom.
//
// Bits 24 to 30 are the data kind (0 for plain names). Built-in numbers are fixed and stored in drawings as they are.
// Bit 31 marks an atom made at run time: the same name may get another number in another process, so it is filed with
// its name and found again by it.
class VyreAtom {
public:
    constexpr VyreAtom() = default;
    constexpr VyreAtom(std::uint32_t id) : id_(id) {}

    constexpr std::uint32_t id() const { return id_; }
    constexpr bool isNull() const { return id_ == 0; }
    constexpr bool isRuntime() const { return id_ >> 31; }

    // Global and localized names are found alike: the last argument of both changes nothing. The empty name is atom 0.
    static bool lookup(const CString& name, VyreAtom& atom, bool localized = false);
    // A name that isn't known gets a new atom of the template's kind; a known one keeps its atom, of whatever kind.
    // Only a user's attribute has one for each kind of value; `lookup` finds the first. What a module looks for again
    // has a global name, such as u"standard": localized ones differ in each language.
    static VyreAtom findOrCreate(const CString& name, VyreAtom kindTemplate, bool localized = false);
    // Empty for atom 0 and for numbers without an atom. The text stays as long as the module.
    const char16_t* name(bool localized) const;

    // An atom keeps its first names, and a name its first atom; a name that had one already is reported. Without
    // `reverseLookup` the names don't find the atom. Always true; nothing is registered for atom 0 or an empty name.
    bool registerName(const CString& globalName, const CString& localName, bool reverseLookup) const;
    // `module` is the resource module of the localized names.
    static void registerAtomDefinitions(const char16_t* module, const VyreAtomDefinition* definitions,
                                        const std::uint32_t& count);
    static void registerBuiltInAtoms();

    // Whether names that had an atom already are also reported on the command line. Read once from the user's settings.
    static bool displayReverseLookupErrors();
    // The texts that show some of the built-in atoms, by id.
    static const std::map<std::uint32_t, std::uint32_t>& resourceIdMap();

    // `filed` gets the number that the record has. Its kind is that of what follows, also where the name has an atom of
    // another kind here.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, std::uint32_t* filed = nullptr);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const;
    // For texts that users typed. The name of another module's atom may be one of them: it is filed like one made at
    // run time, so that it can also be read where that module isn't loaded.
    Quarn::ErrorStatus dwgOutTyped(OxDbDwgFiler* filer, int version) const;

    friend constexpr bool operator==(VyreAtom, VyreAtom) = default;

private:
    std::uint32_t id_ = 0;
};

// A line in a table of fixed atoms.
struct VyreAtomDefinition {
    static constexpr std::uint32_t noText = 0xFFFFFFFF;  // the global name is also the localized one

    VyreAtom atom;
    const char16_t* name = u"";
    std::uint32_t resourceId = noText;
    bool reverseLookup = true;
};

// Fills a line in place.
inline VyreAtomDefinition& makeAtomDefinition(VyreAtomDefinition& definition, const std::uint32_t& id,
                                              const char16_t* name, const std::uint32_t& resourceId,
                                              const bool& reverseLookup) {
    return definition = {id, name, resourceId, reverseLookup};
}

// -1, 0 or 1 by the character codes of the localized names.
int compareAtomNames(VyreAtom a, VyreAtom b);
// An estimate in bytes, for the sums of Utils/MemoryUsage.h.
std::uint64_t atomTableMemoryUsage();

template <>
struct std::hash<VyreAtom> {
    std::size_t operator()(VyreAtom atom) const noexcept { return atom.id() ^ std::size_t{0xDEADBEEF}; }
};
