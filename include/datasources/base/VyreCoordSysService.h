#pragma once

#include <memory>

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxService.h"

class OxDbDatabase;
class OxDbObjectId;

// The coordinate systems that drawings lie in: each is known by a code, whose case doesn't matter.
//
// A drawing keeps the code of its system. Where exactly it lies there, its geographic data say (OxDbGeoData).

class VyreICoordSys {
public:
    virtual ~VyreICoordSys() = default;
    virtual const CString& getCode() const = 0;
};

// It never changes, so everybody may share it.
class VyreCoordSys final : public VyreICoordSys {
public:
    VyreCoordSys(const CString& code, int unitKind) : code_(code), unitKind_(unitKind) {}

    const CString& getCode() const override { return code_; }
    // 2 to 16: see the table in VyreCoordSysServiceImp.cpp.
    int unitKind() const { return unitKind_; }

private:
    const CString code_;
    const int unitKind_;
};
using VyreCoordSysPtr = std::shared_ptr<const VyreCoordSys>;

// Drawings that are null answer `eNoDatabase`.
class VyreCoordSysService : public OxRxService {
    VYRE_DECLARE_CLASS(VyreCoordSysService);

    // Null for a code that nobody knows, for none, and for ".", which stands for none.
    virtual VyreCoordSysPtr getCoordSys(const CString& code) const = 0;
    // `eNullHandle` (11), and no system or code, for a drawing that lies in none. `eInvalidInput` for a system that
    // nobody knows here: there is only its code.
    virtual Quarn::ErrorStatus getDrawingCoordSys(OxDbDatabase* drawing, VyreCoordSysPtr& system) const = 0;
    virtual Quarn::ErrorStatus getDrawingCoordSysCode(OxDbDatabase* drawing, CString& code) const = 0;
    // The empty code takes the drawing out of its system. `eInvalidInput`, and nothing changes, for an unknown one.
    virtual Quarn::ErrorStatus setDrawingCoordSysByName(OxDbDatabase* drawing, const CString& code) = 0;
    // False, and the outputs stay, without a system and for a unit that has no code.
    virtual bool getUnitCodes(const VyreCoordSysPtr& system, std::int32_t& unit, std::uint32_t& scheme) const = 0;
    // The drawing's geographic data, made when they are missing and asked for. The null id where there are none.
    virtual void ensureGeoData(OxDbObjectId& id, OxDbDatabase* drawing, bool create) = 0;
};

// Null while the module isn't running.
VyreCoordSysService* getCoordSysService();

// For modules that bring systems of their own. Without them there is a plain grid for each unit: "GRID-M", "GRID-FT", …
// False when the code is taken or stands for none.
bool addCoordSys(const CString& code, int unitKind);
// How the system counts feet, miles and the like (VyreUnitConverter.h); the standard way for codes that nobody knows.
std::uint32_t getCoordSysUnitClass(const CString& code);
