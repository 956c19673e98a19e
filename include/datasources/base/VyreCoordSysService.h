#pragma once

#include <memory>

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxService.h"

class OxDbDatabase;
class OxDbObjectId;

// Coordinate systems of drawings. A coordinate system is identified by a code, whose case is ignored.
//
// A drawing stores only the code of its coordinate system. Its geographic data (OxDbGeoData) define where the drawing
// is located in that system.

class VyreICoordSys {
public:
    virtual ~VyreICoordSys() = default;
    virtual const CString& getCode() const = 0;
};

// Coordinate systems never change, so they can be shared.
class VyreCoordSys final : public VyreICoordSys {
public:
    VyreCoordSys(const CString& code, int unitKind) : code_(code), unitKind_(unitKind) {}

    const CString& getCode() const override { return code_; }
    // A number from 2 to 16, which determines the unit. See the table in VyreCoordSysServiceImp.cpp.
    int unitKind() const { return unitKind_; }

private:
    const CString code_;
    const int unitKind_;
};
using VyreCoordSysPtr = std::shared_ptr<const VyreCoordSys>;

// All functions that return a status fail with `eNoDatabase` if the drawing is null.
class VyreCoordSysService : public OxRxService {
    VYRE_DECLARE_CLASS(VyreCoordSysService);

    // Returns null if the code is unknown or empty. The code "." also stands for no coordinate system.
    virtual VyreCoordSysPtr getCoordSys(const CString& code) const = 0;
    // Fail with `eNullHandle` if the drawing has no coordinate system. If its coordinate system is unknown, the first
    // function fails with `eInvalidInput`, but the second one returns the code.
    virtual Quarn::ErrorStatus getDrawingCoordSys(OxDbDatabase* drawing, VyreCoordSysPtr& system) const = 0;
    virtual Quarn::ErrorStatus getDrawingCoordSysCode(OxDbDatabase* drawing, CString& code) const = 0;
    // If the code is empty, removes the coordinate system from the drawing. Fails with `eInvalidInput` and changes
    // nothing if the code is unknown.
    virtual Quarn::ErrorStatus setDrawingCoordSysByName(OxDbDatabase* drawing, const CString& code) = 0;
    // Returns false and leaves the output arguments unchanged if `system` is null or its unit has no code.
    virtual bool getUnitCodes(const VyreCoordSysPtr& system, std::int32_t& unit, std::uint32_t& scheme) const = 0;
    // Returns the drawing's geographic data. If it is missing, creates it if `create` is set, or else returns the null
    // id.
    virtual void ensureGeoData(OxDbObjectId& id, OxDbDatabase* drawing, bool create) = 0;
};

// Returns null while the module isn't running.
VyreCoordSysService* getCoordSysService();

// Adds a coordinate system, for modules that define their own. Initially, there is only a plain grid for each unit:
// "GRID-M", "GRID-FT", … Returns false if the code already exists or stands for no coordinate system.
bool addCoordSys(const CString& code, int unitKind);
// Returns which definition of feet, miles and similar units the coordinate system uses (see VyreUnitConverter.h). If
// the code is unknown, returns the standard one.
std::uint32_t getCoordSysUnitClass(const CString& code);
