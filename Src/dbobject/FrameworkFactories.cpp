#include "dbobject/FrameworkFactories.h"

#include <new>

#include "database/GuardedCall.h"
#include "framework/KivDbEntityProxy.h"
#include "framework/KivStandIns.h"

KivStandInA* createStandInA5(std::int64_t argument) {
    return new (std::nothrow) KivStandInA{{argument, 5, false, true}};
}
KivStandInA* createStandInA4(std::int64_t argument) {
    return new (std::nothrow) KivStandInA{{argument, 4, true, false}};
}
KivStandInB* createStandInB5(std::int64_t argument) {
    return new (std::nothrow) KivStandInB{{argument, 5, false, true}};
}
KivStandInB* createStandInB4(std::int64_t argument) {
    return new (std::nothrow) KivStandInB{{argument, 4, true, false}};
}

void createEntityProxy(KivDbEntityProxy*& proxy, const OxDbEntity* entity) {
    proxy = nullptr;
    quietly([&] { proxy = new KivDbEntityProxy; });  // the constructor may throw too, not only `new`
    if (proxy && entity) proxy->setEntityId(entity->objectId());
}
