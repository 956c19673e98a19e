#pragma once

#include <optional>

#include "atoms/VyreAttributeTableKey.h"
#include "database/OxDbObject.h"
#include "editor/OxAxDocLock.h"

class IUnknown;
class IVyreAttributeBin;
class VyreBaseProtocols;

// The object that the property palette names, open for read as long as the target lives.
//
// The palette hands over an IUnknown or an id. Behind the first stands an object of a drawing, a part of one, whose key
// selects its entries in tables of attributes, or an object in no drawing. An object may also name another one that is
// shown in its place.
class PaletteTarget {
public:
    explicit PaletteTarget(IUnknown* paletteObject);
    explicit PaletteTarget(OxDbObjectId id) { open(id); }

    explicit operator bool() const { return object(); }
    OxDbObject* object() const { return opened_ ? opened_->get() : nullptr; }
    const VyreAttributeTableKey& key() const { return key_; }
    // `eNullObjectPointer` without an object, `eNullObjectId` for the null id, else what opening answered.
    Quarn::ErrorStatus status() const { return opened_ ? opened_->status() : Quarn::eNullObjectPointer; }

    // Both null without an object, and for objects that have none.
    IVyreAttributeBin* attributes() const;
    VyreBaseProtocols* protocols() const;

private:
    void open(OxDbObjectId id);

    std::optional<SmartObject<OxDbObject>> opened_;
    VyreAttributeTableKey key_;
};

// What an edit in the palette needs: the document's lock, and an object that was open for read open for write. Both end
// with it.
class PaletteEdit {
public:
    explicit PaletteEdit(OxDbObject* object)
        : lock_(object ? object->database() : nullptr), access_(object, OxDb::kForWrite) {}
    // False on a locked layer, for example.
    explicit operator bool() const { return access_.get(); }

private:
    const OxAxDocLock lock_;
    const SmartObject<OxDbObject> access_;
};
