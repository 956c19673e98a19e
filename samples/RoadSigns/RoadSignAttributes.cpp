// Defines how users see a sign's attributes: names, categories, and how values are shown and typed.

#include "RoadSignsApp.h"
#include "VyreDbRoadSign.h"
#include "attributes/VyreAttributeInitializer.h"
#include "expressions/ExpressionTypeInfo.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/EnumTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

static VyreAttributeInitializerT<VyreDbRoadSign> initializer(roadSignsModule);

namespace {

// Each row has the attribute's id, its global name, and the id of its name in the user's language.
constexpr auto names = std::to_array<VyreAtomDefinition>({
    {kRoadSignCategory, u"RoadSign", 1},
    {kSignText, u"RoadSignText", 2},
    {kSignKind, u"RoadSignKind", 3},
    {kBoardHeight, u"RoadSignBoardHeight", 4},
    {kBoardWidth, u"RoadSignBoardWidth", 5},
    {kBoardArea, u"RoadSignBoardArea", 6},
});

// The first number of each pair is the value of the enum, so a new kind needs its own row here.
const VyreEnumMapStatic::Table kinds = {{static_cast<int>(RoadSignKind::Information), 10},
                                        {static_cast<int>(RoadSignKind::Warning), 11},
                                        {static_cast<int>(RoadSignKind::Prohibition), 12}};

// The category must be set before the move, because `info` no longer belongs to this function
// afterwards.
void add(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info) {
    info->setCategory(kRoadSignCategory);
    registerAttributeTypeInfo(id, std::move(info));
}

}  // namespace

template <>
void VyreAttributeInitializerT<VyreDbRoadSign>::initialize() {
    // Defines the ids that the rest of this function uses: the category, which `add` sets, and the
    // five attributes.
    VyreAtom::registerAtomDefinitions(roadSignsModule, names.data(), names.size());

    auto text = std::make_unique<VyreAttributeTypeInfoString>();
    // Limits the length to between 1 and 60, which rules out an empty text.
    text->setLengthRange(1, 60);
    add(kSignText, std::move(text));

    add(kSignKind,
        std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapStatic>(kinds, roadSignsModule)));

    // Only the height is limited to positive values; the width below needs no limit for typed
    // values, because it is read-only.
    add(kBoardHeight, std::make_unique<VyreAttributeTypeInfoDistance>(kPositive));

    auto width = std::make_unique<VyreAttributeTypeInfoDistance>();
    width->setReadOnly(true);
    add(kBoardWidth, std::move(width));

    // The inner type info describes the result of the formula. `settingsOf` in
    // ObjectProperties.cpp unwraps it, so the area is listed with the settings for areas.
    add(kBoardArea, std::make_unique<VyreAttributeTypeInfoExpression>(std::make_unique<VyreAttributeTypeInfoArea>()));
}
