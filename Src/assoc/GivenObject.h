#pragma once

#include <memory>

#include "database/OxDbDatabase.h"

// Adds a new object that a caller has given, and lets `enter` put it in its place. It is taken over when both answer 0;
// after any other answer, and after an exception, it is the caller's and in no drawing.
template <class Enter>
Quarn::ErrorStatus addGiven(OxDbDatabase* drawing, OxDbObjectId& id, OxDbObject* object, Enter&& enter) {
    if (!drawing) return Quarn::eNoDatabase;
    if (const auto status = drawing->addOxDbObject(id, object)) return status;
    const auto giveBack = [&](OxDbObject* given) {
        drawing->takeBack(*given);
        id.setNull();
    };
    std::unique_ptr<OxDbObject, decltype(giveBack)> given(object, giveBack);
    const Quarn::ErrorStatus status = enter();
    if (!status) static_cast<void>(given.release());
    return status;
}
