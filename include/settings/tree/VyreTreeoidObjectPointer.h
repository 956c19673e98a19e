#pragma once

#include "database/OpenMode.h"

class VyreDbTreeNode;
class VyreITreeoidObject;

// Opens an object of the settings tree, which is a node or a product entity, until the end of the scope. Also opens
// erased objects.
class VyreTreeoidObjectPointer {
public:
    explicit VyreTreeoidObjectPointer(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead);

    VyreITreeoidObject* get() const { return treeObject_; }
    VyreITreeoidObject* operator->() const { return treeObject_; }
    explicit operator bool() const { return treeObject_ != nullptr; }
    // Returns null if the object is an entity.
    VyreDbTreeNode* node() const;
    // Returns `eNullObjectId` for the null id, and for objects of other classes, which aren't opened.
    Quarn::ErrorStatus status() const { return object_.status(); }

private:
    const SmartObject<OxDbObject> object_;
    VyreITreeoidObject* const treeObject_;
};
