/*
 * Takes a drawing through its life in memory and tells listeners about each stage. `drawingMade`
 * counts the drawing and begins its data, `readDrawing` and `saveAs` exchange its contents with a
 * file, and `drawingClosing` detaches it from documents and listeners before ending that data. The
 * count is shared, so each `drawingMade` needs exactly one matching `drawingClosing`. Failed reads
 * and saves are announced whether they arrive as a status or as an exception, and the exception
 * then goes on to the caller.
 */
#include "host/DrawingLife.h"

#include "database/GuardedCall.h"
#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "drawings/DrawingFile.h"
#include "editor/KivDocument.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDrawingState.h"
#include "host/HostNotices.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/VyreFilename.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

static int drawingsInMemory = 0;

int openDrawings() {
    return drawingsInMemory;
}

static CString fullPath(const CString& path) {
    const VyreFilename folder(Machine::current().currentFolder);
    // A path that can't be made absolute is used as given.
    return VyreFilename::absolute(VyreFilename(path), folder).value_or(VyreFilename(path)).text();
}

void drawingMade(OxDbDatabase& drawing) {
    ++drawingsInMemory;
    // Listeners run before `kivBeginDrawingData`, so they can't rely on what it sets up.
    notifyHostReactors(&OxRxEventReactor::drawingMade, &drawing);
    kivBeginDrawingData(&drawing);
}

// A missing file returns before the name changes or anything is announced. `isRead` is optional
// and runs only after a successful read, so its work is done when listeners hear that opening is
// complete.
ErrorStatus readDrawing(OxDbDatabase& drawing, const CString& path, bool recover, const std::function<void()>& isRead) {
    if (!exists(path)) return Quarn::eFileNotFound;
    const CString file = fullPath(path);
    drawing.setFileName(file, true);
    ErrorStatus status = eOk;
    try {
        notifyHostReactors(&OxRxEventReactor::dwgFileOpened, &drawing, file);
        // This scope ends with the `try` block, so it no longer applies in the failure
        // notifications or in `isRead`.
        const KivSwitchScope reading(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
        status = readDrawingFile(drawing, file, recover);
        if (!status && recover) kivRepairEntities(drawing);
    } catch (...) {
        notifyHostReactors(&OxRxEventReactor::dwgFileOpenFailed, &drawing);
        throw;
    }
    if (status) {
        notifyHostReactors(&OxRxEventReactor::dwgFileOpenFailed, &drawing);
        return status;
    }
    if (isRead) isRead();
    notifyHostReactors(&OxRxEventReactor::initialDwgFileOpenComplete, &drawing);
    return eOk;
}

// The drawing doesn't become a document, so it never becomes the working drawing, and modules aren't informed of it.
ErrorStatus OxDbDatabase::readDwgFile(const char16_t* path, int mode, bool, const char16_t*) {
    // Mode 4 reads with recovery; any other value reads normally.
    constexpr int recovering = 4;
    return readDrawing(*this, path, mode == recovering);
}

// Each `beginSave` is followed by either `saveComplete` or `abortSave`, even if an exception is thrown. During
// `beginSave`, the drawing still has its old name and may be changed.
ErrorStatus OxDbDatabase::saveAs(const char16_t* path, bool automatic) {
    const CString target = fullPath(path);
    if (target.IsEmpty()) return Quarn::eInvalidInput;
    ErrorStatus status = eOk;
    try {
        notifyHostReactors(&OxRxEventReactor::beginSave, this, target);
        status = writeDrawingFile(*this, target);
    } catch (...) {
        notifyHostReactors(&OxRxEventReactor::abortSave, this);
        throw;
    }
    if (status) {
        notifyHostReactors(&OxRxEventReactor::abortSave, this);
        return status;
    }
    // The name changes only after the file has been written, so a failed save keeps the old one.
    // An automatic save keeps it too.
    if (!automatic) setFileName(target);
    notifyHostReactors(&OxRxEventReactor::saveComplete, this, target);
    return eOk;
}

void drawingClosing(OxDbDatabase& drawing) {
    drawing.transactions().abortDownTo(0);
    auto& documents = KivDocumentManager::only();
    documents.close(&drawing);
    // This comes after the document is closed, so the replacement is chosen from the state after
    // closing. Without a current document, the working drawing becomes null.
    if (auto* services = oxdbHostApplicationServices(); services && services->workingDatabase() == &drawing)
        services->setWorkingDatabase(documents.currentDocument() ? documents.currentDocument()->database() : nullptr);
    // Unlike in `readDrawing`, the switch isn't tied to a scope and stays set during the
    // notifications below.
    if (KivDrawingState* state = KivDrawingState::of(&drawing)) state->updatesOff = true;

    // Notify all listeners even if one of them throws, because they may have pointers to the drawing.
    oxrxEvent()->reactors.notify([&](OxRxEventReactor& r) { quietly([&] { r.drawingClosing(&drawing); }); });
    // The drawing's own listeners follow the host's, and both run before `kivEndDrawingData`.
    drawing.reactors().notify([&](OxDbDatabaseReactor& r) { quietly([&] { r.goodbye(&drawing); }); });
    kivEndDrawingData(&drawing);
    --drawingsInMemory;
}
