#include "host/HostSession.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "editor/KivDocument.h"
#include "editor/SystemVariables.h"
#include "framework/KivBaseServices.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDrawingState.h"
#include "host/DrawingLife.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/VyreFilename.h"
#include "runtime/HostRuntime.h"
#include "runtime/OxRxEvent.h"
#include "utilities/LogLibrary.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

namespace {

// Every drawing of the process, side drawings too.
int openDrawings = 0;

template <class... Parameter, class... Argument>
void tell(void (OxRxEventReactor::*event)(Parameter...), const Argument&... arguments) {
    oxrxEvent()->reactors.notify([&](OxRxEventReactor& reactor) { (reactor.*event)(arguments...); });
}

void setWorkingDrawing(OxDbDatabase* drawing) {
    if (auto* services = oxdbHostApplicationServices()) services->setWorkingDatabase(drawing);
}

CString fullPath(const CString& path) {
    const VyreFilename folder(Machine::current().currentFolder);
    return VyreFilename::absolute(VyreFilename(path), folder).value_or(VyreFilename(path)).text();
}

}  // namespace

// --- a drawing's life ---

void drawingMade(OxDbDatabase& drawing) {
    ++openDrawings;
    tell(&OxRxEventReactor::drawingMade, &drawing);
    kivBeginDrawingData(&drawing);
}

// From `dwgFileOpened` on, applications take this drawing for the one being processed; they note atoms and class
// versions while its objects are read. `isRead` runs between reading and the applications' upgrades.
template <class Call>
static ErrorStatus readDrawing(OxDbDatabase& drawing, const CString& path, bool recover, Call&& isRead) {
    if (!exists(path)) return Quarn::eFileNotFound;
    const CString file = fullPath(path);
    drawing.takeFileName(file, true);
    tell(&OxRxEventReactor::dwgFileOpened, &drawing, file);
    {
        const KivSwitchScope reading(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
        if (const ErrorStatus status = readDrawingFile(drawing, file, recover)) return status;
        if (recover) kivRepairEntities(drawing);
    }
    isRead();
    tell(&OxRxEventReactor::initialDwgFileOpenComplete, &drawing);
    return eOk;
}

// A side drawing: it never becomes the working one, and modules get no message.
ErrorStatus OxDbDatabase::readDwgFile(const char16_t* path, int mode, bool, const char16_t*) {
    constexpr int recovering = 4;
    return readDrawing(*this, path, mode == recovering, [] {});
}

// Exactly one of `saveComplete` and `abortSave` follows each `beginSave`. In `beginSave` the drawing still has its old
// name, and may be changed.
ErrorStatus OxDbDatabase::saveAs(const char16_t* path, bool automatic) {
    const CString target = fullPath(path);
    if (target.IsEmpty()) return Quarn::eInvalidInput;
    tell(&OxRxEventReactor::beginSave, this, target);
    if (const ErrorStatus status = writeDrawingFile(*this, target)) {
        tell(&OxRxEventReactor::abortSave, this);
        return status;
    }
    if (!automatic) takeFileName(target);
    tell(&OxRxEventReactor::saveComplete, this, target);
    return eOk;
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

    tell(&OxRxEventReactor::drawingClosing, &drawing);
    drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.goodbye(&drawing); });
    kivEndDrawingData(&drawing);
    --openDrawings;
}

// --- host and documents ---

HostSession::HostSession() {
    startRuntime();
    startCoreLibrary();
    registerLogLibrary();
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

ErrorStatus HostSession::openDocument(const CString& path, OxDbDatabase*& drawing, bool recover) {
    drawing = nullptr;
    auto opened = std::make_unique<OxDbDatabase>(false);
    if (const ErrorStatus status = readDrawing(*opened, path, recover, [&] { beginDocument(opened.get()); }))
        return status;
    drawing = documents_.emplace_back(std::move(opened)).get();
    modules_.tellDrawing({drawing, 0});
    return eOk;
}

ErrorStatus HostSession::saveDocument(OxDbDatabase* drawing) {
    CString name;
    if (const ErrorStatus status = drawing->getFilename(name)) return status;
    const RunningCommandScope command(u"QSAVE");
    return drawing->saveAs(name);
}

ErrorStatus HostSession::saveDocumentAs(OxDbDatabase* drawing, const CString& path) {
    const RunningCommandScope command(u"SAVEAS");
    return drawing->saveAs(path);
}

void HostSession::closeDocument(OxDbDatabase* drawing) {
    const auto at = std::ranges::find(documents_, drawing, &std::unique_ptr<OxDbDatabase>::get);
    if (at == documents_.end()) return;
    const std::unique_ptr<OxDbDatabase> closing = std::move(*at);
    documents_.erase(at);
}
