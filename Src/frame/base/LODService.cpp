#include "frame/base/LODService.h"

#include "frame/base/ServiceKey.h"

VyreLODService* getLODService() {
    static ServiceKey key(u"VyreLODService", ServiceKey::Place::SystemRegistry);
    return key.find<VyreLODService>();
}
