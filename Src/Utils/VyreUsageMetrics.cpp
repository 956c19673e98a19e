#include "Utils/VyreUsageMetrics.h"

#include <algorithm>
#include <stdexcept>

#include "framework/KivStreams.h"

namespace {

// How a counter is reported: unchanged, divided by 1000 as an integer, or converted to seconds.
enum class Form { Whole, Thousands, Milliseconds, Microseconds };

constexpr struct {
    std::int32_t counter;
    Form form;
    const char16_t* name;
} metrics[] = {
    {0, Form::Whole, u"Corridor_ApplyToStationCount"},
    {1, Form::Thousands, u"Corridor_BuildTime"},
    {2, Form::Thousands, u"Corridor_RegenTime_2D"},
    {3, Form::Thousands, u"Corridor_RegenTime_3D"},
    {4, Form::Whole, u"CorridorSection_TotalCount"},
    {5, Form::Whole, u"CorridorSection_TotalCount_SolidModel"},
    {6, Form::Milliseconds, u"CorridorSection_TotalTime"},
    {7, Form::Milliseconds, u"CorridorSection_TotalTime_SolidModel"},
    {8, Form::Whole, u"CorridorSection_SolidModel_CacheMiss"},
    {9, Form::Whole, u"CorridorSection_SolidModel_CacheHit"},
    {10, Form::Milliseconds, u"CorridorSection_SolidModel_SavedTime"},
    {11, Form::Whole, u"CorridorRebuild_TempAlignment_CacheMiss"},
    {12, Form::Whole, u"CorridorRebuild_TempAlignment_CacheHit"},
    {13, Form::Milliseconds, u"CorridorRebuild_TempAlignment_SavedTime"},
    {14, Form::Whole, u"CorridorRebuild_ExtentIntersectTarget_SavedTime"},
    {15, Form::Whole, u"CorridorOutOfDate_ByAssembly"},
    {16, Form::Whole, u"CorridorOutOfDate_ByAlignmentTarget"},
    {17, Form::Whole, u"CorridorOutOfDate_ByProfileTarget"},
    {18, Form::Whole, u"CorridorOutOfDate_ByElevationTarget"},
    {19, Form::Whole, u"CorridorOutOfDate_ByOffsetTarget"},
    {20, Form::Whole, u"CorridorOutOfDate_BySurfaceTarget"},
    {21, Form::Whole, u"CorridorOutOfDate_ByBaselineFeatureline"},
    {22, Form::Whole, u"CorridorOutOfDate_ByBaselineAlignment"},
    {23, Form::Whole, u"CorridorOutOfDate_ByBaselineProfile"},
    {24, Form::Whole, u"CorridorOutOfDate_ByOffsetBaselineFeatureline"},
    {25, Form::Whole, u"CorridorOutOfDate_ByOffsetBaselineAlignment"},
    {26, Form::Whole, u"CorridorOutOfDate_ByOffsetBaselineProfile"},
    {29, Form::Whole, u"CorridorBaselineCheck_FingerprintChanged"},
    {30, Form::Whole, u"CorridorBaselineCheck_FingerprintUnchanged"},
    {31, Form::Whole, u"CorridorBaselineCheck_ChangeInfoChanged"},
    {32, Form::Whole, u"CorridorBaselineCheck_ChangeInfoUnchanged"},
    {33, Form::Whole, u"CorridorSurface_Fingerprint_ChangedCount"},
    {34, Form::Whole, u"CorridorSurface_Fingerprint_UnchangedCount"},
    {27, Form::Whole, u"CorridorOutofDate_FingerprintChangedCount_BaselineNotFullUpdateNeeded"},
    {28, Form::Whole, u"CorridorOutofDate_FingerprintUnchangedCount_BaselineNotFullUpdateNeeded"},
    {35, Form::Microseconds, u"Label_RegenTime"},
    {36, Form::Whole, u"Label_TotalCount"},
    {37, Form::Whole, u"Label_GeneralCount"},
    {38, Form::Whole, u"Label_SurfaceCount"},
    {39, Form::Whole, u"Label_AlignmentCount"},
    {40, Form::Whole, u"Label_ProfileCount"},
    {41, Form::Whole, u"Label_ProfileViewCount"},
    {42, Form::Whole, u"Label_SectionViewCount"},
    {43, Form::Whole, u"Label_SectionCount"},
    {44, Form::Whole, u"Label_PipeCount"},
    {45, Form::Whole, u"Label_ProjectionCount"},
    {46, Form::Whole, u"Label_CogoPointCount"},
    {47, Form::Whole, u"Label_SubassemblyCount"},
    {48, Form::Whole, u"Labels_TurnOn"},
    {49, Form::Whole, u"Labels_TurnOff"},
    {50, Form::Whole, u"LabelOptimize_TurnOn"},
    {51, Form::Whole, u"LabelOptimize_TurnOff"},
    {52, Form::Whole, u"GravityNetwork_Section_PartDelete_SampledCount"},
    {53, Form::Whole, u"GravityNetwork_Section_PartDelete_SkipCount"},
    {54, Form::Whole, u"GravityNetwork_Section_PartEdit_SampledCount"},
    {55, Form::Whole, u"GravityNetwork_Section_PartEdit_SkipCount"},
    {56, Form::Whole, u"PressureNetwork_Section_PartDelete_SampledCount"},
    {57, Form::Whole, u"PressureNetwork_Section_PartDelete_SkipCount"},
    {58, Form::Whole, u"PressureNetwork_Section_PartEdit_SampledCount"},
    {59, Form::Whole, u"PressureNetwork_Section_PartEdit_SkipCount"},
    {60, Form::Whole, u"Subassembly_ContentDirCount"},
    {61, Form::Whole, u"Subassembly_VantoroDocsCount"},
    {62, Form::Whole, u"Subassembly_StovraCount"},
    {63, Form::Whole, u"Subassembly_UserProfileCount"},
    {64, Form::Whole, u"Subassembly_DrawingDirCount"},
    {65, Form::Whole, u"Subassembly_UNCCount"},
    {66, Form::Whole, u"Subassembly_OthersCount"},
};

VyreUsageMetrics::Value valueOf(std::int64_t counted, Form form) {
    switch (form) {
        case Form::Thousands:
            return counted / 1000;
        case Form::Milliseconds:
            return static_cast<double>(counted) * 0.001;
        case Form::Microseconds:
            return static_cast<double>(counted) * 0.000001;
        default:
            return counted;
    }
}

}  // namespace

VyreUsageMetrics& VyreUsageMetrics::getUsageMetrics() {
    static VyreUsageMetrics metrics;
    return metrics;
}

std::int64_t VyreUsageMetrics::counterValue(std::int32_t counter) const {
    if (counter < 0 || counter >= static_cast<std::int32_t>(counters_.size()))
        throw std::out_of_range("invalid vector subscript");
    return counters_[counter];
}

bool VyreUsageMetrics::hasUsage() const {
    return std::ranges::any_of(counters_, [](std::int64_t counted) { return counted > 0; });
}

void VyreUsageMetrics::reportUsageMetrics(const std::function<void(const std::u16string&, const Value&)>& report) {
    for (const auto& [counter, form, name] : metrics) report(name, valueOf(counters_[counter], form));
    counters_.fill(0);
}

static std::optional<std::int32_t> counterFor(const KivStreamQuarn* stream, std::int32_t planCounter,
                                              std::int32_t otherCounter) {
    // Only the framework's own stream class draws on the screen. Classes derived from it are used for other purposes.
    if (!VyreUsageMetrics::getUsageMetrics().isActive() || !stream || stream->isA() != KivStreamOxGi::desc()) return {};
    constexpr int displays[] = {OxGi::kStandardDisplay, 4};
    if (!std::ranges::count(displays, stream->regenType()) || stream->isDragging()) return {};
    return stream->viewDirection().isParallelTo(OxGeVector3d::kZAxis) ? planCounter : otherCounter;
}

VyreMetricsDrawTimer::VyreMetricsDrawTimer(const KivStreamQuarn* stream, std::int32_t planCounter,
                                           std::int32_t otherCounter, bool fine)
    : VyreMetricsTimer(counterFor(stream, planCounter, otherCounter), fine) {}
