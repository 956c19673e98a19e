#include "references/VyreObjReferencesImp.h"

#include "database/OxDbObject.h"

VyreObjReferencesImp VyreObjReferencesImp::create(OxDbObjectId object) {
    VyreObjReferencesImp references;
    references.fill(object);
    return references;
}

Quarn::ErrorStatus VyreObjReferencesImp::fill(OxDbObjectId id) {
    clear();
    const SmartObject<OxDbObject> object(id);
    if (!object) return object.status();
    return isProxyClass(id.objectClass()) ? Quarn::eNotAllowedForThisProxy : object->dwgOutFields(this);
}
