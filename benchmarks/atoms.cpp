// Measures look-ups of atoms. Each measurement looks up all built-in atoms in random order.

#include <algorithm>
#include <random>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "atoms/BuiltInAtoms.h"
#include "text/CString.h"

// The reference: the same look-ups in standard maps. They aren't inlined, because ours can't be either.
struct Maps {
    // Each pair holds name(false) first and name(true) second, so `localized` only picks the
    // member.
    std::unordered_map<std::uint32_t, std::pair<CString, CString>> names;
    // Holds both names of an atom, so either one leads to its id.
    std::unordered_map<CString, std::uint32_t> ids;

    [[gnu::noinline]] const char16_t* name(std::uint32_t id, bool localized) const {
        const auto found = names.find(id);
        if (found == names.end()) return u"";
        return (localized ? found->second.second : found->second.first).GetString();
    }
    // Leaves `id` as it was if the name is missing.
    [[gnu::noinline]] bool lookup(const CString& name, std::uint32_t& id) const {
        const auto found = ids.find(name);
        if (found == ids.end()) return false;
        id = found->second;
        return true;
    }
};

int main() {
    // This has to come first, because the strings are read from their file only once.
    const double start = bench::seconds(VyreAtom::registerBuiltInAtoms);
    // The reference here is a fixed 0.005 seconds instead of a second measurement.
    bench::print("register all built-in atoms with their strings / 5 ms", start, 0.005);

    std::vector<VyreAtom> atoms;
    std::vector<CString> names;
    Maps maps;
    // Atoms without a reverse look-up are left out, since the second measurement has to find each
    // one by its name.
    for (const VyreAtomDefinition& definition : builtInAtoms())
        if (definition.reverseLookup) atoms.push_back(definition.atom);
    // The fixed seed gives the same order on each run, so that results can be compared.
    std::shuffle(atoms.begin(), atoms.end(), std::mt19937(1));
    for (VyreAtom atom : atoms) {
        names.push_back(atom.name(false));
        maps.names.emplace(atom.id(), std::pair(names.back(), CString(atom.name(true))));
        maps.ids.emplace(names.back(), atom.id());
        // emplace() keeps an existing entry, so if both names are equal, or another atom already
        // took this one, the first id stays.
        maps.ids.emplace(atom.name(true), atom.id());
    }

    bench::pair(
        "names of atoms by id / std::unordered_map", 2000,
        [&] {
            for (VyreAtom atom : atoms) bench::keep(atom.name(false));
        },
        [&] {
            for (VyreAtom atom : atoms) bench::keep(maps.name(atom.id(), false));
        });
    bench::pair(
        "ids of atoms by name / std::unordered_map", 2000,
        [&] {
            // `names` was filled in the shuffled order and holds only the names from name(false).
            for (const CString& name : names) {
                VyreAtom atom;
                bench::keep(VyreAtom::lookup(name, atom));
                bench::keep(atom);
            }
        },
        [&] {
            for (const CString& name : names) {
                std::uint32_t id = 0;
                bench::keep(maps.lookup(name, id));
                bench::keep(id);
            }
        });
}
