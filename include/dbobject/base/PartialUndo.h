#pragma once

class OxDbDwgFiler;
class OxDbObject;

// Returns the filer to which an object writes the present value of a field before changing it, so that undo can restore
// this field. Returns null if nothing needs to be recorded, for example because undo is off or the object's transaction
// is being aborted.
//
// To record a change:
//
//     1. Assert write access to the object, without automatic undo.
//     2. Call this function.
//     3. If it returns a filer, write the address of the class whose `applyPartialUndo` will read the record, and then
//        the field.
OxDbDwgFiler* getUndoFilerForPartialUndo(OxDbObject* object);
