#include "runtime/OxRxOverrule.h"

#include <algorithm>

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxRxOverrule)

static const HostClasses classes{{u"OxRxOverrule", u"OxRxObject"}};

bool OxRxOverrule::isOn_ = true;
int OxRxOverrule::inLists_ = 0;

bool OxRxOverrule::addOverrule(OxRxClass* objectClass, OxRxOverrule* overrule, bool atEnd) {
    if (!objectClass || !overrule) return false;
    std::vector<Registered<OxRxOverrule>>& list = objectClass->overrules;
    if (const auto present = std::ranges::find(list, overrule); present != list.end()) {
        // If a module freed its overrule without removing it, this may be a new object at the same address.
        *present = Registered(overrule);
        return false;
    }
    list.emplace(atEnd ? list.end() : list.begin(), overrule);
    ++inLists_;
    return true;
}

bool OxRxOverrule::removeOverrule(OxRxClass* objectClass, OxRxOverrule* overrule) {
    if (!objectClass || !std::erase(objectClass->overrules, overrule)) return false;
    --inLists_;
    return true;
}

std::vector<OxRxOverrule*> oxrxOverrulesOf(const OxRxObject& object, const OxRxOverrule* after) {
    std::vector<OxRxOverrule*> met;
    for (const OxRxClass* c = object.isA(); c; c = c->myParent())
        for (OxRxOverrule* overrule : c->overrules)
            if (std::ranges::find(met, overrule) == met.end()) met.push_back(overrule);
    if (after) {
        const auto at = std::ranges::find(met, after);
        met.erase(met.begin(), at == met.end() ? at : at + 1);
    }
    return met;
}
