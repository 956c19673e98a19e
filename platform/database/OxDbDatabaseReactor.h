#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

// Is notified of changes to the objects of a drawing. During a notification, its object can be opened for read.
//
// Notifications are also sent during undo and redo, which reverse the changes of listeners too. A listener that changes
// other objects must therefore do nothing while `object->database()->undoLog().isReplaying()`.
class OxDbDatabaseReactor : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbDatabaseReactor);

    virtual void objectAppended(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectUnAppended(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectReAppended(const OxDbDatabase*, const OxDbObject*) {}
    // Called before the first change, so the object is still unchanged.
    virtual void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectModified(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectErased(const OxDbDatabase*, const OxDbObject*, bool /*erased*/) {}
    virtual void headerSysVarWillChange(const OxDbDatabase*, const char16_t* /*name*/) {}
    virtual void headerSysVarChanged(const OxDbDatabase*, const char16_t* /*name*/, bool /*success*/) {}
    virtual void proxyResurrectionCompleted(const OxDbDatabase*, const char16_t* /*application*/,
                                            OxArray<OxDbObjectId>&) {}
    virtual void goodbye(const OxDbDatabase*) {}
};
