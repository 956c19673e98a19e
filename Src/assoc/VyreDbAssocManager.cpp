#include "assoc/VyreDbAssocManager.h"

#include <set>
#include <utility>

#include "assoc/VyreDbAssocAction.h"
#include "database/OxDbDatabase.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreUndoDisabler.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreDbAssocManager, OxDbAssocManager)

// --- evaluation ---

namespace {

struct Evaluation {
    OxDbObjectId body;
    VyreAssocEvaluationInfo info;
    std::vector<OxDbObjectId> deferred;
};
Evaluation evaluation;

// The state of one call of `evaluateTopLevelNetwork`. An action body may call that function again; the state of the
// outer call is restored when the inner call ends. After the outermost call nothing is left of the state, even if an
// exception was thrown.
class EvaluationScope {
public:
    explicit EvaluationScope(const VyreAssocEvaluationInfo& info)
        : outer_(std::exchange(evaluation, {{}, info, {}})), isOutermost_(!depth_++) {
        if (!isOutermost_) return;
        evaluation.deferred.swap(outer_.deferred);  // actions that were deferred before this evaluation
        evaluatedAgain.clear();
        repetitionsLeft = 100;
    }
    ~EvaluationScope() {
        --depth_;
        evaluation = isOutermost_ ? Evaluation() : std::move(outer_);
    }
    EvaluationScope(const EvaluationScope&) = delete;
    EvaluationScope& operator=(const EvaluationScope&) = delete;

    // Returns whether a deferred action may be evaluated again before the outermost call ends. Each action may be
    // evaluated again once, and all actions together another 100 times. Without this limit, two actions that keep
    // changing each other's objects would cause an endless loop.
    static bool mayRepeat(OxDbObjectId action) { return evaluatedAgain.insert(action).second || repetitionsLeft-- > 0; }

private:
    Evaluation outer_;
    const bool isOutermost_;
    static inline int depth_ = 0;
    static inline std::set<OxDbObjectId> evaluatedAgain;
    static inline int repetitionsLeft = 0;
};

}  // namespace

VyreAssocEvaluationInfo VyreDbAssocManager::getEvaluationInfo() {
    return evaluation.info;
}
void VyreDbAssocManager::setEvaluationInfo(const VyreAssocEvaluationInfo& info) {
    evaluation.info = info;
}
OxDbObjectId VyreDbAssocManager::getCurrentBody() {
    return evaluation.body;
}
void VyreDbAssocManager::setCurrentBody(OxDbObjectId body) {
    evaluation.body = body;
}
void VyreDbAssocManager::deferAction(OxDbObjectId action) {
    evaluation.deferred.push_back(action);
}

ErrorStatus VyreDbAssocManager::evaluateTopLevelNetwork(OxDbObjectId id, OxDbDatabase* drawing,
                                                        OxDbAssocEvaluationCallback* callback,
                                                        const VyreAssocEvaluationInfo& info) {
    if (!id.isNull()) {
        const SmartObject<OxDbAssocAction> action(id);
        if (!action) return action.status();
        if (!isAssocChanged(action->status())) return eOk;
    }
    VyreDbAssocEvaluationCallback none;
    if (!callback) callback = &none;
    const EvaluationScope scope(info);
    evaluateTopLevel(drawing, callback);
    const auto hasChanged = [](OxDbObjectId id) {
        const SmartObject<OxDbAssocAction> action(id);
        return action && isAssocChanged(action->status());
    };
    for (const OxDbObjectId deferred : std::exchange(evaluation.deferred, {}))
        if (hasChanged(deferred) && EvaluationScope::mayRepeat(deferred))
            evaluateTopLevelNetwork({}, drawing, callback, info);
    return eOk;
}

// --- networks and bodies ---

OxDbObjectId VyreDbAssocManager::getModelSpaceNetwork(OxDbObjectId& network, OxDbDatabase* drawing, bool create) {
    network.setNull();
    if (!drawing) return network;
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    if (data) network = data->getAssocNetworkId();
    if (network.isValid() && !network.isErased()) return network;
    network = OxDbAssocNetwork::getInstanceFromObject(drawing->modelSpaceId(), create, true);
    if (data && !network.isNull()) data->setAssocNetworkId(network);
    return network;
}

ErrorStatus VyreDbAssocManager::getActionBodiesOnObject(OxDbObjectId object, const OxRxClass* bodyClass,
                                                        OxDbObjectIdArray& bodies, bool includeDerived) {
    bodies.removeAll();
    OxDbObjectIdArray actions;
    if (const ErrorStatus status = OxDbAssocAction::actionsOnObject(object, true, true, actions)) return status;
    for (const OxDbObjectId id : actions) {
        const SmartObject<OxDbAssocAction> action(id);
        const SmartObject<OxDbAssocActionBody> body(action ? action->actionBody() : OxDbObjectId());
        if (!body) continue;
        const bool isWanted = includeDerived ? body->isKindOf(bodyClass) : body->isA() == bodyClass;
        if (isWanted) bodies.append(body->objectId());
    }
    return eOk;
}

OxDbObjectId VyreDbAssocManager::findOrCreateActionBody(OxDbObjectId& bodyId, OxDbObjectId object,
                                                        const OxRxClass* bodyClass, bool create) {
    bodyId.setNull();
    OxDbDatabase* const drawing = object.database();
    OxDbObjectId networkId;
    getModelSpaceNetwork(networkId, drawing, create);
    if (!networkId.isValid() || networkId.isErased()) return bodyId;
    OxDbObjectIdArray present;
    if (!getActionBodiesOnObject(object, bodyClass, present, false) && !present.isEmpty())
        return bodyId = present.first();
    if (!create || !bodyClass) return bodyId;

    const SmartObject<OxDbAssocNetwork> network(networkId, OxDb::kForWrite);
    if (!network) return bodyId;
    std::unique_ptr<OxRxObject> made(bodyClass->create());
    auto* const newBody = dynamic_cast<OxDbAssocActionBody*>(made.get());
    if (!newBody) return bodyId;
    static_cast<void>(made.release());
    NewObject body{std::unique_ptr<OxDbAssocActionBody>(newBody)};
    NewObject action(std::make_unique<VyreDbAssocAction>());
    OxDbObjectId actionId, id;
    if (drawing->addOxDbObject(actionId, action.get()) || action->setActionBody(id, body.get())) return bodyId;
    // Add the action to the network last, so that the network never lists an action whose creation failed.
    if (body.keep() || network->addAction(actionId, true) || action.keep()) return bodyId;
    return bodyId = id;
}

void VyreDbAssocManager::resetFailedNetwork(OxDbDatabase* drawing) {
    OxDbObjectId top;
    getModelSpaceNetwork(top, drawing, false);
    {
        const SmartObject<OxDbAssocNetwork> network(top);
        if (!network || network->status() != kAssocInError) return;
    }
    // Otherwise, the user's first undo after opening the drawing would bring back the failed state.
    const VyreUndoDisabler undoOff(drawing);
    std::vector<OxDbObjectId> ids = OxDbAssocNetwork::actionsBelow(top);
    ids.push_back(top);
    for (const OxDbObjectId id : ids) {
        const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite);
        if (!action) continue;
        action->setStatus(kAssocUpToDate, false, false);
        OxDbObjectIdArray dependencies;
        action->dependencies(true, true, dependencies);
        for (const OxDbObjectId each : dependencies)
            if (const SmartObject<OxDbAssocDependency> dependency(each, OxDb::kForWrite); dependency)
                dependency->setStatus(kAssocUpToDate, false);
    }
}
