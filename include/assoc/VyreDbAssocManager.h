#pragma once

#include "associative/OxDbAssoc.h"
#include "frame/base/ClassRegistration.h"

// What the bodies of an evaluation know of it.
struct VyreAssocEvaluationInfo {
    enum Mode : std::uint32_t { kOrdinary = 0, kDragging = 3 };

    std::uint32_t mode = kOrdinary;
    const char16_t* text = u"";       // the caller's
    std::uint32_t callbackState = 0;  // see OxDbAssocEvaluationCallback::DraggingState
    std::uint64_t value = 0;          // the caller's
};

// For callers without a callback of their own.
class VyreDbAssocEvaluationCallback : public OxDbAssocEvaluationCallback {};

// Evaluates the product's actions in a drawing, and finds them on objects.
class VyreDbAssocManager : public OxDbAssocManager {
    VYRE_DECLARE_CLASS(VyreDbAssocManager);

    static Quarn::ErrorStatus initialize() { return OxDbAssocManager::initialize(); }

    // Runs the changed actions of the drawing; with an action, only if that one has changed. Bodies may have asked for
    // another evaluation: those that are changed afterwards get it, once.
    static Quarn::ErrorStatus evaluateTopLevelNetwork(OxDbObjectId action, OxDbDatabase* drawing,
                                                      OxDbAssocEvaluationCallback* callback,
                                                      const VyreAssocEvaluationInfo& info);

    // --- the running evaluation ---
    static VyreAssocEvaluationInfo getEvaluationInfo();
    static void setEvaluationInfo(const VyreAssocEvaluationInfo& info);
    static bool isEvaluating() { return !getCurrentBody().isNull(); }
    static OxDbObjectId getCurrentBody();
    static void setCurrentBody(OxDbObjectId body);
    static void deferAction(OxDbObjectId action);

    // --- networks and bodies; null where there are none ---
    static OxDbObjectId getModelSpaceNetwork(OxDbObjectId& network, OxDbDatabase* drawing, bool create);
    static Quarn::ErrorStatus getActionBodiesOnObject(OxDbObjectId object, const OxRxClass* bodyClass,
                                                      OxDbObjectIdArray& bodies, bool includeDerived);
    // The object's first body of exactly that class. A new one has no dependencies yet: it is found again once it has
    // one on the object.
    static OxDbObjectId findOrCreateActionBody(OxDbObjectId& body, OxDbObjectId object, const OxRxClass* bodyClass,
                                               bool create);

    // Ends whatever state a broken evaluation has left in the drawing's model space: all are up to date.
    static void resetFailedNetwork(OxDbDatabase* drawing);
};
