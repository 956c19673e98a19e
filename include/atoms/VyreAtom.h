#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDwgFiler;
struct VyreAtomDefinition;

// An atom is a 32-bit number that stands for a name. It is valid in the whole process. 0 means no atom.
//
// Bits 24 to 30 are the kind of value that an attribute with this name has, or 0 for plain names. The numbers of
// built-in atoms never change, so drawings store only the number. Bit 31 marks an atom that was created at run time. In
// another process, the same name may have another number. For such atoms, drawings also store the name, and the atom is
// found by this name when the drawing is read.
class VyreAtom {
public:
    constexpr VyreAtom() = default;
    constexpr VyreAtom(std::uint32_t id) : id_(id) {}

    constexpr std::uint32_t id() const { return id_; }
    constexpr bool isNull() const { return id_ == 0; }
    constexpr bool isRuntime() const { return id_ >> 31; }

    // Sets `atom` to the atom with this global or localized name, or to 0 if the name is empty. Returns false and
    // leaves `atom` unchanged if there is none. `localized` is ignored.
    static bool lookup(const CString& name, VyreAtom& atom, bool localized = false);
    // Returns the atom with this name. If there is none, creates one of the template's kind. An existing atom is
    // returned even if its kind differs, except for names of user-defined attributes, which begin with a GUID: they
    // have a separate atom for each kind, and `lookup` finds the first of them. `localized` is ignored.
    //
    // A module that needs the same atom again later should use a global name, such as u"standard", because localized
    // names differ in each language.
    static VyreAtom findOrCreate(const CString& name, VyreAtom kindTemplate, bool localized = false);
    // Returns an empty string for atom 0 and for numbers without an atom. The pointer is valid until the module is
    // unloaded.
    const char16_t* name(bool localized) const;

    // Gives the atom its names. If `reverseLookup` is set, `lookup` finds the atom by these names. Names that the atom
    // already has aren't replaced. If `lookup` already finds another atom by a name, this remains so, and the conflict
    // is reported to the debug output. Does nothing for atom 0 or an empty name. Always returns true.
    bool registerName(const CString& globalName, const CString& localName, bool reverseLookup) const;
    // `module` is the resource module that contains the localized names.
    static void registerAtomDefinitions(const char16_t* module, const VyreAtomDefinition* definitions,
                                        const std::uint32_t& count);
    static void registerBuiltInAtoms();

    // Returns whether name conflicts are also reported on the command line. This is a user setting, which is read only
    // once.
    static bool displayReverseLookupErrors();
    // Maps atom ids to the ids of the strings that represent them to users. Contains only some of the built-in atoms.
    static const std::map<std::uint32_t, std::uint32_t>& resourceIdMap();

    // `filed` is set to the number that is stored in the record. Use its kind to read the value that follows, because
    // the atom that was found by name may have another kind.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, std::uint32_t* filed = nullptr);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const;
    // Files an atom that was found or created for text typed by a user. If this text is the name of another module's
    // atom, the name is written too, so that the atom can be read even if that module isn't loaded.
    Quarn::ErrorStatus dwgOutTyped(OxDbDwgFiler* filer, int version) const;

    friend constexpr bool operator==(VyreAtom, VyreAtom) = default;

private:
    std::uint32_t id_ = 0;
};

// A row in a table of atoms with fixed numbers.
struct VyreAtomDefinition {
    static constexpr std::uint32_t noText = 0xFFFFFFFF;  // there is no localized name, so use the global one

    VyreAtom atom;
    const char16_t* name = u"";
    std::uint32_t resourceId = noText;
    bool reverseLookup = true;
};

// Fills in one row of a table of atoms, and returns it.
inline VyreAtomDefinition& makeAtomDefinition(VyreAtomDefinition& definition, const std::uint32_t& id,
                                              const char16_t* name, const std::uint32_t& resourceId,
                                              const bool& reverseLookup) {
    return definition = {id, name, resourceId, reverseLookup};
}

// Compares the localized names by their character codes. Returns -1, 0 or 1.
int compareAtomNames(VyreAtom a, VyreAtom b);
// Returns an estimate in bytes, as described in Utils/MemoryUsage.h.
std::uint64_t atomTableMemoryUsage();

template <>
struct std::hash<VyreAtom> {
    std::size_t operator()(VyreAtom atom) const noexcept { return atom.id() ^ std::size_t{0xDEADBEEF}; }
};
