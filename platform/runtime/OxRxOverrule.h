#pragma once

#include "runtime/OxRxClass.h"

// Changes how objects of a class behave, without changing the class.
//
// For each object, the overrules of its own class are called first, then those of each parent class, in the order of
// their lists. Each is called only once. Each kind of overrule is a class derived from this one. Its functions call the
// next applicable overrule, and finally the object's own function:
//
//     if (auto* next = nextOverrule<OxDbObjectOverrule>(*object, this)) return next->erase(object, erasing);
//     return object->subErase(erasing);
class OxRxOverrule : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxOverrule);

    virtual bool isApplicable(const OxRxObject* object) const = 0;

    // Register or unregister an overrule. Can be called at any time. Return false if nothing was changed.
    static bool addOverrule(OxRxClass* objectClass, OxRxOverrule* overrule, bool atEnd = true);
    static bool removeOverrule(OxRxClass* objectClass, OxRxOverrule* overrule);

    // Switches all overrules on or off.
    static void setIsOverruling(bool on) { isOn_ = on; }

    // Returns false if it isn't necessary to look for overrules.
    static bool areThereAny() { return isOn_ && inLists_ > 0; }

private:
    static bool isOn_;
    static int inLists_;
};

// Returns the overrules that are called for the object after `after`, or all if `after` is null.
std::vector<OxRxOverrule*> oxrxOverrulesOf(const OxRxObject& object, const OxRxOverrule* after = nullptr);

template <class Kind>
[[gnu::noinline]] Kind* findOverrule(const OxRxObject& object, const OxRxOverrule* after) {
    for (OxRxOverrule* overrule : oxrxOverrulesOf(object, after))
        if (auto* found = dynamic_cast<Kind*>(overrule); found && found->isApplicable(&object)) return found;
    return nullptr;
}

// Returns the next applicable overrule of a kind, or null. Usually there are no overrules at all, and then this only
// takes a single check.
template <class Kind>
Kind* nextOverrule(const OxRxObject& object, const OxRxOverrule* after = nullptr) {
    return OxRxOverrule::areThereAny() ? findOverrule<Kind>(object, after) : nullptr;
}
