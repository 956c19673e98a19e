#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

// Changes to the objects of one drawing. While a notice goes out its object can be opened for read.
//
// They go out during undo and redo, too. These also take back what listeners have changed, so a listener that changes
// other objects does nothing while `object->database()->undoLog().isReplaying()`.
class OxDbDatabaseReactor : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbDatabaseReactor);

    virtual void objectAppended(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectUnAppended(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectReAppended(const OxDbDatabase*, const OxDbObject*) {}
    // The object is still unchanged.
    virtual void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectModified(const OxDbDatabase*, const OxDbObject*) {}
    virtual void objectErased(const OxDbDatabase*, const OxDbObject*, bool /*erased*/) {}
    virtual void headerSysVarWillChange(const OxDbDatabase*, const char16_t* /*name*/) {}
    virtual void headerSysVarChanged(const OxDbDatabase*, const char16_t* /*name*/, bool /*success*/) {}
    virtual void proxyResurrectionCompleted(const OxDbDatabase*, const char16_t* /*application*/,
                                            OxArray<OxDbObjectId>&) {}
    virtual void goodbye(const OxDbDatabase*) {}
};
