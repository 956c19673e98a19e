#include "typeinfo/UnitTypeInfoFactory.h"

#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/GradeTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "units/VyreLatLong.h"

namespace {

template <class Info, auto... arguments>
std::unique_ptr<VyreAttributeTypeInfoDouble> make() {
    return std::make_unique<Info>(arguments...);
}

constexpr std::unique_ptr<VyreAttributeTypeInfoDouble> (*makers[])() = {
    make<VyreAttributeTypeInfoDouble, kAnyNumber>,
    make<VyreAttributeTypeInfoNonNegativeDouble, kNotNegative>,
    make<VyreAttributeTypeInfoNonNegativeNonZeroDouble, kPositive>,
    make<VyreAttributeTypeInfoNonPositiveDouble, kNotPositive>,
    make<VyreAttributeTypeInfoNonPositiveNonZeroDouble, kNegative>,
    make<VyreAttributeTypeInfoNonZeroDouble, kNotZero>,
    make<VyreAttributeTypeInfoStation>,
    make<VyreAttributeTypeInfoDerivedStation>,
    make<VyreAttributeTypeInfoGradeSlope, kWithinBounds>,
    make<VyreAttributeTypeInfoGrade, kWithinBounds>,
    make<VyreAttributeTypeInfoSlope, kWithinBounds>,
    make<VyreAttributeTypeInfoDirection>,
    make<VyreAttributeTypeInfoLatLong, VyreLatLong::Latitude>,
    make<VyreAttributeTypeInfoLatitude>,
    make<VyreAttributeTypeInfoAngle, kWithinBounds>,
    make<VyreAttributeTypeInfoConvergenceAngle>,
    make<VyreAttributeTypeInfoDistance, kWithinBounds>,
    make<VyreAttributeTypeInfoDimension, kWithinBounds>,
    make<VyreAttributeTypeInfoCoordinate, kWithinBounds>,
    make<VyreAttributeTypeInfoXYCoordinatePair, 0, kWithinBounds>,
    make<VyreAttributeTypeInfoArea, kWithinBounds>,
    make<VyreAttributeTypeInfoElevation, kWithinBounds>,
    make<VyreAttributeTypeInfoElevationPoint, kWithinBounds>,
    make<VyreAttributeTypeInfoPlotHeight, kPositive>,
    make<VyreAttributeTypeInfoVolume, kWithinBounds>,
    make<VyreAttributeTypeInfoPercent, kWithinBounds>,
    make<VyreAttributeTypeInfoAzimuth>,
};

}  // namespace

std::unique_ptr<VyreAttributeTypeInfoDouble> createDoubleTypeInfo(std::uint32_t kindCode) {
    return makers[kindCode < std::size(makers) ? kindCode : 0]();
}
