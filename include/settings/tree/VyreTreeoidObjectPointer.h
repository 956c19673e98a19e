#pragma once

#include "database/OpenMode.h"

class VyreDbTreeNode;
class VyreITreeoidObject;

// Opens what hangs in a settings tree, a node or an entity, for the scope's time; erased ones too.
//
//     if (const VyreTreeoidObjectPointer object(id); object) object->getParentId();
class VyreTreeoidObjectPointer {
public:
    explicit VyreTreeoidObjectPointer(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead);

    VyreITreeoidObject* get() const { return treeObject_; }
    VyreITreeoidObject* operator->() const { return treeObject_; }
    explicit operator bool() const { return treeObject_ != nullptr; }
    // Null for an entity.
    VyreDbTreeNode* node() const;
    // `eNullObjectId` for the null id and for objects of other classes, which aren't even opened.
    Quarn::ErrorStatus status() const { return object_.status(); }

private:
    const SmartObject<OxDbObject> object_;
    VyreITreeoidObject* const treeObject_;
};
