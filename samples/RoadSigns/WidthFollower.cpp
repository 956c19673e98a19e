/*
 * Links two signs through an action that depends on both. The followed sign is attached as read
 * and the follower as written, and evaluateBody uses this difference to tell them apart. It then
 * passes the text of the one to fitText of the other.
 */
#include "WidthFollower.h"

#include "RoadSignsApp.h"
#include "VyreDbRoadSign.h"

VYRE_DEFINE_CLASS(WidthFollower, VyreDbAssocActionBody, .creator = oxrxCreate<WidthFollower>,
                  .dxfName = u"ROAD_SIGN_WIDTH", .module = roadSignsModule)

bool WidthFollower::follow(OxDbObjectId follower, OxDbObjectId sign) {
    OxDbObjectId id;
    VyreDbAssocManager::findOrCreateActionBody(id, follower, desc(), true);
    const OpenedObject<WidthFollower> body(id, OxDb::kForWrite);
    OxDbObjectIdArray readers;
    // Refuses a follower that other actions read, so two signs can't follow each other. This is
    // tested before the old dependencies are removed, so a refusal leaves an existing link as it
    // was.
    if (!body || body->getDependenciesOnObject(follower, true, false, readers) || !readers.isEmpty()) return false;
    body->removeAllDependencies();
    return !body->attachDependency(follower, false, true, 0) && !body->attachDependency(sign, true, false, 1);
}

Quarn::ErrorStatus WidthFollower::evaluateBody() {
    const SmartObject<OxDbAssocAction> action(parentAction(), OxDb::kForWrite);
    OxDbObjectIdArray followed, followers;
    action->dependentObjects(true, false, followed);
    action->dependentObjects(false, true, followers);
    CString text;
    for (const OxDbObjectId id : followed)
        if (const SmartObject<VyreDbRoadSign> sign(id); sign) text = sign->getString(kSignText);
    for (const OxDbObjectId id : followers)
        if (const SmartObject<VyreDbRoadSign> sign(id); sign) {
            const accessOxDbObjectForWrite writing(sign.get());  // works on locked layers too
            sign->fitText(text);
        }
    // Has to come after the loops: without a followed sign, `text` is still empty, and passing it
    // to fitText gives the follower its own width back.
    if (followed.isEmpty() || followers.isEmpty()) action->erase();  // one of the two signs has been erased
    return VyreDbAssocActionBody::evaluateBody();
}
