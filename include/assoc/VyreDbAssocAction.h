#pragma once

#include "assoc/AssocFiled.h"

// A feature of the product that follows other objects. The work is done by its body (VyreDbAssocActionBody).
class VyreDbAssocAction : public AssocFiled<VyreDbAssocAction, OxDbAssocAction> {
    VYRE_DECLARE_CLASS(VyreDbAssocAction);

    using AssocFiled::AssocFiled;

    // Also adds the new body to the drawing, where it stays open. After a failure or an exception it is the caller's as
    // before.
    using OxDbAssocAction::setActionBody;
    Quarn::ErrorStatus setActionBody(OxDbAssocActionBody* body);
    Quarn::ErrorStatus setActionBody(OxDbObjectId& bodyId, OxDbAssocActionBody* body);

    // Both go on to the body.
    void notifyDependencyErased(OxDbAssocDependency* dependency, bool erasing);
    void notifyDependencyChanged(OxDbAssocDependency* dependency, std::int32_t value, bool flag);

    // The actions on an object whose body is of exactly that class.
    static Quarn::ErrorStatus getActionsWithBodyClass(OxDbObjectId object, const OxRxClass* bodyClass,
                                                      OxDbObjectIdArray& actions);
    // All that the actions on an object depend on, each once, the object itself too.
    static Quarn::ErrorStatus getObjectsDependentOnObject(OxDbObjectId object, bool read, bool write,
                                                          OxDbObjectIdArray& objects);
};
