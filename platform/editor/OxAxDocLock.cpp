/*
 * A lock finds its document through the drawing's address, counts the lock on it and can switch
 * the current document. The destructor looks both documents up again, since either may have closed
 * meanwhile.
 */
#include "editor/OxAxDocLock.h"

#include <algorithm>

Quarn::ErrorStatus OxApDocManager::lockDocument(KivDocument* document, Mode) {
    if (!document) return Quarn::eNullObjectPointer;
    // Unlocking doesn't lower `mostLocks_`: after two nested locks and two unlocks, `locks_` is 0
    // and `mostLocks_` is still 2.
    document->mostLocks_ = std::max(document->mostLocks_, ++document->locks_);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxApDocManager::unlockDocument(KivDocument* document) {
    if (!document) return Quarn::eNullObjectPointer;
    if (!document->locks_) return Quarn::eInvalidInput;
    --document->locks_;
    return Quarn::eOk;
}

OxAxDocLock::OxAxDocLock(const OxDbDatabase* drawing, Type type) {
    KivDocumentManager& manager = KivDocumentManager::only();
    KivDocument* const document = manager.documentOf(drawing);
    // On failure `locked_` stays null, so the destructor neither unlocks nor switches anything.
    if (OxApDocManager::lockDocument(document)) return;
    locked_ = drawing;
    if (type != MakeCurrent || document == manager.currentDocument()) return;
    if (manager.currentDocument()) formerlyCurrent_ = manager.currentDocument()->database();
    manager.makeCurrent(document);
}

OxAxDocLock::~OxAxDocLock() {
    KivDocumentManager& manager = KivDocumentManager::only();
    if (locked_) OxApDocManager::unlockDocument(manager.documentOf(locked_));
    if (KivDocument* const former = formerlyCurrent_ ? manager.documentOf(formerlyCurrent_) : nullptr)
        manager.makeCurrent(former);
}
