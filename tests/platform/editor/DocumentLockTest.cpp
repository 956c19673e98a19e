/*
 * Locks the document of a drawing through nested scope objects and checks the lock count, the
 * current document and locks without a live drawing.
 */
#include <gtest/gtest.h>

#include "editor/OxAxDocLock.h"
#include "host/HostSession.h"
#include "machine/TestMachine.h"

TEST(DocumentLock, NestsAndOutlivesItsDrawing) {
    TestMachine machine;
    HostSession host;
    OxDbDatabase* const first = host.newDocument();
    OxDbDatabase* const second = host.newDocument();
    KivDocumentManager& manager = KivDocumentManager::only();
    KivDocument* const document = manager.documentOf(first);
    {
        const OxAxDocLock normal(first);
        // The document made last is current, and a lock without MakeCurrent leaves it so.
        EXPECT_EQ(manager.currentDocument()->database(), second);
        const OxAxDocLock nested(first, OxAxDocLock::MakeCurrent);
        EXPECT_EQ(manager.currentDocument(), document);
        EXPECT_EQ(document->lockCount(), 2);
    }
    EXPECT_EQ(manager.currentDocument()->database(), second);
    EXPECT_EQ(document->lockCount(), 0);
    EXPECT_EQ(document->highestLockCount(), 2);
    EXPECT_EQ(OxApDocManager::unlockDocument(document), Quarn::eInvalidInput);

    // Destructors run in reverse order, so late ends after its document has been closed, and none
    // has no document at all.
    const OxAxDocLock none(nullptr, OxAxDocLock::MakeCurrent);
    const OxAxDocLock late(second, OxAxDocLock::MakeCurrent);
    host.closeDocument(second);
    const OxAxDocLock gone(second);
}
