#pragma once

#include <cstdint>
#include <vector>

class OxDbDatabase;
class OxDbObjectId;

// Work that is postponed until the end of a command. If `call` returns true, the callback is kept for the next command;
// otherwise, it is deleted. `context` is the value that was passed to the function that runs the phase.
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

// Collects work for each drawing. The work is done when the drawing's outermost transaction has ended, in three phases:
//
//     update    Objects are opened for write. This phase is repeated until no new work is added.
//     notify    Objects are opened for read and get all values that were added for them.
//     final     Objects are opened for read.
//
// Each phase first calls its callbacks, and then the functions of its objects (VyreITreeoidObject). Objects that can't
// be opened are skipped.
//
// While callbacks and objects are called, they may add and remove work. The manager owns a callback from the time it is
// added until it is removed. When a drawing is closed, its remaining work is discarded without deleting the callbacks.
//
// The manager is registered in the host's system registry under "VyreCommandEndedCallbackMgr". It can also be used
// through `VyreBaseServices`, whose functions return false during the notify phase. Don't reorder the virtual
// functions: other modules are compiled against this order.
class VyreCommandEndedCallbackMgr {
public:
    virtual bool queryFlag0(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag1(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag2() = 0;

    // The functions that add something return whether the callback is new or, for an object, whether the object doesn't
    // have that value yet. They add nothing if the drawing is null.
    virtual bool addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual bool addUpdateObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual void runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;

    // Adds the value even if the object already has it.
    virtual bool addNotifyValue(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual bool removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual const std::vector<std::uint64_t>& getNotifyValues(const OxDbObjectId& object) = 0;
    virtual void runNotifyPhase(OxDbDatabase* drawing) = 0;

    virtual bool addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual bool addFinalObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual void runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;

    // Always returns 0.
    virtual int queryState(OxDbDatabase* drawing) = 0;
    virtual void runAllPhases(OxDbDatabase* drawing) = 0;

protected:
    ~VyreCommandEndedCallbackMgr() = default;
};

// Returns the manager that is registered in the host's system registry. Returns null if the module isn't running, and
// during the notify phase.
VyreCommandEndedCallbackMgr* getCommandEndedCallbackMgr();
