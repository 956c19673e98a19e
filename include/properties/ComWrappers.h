#pragma once

#include "editor/PaletteObjects.h"

class OxDbBlockTableRecord;

// Give other programs access to objects of a drawing. A wrapper is a COM object of the host. It is bound to one drawing
// object at a time and then used for the next one.

// Returns the wrapper for an interface. The wrapper is created through the COM class of the first object that is
// passed, and is shared by all callers, who get no reference of their own.
//
// If `attach` is set, binds the wrapper to the object. Fails if there is no wrapper yet and the object has no COM
// class. If `attach` isn't set, `wrapper` is only set if a new wrapper is created. Returns S_OK and does nothing if
// `object` is null.
HRESULT getComWrapper(OxDbObject* object, const GUID& interfaceId, IUnknown*& wrapper, bool attach);
HRESULT releaseComWrappers();

// Creates a block without a name, for temporary use.
HRESULT createAnonymousBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Erases everything in the block.
HRESULT clearComBlock(IComBlock& block);
// Returns the drawing's scratch block after emptying it. If it was erased, creates a new one. Returns S_OK and does
// nothing if `drawing` is null.
HRESULT getCachedScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Returns the drawing's scratch block, or a new block if `entity` is derived from the framework's `KivDbEntity`.
HRESULT getScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block, const OxDbObject* entity = nullptr);

// Draws into a block of the drawing.
class ComBlockReceiver {
public:
    virtual void setBlock(OxDbBlockTableRecord& block, bool flag) = 0;

protected:
    ~ComBlockReceiver() = default;
};
HRESULT passComBlockRecord(ComBlockReceiver* receiver, IComBlock* block);

// Sets `value` to an array of the three numbers. The caller must clear it.
HRESULT pointToVariant(VARIANT& value, double x, double y, double z);
