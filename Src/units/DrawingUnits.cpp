/*
 * Finds out which unit a drawing uses and converts lengths between it and millimetres or inches.
 * `readDrawingUnits` is the base of the other functions: it returns the cached units if there are
 * any, and otherwise reads them from the root settings node and tries to cache them. The cache is
 * a reactor on the drawing and empties itself when the objects it depends on change. If a drawing
 * has no root settings node, `getDrawingUnits` falls back to the set-up variables.
 */
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivSetupVars.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

namespace {

OxDbDatabase* drawingOrWorking(OxDbDatabase* drawing) {
    return drawing ? drawing : oxdbWorkingDatabase();
}

// Returns the unit of sizes that don't depend on the drawing's own unit: millimetre for metric drawings, inch for
// others.
std::uint32_t smallUnitFor(std::uint32_t linearUnit) {
    return VyreUnitConverter::isMetricUnit(linearUnit) ? kMillimetre : kInch;
}

// Caches the units from a drawing's settings, because every length that is shown needs them. The cache is cleared when
// the root settings node or the set-up variables are about to change, and when the drawing gets another root settings
// node.
class CachedUnits final : public OxDbDatabaseReactor {
public:
    // The drawing refers to this object from here until the destructor removes it. It must not be
    // copied, because a copy wouldn't be registered but would still remove itself.
    explicit CachedUnits(VyreDatabaseDataVyreBase& data) : drawing_(*data.database()) { drawing_.addReactor(this); }
    ~CachedUnits() override { drawing_.removeReactor(this); }
    CachedUnits(const CachedUnits&) = delete;
    CachedUnits& operator=(const CachedUnits&) = delete;

    const std::optional<VyreDrawingUnits>& units() const { return units_; }
    void forget() { units_.reset(); }
    void keep(OxDbObjectId root, const VyreDrawingUnits& units) {
        // The ids are kept even if the units aren't cached below, because `noteChange` compares
        // with them.
        root_ = root;
        setupVars_ = KivSetupVars::idIn(&drawing_);
        // An object that is open for write can change again without a notification, so don't cache its units.
        const SmartObject<OxDbObject> node(root_), vars(setupVars_);
        if (node && vars && !node->isWriteEnabled() && !vars->isWriteEnabled()) units_ = units;
    }

    void objectUnAppended(const OxDbDatabase*, const OxDbObject* object) override { noteChange(object); }
    // The cache is already emptied when an object is opened for a change, so units read while it
    // is open aren't stale. `keep` refuses to fill it again until the object is closed for
    // writing.
    void objectOpenedForModify(const OxDbDatabase*, const OxDbObject* object) override { noteChange(object); }
    void objectModified(const OxDbDatabase*, const OxDbObject* object) override { noteChange(object); }
    void objectErased(const OxDbDatabase*, const OxDbObject* object, bool) override { noteChange(object); }

private:
    void noteChange(const OxDbObject* object) {
        if (object->objectId() == root_ || object->objectId() == setupVars_) forget();
    }

    OxDbDatabase& drawing_;
    OxDbObjectId root_, setupVars_;
    std::optional<VyreDrawingUnits> units_;
};

}  // namespace

std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    // If settings may be created, `getSettingsDatabase` chooses the drawing; otherwise a null
    // drawing means the working one.
    if (create)
        drawing = getSettingsDatabase(drawing);
    else if (!drawing)
        drawing = oxdbWorkingDatabase();
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    // This only looks for a cache. One is created further down, once there are units to keep.
    const CachedUnits* const kept = data ? data->parts.find<CachedUnits>() : nullptr;
    if (kept && kept->units()) return kept->units();

    const OxDbObjectId root = getRootSettingsNodeId(drawing, create);
    // No value means that the drawing has no settings node, and lets `getDrawingUnits` try the
    // set-up variables. A node without attributes gives default units instead, and the variables
    // aren't asked.
    if (!root.isValid()) return std::nullopt;
    const SmartObject<OxDbObject> node(root);
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(node.get());
    if (!bin) return VyreDrawingUnits();
    const VyreDrawingUnits units{readSetting(bin, kSettingsDrawingUnit).value<std::uint32_t>(),
                                 readSetting(bin, kSettingsFootToMeterConversion).value<std::uint32_t>()};
    // Cache the units only if the settings belong to a database object: no one is notified when other settings change.
    if (data && bin->asDbObject()) data->parts.get<CachedUnits>().keep(root, units);
    return units;
}

void forgetDrawingUnits(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    // Without a cache there is nothing to forget, so this does nothing.
    if (CachedUnits* const kept = data ? data->parts.find<CachedUnits>() : nullptr) kept->forget();
}

std::uint32_t VyreUnitConverter::getDrawingUnitScheme(OxDbDatabase* drawing, bool create) {
    return readDrawingUnits(drawing, create).value_or(VyreDrawingUnits()).scheme;
}

std::uint32_t VyreUnitConverter::getDrawingLinearUnit(OxDbDatabase* drawing, bool create) {
    return getDrawingUnits(drawing, create).first;
}

std::pair<std::uint32_t, std::uint32_t> VyreUnitConverter::getDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (const auto units = readDrawingUnits(drawing, create)) return {units->linearUnit, units->scheme};
    const KivVarsScope vars(drawingOrWorking(drawing), OxDb::kForRead);
    // If the variables can't be opened either, the unit is metre. The scheme is `kStandardUnits`
    // in both cases, since only the settings hold another one.
    return {vars ? normalizeDrawingUnit(vars->linearUnit()) : int{kMetre}, kStandardUnits};
}

double VyreUnitConverter::getDrawingUnitFactor(OxDbDatabase* drawing, bool create) {
    // Without any drawing the factor is that of a metre in millimetres.
    if (!drawingOrWorking(drawing)) return 1000;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    // This start value stays if the call below sets no factor: 1000 as from metres to millimetres,
    // or 12 as from feet to inches.
    double factor = isMetricUnit(unit) ? 1000 : 12;
    getConversionFactor(unit, scheme, smallUnitFor(unit), &factor);
    return factor;
}

int VyreUnitConverter::convertFromDrawingUnits(double& value, OxDbDatabase* drawing, bool create) {
    if (!drawingOrWorking(drawing)) return 0;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    // The result is in millimetres or inches, not in a fixed unit: 2 in a drawing in metres
    // becomes 2000, and 2 in a drawing in feet becomes 24.
    return convertSettingsUnits(unit, scheme, smallUnitFor(unit), value);
}

double VyreUnitConverter::getDrawingUnitValue(double metricValue, double imperialValue, OxDbDatabase* drawing,
                                              bool create) {
    if (!drawingOrWorking(drawing)) return metricValue;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    // The caller gives the size twice, in millimetres and in inches, and only the one that suits
    // the drawing is converted. In a drawing in metres, a metric value of 10 gives 0.01. Without
    // any drawing, the metric value is returned unconverted.
    double value = isMetricUnit(unit) ? metricValue : imperialValue;
    convertSettingsUnits(smallUnitFor(unit), scheme, unit, value);
    return value;
}
