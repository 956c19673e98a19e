#pragma once

#include "database/OxDbFullSubentPath.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"

class OxDbObject;

// The wrappers in which selected objects are passed to the sources of properties (PaletteInterfaces.h). A source gets
// an `IUnknown` and queries it for one of the following interfaces.

// An object in a drawing. `detach` empties the wrapper.
class IPaletteObjectId : public IUnknown {
public:
    static constexpr GUID iid = {0x5F3C54C0, 0x49E1, 0x11CF, {0x93, 0xD5, 0x08, 0x00, 0x09, 0x9E, 0xB3, 0xB7}};
    virtual HRESULT getObjectId(OxDbObjectId* id) = 0;
    virtual HRESULT detach() = 0;

protected:
    ~IPaletteObjectId() = default;
};

// A part of an entity.
class IPaletteSubentity : public IUnknown {
public:
    static constexpr GUID iid = {0xB374D885, 0xEECE, 0x4138, {0x8C, 0x82, 0x3F, 0xB2, 0x0C, 0x53, 0x87, 0x88}};
    virtual HRESULT getPath(OxDbFullSubentPath* path) = 0;

protected:
    ~IPaletteSubentity() = default;
};

// An object that is in no drawing. `takeObject` returns the object and empties the wrapper, so the caller must return
// the object with `giveObject` before using the wrapper again. If `giveObject` gets an object of a drawing, the wrapper
// then represents that object.
class IPaletteObjectPointer : public IUnknown {
public:
    static constexpr GUID iid = {0xADAAAEC4, 0xC7FE, 0x11D5, {0x8D, 0x60, 0x00, 0x10, 0x83, 0x02, 0x43, 0xCE}};
    virtual HRESULT takeObject(OxDbObject** object) = 0;
    virtual HRESULT giveObject(OxDbObject*& object) = 0;

protected:
    ~IPaletteObjectPointer() = default;
};

// The host's wrapper for an object, which may be in a drawing or in none. The wrapper never owns the object.
class PaletteObject : public ComObject<IPaletteObjectId, IPaletteObjectPointer> {
public:
    PaletteObject() = default;
    explicit PaletteObject(OxDbObjectId id) : id_(id) {}
    explicit PaletteObject(OxDbObject* object) : object_(object) {}

    HRESULT getObjectId(OxDbObjectId* id) override;
    HRESULT detach() override;
    HRESULT takeObject(OxDbObject** object) override;
    HRESULT giveObject(OxDbObject*& object) override;

private:
    OxDbObjectId id_;
    OxDbObject* object_ = nullptr;
};

// The host's wrapper for a part of an entity.
class PaletteSubentity : public ComObject<IPaletteSubentity> {
public:
    explicit PaletteSubentity(const OxDbFullSubentPath& path) : path_(path) {}
    HRESULT getPath(OxDbFullSubentPath* path) override;

private:
    const OxDbFullSubentPath path_;
};

// Base class of objects that know their own COM class.
class ObjectWithClassID {
public:
    virtual Quarn::ErrorStatus subGetClassID(GUID& classId) const = 0;

protected:
    ~ObjectWithClassID() = default;
};

// The COM class that represents the objects of a runtime class and of its derived classes. Most runtime classes have
// none; `getClassID` then returns `eKeyNotFound`.
Quarn::ErrorStatus getClassID(const OxDbObject& object, GUID& classId);
void setClassID(const OxRxClass* objectClass, const GUID& classId);
void unregisterClassID(const OxRxClass* objectClass);

// --- a drawing as other programs see it ---

class IComBlock : public IUnknown {
public:
    static constexpr GUID iid = {0x3280D375, 0x1DE4, 0x4DA2, {0x89, 0xEE, 0x59, 0x1E, 0x86, 0x00, 0x56, 0xDD}};
    virtual HRESULT count(LONG* count) = 0;
    // Erases the entity with that index.
    virtual HRESULT deleteItem(LONG index) = 0;
    virtual HRESULT getObjectId(OxDbObjectId* id) = 0;

protected:
    ~IComBlock() = default;
};

class IComDrawing : public IUnknown {
public:
    static constexpr GUID iid = {0x3280D375, 0x1DE4, 0x4DA2, {0x89, 0xEE, 0x59, 0x1E, 0x86, 0x00, 0x56, 0xDC}};
    // Adds a block. The insertion point is an array of three doubles. If the name is "*U", an unused number is
    // appended.
    virtual HRESULT addBlock(VARIANT insertionPoint, BSTR name, IComBlock** block) = 0;

protected:
    ~IComDrawing() = default;
};

// Returns a COM object for the drawing, or null if `drawing` is null. Callers can query it for `IComDrawing`. It
// doesn't keep the drawing alive.
ComPointer<IUnknown> comObjectOf(OxDbDatabase* drawing);
