#pragma once

// What the host knows about the running plot.
struct OxPlPlotInfo {
    int rotation = 0;  // rotation of the sheet, in quarter turns
};

// Returns null if no plot is running. Modules don't link to this function. They look it up in the host's core library,
// "oxcore.dll".
const OxPlPlotInfo* oxedGetRunningPlotInfo();
using OxedGetRunningPlotInfo = decltype(&oxedGetRunningPlotInfo);

// A plot that runs until the end of the scope.
class RunningPlotScope {
public:
    explicit RunningPlotScope(const OxPlPlotInfo& info);
    ~RunningPlotScope();
    RunningPlotScope(const RunningPlotScope&) = delete;
    RunningPlotScope& operator=(const RunningPlotScope&) = delete;

private:
    const OxPlPlotInfo info_;
    const OxPlPlotInfo* const outer_;
};
