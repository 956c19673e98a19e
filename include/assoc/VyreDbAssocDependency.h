#pragma once

#include "assoc/AssocFiled.h"

// Connects an action of the product to an object. Notifies the action's body when the object is erased or restored.
class VyreDbAssocDependency : public AssocFiled<VyreDbAssocDependency, OxDbAssocDependency> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependency);

    using AssocFiled::AssocFiled;

    void erased(const OxDbObject* object, bool erasing) override;

    virtual Quarn::ErrorStatus createDependencyBody();
};

// Passes the evaluation of its dependency on to the action's body.
class VyreDbAssocDependencyBody : public AssocFiled<VyreDbAssocDependencyBody, OxDbAssocDependencyBody> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependencyBody);

    using AssocFiled::AssocFiled;

    void evaluate() override;

    // Notifies the action's body that the dependency has changed. The first argument is ignored.
    virtual void notifyDependencyChanged(void*, std::int32_t value, bool flag);
};
