#pragma once

#include <memory>
#include <vector>

#include "runtime/ErrorStatus.h"
#include "runtime/HostMessages.h"
#include "text/CString.h"

// The loaded modules. A module is a shared library ("….mox") that provides classes and services to the host.
//
// A module exports three functions:
//
//     extern "C" int oxrxLibraryEntry(void* handle, std::uint32_t reason, void* reserved);
//     extern "C" std::uint32_t oxrxGetApiVersion();                        // 0x180000
//     extern "C" int oxrxEntryPoint(std::uint32_t message, void* packet);  // HostMessages.h
//
// `oxrxLibraryEntry` is called with reason 1 after the library was opened, and with reason 0 before it is closed. It
// can return 0 to refuse being loaded. If loading fails at any step, or the module throws, all classes and services
// that the module has registered are removed.
//
// A module may depend on modules that were loaded before it, so only the newest module can be unloaded.
class HostModules {
public:
    HostModules();
    ~HostModules();

    // Loads a module. Details of a failure are written to the debug output. Fails with:
    //
    //     eFileNotFound      if the file doesn't exist
    //     eFileInternalErr   if the file isn't a module for this host
    //     eDuplicateKey      if a module with this file name is already loaded, even from another folder, or if another
    //                        module has already registered one of its classes
    //     another status     if the module itself returned it
    [[nodiscard]] Quarn::ErrorStatus load(const CString& path);
    void unloadNewest();
    bool empty() const { return modules_.empty(); }

    // Notifies all modules that a document has been given its drawing.
    void notifyDrawing(HostDrawingPacket packet);

private:
    class Module;
    std::vector<std::unique_ptr<Module>> modules_;
};

// Version data of a module's file. The build embeds it in each module and exports it through `oxrxGetModuleVersion`.
struct HostModuleVersion {
    const char* version;  // four numbers: "13.0.0.0"
    const char* productName;
    const char* buildTag;
};
