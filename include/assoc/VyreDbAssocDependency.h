#pragma once

#include "assoc/AssocFiled.h"

// Ties an action of the product to an object, and tells the action's body when that is erased.
class VyreDbAssocDependency : public AssocFiled<VyreDbAssocDependency, OxDbAssocDependency> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependency);

    using AssocFiled::AssocFiled;

    void erased(const OxDbObject* object, bool erasing) override;

    virtual Quarn::ErrorStatus createDependencyBody();
};

// Leaves the evaluation of its dependency to the action's body.
class VyreDbAssocDependencyBody : public AssocFiled<VyreDbAssocDependencyBody, OxDbAssocDependencyBody> {
    VYRE_DECLARE_CLASS(VyreDbAssocDependencyBody);

    using AssocFiled::AssocFiled;

    void evaluate() override;

    // Goes on to the action's body. The first argument doesn't matter.
    virtual void notifyDependencyChanged(void*, std::int32_t value, bool flag);
};
