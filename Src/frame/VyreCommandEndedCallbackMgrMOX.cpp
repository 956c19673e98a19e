#include "frame/VyreCommandEndedCallbackMgrMOX.h"

#include <utility>

#include "database/OxDbObject.h"
#include "frame/TransactionAwareOpen.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "runtime/OxRxDictionary.h"
#include "runtime/ScopedValue.h"
#include "settings/base/VyreITreeoidObject.h"

VYRE_DEFINE_CLASS(VyreCommandEndedCallbackMgrMOX, OxDbDatabaseReactor, .module = u"LAN_VYREBASE")

static constexpr const char16_t* registryName = u"VyreCommandEndedCallbackMgr";

void registerCommandEndedCallbackMgr() {
    oxrxSysRegistry()->atPut(registryName, new VyreCommandEndedCallbackMgrMOX);
}

// Returns null if the registry contains another object with this name.
static VyreCommandEndedCallbackMgrMOX* removeManagerFromRegistry() {
    auto* const manager = oxrxCast<VyreCommandEndedCallbackMgrMOX>(oxrxSysRegistry()->at(registryName));
    if (manager) oxrxSysRegistry()->remove(registryName);
    return manager;
}

void unregisterCommandEndedCallbackMgr() {
    delete removeManagerFromRegistry();
}

VyreCommandEndedCallbackMgrMOX::Work* VyreCommandEndedCallbackMgrMOX::workOf(OxDbDatabase* drawing) {
    const auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? data->parts.find<Work>() : nullptr;
}

VyreCommandEndedCallbackMgrMOX::Work* VyreCommandEndedCallbackMgrMOX::beginWork(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? &data->parts.get<Work>() : nullptr;
}

// --- adding and removing ---

bool VyreCommandEndedCallbackMgrMOX::addUpdateCallback(OxDbDatabase* drawing,
                                                       VyreCommandEndedUpdateCallback* callback) {
    Work* const work = beginWork(drawing);
    return work && work->updateCallbacks.emplace(callback, ++registrations_).second;
}

bool VyreCommandEndedCallbackMgrMOX::addNotifyCallback(OxDbDatabase* drawing,
                                                       VyreCommandEndedNotifyCallback* callback) {
    Work* const work = beginWork(drawing);
    return work && work->notifyCallbacks.emplace(callback, ++registrations_).second;
}

bool VyreCommandEndedCallbackMgrMOX::addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) {
    Work* const work = beginWork(drawing);
    return work && work->finalCallbacks.emplace(callback, ++registrations_).second;
}

bool VyreCommandEndedCallbackMgrMOX::removeUpdateCallback(OxDbDatabase* drawing,
                                                          VyreCommandEndedUpdateCallback* callback) {
    Work* const work = workOf(drawing);
    return work && work->updateCallbacks.erase(callback);
}

bool VyreCommandEndedCallbackMgrMOX::removeNotifyCallback(OxDbDatabase* drawing,
                                                          VyreCommandEndedNotifyCallback* callback) {
    Work* const work = workOf(drawing);
    return work && work->notifyCallbacks.erase(callback);
}

bool VyreCommandEndedCallbackMgrMOX::removeFinalCallback(OxDbDatabase* drawing,
                                                         VyreCommandEndedFinalCallback* callback) {
    Work* const work = workOf(drawing);
    return work && work->finalCallbacks.erase(callback);
}

// Returns whether the entry is new. Objects usually arrive in the order of their ids, so insert at the end if possible.
template <class Objects>
static bool enter(Objects& objects, OxDbObjectId object, std::uint64_t value) {
    const std::size_t count = objects.size();
    objects.emplace_hint(objects.end(), object, value);
    return objects.size() != count;
}

bool VyreCommandEndedCallbackMgrMOX::addUpdateObject(const OxDbObjectId& object, std::uint64_t value) {
    Work* const work = beginWork(object.database());
    return work && enter(work->updateObjects, object, value);
}

bool VyreCommandEndedCallbackMgrMOX::addFinalObject(const OxDbObjectId& object, std::uint64_t value) {
    Work* const work = beginWork(object.database());
    return work && enter(work->finalObjects, object, value);
}

bool VyreCommandEndedCallbackMgrMOX::addNotifyValue(const OxDbObjectId& object, std::uint64_t value) {
    Work* const work = beginWork(object.database());
    if (work) work->notifyValues[object].push_back(value);
    return work;
}

const std::vector<std::uint64_t>& VyreCommandEndedCallbackMgrMOX::getNotifyValues(const OxDbObjectId& object) {
    static const std::vector<std::uint64_t> none;
    Work* const work = workOf(object.database());
    if (!work) return none;
    const auto found = work->notifyValues.find(object);
    return found == work->notifyValues.end() ? none : found->second;
}

// --- the phases ---

namespace {

// Calls the callbacks that are registered now, except those that are removed by an earlier callback. Deletes callbacks
// that return false.
template <class Callback, class Call>
void callEach(std::map<Callback*, std::uint64_t>& callbacks, Call&& call) {
    for (const auto& registered : std::vector(callbacks.begin(), callbacks.end())) {
        Callback* const callback = registered.first;
        const auto isRegistered = [&] {
            const auto found = callbacks.find(callback);
            return found != callbacks.end() && found->second == registered.second;
        };
        if (!callback || !isRegistered() || call(*callback) || !isRegistered()) continue;
        callbacks.erase(callback);
        delete callback;
    }
}

// Visits all entries in order. If a visit adds entries later in this order, they are visited too. If a visit throws,
// all entries are kept for the next time.
template <class Entries, class Visit>
void visitAndClear(Entries& entries, Visit&& visit) {
    for (auto next = entries.begin(); next != entries.end();) {
        const auto entry = *next;
        visit(entry);
        if constexpr (requires { typename Entries::mapped_type; })
            next = entries.upper_bound(entry.first);
        else
            next = entries.upper_bound(entry);
    }
    entries.clear();
}

template <class Hook>
void callHook(OxDbObjectId id, OxDb::OpenMode mode, Hook&& hook) {
    const TransactionAwareOpen object(id, mode);
    if (auto* const tree = dynamic_cast<VyreITreeoidObject*>(object.get())) hook(*tree);
}

}  // namespace

void VyreCommandEndedCallbackMgrMOX::runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) {
    Work* const work = workOf(drawing);
    if (!work) return;
    callEach(work->updateCallbacks, [&](auto& callback) { return callback.call(context, false); });
    runObjectUpdates(*work, context);
}

// Works in passes: objects that are added during a pass are updated in the next one. If an update throws, the remaining
// objects are kept for the end of the next command.
void VyreCommandEndedCallbackMgrMOX::runObjectUpdates(Work& work, const std::uint64_t& context) {
    Objects pass;
    try {
        while (!work.updateObjects.empty())
            for (pass.swap(work.updateObjects); !pass.empty();) {
                const auto [id, value] = pass.extract(pass.begin()).value();
                callHook(id, OxDb::kForWrite, [&](auto& object) { object.commandEndedUpdate(context, value); });
            }
    } catch (...) {
        work.updateObjects.merge(pass);
        throw;
    }
}

void VyreCommandEndedCallbackMgrMOX::runNotifyPhase(OxDbDatabase* drawing) {
    Work* const work = workOf(drawing);
    if (!work) return;
    callEach(work->notifyCallbacks, [](auto& callback) { return callback.call(); });
    visitAndClear(work->notifyValues, [](const auto& entry) {
        callHook(entry.first, OxDb::kForRead, [&](auto& object) { object.commandEndedNotify(entry.second); });
    });
}

void VyreCommandEndedCallbackMgrMOX::runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) {
    Work* const work = workOf(drawing);
    if (!work) return;
    callEach(work->finalCallbacks, [&](auto& callback) { return callback.call(context); });
    visitAndClear(work->finalObjects, [&](const auto& entry) {
        callHook(entry.first, OxDb::kForRead, [&](auto& object) { object.commandEndedFinal(context, entry.second); });
    });
}

void VyreCommandEndedCallbackMgrMOX::runAllPhases(OxDbDatabase* drawing) {
    Work* const work = workOf(drawing);
    // A callback may run transactions of its own. Their end must not start the phases again.
    if (!work || work->running) return;
    const ScopedMark running(work->running);

    constexpr std::uint64_t context = 0;
    runUpdatePhase(drawing, context);
    {
        // While objects are notified, they must not add new work. So remove the manager from the host's registry of
        // services, where they would look for it.
        struct Withdrawn {
            ~Withdrawn() {
                if (manager) oxrxSysRegistry()->atPut(registryName, manager);
            }
            VyreCommandEndedCallbackMgrMOX* const manager = removeManagerFromRegistry();
        } const withdrawn;
        runNotifyPhase(drawing);
    }
    runFinalPhase(drawing, context);
    // A callback of the last phase may have changed objects in a transaction of its own, so update these objects.
    runObjectUpdates(*work, context);
}
