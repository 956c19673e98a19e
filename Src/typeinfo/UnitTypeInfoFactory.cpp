/*
 * Creates the type info for a floating-point attribute from a numeric kind code, which is used as
 * an index into a table of makers.
 */
#include "typeinfo/UnitTypeInfoFactory.h"

#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/GradeTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/TypeInfoMaker.h"
#include "units/VyreLatLong.h"

namespace {

// The position of a row is its kind code, so inserting or reordering rows changes the meaning of
// codes that callers pass. Each class here must derive from VyreAttributeTypeInfoDouble, because
// createDoubleTypeInfo casts without a check.
constexpr TypeInfoMaker makers[] = {
    makeTypeInfo<VyreAttributeTypeInfoDouble, kAnyNumber>,
    makeTypeInfo<VyreAttributeTypeInfoNonNegativeDouble>,
    makeTypeInfo<VyreAttributeTypeInfoNonNegativeNonZeroDouble>,
    makeTypeInfo<VyreAttributeTypeInfoNonPositiveDouble>,
    makeTypeInfo<VyreAttributeTypeInfoNonPositiveNonZeroDouble>,
    makeTypeInfo<VyreAttributeTypeInfoNonZeroDouble>,
    makeTypeInfo<VyreAttributeTypeInfoStation>,
    makeTypeInfo<VyreAttributeTypeInfoDerivedStation>,
    makeTypeInfo<VyreAttributeTypeInfoGradeSlope, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoGrade, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoSlope, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoDirection>,
    makeTypeInfo<VyreAttributeTypeInfoLatLong, VyreLatLong::Latitude>,
    makeTypeInfo<VyreAttributeTypeInfoLatitude>,
    makeTypeInfo<VyreAttributeTypeInfoAngle, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoConvergenceAngle>,
    makeTypeInfo<VyreAttributeTypeInfoDistance, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoDimension, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoCoordinate, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoXYCoordinatePair, 0, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoArea, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoElevation, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoElevationPoint, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoPlotHeight, kPositive>,
    makeTypeInfo<VyreAttributeTypeInfoVolume, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoPercent, kWithinBounds>,
    makeTypeInfo<VyreAttributeTypeInfoAzimuth>,
};

}  // namespace

std::unique_ptr<VyreAttributeTypeInfoDouble> createDoubleTypeInfo(std::uint32_t kindCode) {
    // Code 6 gives a station. The table has 27 rows, so 27 and above fall back to row 0, the
    // double that accepts any number.
    const TypeInfoMaker make = makers[kindCode < std::size(makers) ? kindCode : 0];
    // The maker returns a pointer to the base class. Ownership passes straight from it to the new
    // pointer.
    return std::unique_ptr<VyreAttributeTypeInfoDouble>(static_cast<VyreAttributeTypeInfoDouble*>(make().release()));
}
