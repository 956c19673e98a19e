#pragma once

#include <optional>

#include "database/OpenMode.h"

// Opens an object for a scope, for code that may run inside a transaction or after its end. The object comes from the
// drawing's transaction where that can hand it out, and then stays with it; else it is opened and closed directly.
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
