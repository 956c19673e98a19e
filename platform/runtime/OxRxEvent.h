#pragma once

#include "runtime/OxRxClass.h"
#include "runtime/ReactorList.h"

class OxDbDatabase;
class OxDbIdMapping;
class OxGeMatrix3d;

// Notifications about whole drawings. HostSession.h lists their order.
class OxRxEventReactor : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxEventReactor);

    virtual void dwgFileOpened(OxDbDatabase*, const char16_t* /*fileName*/) {}
    virtual void initialDwgFileOpenComplete(OxDbDatabase*) {}
    // Called instead of `initialDwgFileOpenComplete` if the file couldn't be read. The drawing may continue to exist.
    virtual void dwgFileOpenFailed(OxDbDatabase*) {}
    virtual void beginSave(OxDbDatabase*, const char16_t* /*targetName*/) {}
    virtual void saveComplete(OxDbDatabase*, const char16_t* /*actualName*/) {}
    virtual void abortSave(OxDbDatabase*) {}
    virtual void beginInsert(OxDbDatabase* /*to*/, const OxGeMatrix3d&, OxDbDatabase* /*from*/) {}
    virtual void beginInsert(OxDbDatabase* /*to*/, const char16_t* /*blockName*/, OxDbDatabase* /*from*/) {}
    virtual void otherInsert(OxDbDatabase* /*to*/, OxDbIdMapping&, OxDbDatabase* /*from*/) {}
    virtual void endInsert(OxDbDatabase* /*to*/) {}
    virtual void otherWblock(OxDbDatabase* /*to*/, OxDbIdMapping&, OxDbDatabase* /*from*/) {}
    virtual void endWblock(OxDbDatabase* /*to*/) {}
    virtual void beginWblockObjects(OxDbDatabase* /*from*/, OxDbIdMapping&) {}
    virtual void beginDeepCloneXlation(OxDbIdMapping&, Quarn::ErrorStatus*) {}
    virtual void abortDeepClone(OxDbIdMapping&) {}
    virtual void endDeepClone(OxDbIdMapping&) {}
    virtual void beginAttach(OxDbDatabase* /*to*/, const char16_t* /*path*/, OxDbDatabase* /*from*/) {}
    // Called when a drawing is created or about to be closed, for caches that contain pointers to drawings.
    virtual void drawingMade(OxDbDatabase*) {}
    virtual void drawingClosing(OxDbDatabase*) {}
};

class OxRxEvent : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxEvent);

    void addReactor(OxRxEventReactor* reactor) { reactors.add(reactor); }
    void removeReactor(OxRxEventReactor* reactor) { reactors.remove(reactor); }

    ReactorList<OxRxEventReactor> reactors;
};

// Returns the "OxRxEvent" of the system registry.
OxRxEvent* oxrxEvent();
