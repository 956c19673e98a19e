#pragma once

#include "assoc/VersionedAssocObject.h"

// An action of the product: it updates a feature when other objects have changed. The action's body does the work; see
// VyreDbAssocActionBody.
class VyreDbAssocAction : public VersionedAssocObject<VyreDbAssocAction, OxDbAssocAction> {
    VYRE_DECLARE_CLASS(VyreDbAssocAction);

    using VersionedAssocObject::VersionedAssocObject;

    // These overloads also add the new body to the drawing, where it remains open. If they fail or throw, the body
    // still belongs to the caller.
    using OxDbAssocAction::setActionBody;
    Quarn::ErrorStatus setActionBody(OxDbAssocActionBody* body);
    Quarn::ErrorStatus setActionBody(OxDbObjectId& bodyId, OxDbAssocActionBody* body);

    // Notify the action's body that a dependency's object was erased or restored, or that the dependency has changed.
    void notifyDependencyErased(OxDbAssocDependency* dependency, bool erasing);
    void notifyDependencyChanged(OxDbAssocDependency* dependency, std::int32_t value, bool flag);

    // Returns the actions on an object whose body has exactly this class.
    static Quarn::ErrorStatus getActionsWithBodyClass(OxDbObjectId object, const OxRxClass* bodyClass,
                                                      OxDbObjectIdArray& actions);
    // Returns all objects that the actions on an object depend on, including the object itself. Each object is returned
    // once.
    static Quarn::ErrorStatus getObjectsDependentOnObject(OxDbObjectId object, bool read, bool write,
                                                          OxDbObjectIdArray& objects);
};
