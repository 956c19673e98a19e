#pragma once

#include "associative/OxDbAssoc.h"
#include "frame/base/ClassRegistration.h"

// Describes the current evaluation. Action bodies can read it with `getEvaluationInfo`.
struct VyreAssocEvaluationInfo {
    enum Mode : std::uint32_t { kOrdinary = 0, kDragging = 3 };

    std::uint32_t mode = kOrdinary;
    const char16_t* text = u"";       // set by the caller of the evaluation
    std::uint32_t callbackState = 0;  // an OxDbAssocEvaluationCallback::DraggingState
    std::uint64_t value = 0;          // set by the caller of the evaluation
};

// Used if a caller doesn't pass a callback. Its functions do nothing.
class VyreDbAssocEvaluationCallback : public OxDbAssocEvaluationCallback {};

// Evaluates the product's actions in a drawing, and finds the actions on an object.
class VyreDbAssocManager : public OxDbAssocManager {
    VYRE_DECLARE_CLASS(VyreDbAssocManager);

    static Quarn::ErrorStatus initialize() { return OxDbAssocManager::initialize(); }

    // Runs the changed actions of the drawing. If `action` isn't null, this is only done if that action has changed.
    // Actions that bodies have deferred with `requestReevaluation` are then evaluated again if they are marked as
    // changed. Repeats this until no such action is left, but gives up if actions keep changing each other's objects.
    // `callback` may be null.
    static Quarn::ErrorStatus evaluateTopLevelNetwork(OxDbObjectId action, OxDbDatabase* drawing,
                                                      OxDbAssocEvaluationCallback* callback,
                                                      const VyreAssocEvaluationInfo& info);

    // --- current evaluation ---
    static VyreAssocEvaluationInfo getEvaluationInfo();
    static void setEvaluationInfo(const VyreAssocEvaluationInfo& info);
    static bool isEvaluating() { return !getCurrentBody().isNull(); }
    static OxDbObjectId getCurrentBody();
    static void setCurrentBody(OxDbObjectId body);
    static void deferAction(OxDbObjectId action);

    // --- networks and bodies ---
    // The functions that return an id return null if there is no such object.
    static OxDbObjectId getModelSpaceNetwork(OxDbObjectId& network, OxDbDatabase* drawing, bool create);
    static Quarn::ErrorStatus getActionBodiesOnObject(OxDbObjectId object, const OxRxClass* bodyClass,
                                                      OxDbObjectIdArray& bodies, bool includeDerived);
    // Returns the object's first action body that has exactly this class. If there is none and `create` is set, creates
    // a body and its action. The new body has no dependencies. Attach it to the object, so that the next call finds it.
    static OxDbObjectId findOrCreateActionBody(OxDbObjectId& body, OxDbObjectId object, const OxRxClass* bodyClass,
                                               bool create);

    // Marks all actions in the drawing's model space as up to date if an evaluation was ended by an exception.
    // Otherwise does nothing.
    static void resetFailedNetwork(OxDbDatabase* drawing);
};
