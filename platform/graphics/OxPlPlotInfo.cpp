/*
 * Running plots nest: each scope publishes its own copy of the info and puts the outer one back
 * when it ends.
 */
#include "graphics/OxPlPlotInfo.h"

#include <utility>

static const OxPlPlotInfo* running = nullptr;

const OxPlPlotInfo* oxedGetRunningPlotInfo() {
    return running;
}

RunningPlotScope::RunningPlotScope(const OxPlPlotInfo& info) : info_(info), outer_(std::exchange(running, &info_)) {}

RunningPlotScope::~RunningPlotScope() {
    running = outer_;
}
