#include "host/HostSession.h"

#include <algorithm>

#include "associative/OxDbAssoc.h"
#include "database/OxDbDatabase.h"
#include "editor/KivDocument.h"
#include "editor/PalettePE.h"
#include "editor/SystemVariables.h"
#include "framework/KivBaseServices.h"
#include "host/DrawingLife.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/HostRuntime.h"
#include "utilities/LogLibrary.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

HostSession::HostSession() {
    startRuntime();
    startCoreLibrary();
    registerLogLibrary();
    kivStartFramework();
    OxDbAssocManager::initialize();
    attachPaletteExtensions();
}

HostSession::~HostSession() {
    while (!documents_.empty()) closeDocument(documents_.back().get());
    while (!modules_.empty()) modules_.unloadNewest();
    removePaletteExtensions();
    kivEndFramework();
    endRuntime();
}

ErrorStatus HostSession::loadModule(const CString& path) {
    return openDrawings() ? Quarn::eInvalidContext : modules_.load(path);
}

ErrorStatus HostSession::unloadNewestModule() {
    if (openDrawings() || modules_.empty()) return Quarn::eInvalidContext;
    modules_.unloadNewest();
    return eOk;
}

void HostSession::beginDocument(OxDbDatabase* drawing) {
    KivDocumentManager::only().open(drawing);
    if (auto* services = oxdbHostApplicationServices()) services->setWorkingDatabase(drawing);
}

OxDbDatabase* HostSession::newDocument() {
    OxDbDatabase* drawing = documents_.emplace_back(std::make_unique<OxDbDatabase>(true)).get();
    beginDocument(drawing);
    // Recording stays on, because modules may abort transactions.
    modules_.notifyDrawing({drawing, 1});
    // What modules add to a new drawing isn't a change that users can undo.
    drawing->undoLog().forgetSteps();
    return drawing;
}

ErrorStatus HostSession::openDocument(const CString& path, OxDbDatabase*& drawing, bool recover) {
    drawing = nullptr;
    auto opened = std::make_unique<OxDbDatabase>(false);
    if (const ErrorStatus status = readDrawing(*opened, path, recover, [&] { beginDocument(opened.get()); }))
        return status;
    opened->loadXrefs();
    drawing = documents_.emplace_back(std::move(opened)).get();
    modules_.notifyDrawing({drawing, 0});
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
