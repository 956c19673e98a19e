#include "frame/base/VyreBaseServices.h"

#include "frame/base/ServiceKey.h"

VYRE_DEFINE_CLASS(VyreBaseServices, OxRxService)

static ServiceKey key(u"VyreBaseServices");

const CString& VyreBaseServices::serviceName() {
    return key.text();
}

VyreBaseServices* getVyreBaseServices() {
    return key.find<VyreBaseServices>();
}
