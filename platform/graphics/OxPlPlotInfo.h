#pragma once

// What the host knows of the plot that is running.
struct OxPlPlotInfo {
    int rotation = 0;  // of the sheet, in quarter turns
};

// Null while nothing is plotted. Modules don't link to it: they look it up in the host's core library, "oxcore.dll".
const OxPlPlotInfo* oxedGetRunningPlotInfo();
using OxedGetRunningPlotInfo = decltype(&oxedGetRunningPlotInfo);

// A plot that runs while the scope lasts.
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
