#pragma once

#include <memory>

#include "runtime/HostModules.h"

class OxDbDatabase;

// The host from its start to its exit, with its modules and documents. A document is a drawing that the user has open.
//
// DrawingLife.cpp and DrawingCopies.cpp show the exact order in which the host notifies modules and listeners. This
// order also applies to drawings that other code creates, reads, saves and deletes without this class.
//
// This starts the host with two modules and an empty document:
//
//     HostSession host;
//     for (const char* module : {"/opt/roads/VyrevBase.mox", "/opt/roads/RoadSigns.mox"})
//         if (const auto status = host.loadModule(fromMachinePath(module))) return status;  // machine/Paths.h
//     OxDbDatabase* const drawing = host.newDocument();
//
// A process can have only one session at a time, but may start another one afterwards.
class HostSession {
public:
    HostSession();
    // Closes all documents, the newest first, and then unloads the modules in reverse order of loading. Drawings that
    // aren't documents must be deleted before.
    ~HostSession();
    HostSession(const HostSession&) = delete;
    HostSession& operator=(const HostSession&) = delete;

    // Both functions fail with `eInvalidContext` while any drawing is open. VyrevBase.mox must be loaded first, because
    // the product's other modules need it.
    [[nodiscard]] Quarn::ErrorStatus loadModule(const CString& path);
    [[nodiscard]] Quarn::ErrorStatus unloadNewestModule();

    // Creates a document, which becomes the working drawing. The session owns it until it is closed.
    OxDbDatabase* newDocument();
    // Opens a document. Modules are notified of it and may update objects in it; `OxDbDatabase::readDwgFile` reads a
    // file without opening a document. If the file can't be read, `drawing` is null and no document is open. `recover`
    // reads the intact parts of a damaged file; damaged objects become proxies (`OxDbProxy::isDamaged`).
    [[nodiscard]] Quarn::ErrorStatus openDocument(const CString& path, OxDbDatabase*& drawing, bool recover = false);
    // Save the drawing under its present name or under a new one.
    [[nodiscard]] Quarn::ErrorStatus saveDocument(OxDbDatabase* drawing);
    [[nodiscard]] Quarn::ErrorStatus saveDocumentAs(OxDbDatabase* drawing, const CString& path);
    void closeDocument(OxDbDatabase* drawing);

private:
    void beginDocument(OxDbDatabase* drawing);

    HostModules modules_;
    std::vector<std::unique_ptr<OxDbDatabase>> documents_;
};
