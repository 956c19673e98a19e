#pragma once

#include "assoc/VyreDbAssocAction.h"
#include "assoc/VyreDbAssocManager.h"

class OxDbChangeInformation;

// Does the work of an action. To add a feature that is updated when other objects change:
//
// 1. Derive a class from this one. Usually it overrides only `evaluateBody`:
//
//     class KeepWidth : public VyreDbAssocActionBody {
//         VYRE_DECLARE_CLASS(KeepWidth);
//         Quarn::ErrorStatus evaluateBody() override {
//             … read the input objects, change the output objects …
//             return VyreDbAssocActionBody::evaluateBody();  // sets the status to up to date
//         }
//     };
//
// 2. Define the class with VYRE_DEFINE_CLASS in its source file; see ClassRegistration.h.
// 3. Create the body and its action with `VyreDbAssocManager::findOrCreateActionBody`.
// 4. Call the body's `attachDependency` for each object that it reads or writes.
// 5. After changes, call `VyreDbAssocManager::evaluateTopLevelNetwork`. Changed actions wait for this call. Call it
//    before the undo step ends, so that undo reverses a change together with its results. After changes in the property
//    palette, no module makes this call. To make it, add a VyreCommandEndedUpdateCallback to each new or opened drawing
//    (frame/base/VyreCommandEndedCallbackMgr.h).
//
// An evaluation has three steps: `prepareEvaluation` evaluates the dependencies, `evaluateBody` does the work if the
// action is still marked as changed, and `finishEvaluation` ends the evaluation.
//
// The output objects may be on a locked layer. Open them for read, and then use `accessOxDbObjectForWrite`.
//
// An action isn't erased together with its objects. If a body finds that none of them are left, it must erase its
// `parentAction()`.
//
// The order of the virtual functions is part of the interface.
class VyreDbAssocActionBody : public VersionedAssocObject<VyreDbAssocActionBody, OxDbAssocActionBody> {
    VYRE_DECLARE_CLASS(VyreDbAssocActionBody);

    using VersionedAssocObject::VersionedAssocObject;

    // --- called by the host ---
    void evaluate() override;
    Quarn::ErrorStatus isDependencyChangeRelevant(OxDbAssocDependency* dependency, bool& relevant) override;
    Quarn::ErrorStatus evaluateHostDependency(OxDbAssocDependency* dependency) override;
    // Always returns `eNotImplementedYet`, even on success. The host ignores the status.
    Quarn::ErrorStatus removeInvalidDependencies() override;

    // --- steps of an evaluation ---
    virtual Quarn::ErrorStatus prepareEvaluation();
    virtual Quarn::ErrorStatus evaluateBody();
    virtual Quarn::ErrorStatus finishEvaluation();
    // Evaluates the dependencies, and removes those whose object has been erased.
    virtual Quarn::ErrorStatus evaluateDependenciesAndPrune();

    // --- single dependencies ---
    // If `evaluateDependency` returns a status other than `eOk`, the evaluation's callback is notified of the error,
    // and the dependency is marked as failed.
    virtual Quarn::ErrorStatus evaluateDependency(OxDbAssocDependency* /*dependency*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus removeErasedDependency(OxDbAssocDependency* dependency);
    virtual Quarn::ErrorStatus onDependencyChanged(OxDbAssocDependency*, std::int32_t /*value*/, bool /*flag*/) {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus onDependencyErased(OxDbAssocDependency*, bool /*erasing*/) {
        return Quarn::eNotImplementedYet;
    }
    // Decides whether the action must run because of an object's changes. By default, changes with code 0 are
    // irrelevant; see VyreDbChangeInformation. `modified` is only used if `changes` is null.
    virtual Quarn::ErrorStatus isRelevantChange(OxDbAssocDependency* dependency, OxDbObject* object,
                                                const OxArray<OxDbChangeInformation*>* changes, bool modified,
                                                bool& relevant);

    virtual VyreAssocEvaluationInfo getEvaluationInfo() const { return VyreDbAssocManager::getEvaluationInfo(); }
    // Returns whether the body is evaluated for each movement of a drag. By default, it is only evaluated at the end of
    // the drag.
    virtual bool evaluatesWhileDragging() const { return false; }
    using OxDbAssocActionBody::removeAllDependencies;
    virtual Quarn::ErrorStatus removeAllDependencies() { return removeAllDependencies(true); }
    // A body can call this during its evaluation. It is then evaluated again after the current evaluation, if its
    // action is marked as changed by then. During a drag, the body and its dependencies are marked as up to date
    // instead.
    virtual Quarn::ErrorStatus requestReevaluation();
    // Prints the name of the body's class on the command line.
    virtual void traceEvaluation();

    // --- dependencies ---
    // Add a new dependency to the drawing, where it remains open, and to the action. If `setOwner` is set, the action
    // becomes its owner. If they fail or throw, the dependency still belongs to the caller.
    using OxDbAssocActionBody::addDependency;
    Quarn::ErrorStatus addDependency(OxDbAssocDependency* dependency, bool setOwner);
    Quarn::ErrorStatus addDependency(OxDbObjectId& id, OxDbAssocDependency* dependency, bool setOwner);
    // Attaches a dependency to an object. If `dependency` is null, creates a new dependency and returns its id.
    // Dependencies that write an object come before those that only read it.
    Quarn::ErrorStatus attachDependency(OxDbObjectId& dependency, OxDbObjectId object, bool isRead, bool isWrite,
                                        std::int32_t order);
    Quarn::ErrorStatus attachDependency(OxDbObjectId object, bool isRead, bool isWrite, std::int32_t order);
    // Attaches a new dependency to each object. Continues after a failure, and returns the status of the last
    // dependency.
    Quarn::ErrorStatus attachDependencies(const OxDbObjectIdArray& objects, bool isRead, bool isWrite,
                                          std::int32_t order);

    // Returns the object that a dependency is attached to. Fails with `eNotApplicable` if there is none, and with
    // `eWasErased` if the object is erased; `erased` is then set to true.
    static Quarn::ErrorStatus getDependentOnObject(OxDbObjectId dependency, OxDbObjectId& object, bool& erased);
    Quarn::ErrorStatus getDependenciesWithStatus(std::int32_t status, bool read, bool write,
                                                 OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus getDependenciesOnObject(OxDbObjectId object, bool read, bool write,
                                               OxDbObjectIdArray& ids) const;
    bool hasDependencyOnObject(OxDbObjectId object) const;
};
