#pragma once

#include "editor/PaletteObjects.h"

class OxDbBlockTableRecord;

// These functions make objects of a drawing accessible to other programs. For this, they use wrappers: COM objects of
// the host, each of which stands for one drawing object. A wrapper can be bound to another drawing object later.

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
// Each drawing has a scratch block, into which objects can be drawn temporarily. Empties this block and returns it, or
// creates it if it is missing or erased. Returns S_OK and does nothing if `drawing` is null.
HRESULT getCachedScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Returns a new block if `entity` is derived from the framework's `KivDbEntity`. Otherwise does the same as
// `getCachedScratchBlock`.
HRESULT getScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block, const OxDbObject* entity = nullptr);

// Draws into a block of the drawing, which `passComBlockRecord` passes to `setBlock`.
class ComBlockReceiver {
public:
    virtual void setBlock(OxDbBlockTableRecord& block, bool flag) = 0;

protected:
    ~ComBlockReceiver() = default;
};
HRESULT passComBlockRecord(ComBlockReceiver* receiver, IComBlock* block);

// Sets `value` to an array of the three numbers. The caller must clear it.
HRESULT pointToVariant(VARIANT& value, double x, double y, double z);
