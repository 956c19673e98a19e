#pragma once

#include <memory>

#include "runtime/HostModules.h"

class OxDbDatabase;

// The host from its start to its exit: modules, and the drawings that stand open as documents.
//
// HostSession.cpp holds the exact order of everything the host tells modules and listeners, whoever caused it: this
// class, or code that makes, reads, saves and frees drawings by itself.
//
//     HostSession host;
//     for (const char* module : {"/opt/roads/VyrevBase.mox", "/opt/roads/RoadSigns.mox"})
//         if (const auto status = host.loadModule(fromMachinePath(module))) return status;  // machine/Paths.h
//     OxDbDatabase* const drawing = host.newDocument();
//
// A process has one session at a time, and may have one after the other.
class HostSession {
public:
    HostSession();
    // Closes all documents, newest first, then unloads the modules in reverse order of loading. Who has made drawings
    // of his own frees them before.
    ~HostSession();
    HostSession(const HostSession&) = delete;
    HostSession& operator=(const HostSession&) = delete;

    // Both are refused (`eInvalidContext`) while any drawing is open. VyrevBase.mox comes first: the product's other
    // modules can't start without it.
    [[nodiscard]] Quarn::ErrorStatus loadModule(const CString& path);
    [[nodiscard]] Quarn::ErrorStatus unloadNewestModule();

    // A drawing in front of the user becomes the working one. The session owns it until it is closed.
    OxDbDatabase* newDocument();
    // Null, and nothing left open, when the file can't be read. `recover` keeps what is whole of a damaged file.
    [[nodiscard]] Quarn::ErrorStatus openDocument(const CString& path, OxDbDatabase*& drawing, bool recover = false);
    // Under its own name, or under a new one.
    [[nodiscard]] Quarn::ErrorStatus saveDocument(OxDbDatabase* drawing);
    [[nodiscard]] Quarn::ErrorStatus saveDocumentAs(OxDbDatabase* drawing, const CString& path);
    void closeDocument(OxDbDatabase* drawing);

private:
    void beginDocument(OxDbDatabase* drawing);

    HostModules modules_;
    std::vector<std::unique_ptr<OxDbDatabase>> documents_;
};
