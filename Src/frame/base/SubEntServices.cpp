#include "frame/base/SubEntServices.h"

#include "frame/base/ServiceKey.h"

VyreSubEntServices* getSubEntServices() {
    static ServiceKey key(u"VyreSubEntServices", ServiceKey::Place::SystemRegistry);
    return key.find<VyreSubEntServices>();
}

bool isSubEntityServiceTrue(OxDbObjectId object) {
    VyreSubEntServices* services = getSubEntServices();
    return !services || services->isServed(object);
}
