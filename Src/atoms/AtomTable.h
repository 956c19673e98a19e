#pragma once

#include <array>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "text/CString.h"

constexpr std::uint32_t kindOf(VyreAtom atom) {
    return atom.id() >> 24 & 0x7F;
}

// Stores the names of each atom, and finds atoms by name.
//
// The names of the atoms and the atoms for the names are in separate tables, because some atoms can't be found by their
// names, and a name finds only the first atom that was bound to it. If more atoms were created for the same name, they
// are found by name and kind.
//
// Nothing is ever removed, so strings returned by the table remain valid.
class AtomTable {
public:
    struct Names {
        std::uint32_t number() const { return atom.id(); }

        VyreAtom atom;
        CString global, localized;
    };

    // The highest number that an atom created at run time can have. A larger one would change the bits that store the
    // kind.
    static constexpr std::uint32_t kMaxNumber = 0xFFFFFF;

    explicit constexpr AtomTable(std::uint32_t mostNumbers = kMaxNumber) : maxNumber_(mostNumbers) {}

    // Returns null if the atom has no names. Like all pointers returned by this class, the result is valid until the
    // table changes, but its strings remain valid.
    const Names* names(VyreAtom atom) const { return names_.find(atom.id()); }
    // Returns false and changes nothing if the atom already has names.
    bool add(VyreAtom atom, const CString& globalName, const CString& localName);

    // Returns the atom that is bound to the name, or null.
    const VyreAtom* find(const CString& name) const;
    // If a name was already bound to another atom, `create` made further atoms for it, one for each kind. Returns the
    // one of the given kind, or null.
    const VyreAtom* findForKind(const CString& name, std::uint32_t kind) const;
    // Returns false and changes nothing if the name is already bound.
    bool bind(const CString& name, VyreAtom atom);

    // Creates an atom for the name, even if the name already has one. Returns atom 0 if the kind has no numbers left.
    VyreAtom create(const CString& name, VyreAtom kindTemplate);

    std::uint64_t memoryUsage() const;

private:
    struct Binding {
        std::uint32_t number() const { return hash; }

        CString name;
        std::uint32_t hash;
        VyreAtom atom;
    };

    const std::uint32_t maxNumber_;
    std::array<std::uint32_t, 128> lastNumbers_{};  // by kind
    NumberedEntries<Names> names_;
    NumberedEntries<Binding> bindings_, others_;
};
