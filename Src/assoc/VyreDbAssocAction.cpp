#include "assoc/VyreDbAssocAction.h"

#include "Utils/ModuleText.h"
#include "assoc/AddOwnedByCaller.h"
#include "assoc/VyreDbAssocActionBody.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreDbAssocAction, OxDbAssocAction, .creator = oxrxCreate<VyreDbAssocAction>,
                  .dxfName = u"VYRE_ASSOC_ACTION", .module = vyreResourceModule)

ErrorStatus VyreDbAssocAction::setActionBody(OxDbAssocActionBody* body) {
    OxDbObjectId id;
    return setActionBody(id, body);
}

ErrorStatus VyreDbAssocAction::setActionBody(OxDbObjectId& bodyId, OxDbAssocActionBody* body) {
    assertWriteEnabled();
    return addOwnedByCaller(database(), bodyId, body, [&] { return setActionBody(bodyId); });
}

void VyreDbAssocAction::notifyDependencyErased(OxDbAssocDependency* dependency, bool erasing) {
    if (const SmartObject<VyreDbAssocActionBody> body(actionBody(), OxDb::kForWrite); body)
        body->onDependencyErased(dependency, erasing);
}

void VyreDbAssocAction::notifyDependencyChanged(OxDbAssocDependency* dependency, std::int32_t value, bool flag) {
    if (const SmartObject<VyreDbAssocActionBody> body(actionBody(), OxDb::kForWrite); body)
        body->onDependencyChanged(dependency, value, flag);
}

ErrorStatus VyreDbAssocAction::getActionsWithBodyClass(OxDbObjectId object, const OxRxClass* bodyClass,
                                                       OxDbObjectIdArray& actions) {
    actions.removeAll();
    OxDbObjectIdArray all;
    if (const ErrorStatus status = actionsOnObject(object, true, true, all)) return status;
    for (const OxDbObjectId id : all) {
        const SmartObject<OxDbAssocAction> action(id);
        const SmartObject<OxDbAssocActionBody> body(action ? action->actionBody() : OxDbObjectId());
        if (body && body->isA() == bodyClass) actions.append(id);
    }
    return eOk;
}

ErrorStatus VyreDbAssocAction::getObjectsDependentOnObject(OxDbObjectId object, bool read, bool write,
                                                           OxDbObjectIdArray& objects) {
    objects.removeAll();
    OxDbObjectIdArray actions;
    if (const ErrorStatus status = actionsOnObject(object, read, write, actions)) return status;
    for (const OxDbObjectId id : actions) {
        const SmartObject<OxDbAssocAction> action(id);
        OxDbObjectIdArray dependent;
        if (!action || action->dependentObjects(read, write, dependent)) continue;
        for (const OxDbObjectId each : dependent)
            if (!objects.contains(each)) objects.append(each);
    }
    return eOk;
}
