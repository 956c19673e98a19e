#pragma once

#include "editor/PaletteObjects.h"

class OxDbBlockTableRecord;

// These functions make objects of a drawing accessible to other programs. A wrapper is a COM object of the host. It is
// bound to one drawing object at a time, and can then be bound to another one.

// Sets `wrapper` to the wrapper for an interface. All callers share this wrapper, and must not release it. If it
// doesn't exist yet, it is created through the COM class of `object`.
//
// If `attach` is set, the wrapper is also bound to `object`. The call fails if there is no wrapper and the object has
// no COM class. If `attach` isn't set, a wrapper that exists already isn't returned: `wrapper` is left unchanged.
//
// Returns S_OK and does nothing if `object` is null.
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
