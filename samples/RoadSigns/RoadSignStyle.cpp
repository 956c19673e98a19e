#include "RoadSignStyle.h"

#include "RoadSignsApp.h"
#include "frame/base/VyreUndoDisabler.h"
#include "settings/tree/TreeById.h"

VYRE_DEFINE_CLASS(RoadSignStyle, VyreDbStyle, .creator = oxrxCreate<RoadSignStyle>, .dxfName = u"ROAD_SIGN_STYLE",
                  .module = roadSignsModule, .displayNameId = 20)

CString RoadSignStyle::componentNameA(std::int32_t key, std::uint32_t) const {
    switch (static_cast<Component>(key)) {  // without a `default`, the compiler tells of a forgotten one
        case kBoard:
            return u"Board";
    }
    return {};
}

static VyreAtom key(const char16_t* name) {
    return VyreAtom::findOrCreate(name, VyreAttribute::kATOM);
}

// Made on demand, it is no step for undo.
OxDbObjectId RoadSignStyle::standardOf(OxDbDatabase* drawing) {
    const VyreUndoDisabler undisturbed(drawing);
    const OxDbObjectId styles =
        addNode(getStyleRootNode(drawing, true), std::make_unique<VyreDbTreeNode>(key(u"Signs")));
    // By its global name: each language shows another one. The first release looked for the English one.
    for (const char16_t* const name : {u"standard", u"Standard"})
        if (const OxDbObjectId style = ::findChildByKey(styles, key(name)); !style.isNull()) return style;
    return addNode(styles, std::make_unique<RoadSignStyle>(key(u"standard")));
}
