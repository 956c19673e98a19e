#pragma once

#include "assoc/VersionedAssocObject.h"

// Connects an action of the product to an object. Notifies the action's body when the object is erased or restored.
class VyreDbAssocDependency : public VersionedAssocObject<VyreDbAssocDependency, OxDbAssocDependency> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependency);

    using VersionedAssocObject::VersionedAssocObject;

    void erased(const OxDbObject* object, bool erasing) override;

    virtual Quarn::ErrorStatus createDependencyBody();
};

// Passes the evaluation of its dependency on to the action's body.
class VyreDbAssocDependencyBody : public VersionedAssocObject<VyreDbAssocDependencyBody, OxDbAssocDependencyBody> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependencyBody);

    using VersionedAssocObject::VersionedAssocObject;

    void evaluate() override;

    // Notifies the action's body that the dependency has changed. The first argument is ignored.
    virtual void notifyDependencyChanged(void*, std::int32_t value, bool flag);
};
