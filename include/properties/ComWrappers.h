#pragma once

#include "editor/PaletteObjects.h"

class OxDbBlockTableRecord;

// Other programs access the objects of a drawing through wrappers. A wrapper is a COM object of the host. It stands for
// one drawing object at a time, and can later be bound to another one.

// Sets `wrapper` to the wrapper that implements an interface. There is only one wrapper for each interface, so all
// callers share it, and none of them may release it. If the wrapper doesn't exist yet, it is created through the COM
// class of `object`.
//
// If `attach` is set, the wrapper is then bound to `object`. The call fails if the wrapper doesn't exist and the object
// has no COM class.
//
// If `attach` isn't set, the function only creates a missing wrapper. If the wrapper exists already, the variable
// `wrapper` is left unchanged.
//
// Returns S_OK and does nothing if `object` is null.
HRESULT getComWrapper(OxDbObject* object, const GUID& interfaceId, IUnknown*& wrapper, bool attach);
HRESULT releaseComWrappers();

// Creates a block without a name, for temporary use.
HRESULT createAnonymousBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Erases everything in the block.
HRESULT clearComBlock(IComBlock& block);
// Returns the drawing's scratch block: a block for objects that are needed only temporarily. The block is emptied
// first, or created if it is missing or erased. Returns S_OK and does nothing if `drawing` is null.
HRESULT getCachedScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Returns a block for objects that are needed only temporarily. This is a new block if `entity` is derived from
// `KivDbEntity`, and otherwise the drawing's scratch block (see `getCachedScratchBlock`).
HRESULT getScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block, const OxDbObject* entity = nullptr);

// Interface of objects that draw into a block. `passComBlockRecord` opens the block and passes it to `setBlock`.
class ComBlockReceiver {
public:
    virtual void setBlock(OxDbBlockTableRecord& block, bool flag) = 0;

protected:
    ~ComBlockReceiver() = default;
};
HRESULT passComBlockRecord(ComBlockReceiver* receiver, IComBlock* block);

// Sets `value` to an array of the three numbers. The caller must free it with `VariantClear`.
HRESULT pointToVariant(VARIANT& value, double x, double y, double z);
