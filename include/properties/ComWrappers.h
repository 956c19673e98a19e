#pragma once

#include "editor/PaletteObjects.h"

class OxDbBlockTableRecord;

// Objects of the drawing as other programs see them: COM objects of the host's that are bound to one drawing object
// after the other.

// The wrapper for an interface, made by the COM class of the first object that asks; all that ask for it share it.
// `attach`: binds it to the object and hands it out. Otherwise it is only handed out when it's new. The caller gets no
// reference. S_OK, and nothing happens, for null and for an object without a COM class.
HRESULT getComWrapper(OxDbObject* object, const GUID& interfaceId, IUnknown*& wrapper, bool attach);
HRESULT releaseComWrappers();

// A new block without a name, for passing use.
HRESULT createAnonymousBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// Erases what is in it.
HRESULT clearComBlock(IComBlock& block);
// The drawing's one, emptied; made anew when somebody has erased it. S_OK, and nothing happens, for null.
HRESULT getCachedScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block);
// For an entity of the framework's, a block of its own.
HRESULT getScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block, const OxDbObject* entity = nullptr);

// Who draws into a block of the drawing.
class ComBlockReceiver {
public:
    virtual void setBlock(OxDbBlockTableRecord& block, bool flag) = 0;

protected:
    ~ComBlockReceiver() = default;
};
HRESULT passComBlockRecord(ComBlockReceiver* receiver, IComBlock* block);

// An array of the three doubles, for the caller to clear.
HRESULT pointToVariant(VARIANT& value, double x, double y, double z);
