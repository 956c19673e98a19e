#pragma once

#include <cstdint>

#include "editor/KivDocument.h"

// Locks documents while code outside a command changes them. A document can be locked several times, and must be
// unlocked as often. Writing without a lock also works.
class OxApDocManager {
public:
    enum Mode { Write = 4 };

    // Returns `eNullObjectPointer` if there is no document.
    static Quarn::ErrorStatus lockDocument(KivDocument* document, Mode mode = Write);
    // Returns `eInvalidInput` if the document isn't locked.
    static Quarn::ErrorStatus unlockDocument(KivDocument* document);
};

// Locks a drawing's document until the end of the scope. Does nothing if the drawing is null or isn't open as a
// document.
//
// The drawing may already be closed, or may be closed before the end of the scope: only its address is used, to look up
// the document.
class OxAxDocLock {
public:
    enum Type {
        Normal,
        MakeCurrent  // also makes the document the current one until the end of the lock
    };

    explicit OxAxDocLock(const OxDbDatabase* drawing, Type type = Normal);
    ~OxAxDocLock();
    OxAxDocLock(const OxAxDocLock&) = delete;
    OxAxDocLock& operator=(const OxAxDocLock&) = delete;

private:
    const OxDbDatabase* locked_ = nullptr;
    const OxDbDatabase* formerlyCurrent_ = nullptr;
};
