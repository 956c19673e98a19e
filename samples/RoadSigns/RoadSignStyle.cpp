#include "RoadSignStyle.h"

#include "RoadSignsApp.h"
#include "frame/base/VyreUndoDisabler.h"
#include "settings/tree/TreeById.h"

VYRE_DEFINE_CLASS(RoadSignStyle, VyreDbStyle, .creator = oxrxCreate<RoadSignStyle>, .dxfName = u"ROAD_SIGN_STYLE",
                  .module = roadSignsModule, .displayNameId = 20)

CString RoadSignStyle::componentNameA(std::int32_t key, std::uint32_t) const {
    switch (static_cast<Component>(key)) {  // no `default`, so that the compiler warns about a missing component
        case kBoard:
            return u"Board";
    }
    return {};
}

static VyreAtom key(const char16_t* name) {
    return VyreAtom::findOrCreate(name, VyreAttribute::kATOM);
}

// Creating the style isn't a change made by the user, so it isn't recorded for undo.
OxDbObjectId RoadSignStyle::standardOf(OxDbDatabase* drawing) {
    const VyreUndoDisabler undisturbed(drawing);
    const OxDbObjectId styles =
        addNode(getStyleRootNode(drawing, true), std::make_unique<VyreDbTreeNode>(key(u"Signs")));
    // Look the style up by its global name, because its display name depends on the language. The first release of this
    // module used the English display name instead, so look for that as well.
    for (const char16_t* const name : {u"standard", u"Standard"})
        if (const OxDbObjectId style = ::findChildByKey(styles, key(name)); !style.isNull()) return style;
    return addNode(styles, std::make_unique<RoadSignStyle>(key(u"standard")));
}
