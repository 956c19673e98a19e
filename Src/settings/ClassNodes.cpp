#include "settings/ClassNodes.h"

#include <utility>

static VyreClassNodeFinder classNodeFinder = nullptr;

VyreClassNodeFinder setClassNodeFinder(VyreClassNodeFinder finder) {
    return std::exchange(classNodeFinder, finder);
}

OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) {
    return drawing && oxClass && classNodeFinder ? classNodeFinder(drawing, oxClass, create) : OxDbObjectId();
}
