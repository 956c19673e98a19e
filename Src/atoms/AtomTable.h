#pragma once

#include <array>
#include <deque>

#include "Utils/VyreULHashTableT.h"
#include "atoms/VyreAtom.h"
#include "text/CString.h"

// Names by atom and atoms by name, which are two things: an atom needn't be found by its names, and a name finds only
// the first atom that it was bound to.
//
// Nothing is ever taken out, so what was handed out stays.
class AtomTable {
public:
    struct Names {
        CString global, localized;
    };

    // A kind can't have more atoms made at run time: the number behind would be read as a part of the kind.
    static constexpr std::uint32_t kMostNumbers = 0xFFFFFF;

    explicit AtomTable(std::uint32_t mostNumbers = kMostNumbers) : mostNumbers_(mostNumbers) {}
    static AtomTable& current();

    // Null for an atom without names.
    const Names* names(VyreAtom atom) const { return namesById_.get(atom.id()); }
    // False when the atom has names already; it keeps them.
    bool add(VyreAtom atom, const CString& globalName, const CString& localName);

    // The atom of a name; none for a name that isn't bound.
    const VyreAtom* find(const CString& name) const;
    // False when the name is bound already; it stays so.
    bool bind(const CString& name, VyreAtom atom);

    // A new atom for a name that isn't bound. Atom 0 when the kind's numbers are used up.
    VyreAtom create(const CString& name, VyreAtom kindTemplate);

private:
    struct Binding {
        CString name;
        VyreAtom atom;
    };

    static std::uint32_t spread(std::uint32_t id) { return id + (id >> 8 & 0xFF0); }
    static std::uint32_t hashOf(const CString& name) { return static_cast<std::uint32_t>(std::hash<CString>()(name)); }

    const std::uint32_t mostNumbers_;
    std::array<std::uint32_t, 128> lastNumbers_{};  // by kind
    std::deque<Names> names_;
    std::deque<Binding> bindings_;
    VyreULHashTable2<Names> namesById_{4, 2, 2048, spread};
    VyreULHashTable2<Binding> bindingsByHash_{4, 2, 2048};
};
