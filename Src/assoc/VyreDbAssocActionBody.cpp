#include "assoc/VyreDbAssocActionBody.h"

#include "Utils/ModuleText.h"
#include "assoc/AddOwnedByCaller.h"
#include "assoc/VyreDbAssocDependency.h"
#include "editor/CommandLine.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "utilities/VyreToggle.h"

using Quarn::eOk;
using Quarn::ErrorStatus;
using Info = VyreAssocEvaluationInfo;

VYRE_DEFINE_CLASS(VyreDbAssocActionBody, OxDbAssocActionBody, .creator = oxrxCreate<VyreDbAssocActionBody>,
                  .dxfName = u"VYRE_ASSOC_ACTION_BODY", .module = vyreResourceModule)

// --- evaluation ---

void VyreDbAssocActionBody::evaluate() {
    assertWriteEnabled();
    // Restores the current body even if a step throws.
    struct Current {
        ~Current() { VyreDbAssocManager::setCurrentBody(before); }
        const OxDbObjectId before = VyreDbAssocManager::getCurrentBody();
    } const current;
    if (!prepareEvaluation() && isAssocChanged(status())) evaluateBody();
    finishEvaluation();
    if (isAssocChanged(status())) setStatus(kAssocUpToDate);
}

ErrorStatus VyreDbAssocActionBody::prepareEvaluation() {
    VyreDbAssocManager::setCurrentBody(objectId());
    if (Info info = getEvaluationInfo(); info.mode == Info::kOrdinary || info.mode == Info::kDragging) {
        info.callbackState = static_cast<std::uint32_t>(currentCallback()->draggingState());
        if (info.callbackState) info.mode = Info::kDragging;
        VyreDbAssocManager::setEvaluationInfo(info);
    }
    if (const ErrorStatus status = evaluateDependenciesAndPrune()) return status;
    const Info info = getEvaluationInfo();
    if (!isAssocChanged(status()) || info.mode != Info::kDragging) return eOk;

    using Stage = VyreFeatureToggles::AFEvaluation;
    if (evaluatesWhileDragging() && !VyreFeatureToggles::isOn(Stage::DragSamples)) return eOk;
    using Callback = OxDbAssocEvaluationCallback;
    const bool isSample = info.callbackState == Callback::kFirstSample || info.callbackState == Callback::kSample;
    if (isSample) setStatus(kAssocUpToDate);
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::evaluateBody() {
    assertWriteEnabled();
    setStatus(kAssocUpToDate);
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::finishEvaluation() {
    VyreDbAssocManager::setCurrentBody({});
    if (VyreFeatureToggles::isOn(VyreFeatureToggles::AFEvaluation::Tracing) && isAssocChanged(status()))
        traceEvaluation();
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::evaluateDependenciesAndPrune() {
    if (const ErrorStatus status = evaluateDependencies()) return status;
    if (!isAssocChanged(status())) return eOk;
    OxDbObjectIdArray lost;
    if (const ErrorStatus status = getDependenciesWithStatus(kAssocErased, true, true, lost)) return status;
    ErrorStatus result = eOk;
    for (const OxDbObjectId id : lost) {
        const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite);
        if (!dependency) continue;
        result = removeErasedDependency(dependency.get());
        if (status() == kAssocErased) break;
    }
    return result;
}

ErrorStatus VyreDbAssocActionBody::evaluateHostDependency(OxDbAssocDependency* dependency) {
    const std::int32_t status = dependency->status();
    const bool hasChanged = status == 1 || status == 2;
    const ErrorStatus failure = hasChanged ? evaluateDependency(dependency) : eOk;
    if (!failure) return dependency->setStatus(kAssocUpToDate);
    const SmartObject<OxDbAssocAction> action(ownerId());
    currentCallback()->reportEvaluationError(action.get(), failure, {}, nullptr);
    return dependency->setStatus(kAssocFailed);
}

ErrorStatus VyreDbAssocActionBody::requestReevaluation() {
    if (!VyreDbAssocManager::isEvaluating()) return eOk;
    if (getEvaluationInfo().mode != Info::kDragging) {
        VyreDbAssocManager::deferAction(ownerId());
        return eOk;
    }
    setStatus(kAssocUpToDate);
    OxDbObjectIdArray ids;
    dependencies(true, true, ids);
    for (const OxDbObjectId id : ids)
        if (const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite); dependency)
            dependency->setStatus(kAssocUpToDate);
    return eOk;
}

void VyreDbAssocActionBody::traceEvaluation() {
    oxutPrintf(u"%s\n", desc()->name());
}

// --- changes of objects ---

ErrorStatus VyreDbAssocActionBody::isDependencyChangeRelevant(OxDbAssocDependency* dependency, bool& relevant) {
    assertReadEnabled();
    relevant = true;
    const SmartObject<OxDbObject> object(dependency ? dependency->dependsOn() : OxDbObjectId());
    if (!object) return eOk;
    const VyreDbChanges* changes = nullptr;
    bool modified = true;
    oxdbGetOxDbChangeInformationArray(object.get(), changes, modified);
    return isRelevantChange(dependency, object.get(), changes, modified, relevant);
}

ErrorStatus VyreDbAssocActionBody::isRelevantChange(OxDbAssocDependency*, OxDbObject*, const VyreDbChanges* changes,
                                                    bool modified, bool& relevant) {
    return isChangeRelevant(0, 0, 0, changes, modified, 0, relevant);
}

ErrorStatus VyreDbAssocActionBody::removeErasedDependency(OxDbAssocDependency* dependency) {
    assertWriteEnabled();
    removeDependency(dependency->objectId(), true);
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::removeInvalidDependencies() {
    OxDbAssocActionBody::removeInvalidDependencies();
    return Quarn::eNotImplementedYet;
}

// --- dependencies ---

ErrorStatus VyreDbAssocActionBody::addDependency(OxDbAssocDependency* dependency, bool setOwner) {
    OxDbObjectId id;
    return addDependency(id, dependency, setOwner);
}

ErrorStatus VyreDbAssocActionBody::addDependency(OxDbObjectId& id, OxDbAssocDependency* dependency, bool setOwner) {
    assertWriteEnabled();
    return addOwnedByCaller(database(), id, dependency, [&] { return addDependency(id, setOwner); });
}

// Attaches the dependency to the object. If the dependency writes the object, all dependencies that only read it are
// attached again, so that they come after the new one. If one of them can't be moved, it keeps its place.
static ErrorStatus attachTo(OxDbObjectId object, VyreDbAssocDependency& dependency) {
    if (const ErrorStatus status = dependency.attach(object)) return status;
    OxDbObjectIdArray readers;
    if (dependency.isWrite()) OxDbAssocDependency::dependenciesOnObject(object, true, false, readers);
    for (const OxDbObjectId reader : readers)
        if (const SmartObject<OxDbAssocDependency> open(reader, OxDb::kForWrite); open) open->attach(object);
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::attachDependency(OxDbObjectId& id, OxDbObjectId object, bool isRead, bool isWrite,
                                                    std::int32_t order) {
    assertWriteEnabled();
    if (object.isNull()) return Quarn::eInvalidInput;
    if (!id.isNull()) {
        const SmartObject<VyreDbAssocDependency> dependency(id, OxDb::kForWrite);
        if (!dependency) return dependency.status();
        if (dependency->dependsOn() == object) return eOk;
        setStatus(kAssocChanged);
        return attachTo(object, *dependency);
    }

    if (!database()) return Quarn::eNoDatabase;
    NewObject made(std::make_unique<VyreDbAssocDependency>());
    made->setRead(isRead);
    made->setWrite(isWrite);
    made->setOrder(order);
    OxDbObjectId madeId;
    ErrorStatus status = database()->addOxDbObject(madeId, made.get());
    if (!status) status = made->createDependencyBody();
    if (!status) status = attachTo(object, *made);
    if (!status) status = setStatus(kAssocChanged);
    if (!status) status = addDependency(madeId, true);  // last, so that the action never lists a dependency that failed
    if (status) return status;
    id = madeId;
    return made.keep();
}

ErrorStatus VyreDbAssocActionBody::attachDependency(OxDbObjectId object, bool isRead, bool isWrite,
                                                    std::int32_t order) {
    OxDbObjectId id;
    return attachDependency(id, object, isRead, isWrite, order);
}

ErrorStatus VyreDbAssocActionBody::attachDependencies(const OxDbObjectIdArray& objects, bool isRead, bool isWrite,
                                                      std::int32_t order) {
    ErrorStatus status = eOk;
    for (const OxDbObjectId object : objects) status = attachDependency(object, isRead, isWrite, order);
    return status;
}

ErrorStatus VyreDbAssocActionBody::getDependentOnObject(OxDbObjectId id, OxDbObjectId& object, bool& erased) {
    const SmartObject<OxDbAssocDependency> dependency(id);
    if (!dependency) return dependency.status();
    if (dependency->dependsOn().isNull()) return Quarn::eNotApplicable;
    if (dependency->status() != kAssocErased) {
        object = dependency->dependsOn();
        if (!object.isErased()) return eOk;
    }
    erased = true;
    return Quarn::eWasErased;
}

// Returns the body's dependencies that pass the test.
template <class Test>
static ErrorStatus selectDependencies(const VyreDbAssocActionBody& body, bool read, bool write, OxDbObjectIdArray& ids,
                                      Test&& test) {
    ids.removeAll();
    OxDbObjectIdArray all;
    if (const ErrorStatus status = body.dependencies(read, write, all)) return status;
    for (const OxDbObjectId id : all)
        if (const SmartObject<OxDbAssocDependency> dependency(id); dependency && test(*dependency)) ids.append(id);
    return eOk;
}

ErrorStatus VyreDbAssocActionBody::getDependenciesWithStatus(std::int32_t status, bool read, bool write,
                                                             OxDbObjectIdArray& ids) const {
    return selectDependencies(*this, read, write, ids,
                              [&](const OxDbAssocDependency& dependency) { return dependency.status() == status; });
}

ErrorStatus VyreDbAssocActionBody::getDependenciesOnObject(OxDbObjectId object, bool read, bool write,
                                                           OxDbObjectIdArray& ids) const {
    return selectDependencies(*this, read, write, ids,
                              [&](const OxDbAssocDependency& dependency) { return dependency.dependsOn() == object; });
}

bool VyreDbAssocActionBody::hasDependencyOnObject(OxDbObjectId object) const {
    OxDbObjectIdArray ids;
    return !getDependenciesOnObject(object, true, true, ids) && !ids.isEmpty();
}
