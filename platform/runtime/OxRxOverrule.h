#pragma once

#include "runtime/OxRxClass.h"

// Changes from outside what objects of a class do.
//
// An object meets the overrules of its own class, then those of each parent, in list order, each once. The kinds of
// overrules derive from this one; their operations pass on to the next applicable overrule and at the end to the
// object's own operation:
//
//     if (auto* next = nextOverrule<OxDbObjectOverrule>(*object, this)) return next->erase(object, erasing);
//     return object->subErase(erasing);
class OxRxOverrule : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxOverrule);

    virtual bool isApplicable(const OxRxObject* object) const = 0;

    // Safe at any time. Removing what isn't there does nothing. False where nothing was changed.
    static bool addOverrule(OxRxClass* objectClass, OxRxOverrule* overrule, bool atEnd = true);
    static bool removeOverrule(OxRxClass* objectClass, OxRxOverrule* overrule);

    // The switch for all of them.
    static void setIsOverruling(bool on) { isOn_ = on; }

    // Whether it is worth while to look for any.
    static bool areThereAny() { return isOn_ && inLists_ > 0; }

private:
    static bool isOn_;
    static int inLists_;
};

// Those that the object meets behind `after`, or all for null.
std::vector<OxRxOverrule*> oxrxOverrulesOf(const OxRxObject& object, const OxRxOverrule* after = nullptr);

template <class Kind>
[[gnu::noinline]] Kind* findOverrule(const OxRxObject& object, const OxRxOverrule* after) {
    for (OxRxOverrule* overrule : oxrxOverrulesOf(object, after))
        if (auto* found = dynamic_cast<Kind*>(overrule); found && found->isApplicable(&object)) return found;
    return nullptr;
}

// The next applicable overrule of a kind, or null. Mostly there are none at all, which costs one test.
template <class Kind>
Kind* nextOverrule(const OxRxObject& object, const OxRxOverrule* after = nullptr) {
    return OxRxOverrule::areThereAny() ? findOverrule<Kind>(object, after) : nullptr;
}
