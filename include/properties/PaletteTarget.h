#pragma once

#include <optional>

#include "atoms/VyreAttributeTableKey.h"
#include "database/OxDbObject.h"
#include "editor/OxAxDocLock.h"

class IUnknown;
class IVyreAttributeBin;
class VyreBaseProtocols;

// The drawing object whose properties the palette reads or changes. The constructor opens the object for read, and the
// destructor closes it.
//
// The palette identifies the object by an id or by a COM object. A COM object can also stand for a part of a drawing
// object, or for an object that is in no drawing. For a part, `key` selects the values of this part in attributes that
// contain tables.
//
// An object can name another object whose properties are shown instead (`VyreBaseProtocols::getPaletteObjectId`). In
// that case, the other object is opened.
class PaletteTarget {
public:
    explicit PaletteTarget(IUnknown* paletteObject);
    explicit PaletteTarget(OxDbObjectId id) { open(id); }

    explicit operator bool() const { return object(); }
    OxDbObject* object() const { return opened_ ? opened_->get() : nullptr; }
    const VyreAttributeTableKey& key() const { return key_; }
    // Returns `eNullObjectPointer` if there is no object, `eNullObjectId` if the id is null, and otherwise the result
    // of opening the object.
    Quarn::ErrorStatus status() const { return opened_ ? opened_->status() : Quarn::eNullObjectPointer; }

    // Return null if there is no object, or if the object has no attributes or protocols.
    IVyreAttributeBin* attributes() const;
    VyreBaseProtocols* protocols() const;

private:
    void open(OxDbObjectId id);

    std::optional<SmartObject<OxDbObject>> opened_;
    VyreAttributeTableKey key_;
};

// Prepares an object for a change by the palette. The constructor locks the object's document, and makes the object
// writable if it is open for read. The destructor reverses both steps.
class PaletteEdit {
public:
    explicit PaletteEdit(OxDbObject* object)
        : lock_(object ? object->database() : nullptr), access_(object, OxDb::kForWrite) {}
    // Returns false if the object can't be opened for write, for example because its layer is locked.
    explicit operator bool() const { return access_.get(); }

private:
    const OxAxDocLock lock_;
    const SmartObject<OxDbObject> access_;
};
