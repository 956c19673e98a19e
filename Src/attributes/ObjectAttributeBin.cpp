#include "attributes/ObjectAttributeBin.h"

static VyreAttributeBinFinder attributeBinFinder = nullptr;

void setAttributeBinFinder(VyreAttributeBinFinder finder) {
    attributeBinFinder = finder;
}

IVyreAttributeBin* vyreGetAttributeBin(OxDbObject* object) {
    return object && attributeBinFinder ? attributeBinFinder(object) : nullptr;
}
const IVyreAttributeBin* vyreGetAttributeBin(const OxDbObject* object) {
    return vyreGetAttributeBin(const_cast<OxDbObject*>(object));
}
