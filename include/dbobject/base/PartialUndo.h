#pragma once

class OxDbDwgFiler;
class OxDbObject;

// Returns the filer to which an object records the change of a single field for undo. Returns null if nothing needs to
// be recorded, for example because undo is off or the object's transaction is being aborted.
//
// Before you call this, assert write access to the object without automatic undo. Then write the address of the class
// whose `applyPartialUndo` will read the record, followed by the field.
OxDbDwgFiler* getUndoFilerForPartialUndo(OxDbObject* object);
