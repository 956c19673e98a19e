#include "assoc/VyreDbAssocDependency.h"

#include "Utils/ModuleText.h"
#include "assoc/VyreDbAssocAction.h"
#include "database/OxDbDatabase.h"

VYRE_DEFINE_CLASS(VyreDbAssocDependency, OxDbAssocDependency, .creator = oxrxCreate<VyreDbAssocDependency>,
                  .dxfName = u"VYRE_ASSOC_DEPENDENCY", .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDbAssocDependencyBody, OxDbAssocDependencyBody, .creator = oxrxCreate<VyreDbAssocDependencyBody>,
                  .dxfName = u"VYRE_ASSOC_DEPENDENCY_BODY", .module = vyreResourceModule)

void VyreDbAssocDependency::erased(const OxDbObject* object, bool erasing) {
    OxDbAssocDependency::erased(object, erasing);
    if (const SmartObject<VyreDbAssocAction> action(ownerId(), OxDb::kForWrite); action)
        action->notifyDependencyErased(this, erasing);
}

Quarn::ErrorStatus VyreDbAssocDependency::createDependencyBody() {
    assertWriteEnabled();
    if (!database()) return Quarn::eNoDatabase;
    NewObject body(std::make_unique<VyreDbAssocDependencyBody>());
    OxDbObjectId id;
    if (const auto status = database()->addOxDbObject(id, body.get())) return status;
    if (const auto status = setDependencyBody(id)) return status;
    return body.keep();
}

void VyreDbAssocDependencyBody::evaluate() {
    assertWriteEnabled();
    const SmartObject<OxDbAssocDependency> dependency(ownerId(), OxDb::kForWrite);
    if (dependency && dependency->delegates())
        if (const SmartObject<OxDbAssocAction> action(parentAction(), OxDb::kForWrite); action) {
            action->evaluateDependency(dependency.get());
            return;
        }
    setStatus(kAssocUpToDate);
}

void VyreDbAssocDependencyBody::notifyDependencyChanged(void*, std::int32_t value, bool flag) {
    assertWriteEnabled();
    const SmartObject<VyreDbAssocAction> action(parentAction(), OxDb::kForWrite);
    const SmartObject<VyreDbAssocDependency> dependency(ownerId(), OxDb::kForWrite);
    if (action && dependency) action->notifyDependencyChanged(dependency.get(), value, flag);
}
