#include "database/OxDbObjectOverrule.h"

#include "database/OxDbObject.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbObjectOverrule)

static const HostClasses classes{{u"OxDbObjectOverrule", u"OxRxOverrule"}};

Quarn::ErrorStatus OxDbObjectOverrule::open(OxDbObject* object, OxDb::OpenMode mode) {
    auto* next = nextOverrule<OxDbObjectOverrule>(*object, this);
    return next ? next->open(object, mode) : object->subOpen(mode);
}

Quarn::ErrorStatus OxDbObjectOverrule::close(OxDbObject* object) {
    auto* next = nextOverrule<OxDbObjectOverrule>(*object, this);
    return next ? next->close(object) : object->subClose();
}

Quarn::ErrorStatus OxDbObjectOverrule::erase(OxDbObject* object, bool erasing) {
    auto* next = nextOverrule<OxDbObjectOverrule>(*object, this);
    return next ? next->erase(object, erasing) : object->subErase(erasing);
}

Quarn::ErrorStatus OxDbObjectOverrule::deepClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone,
                                                 OxDbIdMapping& map, bool isPrimary) {
    auto* next = nextOverrule<OxDbObjectOverrule>(*object, this);
    return next ? next->deepClone(object, owner, clone, map, isPrimary)
                : object->subDeepClone(owner, clone, map, isPrimary);
}

Quarn::ErrorStatus OxDbObjectOverrule::wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone,
                                                   OxDbIdMapping& map, bool isPrimary) {
    auto* next = nextOverrule<OxDbObjectOverrule>(*object, this);
    return next ? next->wblockClone(object, owner, clone, map, isPrimary)
                : object->subWblockClone(owner, clone, map, isPrimary);
}
