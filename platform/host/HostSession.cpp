#include "host/HostSession.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "editor/KivDocument.h"
#include "framework/KivBaseServices.h"
#include "framework/KivDrawingState.h"
#include "host/DrawingLife.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/VyreFilename.h"
#include "runtime/HostRuntime.h"
#include "runtime/OxRxEvent.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

namespace {

// Every drawing of the process, side drawings too.
int openDrawings = 0;

void setWorkingDrawing(OxDbDatabase* drawing) {
    if (auto* services = oxdbHostApplicationServices()) services->setWorkingDatabase(drawing);
}

}  // namespace

// --- a drawing's life
// -------------------------------------------------------------------------------------------------

void drawingMade(OxDbDatabase& drawing) {
    ++openDrawings;
    oxrxEvent()->reactors.notify([&](OxRxEventReactor& r) { r.drawingMade(&drawing); });
    kivBeginDrawingData(&drawing);
}

void drawingClosing(OxDbDatabase& drawing) {
    if (auto* transactions = drawing.transactionManager())
        while (transactions->numActiveTransactions() && transactions->abortTransaction() == eOk) {
        }
    auto& documents = KivDocumentManager::only();
    documents.close(&drawing);
    if (auto* services = oxdbHostApplicationServices(); services && services->workingDatabase() == &drawing)
        services->setWorkingDatabase(documents.currentDocument() ? documents.currentDocument()->database() : nullptr);
    if (KivDrawingState* state = KivDrawingState::of(&drawing)) state->updatesOff = true;

    oxrxEvent()->reactors.notify([&](OxRxEventReactor& r) { r.drawingClosing(&drawing); });
    drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.goodbye(&drawing); });
    kivEndDrawingData(&drawing);
    --openDrawings;
}

// --- host and documents
// -----------------------------------------------------------------------------------------------

HostSession::HostSession() {
    startRuntime();
    kivStartFramework();
}

HostSession::~HostSession() {
    while (!documents_.empty()) closeDocument(documents_.back().get());
    while (!modules_.empty()) modules_.unloadNewest();
    kivEndFramework();
    endRuntime();
}

ErrorStatus HostSession::loadModule(const CString& path) {
    return openDrawings ? Quarn::eInvalidContext : modules_.load(path);
}

ErrorStatus HostSession::unloadNewestModule() {
    if (openDrawings || modules_.empty()) return Quarn::eInvalidContext;
    modules_.unloadNewest();
    return eOk;
}

void HostSession::beginDocument(OxDbDatabase* drawing) {
    KivDocumentManager::only().open(drawing);
    setWorkingDrawing(drawing);
}

OxDbDatabase* HostSession::newDocument() {
    OxDbDatabase* drawing = documents_.emplace_back(std::make_unique<OxDbDatabase>(true)).get();
    beginDocument(drawing);
    modules_.tellDrawing({drawing, 1});
    return drawing;
}

void HostSession::closeDocument(OxDbDatabase* drawing) {
    const auto at = std::ranges::find(documents_, drawing, &std::unique_ptr<OxDbDatabase>::get);
    if (at == documents_.end()) return;
    const std::unique_ptr<OxDbDatabase> closing = std::move(*at);
    documents_.erase(at);
}
