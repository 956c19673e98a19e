/*
 * Keeps one table of coordinate systems for the process, indexed by code without regard to case,
 * and offers it through a service. The table starts with a grid per unit and grows through
 * addCoordSys. A system contains just a unit kind, which is an index into unitKinds, where the
 * unit and its scheme are found. The drawing stores only the code, so the service reads that code
 * and looks it up in the table again whenever it needs the system. The service can be found
 * between start and stop.
 */
#include <iterator>
#include <map>

#include "database/OxDbDatabase.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "frame/base/ServiceKey.h"
#include "frame/base/VyreServiceImp.h"
#include "units/UnitTable.h"

using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreCoordSysService, OxRxService)

// --- coordinate systems ---

// The unit for each value of `VyreCoordSys::unitKind`.
static constexpr struct {
    // The position in the table is the kind, so entries must not be moved. For example, GRID-SIN
    // is created with kind 9 and therefore gets inches in survey units.
    std::int32_t unit;
    std::uint32_t scheme;
} unitKinds[] = {
    {},  // kind 0
    {},  // kind 1
    {kMetre, kStandardUnits},
    {kFoot, kSurveyUnits},
    {kFoot, kStandardUnits},  // kinds 2 to 4
    {kYard, kStandardUnits},
    {kDegree, kStandardUnits},
    {kGrad, kStandardUnits},  // kinds 5 to 7
    {kInch, kStandardUnits},
    {kInch, kSurveyUnits},
    {kMillimetre, kStandardUnits},  // kinds 8 to 10
    {kCentimetre, kStandardUnits},
    {kDecimetre, kStandardUnits},
    {kKilometre, kStandardUnits},  // kinds 11 to 13
    {kMile, kStandardUnits},
    {kMile, kSurveyUnits},
    {kYard, kSurveyUnits},  // kinds 14 to 16
};

namespace {

struct WithoutCase {
    // This order also decides which codes are equal: "grid-m" finds GRID-M, and can't be added
    // beside it.
    bool operator()(const CString& a, const CString& b) const { return a.CompareNoCase(b) < 0; }
};
using Systems = std::map<CString, VyreCoordSysPtr, WithoutCase>;

}  // namespace

// Initially, there is a plain grid for each unit.
static Systems& systems() {
    // The map is filled on the first call, so it is ready even if another file adds a system while
    // static objects are still being initialized.
    static Systems all = [] {
        Systems grids;
        for (const auto& [code, unitKind] : std::initializer_list<std::pair<const char16_t*, int>>{{u"GRID-M", 2},
                                                                                                   {u"GRID-SFT", 3},
                                                                                                   {u"GRID-FT", 4},
                                                                                                   {u"GRID-YD", 5},
                                                                                                   {u"GRID-DEG", 6},
                                                                                                   {u"GRID-GRAD", 7},
                                                                                                   {u"GRID-IN", 8},
                                                                                                   {u"GRID-SIN", 9},
                                                                                                   {u"GRID-MM", 10},
                                                                                                   {u"GRID-CM", 11},
                                                                                                   {u"GRID-DM", 12},
                                                                                                   {u"GRID-KM", 13},
                                                                                                   {u"GRID-MI", 14},
                                                                                                   {u"GRID-SMI", 15},
                                                                                                   {u"GRID-SYD", 16}})
            grids.emplace(code, std::make_shared<VyreCoordSys>(code, unitKind));
        return grids;
    }();
    return all;
}

// An empty code and "." both stand for no coordinate system.
static bool meansNone(const CString& code) {
    return code.IsEmpty() || code == u".";
}

bool addCoordSys(const CString& code, int unitKind) {
    if (meansNone(code)) return false;
    // An existing system is never replaced: for a code that is already in the table, try_emplace
    // leaves the entry alone and the result is false.
    return systems().try_emplace(code, std::make_shared<VyreCoordSys>(code, unitKind)).second;
}

static VyreCoordSysPtr findCoordSys(const CString& code) {
    const auto found = systems().find(code);
    return found == systems().end() ? nullptr : found->second;
}

// Unlike getUnitCodes, this can't report failure: an unknown code or a kind without a unit gives
// the standard scheme. GRID-SFT has kind 3 and gives survey units, while a code that isn't in the
// table gives kind 0 and thus standard units.
std::uint32_t getCoordSysUnitClass(const CString& code) {
    const VyreCoordSysPtr system = findCoordSys(code);
    const int kind = system ? system->unitKind() : 0;
    // The table has 17 entries, so kinds 2 to 16 pass. The check is needed because addCoordSys
    // accepts any kind.
    const bool isKnown = kind > 1 && kind < std::ssize(unitKinds);
    return isKnown ? unitKinds[kind].scheme : std::uint32_t{kStandardUnits};
}

// --- the service ---

namespace {

class VyreCoordSysServiceImp final : public VyreCoordSysService, public VyreServiceImp {
public:
    void start() override;
    void stop() override;

    VyreCoordSysPtr getCoordSys(const CString& code) const override { return findCoordSys(code); }
    ErrorStatus getDrawingCoordSys(OxDbDatabase* drawing, VyreCoordSysPtr& system) const override;
    ErrorStatus getDrawingCoordSysCode(OxDbDatabase* drawing, CString& code) const override;
    ErrorStatus setDrawingCoordSysByName(OxDbDatabase* drawing, const CString& code) override;
    bool getUnitCodes(const VyreCoordSysPtr& system, std::int32_t& unit, std::uint32_t& scheme) const override;
    void ensureGeoData(OxDbObjectId& id, OxDbDatabase* drawing, bool create) override;
};

VyreServiceImpIniter initer(vyreMakeService<VyreCoordSysServiceImp>);

ServiceKey& key() {
    // Created on first use, so it doesn't depend on the order in which static objects are
    // initialized.
    static ServiceKey inSystemRegistry(u"VyreCoordSysService", ServiceKey::Place::SystemRegistry);
    return inSystemRegistry;
}

}  // namespace

VyreCoordSysService* getCoordSysService() {
    return key().find<VyreCoordSysService>();
}

// Register the service in two places: other modules look for it in the service dictionary, and this one in the system
// registry.
void VyreCoordSysServiceImp::start() {
    oxrxDynamicLinker()->registerService(key().text(), this);
    oxrxSysRegistry()->atPut(key().text(), this);
    addDependency();
}

void VyreCoordSysServiceImp::stop() {
    // The steps of start are undone in reverse order.
    removeDependency();
    oxrxSysRegistry()->remove(key().text());
    oxrxServiceDictionary()->remove(key().text());
}

// The result is null unless the status is eOk. A drawing can contain a code that isn't in the
// table, which gives eInvalidInput, whereas a drawing without a code gives eNullHandle.
ErrorStatus VyreCoordSysServiceImp::getDrawingCoordSys(OxDbDatabase* drawing, VyreCoordSysPtr& system) const {
    system.reset();
    CString code;
    if (const auto status = getDrawingCoordSysCode(drawing, code)) return status;
    system = findCoordSys(code);
    return system ? Quarn::eOk : Quarn::eInvalidInput;
}

ErrorStatus VyreCoordSysServiceImp::getDrawingCoordSysCode(OxDbDatabase* drawing, CString& code) const {
    // The code is set before the drawing is checked, so the caller never keeps an old code when
    // there is no drawing.
    code = drawing ? drawing->getMapCoordinateSystem() : CString();
    if (!drawing) return Quarn::eNoDatabase;
    return code.IsEmpty() ? Quarn::eNullHandle : Quarn::eOk;
}

ErrorStatus VyreCoordSysServiceImp::setDrawingCoordSysByName(OxDbDatabase* drawing, const CString& code) {
    if (!drawing) return Quarn::eNoDatabase;
    const VyreCoordSysPtr system = findCoordSys(code);
    // An unknown code is refused and the drawing stays as it was. Only a code that means none may
    // go on without a system, and it clears the drawing's setting.
    if (!system && !meansNone(code)) return Quarn::eInvalidInput;
    // The code comes from the system that was found, not from the argument, whose case may differ.
    return drawing->setMapCoordinateSystem(system ? system->getCode() : CString());
}

bool VyreCoordSysServiceImp::getUnitCodes(const VyreCoordSysPtr& system, std::int32_t& unit,
                                          std::uint32_t& scheme) const {
    const int kind = system ? system->unitKind() : 0;
    // On false, both results keep the caller's values. Kinds 0 and 1 have empty entries in the
    // table, so they are refused too.
    if (kind < 2 || kind >= std::ssize(unitKinds)) return false;
    unit = unitKinds[kind].unit;
    scheme = unitKinds[kind].scheme;
    return true;
}

void VyreCoordSysServiceImp::ensureGeoData(OxDbObjectId& id, OxDbDatabase* drawing, bool create) {
    // A status of zero means that the drawing already has geographic data and `id` is set, so
    // nothing is created.
    if (!oxdbGetGeoDataObjId(drawing, id) || !create || !drawing) return;
    NewObject made(std::make_unique<OxDbGeoData>());
    if (made->postToDb(drawing)) return;
    // The id is taken only after the object was added. If that fails, `id` stays as the lookup
    // left it.
    id = made->objectId();
    made.keep();
}
