#pragma once

#include <map>
#include <set>

#include "database/OxDbDatabaseReactor.h"
#include "frame/base/ClassRegistration.h"
#include "frame/base/VyreCommandEndedCallbackMgr.h"

class VyreDatabaseDataVyreBase;

// The waiting work is stored in the data of each drawing and is deleted together with it. So this class needs no
// notifications from the host. It derives from `OxDbDatabaseReactor` only to keep its place in the host's class tree.
class VyreCommandEndedCallbackMgrMOX final : public OxDbDatabaseReactor, public VyreCommandEndedCallbackMgr {
    VYRE_DECLARE_CLASS(VyreCommandEndedCallbackMgrMOX);

    bool queryFlag0(OxDbDatabase*) override { return false; }
    bool queryFlag1(OxDbDatabase*) override { return false; }
    bool queryFlag2() override { return false; }

    bool addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) override;
    bool addUpdateObject(const OxDbObjectId& object, std::uint64_t value) override;
    bool removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) override;
    void runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) override;

    bool addNotifyValue(const OxDbObjectId& object, std::uint64_t value) override;
    bool addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) override;
    bool removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) override;
    const std::vector<std::uint64_t>& getNotifyValues(const OxDbObjectId& object) override;
    void runNotifyPhase(OxDbDatabase* drawing) override;

    bool addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) override;
    bool addFinalObject(const OxDbObjectId& object, std::uint64_t value) override;
    bool removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) override;
    void runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) override;

    int queryState(OxDbDatabase*) override { return 0; }
    void runAllPhases(OxDbDatabase* drawing) override;

private:
    using Objects = std::set<std::pair<OxDbObjectId, std::uint64_t>>;
    // Each callback with a unique number. Without the number, a new callback that has the same address as a deleted one
    // would be mistaken for it.
    template <class Callback>
    using Callbacks = std::map<Callback*, std::uint64_t>;

    // The work that is waiting in a drawing.
    struct Work {
        explicit Work(VyreDatabaseDataVyreBase&) {}

        Objects updateObjects;
        Callbacks<VyreCommandEndedUpdateCallback> updateCallbacks;
        std::map<OxDbObjectId, std::vector<std::uint64_t>> notifyValues;
        Callbacks<VyreCommandEndedNotifyCallback> notifyCallbacks;
        Objects finalObjects;
        Callbacks<VyreCommandEndedFinalCallback> finalCallbacks;
        bool running = false;
    };

    // Return null if the drawing has been closed. `workOf` also returns null if there is no work, and `beginWork`
    // creates it.
    static Work* workOf(OxDbDatabase* drawing);
    static Work* beginWork(OxDbDatabase* drawing);
    static void runObjectUpdates(Work& work, const std::uint64_t& context);

    std::uint64_t registrations_ = 0;
};

// Add the manager to the host's system registry when the module starts, and remove and delete it at the end.
void registerCommandEndedCallbackMgr();
void unregisterCommandEndedCallbackMgr();
