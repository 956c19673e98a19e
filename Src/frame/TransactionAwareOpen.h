#pragma once

#include <optional>

#include "database/OpenMode.h"

// Opens an object until the end of the scope. Can be used both inside a transaction and after its end. If the drawing's
// transaction can open the object, the object remains open until the transaction ends. Otherwise, it is opened and
// closed directly.
class TransactionAwareOpen {
public:
    TransactionAwareOpen(OxDbObjectId id, OxDb::OpenMode mode, bool openErased = false);

    OxDbObject* get() const { return object_; }
    Quarn::ErrorStatus status() const { return status_; }

private:
    OxDbObject* object_ = nullptr;
    Quarn::ErrorStatus status_ = Quarn::eOk;
    std::optional<OpenedObject<OxDbObject>> direct_;
};
