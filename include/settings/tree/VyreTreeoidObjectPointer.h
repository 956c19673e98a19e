#pragma once

#include "database/OpenMode.h"

class VyreDbTreeNode;
class VyreITreeoidObject;

// Opens a node of the settings tree, or an entity of the product, until the end of the scope. The object may be erased.
class VyreTreeoidObjectPointer {
public:
    explicit VyreTreeoidObjectPointer(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead);

    VyreITreeoidObject* get() const { return treeObject_; }
    VyreITreeoidObject* operator->() const { return treeObject_; }
    explicit operator bool() const { return treeObject_ != nullptr; }
    // Returns null if the object is an entity.
    VyreDbTreeNode* node() const;
    // Returns the status of opening the object. Returns `eNullObjectId` for the null id, and also for objects that
    // can't be in the settings tree.
    Quarn::ErrorStatus status() const { return object_.status(); }

private:
    const SmartObject<OxDbObject> object_;
    VyreITreeoidObject* const treeObject_;
};
