#pragma once

#include <optional>

#include "atoms/VyreAttributeTableKey.h"
#include "database/OxDbObject.h"
#include "editor/OxAxDocLock.h"

class IUnknown;
class IVyreAttributeBin;
class VyreBaseProtocols;

// The object that the property palette refers to in a call. It is open for read as long as this target exists.
//
// The palette passes an IUnknown or an id. An IUnknown stands for an object in a drawing, for a part of such an object,
// or for an object that is in no drawing. For a part, `key` selects its values in attribute tables. An object can also
// name another object that the palette shows instead.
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

// Locks the document for an edit in the palette, and opens an object for write that is already open for read. The
// destructor reverses both.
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
