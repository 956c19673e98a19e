#pragma once

#include <cstdint>
#include <vector>

class OxDbDatabase;
class OxDbObjectId;

// Work that waits for the end of a command. `call` answers whether it stays for the next command too; else it is
// destroyed. `context` is handed through from whoever runs the phase.
class VyreCommandEndedUpdateCallback {
public:
    virtual ~VyreCommandEndedUpdateCallback() = default;
    virtual bool call(const std::uint64_t& context, bool flag) = 0;
};

class VyreCommandEndedNotifyCallback {
public:
    virtual ~VyreCommandEndedNotifyCallback() = default;
    virtual bool call() = 0;
};

class VyreCommandEndedFinalCallback {
public:
    virtual ~VyreCommandEndedFinalCallback() = default;
    virtual bool call(const std::uint64_t& context) = 0;
};

// Collects work for each drawing and does it when the drawing's outermost transaction has ended, in three phases:
// - update: objects are open for write. It goes on until nobody has asked for more.
// - notify: objects are open for read, and get all values that were left for them.
// - final: objects are open for read.
// Each phase calls its callbacks first, then the hooks of its objects (VyreITreeoidObject). Objects that can't be
// opened are left out.
//
// Callbacks and hooks may add and remove work while they run. A callback belongs to the manager from adding to
// removing; work of a drawing that closes is dropped, and its callbacks are the caller's again.
//
// Found in the host's system registry under "VyreCommandEndedCallbackMgr", or through the base services, which answer
// false while the notify phase runs. The order of the operations is part of the interface.
class VyreCommandEndedCallbackMgr {
public:
    virtual bool queryFlag0(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag1(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag2() = 0;

    // Adding answers whether the callback, or the object with that value, is new. Without a drawing nothing is added.
    virtual bool addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual bool addUpdateObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual void runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;

    // Keeps equal values too.
    virtual bool addNotifyValue(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual bool removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual const std::vector<std::uint64_t>& getNotifyValues(const OxDbObjectId& object) = 0;
    virtual void runNotifyPhase(OxDbDatabase* drawing) = 0;

    virtual bool addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual bool addFinalObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual void runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;

    // Always 0.
    virtual int queryState(OxDbDatabase* drawing) = 0;
    virtual void runAllPhases(OxDbDatabase* drawing) = 0;

protected:
    ~VyreCommandEndedCallbackMgr() = default;
};

// What stands under "VyreCommandEndedCallbackMgr" in the host's system registry. Null while the module isn't running
// and during the notify phase.
VyreCommandEndedCallbackMgr* getCommandEndedCallbackMgr();
