#pragma once

class OxDbDwgFiler;
class OxDbObject;

// Where an object records a change of a single field, headed by the address of the class that will read it again
// (`applyPartialUndo`). Assert write access without automatic undo before. Null when nothing is recorded, also for an
// object of a transaction that is being taken back.
OxDbDwgFiler* getUndoFilerForPartialUndo(OxDbObject* object);
