/*
 * Looks up an object's attribute bin through one replaceable function, giving null without an
 * object or function.
 */
#include "attributes/ObjectAttributeBin.h"

#include <utility>

static VyreAttributeBinFinder attributeBinFinder = nullptr;

// Returns the previous finder, so that a caller can put it back.
VyreAttributeBinFinder setAttributeBinFinder(VyreAttributeBinFinder finder) {
    return std::exchange(attributeBinFinder, finder);
}

IVyreAttributeBin* vyreGetAttributeBin(OxDbObject* object) {
    return object && attributeBinFinder ? attributeBinFinder(object) : nullptr;
}
const IVyreAttributeBin* vyreGetAttributeBin(const OxDbObject* object) {
    return vyreGetAttributeBin(const_cast<OxDbObject*>(object));
}
