/*
 * Lets code ask any object for its attributes, tree interface or display name without knowing its
 * class. The free functions look up the protocol object registered for the object's class and pass
 * the object on to it. If the object is null or nothing is registered, they return null or false.
 * The functions of the base class give default answers, drawn from what the object itself
 * implements.
 */
#include "settings/base/VyreBaseProtocols.h"

#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "dbobject/base/VyreDbObject.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "settings/base/VyreITreeoidObject.h"

VYRE_DEFINE_CLASS(VyreBaseProtocols, OxRxObject)
VYRE_DEFINE_CLASS(VyreBaseProtocolsOxRxObject, VyreBaseProtocols)
VYRE_DEFINE_CLASS(VyreBaseProtocolsVyreDbObject, VyreBaseProtocolsOxRxObject)
VYRE_DEFINE_CLASS(VyreBaseProtocolsOxDbCurve, VyreBaseProtocolsOxRxObject)
VYRE_DEFINE_CLASS(VyreBaseProtocolsOxDbLine, VyreBaseProtocolsOxDbCurve)

template <class Implementation, class Host>
using Extension = VyreProtocolExtensionManagerT<VyreBaseProtocols, Implementation, Host>;
static Extension<VyreBaseProtocolsOxRxObject, OxRxObject> ofObjects(vyreResourceModule);
static Extension<VyreBaseProtocolsVyreDbObject, VyreDbObject> ofDatabaseObjects(vyreResourceModule);

// Returns the functions that a module has registered for the object's class, or null if there are none. Modules
// register them as objects derived from VyreBaseProtocols, so the cast is safe.
static inline VyreBaseProtocols* protocolsOf(const OxRxObject* object) {
    return object ? static_cast<VyreBaseProtocols*>(object->queryX(VyreBaseProtocols::desc())) : nullptr;
}

VyreBaseProtocols* VyreBaseProtocols::of(const OxRxObject* object) {
    return protocolsOf(object);
}

// Returns the object's own id if it can't be opened or names no other display context, so callers
// can use the result without a check for a missing context.
OxDbObjectId VyreBaseProtocols::formatSettingsOf(OxDbObjectId object) {
    const SmartObject<OxDbObject> open(object);
    VyreBaseProtocols* const protocols = of(open.get());
    const OxDbObjectId settings = protocols ? protocols->getDisplayContextId(open.get()) : OxDbObjectId();
    return settings.isNull() ? object : settings;
}

IVyreAttributeBin* vyreGetAttributeBin(OxDbObject* object) {
    VyreBaseProtocols* const protocols = protocolsOf(object);
    return protocols ? protocols->getAttributeBin(object) : nullptr;
}
const IVyreAttributeBin* vyreGetAttributeBin(const OxDbObject* object) {
    // Casts away const only to share the lookup. The result is const again, so callers can't
    // change attributes through it.
    return vyreGetAttributeBin(const_cast<OxDbObject*>(object));
}

bool vyreGetDisplayName(OxDbObject* object, CString& name) {
    VyreBaseProtocols* const protocols = protocolsOf(object);
    return protocols && protocols->getDisplayName(object, name);
}

IVyreAttributeBin* VyreBaseProtocols::getAttributeBin(OxRxObject* object) {
    // A dynamic_cast is needed because not every object is a bin. Null and objects of other
    // classes give null.
    return dynamic_cast<VyreAttributeBin*>(object);
}

VyreITreeoidObject* VyreBaseProtocols::getTreeoidObject(OxRxObject* object) {
    return dynamic_cast<VyreITreeoidObject*>(object);
}

// Takes the name from the object's name attribute, formatted with the settings of its display
// context. Returns false and leaves `name` unchanged if the object has no attributes or no such
// value.
bool VyreBaseProtocols::getDisplayName(OxRxObject* object, CString& name) {
    VyreAttribute attribute(kGeneralName);
    const IVyreAttributeBin* const attributes = getAttributeBin(object);
    if (!attributes || !attributes->getAttribute(attribute)) return false;
    attribute.formatValue(name, getDisplayContextId(object));
    return true;
}
