/*
 * Holds the stages that are on in a set that starts empty, so a stage is off until `set` adds it.
 */
#include "utilities/VyreToggle.h"

#include <set>

namespace {
std::set<VyreFeatureToggles::AFEvaluation> evaluationStages;
}

bool VyreFeatureToggles::isOn(AFEvaluation stage) {
    return evaluationStages.contains(stage);
}

void VyreFeatureToggles::set(AFEvaluation stage, bool on) {
    if (on)
        evaluationStages.insert(stage);
    else
        evaluationStages.erase(stage);
}
