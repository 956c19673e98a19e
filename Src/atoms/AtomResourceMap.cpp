#include <string_view>
#include <unordered_set>

#include "atoms/BuiltInAtoms.h"

namespace {

// Names of the built-in atoms that are in the map. Users see the localized names of these atoms.
const std::u16string_view shownAtoms[] = {
#include "atoms/ShownAtomNames.inc"
};

}  // namespace

const std::map<std::uint32_t, std::uint32_t>& VyreAtom::resourceIdMap() {
    static const auto resourceIds = [] {
        // These atoms belong to other modules. Instead of the names of these atoms, users see the localized names of
        // certain built-in atoms.
        std::map<std::uint32_t, std::uint32_t> ids{
            {3154, 19995}, {3305, 19927}, {3306, 19708}, {4609, 19922}, {4865, 19930}};
        const std::unordered_set<std::u16string_view> shown(std::begin(shownAtoms), std::end(shownAtoms));
        for (const VyreAtomDefinition& definition : builtInAtoms())
            if (shown.contains(definition.name)) ids.emplace(definition.atom.id(), definition.resourceId);
        return ids;
    }();
    return resourceIds;
}
