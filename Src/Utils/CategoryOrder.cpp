#include "Utils/CategoryOrder.h"

#include <algorithm>
#include <span>

namespace {

struct Category {
    std::uint32_t id;
    std::uint8_t group;
};

// All categories that have a rank, in the order of their ranks.
constexpr Category ranked[] = {
    {3103, 0},       // Information
    {3073, 0},       // General
    {3161, 0},       // DegreeOfCurvature
    {3105, 0},       // Data
    {3074, 0},       // Geometry
    {3792, 0},       // Labeling
    {3376, 1},       // sampleLineSwathWidths
    {3377, 1},       // sampleLineSamplingIncrements
    {3378, 1},       // sampleLineAdditionalSampleControls
    {3379, 1},       // sampleLineMiscellaneous
    {3329, 1},       // gradingLayoutTools
    {3341, 1},       // gradingVolumeTools
    {3340, 1},       // gradingGroupCreation
    {3330, 1},       // gradingCreation
    {3335, 1},       // featureLineCreation
    {3342, 1},       // featureLineJoin
    {3343, 1},       // featureLineWeed
    {3344, 1},       // featureLineFitCurve
    {3331, 1},       // gradingCriteriaEditor
    {3332, 1},       // gradingElevEditor
    {3339, 1},       // gradingGroupProperties
    {3338, 1},       // gradingProperties
    {3283, 1},       // CovertFromPoly
    {3284, 1},       // AlignLayout
    {337, 1},        // CurveTessellationOption
    {338, 1},        // RegressionGraphOption
    {3313, 1},       // AlignmentTypeOptions
    {3839, 1},       // Mapcheck
    {3793, 0},       // Annotation
    {3159, 0},       // Time
    {528, 1},        // exportRondalDrawing
    {3748, 1},       // quantityTakeoffGenerateReport
    {3783, 1},       // quantityTakeoffDefineMaterials
    {3784, 1},       // quantityTakeoffComputationTakeoff
    {3785, 1},       // quantityTakeoffAssignPayItemToArea
    {3618, 1},       // parcelDefaultOptions
    {3619, 1},       // parcelSizing
    {3625, 1},       // parcelPreviewGraphics
    {3620, 1},       // parcelAutomaticLayout
    {3621, 1},       // parcelManualLayoutAndEdit
    {3616, 1},       // parcelConvertFromEntities
    {3617, 1},       // parcelCreateRow
    {3622, 1},       // parcelCreateRowParcelIntersection
    {3623, 1},       // parcelCreateRowAlignmentIntersection
    {3624, 1},       // parcelAnalysis
    {251679766, 1},  // without a name
    {3233, 1},       // CreatePoints
    {4209, 1},       // intersectionOptions
    {4210, 1},       // defaultOffsets
    {4211, 1},       // defaultCrossSlopes
    {4212, 1},       // curbReturnParams
    {4218, 1},       // wideningParams
    {4219, 1},       // secondaryRoadProfileRules
    {4215, 1},       // curbReturnProfileRules
    {4216, 1},       // corridorOptions
    {3730, 1},       // corridorCreation
    {3731, 1},       // viewSection
    {3732, 1},       // createProfileFromCorridor
    {3734, 1},       // featureLineExportOptions
    {3735, 1},       // gridSettings
    {3736, 1},       // gridTextSettings
    {3740, 1},       // corridorRegionMatchParams
    {3741, 1},       // sectionSlider
    {4367, 1},       // rehabParametersDefaults
    {3204, 1},       // WaterDropPath
    {3205, 1},       // WaterDropMarker
    {3286, 1},       // SurfaceCreation
    {3218, 1},       // CFDBVolumeSurfaceCreation
    {3206, 1},       // SurfaceBuildOptions
    {3207, 1},       // DefaultContourLabelLineLayer
    {3209, 1},       // AddContourLabeling
    {3210, 1},       // GoogleEarthOptions
    {3211, 1},       // SurfaceExportOptions
    {3212, 1},       // SurfaceImportOptions
    {3213, 1},       // SurfaceSimplifyOptions
    {3214, 1},       // SurfaceAddDataOptions
    {3219, 1},       // CFDBBoundedVolumeCreation
    {3217, 1},       // CFDBHighlightOptions
    {3220, 1},       // SurfaceMinimizeFlatAreaOptions
    {4064, 1},       // CatchmentArea
    {4065, 1},       // HydrologicalProperties
    {4067, 1},       // SheetFlow
    {4068, 1},       // ShallowConcFlow
    {4069, 1},       // ChannelFlow
    {5643, 1},       // without a name
    {34029609, 1},   // without a name
    {4225, 1},       // runDepthCheck
    {4226, 1},       // runDesignCheck
    {3104, 1},       // TableCreation
    {3303, 1},       // QuickProfile
    {3299, 1},       // SuperimposeProfile
    {3598, 1},       // multipleProfileViewCreation
    {4004, 1},       // viewFrameCreation
    {4005, 1},       // sheetCreation
    {4033, 1},       // multipleSectionViewCreation
    {3428, 1},       // sectionViewDraftingBuffer
    {4178, 1},       // dynamicOffsetAlignOptions
    {4194, 1},       // linearTransitionAroundCurves
    {4193, 1},       // wideningOptions
    {4197, 1},       // curbReturnOptions
    {4198, 1},       // connectedAlignmentConnectedParameters
    {4199, 1},       // connectedAlignmentCurveGroupParameters
    {4200, 1},       // connectedAlignmentProfileParameters
    {4201, 1},       // connectedAlignmentProfileCurveParameters
    {3716, 1},       // subassemblyCreateToolSettings
    {4179, 1},       // previewGraphicsOptions
    {3840, 1},       // InterferenceCriteria
    {3844, 1},       // DefaultLayoutCommand
    {316, 1},        // labelNewParts
    {4051, 1},       // projectionElevationOptions
    {4052, 1},       // projectionObjectSelectionOptions
    {4055, 1},       // crossingElevationOptions
    {4352, 1},       // pointCloudCreatePointCloud
    {4353, 1},       // pointCloudImportPointCloud
    {4354, 1},       // pointCloudDeletePointCloudPointsInside
    {4355, 1},       // pointCloudDeletePointCloudPointsOutside
    {4356, 1},       // pointCloudMaskPointCloudPointsInside
    {4357, 1},       // pointCloudMaskPointCloudPointsOutside
    {4358, 1},       // pointCloudCreateSurfaceFromPointCloud
    {4359, 1},       // pointCloudExportPointCloud
    {4364, 1},       // pointCloudAddPointsToSurface
    {4365, 1},       // pointCloudAddPoints
    {4385, 1},       // railLineOptions
    {4386, 1},       // railLineIntervalSettings
    {4387, 1},       // railLineToleranceSettings
    {4467, 1},       // turnoutDivertedProfileCreation
    {3392, 2},       // defaultStyles
    {3393, 2},       // defaultNameFormat
    {3749, 2},       // without a name
    {3737, 2},       // regionHighlightGraphics
    {3742, 2},       // featureLineConnectionOption
    {3743, 2},       // corridorBowtieOption
    {3, 2},          // labels
    {3208, 2},       // ContourLabelingDefaults
    {3215, 2},       // SurfaceDefaults
    {3216, 2},       // SurfaceLOD
    {291, 2},        // defaultRules
    {376, 2},        // pipeNetworkDefaults
    {401, 2},        // catalogParameterMapping
    {364, 2},        // importStormSewerDefaults
    {4074, 2},       // inletDefaults
    {4075, 2},       // gutterDetailDefaults
    {315, 2},        // defaultProfileLabelPlacement
    {327, 2},        // defaultSectionLabelPlacement
    {4227, 2},       // depthOfCover
    {4228, 2},       // defaultCatalogData
    {3298, 2},       // ProfileCreation
    {3333, 2},       // gradingGrade
    {3334, 2},       // gradingSlope
    {3234, 2},       // UpdatePoints
    {3235, 2},       // PointIdentity
    {3395, 2},       // defaultLayer
    {2, 1},          // parcels
    {37, 1},         // alignment
    {127, 1},        // featureLine
    {3301, 2},       // alignStationIndexes
    {3302, 2},       // SuperelevationOptions
    {3317, 2},       // CantOptions
    {3319, 2},       // RailAlignment
    {4195, 2},       // automaticWideningParams
    {3309, 2},       // CriteriaBasedDesignOptions
    {3320, 2},       // AnchorProfileOptions
    {4192, 2},       // highlightAlignRegionOptions
    {3314, 2},       // impliedPIOptions
    {3315, 2},       // constraintEditingOptions
    {4609, 2},       // without a name
    {3311, 2},       // without a name
    {81, 3},         // Label
    {3078, 3},       // Behavior
    {3114, 3},       // PlanReadability
    {125, 3},        // Components
    {3077, 3},       // Leader
    {3713, 2},       // subassemblyNameTemplates
    {3597, 2},       // profileViewCreation
    {3599, 2},       // splitProfileViewOptions
    {3602, 2},       // superelevationViewCreation
    {4032, 2},       // sectionViewCreation
    {3764, 2},       // multiLineProfileViewOptions
    {4050, 2},       // projectionLabelsDefaultPlacement
    {4054, 2},       // crossingOptions
    {4384, 2},       // platformEdgeOptions
    {3080, 1},       // Defaults
    {3152, 0},       // Unitless
    {3137, 0},       // Linear
    {3139, 0},       // Distance
    {3156, 0},       // Dimension
    {3138, 0},       // Coordinate
    {3153, 0},       // GridCoordinate
    {3140, 0},       // Elevation
    {3141, 0},       // Area
    {3142, 0},       // Volume
    {3158, 0},       // Speed
    {3143, 0},       // Angle
    {2053, 0},       // Direction
    {3145, 0},       // LatLong
    {3146, 0},       // Grade
    {3147, 0},       // Slope
    {3157, 0},       // GradeSlope
    {3148, 0},       // Station
    {3149, 0},       // Velocity
    {3150, 0},       // Acceleration
    {3155, 0},       // Flow
    {3160, 0},       // Pressure
    {3154, 0},       // without a name
    {3394, 0},       // transparentCmds
    {3115, 3},       // referencedTextObjects
    {3116, 3},       // anchorFeature
};

constexpr Category unranked[] = {
    {4213, 1},  // wideningParamsAtIncomingLane
    {4214, 1},  // wideningParamsAtOutgoingLane
};

class CategoryOrderTable : public VyreULHashTable {
public:
    CategoryOrderTable() {
        std::uintptr_t rank = 0;
        for (const Category& category : ranked) add(category.id, reinterpret_cast<void*>(++rank));
    }
};

}  // namespace

VyreULHashTable& getCategoryOrderTable() {
    static CategoryOrderTable table;
    return table;
}

std::uint32_t getCategoryRank(std::uint32_t category) {
    return static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(getCategoryOrderTable().get(category)));
}

std::uint32_t getCategoryGroup(std::uint32_t category) {
    constexpr std::uint32_t unclassified = 3;
    for (const auto& categories : {std::span<const Category>(ranked), std::span<const Category>(unranked)})
        if (const auto found = std::ranges::find(categories, category, &Category::id); found != categories.end())
            return found->group;
    return unclassified;
}
