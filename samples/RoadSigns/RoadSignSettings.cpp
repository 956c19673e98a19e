#include "RoadSignSettings.h"

#include "RoadSign.h"
#include "RoadSignsApp.h"
#include "attributes/VyreDbAttributeBucket.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "dbobject/VyreBaseProtocolsVyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "expressions/ExpressionAttribute.h"
#include "settings/base/SettingIds.h"
#include "units/UnitCodes.h"

static constexpr char16_t entryName[] = u"ROAD_SIGN_SETTINGS";

void makeRoadSignSettings(OxDbDatabase& drawing) {
    const OpenedObject<OxDbDictionary> all(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    auto* const settings = new VyreDbAttributeBucket;
    OxDbObjectId id;
    if (!all || all->setAt(entryName, settings, id)) {
        delete settings;
        return;
    }
    VyreAttributeBucket& values = settings->bucket();
    values.setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));

    constexpr std::uint32_t distanceUnit = kDistanceSettings | VyreFormatPart::Unit,
                            distancePrecision = kDistanceSettings | VyreFormatPart::Precision;
    constexpr std::uint32_t areaUnit = kAreaSettings | VyreFormatPart::Unit,
                            areaPrecision = kAreaSettings | VyreFormatPart::Precision;
    values.setInt(distanceUnit, kMetre);
    values.setInt(distancePrecision, 2);
    values.setInt(areaUnit, kSquareMetre);
    values.setInt(areaPrecision, 2);
    settings->close();
}

namespace {

class RoadSignProtocols : public VyreBaseProtocolsVyreDbEntity {
    // Whoever works out an expression asks here for its formula.
    OxDbObjectId getClassNodeId(OxDbDatabase* drawing, const OxRxClass*) override {
        OxDbObjectId id;
        if (!drawing) return id;
        if (const SmartObject<OxDbDictionary> all(drawing->namedObjectsDictionaryId()); all) all->getAt(entryName, id);
        // A bucket that was just read doesn't know yet where it is.
        if (const SmartObject<VyreDbAttributeBucket> settings(id); settings) settings->setBinObjectId(id);
        return id;
    }
    // Whoever shows a value asks here for its format.
    OxDbObjectId getDisplayContextId(OxRxObject* sign) override {
        const auto* const entity = VyreDbEntity::cast(sign);
        return entity ? getClassNodeId(entity->databaseOrWorking(), entity->isA()) : OxDbObjectId();
    }
};

VyreProtocolExtensionManagerT<VyreBaseProtocols, RoadSignProtocols, RoadSign> extension(roadSignsModule);

}  // namespace
