#include "atoms/BuiltInAtoms.h"

#include <algorithm>

#include "Utils/ModuleText.h"

namespace {

constexpr auto noText = VyreAtomDefinition::noText;
constexpr bool idOnly = false;  // the atom can't be found by its name, because other atoms may have the same one

// Drawings store these numbers. Add new rows freely, but never change the number of an existing one.
constexpr VyreAtomDefinition definitions[] = {
#include "atoms/BuiltInAtomTable.inc"
};
static_assert(std::ranges::adjacent_find(definitions, std::ranges::greater_equal(),
                                         [](auto& d) { return d.atom.id(); }) == std::end(definitions),
              "by id, and each id once");

}  // namespace

std::span<const VyreAtomDefinition> builtInAtoms() {
    return definitions;
}

void VyreAtom::registerBuiltInAtoms() {
    VyreAtom(1).registerName(u"root", u"Root", true);
    registerAtomDefinitions(vyreResourceModule, definitions, std::size(definitions));
}

void VyreAtom::registerAtomDefinitions(const char16_t* module, const VyreAtomDefinition* definitions,
                                       const std::uint32_t& count) {
    if (!definitions) return;
    for (const VyreAtomDefinition& definition : std::span(definitions, count)) {
        const CString name = definition.name;
        const bool hasText = definition.resourceId != noText;
        definition.atom.registerName(name, hasText ? KivResMgr::load(module, definition.resourceId) : name,
                                     definition.reverseLookup);
    }
}
