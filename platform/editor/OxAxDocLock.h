#pragma once

#include <cstdint>

#include "editor/KivDocument.h"

// Locks documents while they are changed from outside a command. Locks nest, and each needs its unlocking. Writing
// without one is allowed.
class OxApDocManager {
public:
    enum Mode { Write = 4 };

    // `eNullObjectPointer` without a document.
    static Quarn::ErrorStatus lockDocument(KivDocument* document, Mode mode = Write);
    // `eInvalidInput` for a document that isn't locked.
    static Quarn::ErrorStatus unlockDocument(KivDocument* document);
};

// Locks the document of a drawing while it lives. A drawing without one, or none at all, needs no lock.
//
// The drawing is only looked up by its address, before and after: it may be gone by then, and even before.
class OxAxDocLock {
public:
    enum Type {
        Normal,
        MakeCurrent  // until the end of the lock
    };

    explicit OxAxDocLock(const OxDbDatabase* drawing, Type type = Normal);
    ~OxAxDocLock();
    OxAxDocLock(const OxAxDocLock&) = delete;
    OxAxDocLock& operator=(const OxAxDocLock&) = delete;

private:
    const OxDbDatabase* locked_ = nullptr;
    const OxDbDatabase* formerlyCurrent_ = nullptr;
};
