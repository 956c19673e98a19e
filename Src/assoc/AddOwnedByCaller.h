#pragma once

#include <memory>

#include "database/OxDbDatabase.h"

// Adds an object created by the caller to the drawing, and calls `enter` to connect it with its owner. If both return
// `eOk`, the object belongs to the drawing and remains open. If either fails or throws, the object is removed from the
// drawing again and still belongs to the caller.
template <class Enter>
Quarn::ErrorStatus addOwnedByCaller(OxDbDatabase* drawing, OxDbObjectId& id, OxDbObject* object, Enter&& enter) {
    if (!drawing) return Quarn::eNoDatabase;
    if (const auto status = drawing->addOxDbObject(id, object)) return status;
    const auto returnToCaller = [&](OxDbObject* given) {
        drawing->removeNewObject(*given);
        id.setNull();
    };
    std::unique_ptr<OxDbObject, decltype(returnToCaller)> given(object, returnToCaller);
    const Quarn::ErrorStatus status = enter();
    if (!status) static_cast<void>(given.release());
    return status;
}
