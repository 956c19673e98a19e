#pragma once

#include "assoc/VyreDbAssocAction.h"
#include "assoc/VyreDbAssocManager.h"

class OxDbChangeInformation;

// Does the work of an action. A feature derives from it and mostly overrides one operation:
//
//     class KeepWidth : public VyreDbAssocActionBody {
//         VYRE_DECLARE_CLASS(KeepWidth);
//         Quarn::ErrorStatus evaluateBody() override {
//             … read what it reads, change what it writes …
//             return VyreDbAssocActionBody::evaluateBody();  // up to date now
//         }
//     };
//
// and is tied to objects by `attachDependency`. Nothing runs by itself: changed actions wait until somebody calls
// `VyreDbAssocManager::evaluateTopLevelNetwork`. An evaluation goes through three steps: `prepareEvaluation` brings the
// dependencies up to date, `evaluateBody` does the work if the action is still changed, `finishEvaluation` ends it.
//
// An action outlives its objects: a body that finds none left erases its `parentAction()`.
//
// The order of the operations is part of the interface.
class VyreDbAssocActionBody : public AssocFiled<VyreDbAssocActionBody, OxDbAssocActionBody> {
    VYRE_DECLARE_CLASS(VyreDbAssocActionBody);

    using AssocFiled::AssocFiled;

    // --- what the host asks ---
    void evaluate() override;
    Quarn::ErrorStatus isDependencyChangeRelevant(OxDbAssocDependency* dependency, bool& relevant) override;
    Quarn::ErrorStatus evaluateHostDependency(OxDbAssocDependency* dependency) override;
    // Answers 1 when all is well.
    Quarn::ErrorStatus removeInvalidDependencies() override;

    // --- the steps of an evaluation ---
    virtual Quarn::ErrorStatus prepareEvaluation();
    virtual Quarn::ErrorStatus evaluateBody();
    virtual Quarn::ErrorStatus finishEvaluation();
    // Removes those whose object is gone.
    virtual Quarn::ErrorStatus evaluateDependenciesAndPrune();

    // --- single dependencies ---
    // An answer other than 0 is reported, and the dependency has failed.
    virtual Quarn::ErrorStatus evaluateDependency(OxDbAssocDependency* /*dependency*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus removeErasedDependency(OxDbAssocDependency* dependency);
    virtual Quarn::ErrorStatus onDependencyChanged(OxDbAssocDependency*, std::int32_t /*value*/, bool /*flag*/) {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus onDependencyErased(OxDbAssocDependency*, bool /*erasing*/) {
        return Quarn::eNotImplementedYet;
    }
    // Changes with code 0 don't matter (VyreDbChangeInformation). `modified` counts where no list was kept.
    virtual Quarn::ErrorStatus isRelevantChange(OxDbAssocDependency* dependency, OxDbObject* object,
                                                const OxArray<OxDbChangeInformation*>* changes, bool modified,
                                                bool& relevant);

    virtual VyreAssocEvaluationInfo getEvaluationInfo() const { return VyreDbAssocManager::getEvaluationInfo(); }
    // Otherwise changes during a drag are passed over, and only one at its end has the body evaluated.
    virtual bool evaluatesWhileDragging() const { return false; }
    using OxDbAssocActionBody::removeAllDependencies;
    virtual Quarn::ErrorStatus removeAllDependencies() { return removeAllDependencies(true); }
    // For a body that is being evaluated: once more after this evaluation, if the action is changed by then. During a
    // drag nothing follows, and all is up to date.
    virtual Quarn::ErrorStatus requestReevaluation();
    // On the command line.
    virtual void traceEvaluation();

    // --- dependencies ---
    // Adds the new dependency to the drawing, where it stays open, and to the action; `setOwner` makes that its owner.
    // After a failure or an exception it is the caller's as before.
    using OxDbAssocActionBody::addDependency;
    Quarn::ErrorStatus addDependency(OxDbAssocDependency* dependency, bool setOwner);
    Quarn::ErrorStatus addDependency(OxDbObjectId& id, OxDbAssocDependency* dependency, bool setOwner);
    // Ties a dependency to an object, a new one for the null id. One that writes comes before those that only read.
    Quarn::ErrorStatus attachDependency(OxDbObjectId& dependency, OxDbObjectId object, bool isRead, bool isWrite,
                                        std::int32_t order);
    Quarn::ErrorStatus attachDependency(OxDbObjectId object, bool isRead, bool isWrite, std::int32_t order);
    // Answers the status of the last one.
    Quarn::ErrorStatus attachDependencies(const OxDbObjectIdArray& objects, bool isRead, bool isWrite,
                                          std::int32_t order);

    // `eNotApplicable` when it depends on nothing, `eWasErased` when the object is gone.
    static Quarn::ErrorStatus getDependentOnObject(OxDbObjectId dependency, OxDbObjectId& object, bool& erased);
    Quarn::ErrorStatus getDependenciesWithStatus(std::int32_t status, bool read, bool write,
                                                 OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus getDependenciesOnObject(OxDbObjectId object, bool read, bool write,
                                               OxDbObjectIdArray& ids) const;
    bool hasDependencyOnObject(OxDbObjectId object) const;
};
