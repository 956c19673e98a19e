#pragma once

#include <array>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "text/CString.h"

constexpr std::uint32_t kindOf(VyreAtom atom) {
    return atom.id() >> 24 & 0x7F;
}

// Names by atom and atoms by name, which are two things: an atom needn't be found by its names, and a name finds only
// the first atom that it was bound to. Others that were made for it are found by name and kind of value.
//
// Nothing is ever taken out, so what was handed out stays.
class AtomTable {
public:
    struct Names {
        std::uint32_t number() const { return atom.id(); }

        VyreAtom atom;
        CString global, localized;
    };

    // A kind can't have more atoms made at run time: the number behind would be read as a part of the kind.
    static constexpr std::uint32_t kMostNumbers = 0xFFFFFF;

    explicit constexpr AtomTable(std::uint32_t mostNumbers = kMostNumbers) : mostNumbers_(mostNumbers) {}

    // Null for an atom without names. Like all answers here, good until the table changes; the texts stay.
    const Names* names(VyreAtom atom) const { return names_.find(atom.id()); }
    // False when the atom has names already; it keeps them.
    bool add(VyreAtom atom, const CString& globalName, const CString& localName);

    // The atom of a name; null for a name that isn't bound.
    const VyreAtom* find(const CString& name) const;
    // One that was made for a name that had an atom already.
    const VyreAtom* findOther(const CString& name, std::uint32_t kind) const;
    // False when the name is bound already; it stays so.
    bool bind(const CString& name, VyreAtom atom);

    // A new atom for the name, which may have others. Atom 0 when the kind's numbers are used up.
    VyreAtom create(const CString& name, VyreAtom kindTemplate);

    std::uint64_t memoryUsage() const;

private:
    struct Binding {
        std::uint32_t number() const { return hash; }

        CString name;
        std::uint32_t hash;
        VyreAtom atom;
    };

    const std::uint32_t mostNumbers_;
    std::array<std::uint32_t, 128> lastNumbers_{};  // by kind
    NumberedEntries<Names> names_;
    NumberedEntries<Binding> bindings_, others_;
};
