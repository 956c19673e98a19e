#include <algorithm>

#include "attributes/ThrowOnMemoryShortage.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/SettingsCatalogue.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "settings/tree/VyreSettingsNodeInitializer.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

// Sets the default values of the settings for a drawing as a whole. The root settings node stores these settings.

using Quarn::ErrorStatus;

namespace {

using Part = VyreFormatPart;

void setNumber(VyreAttribute& setting, double number) {
    if (setting.kind() == VyreAttribute::kDOUBLE)
        setting.setValue<double>(number);
    else if (setting.kind() == VyreAttribute::kINT64)
        setting.setValue<std::int64_t>(static_cast<std::int64_t>(number));
    else if (VyreAttribute::isInt(setting.id()))
        setting.setValue<std::int32_t>(static_cast<std::int32_t>(number));
}

// These settings also exist in the drawing's geographic data, which must not be changed here. Only the copies in the
// root settings node are checked and get default values.
constexpr std::uint32_t alsoInGeoData[] = {kSettingsCoordGridRefPt, kSettingsCoordLocalRefPt, kSettingsCoordRotToGridN,
                                           kSettingsCoordScaleEstimationMth, kSettingsCoordProjectionRadius};

// Default values that depend on the drawing, for example on its geographic data.
class Drawing {
public:
    explicit Drawing(const VyreDbRootSettingsNode& node) : node_(node) {
        OxDbObjectId id;
        oxdbGetGeoDataObjId(node.database(), id);
        const SmartObject<OxDbGeoData> geo(id);
        if (!geo || geo->coordinateType() != 1) return;
        gridPoint_ = {geo->referencePoint().x, geo->referencePoint().y};
        localPoint_ = {geo->designPoint().x, geo->designPoint().y};
        north_ = geo->northDirection();
        hasSystem_ = !geo->coordinateSystem().IsEmpty();
        if (const std::int32_t method = geo->scaleEstimationMethod(); method >= 1 && method <= 4) method_ = method;
        radius_ = geo->coordinateProjectionRadius();
    }

    void adapt(VyreAttribute& setting) const {
        switch (setting.id()) {
            case kSettingsFootToMeterConversion:
                return setNumber(setting, getCoordSysUnitClass(node_.getString(kSettingsCoordZone)));
            case kSettingsCoordGridRefPt:
                return setting.setValue<OxGePoint2d>(gridPoint_);
            case kSettingsCoordLocalRefPt:
                return setting.setValue<OxGePoint2d>(localPoint_);
            case kSettingsCoordRotToGridN:
                return setNumber(setting, north_);
            case kSettingsCoordDoTransform:
                return setNumber(setting, hasSystem_);
            case kSettingsCoordScaleEstimationMth:
                return setNumber(setting, method_);
            case kSettingsCoordProjectionRadius:
                return setNumber(setting, radius_);
            // Only degrees can be shown with minutes and seconds. If the user has chosen another unit, the format must
            // be decimal. Setting any other format would change the unit to degrees.
            case kDirectionSettings | Part::Format:
                return keepUnit(setting, kDirectionSettings | Part::Unit);
            case kLatLongSettings | Part::Format:
                return keepUnit(setting, kLatLongSettings | Part::Unit);
            default:
                return;
        }
    }

private:
    void keepUnit(VyreAttribute& format, std::uint32_t unit) const {
        if (node_.getInt(unit) != kDegree) setNumber(format, kDecimalForm);
    }

    const VyreDbRootSettingsNode& node_;
    OxGePoint2d gridPoint_, localPoint_;
    double north_ = 0, radius_ = 6367400;
    bool hasSystem_ = false;
    std::int32_t method_ = 1;
};

}  // namespace

ErrorStatus VyreDbRootSettingsNode::ensureDefaultSettings(DefaultsFor reason, OxDbAuditInfo* audit) {
    const ThrowOnMemoryShortage all;
    const bool isImperial = isImperialDrawingUnit(), mayFix = !audit || audit->fixErrors();
    const Drawing drawing(*this);
    int missing = 0, fixed = 0;
    for (const auto& [id, standard] : storedDrawingSettings()) {
        VyreAttribute setting(id);
        const bool isInGeoData = std::ranges::find(alsoInGeoData, id) != std::end(alsoInGeoData);
        if (!(isInGeoData ? getOwn(setting) : getAttribute(setting))) {
            setting.changeAttrIdTo(id);
            setNumber(setting, isImperial ? standard.imperial : standard.metric);
            // Older releases always showed angles without leading zeros. An upgrade must not change this.
            if (reason == DefaultsFor::Upgrade && setting.value<std::int32_t>() == kKeepLeadingZeros)
                setNumber(setting, kDropLeadingZeros);
            drawing.adapt(setting);
            ++missing;
            // `setAttribute` may also set the host's variables for units. A drawing that gets its first settings keeps
            // these variables.
            const bool isOnlyStored = isInGeoData || reason == DefaultsFor::NewNode;
            if (mayFix) fixed += isOnlyStored ? setOwn(setting) : setAttribute(setting);
        }
        // The unit of grid coordinates follows from the drawing's coordinate system. Lock this setting, so that nodes
        // below this one can't change it.
        if (id == (kGridCoordinateSettings | Part::Unit) && !getEntryFlag(id)) {
            ++missing;
            if (mayFix) setEntryFlag(id, true), ++fixed;
        }
    }

    ErrorStatus status = Quarn::eOk;
    if (audit && missing) {
        audit->errorsFound(missing);
        if (fixed) audit->errorsFixed(fixed);
        status = !mayFix            ? Quarn::eLeftErrorsUnfixed
                 : fixed == missing ? Quarn::eFixedAllErrors
                                    : Quarn::eUnrecoverableErrors;
    }
    if (mayFix) VyreSettingsNodeInitializer::runFor(this);
    return status;
}

ErrorStatus VyreDbRootSettingsNode::audit(OxDbAuditInfo* info) {
    const ErrorStatus status = VyreDbSettingsNode::audit(info);
    return status == Quarn::eUnrecoverableErrors ? status : ensureDefaultSettings(DefaultsFor::Audit, info);
}
