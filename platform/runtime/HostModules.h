#pragma once

#include <memory>
#include <vector>

#include "runtime/ErrorStatus.h"
#include "runtime/HostMessages.h"
#include "text/CString.h"

// The loaded modules: shared libraries ("….mox") that bring classes and services to the host.
//
// A module exports three functions:
//
//     extern "C" int oxrxLibraryEntry(void* handle, std::uint32_t reason, void* reserved);
//     extern "C" std::uint32_t oxrxGetApiVersion();                        // 0x180000
//     extern "C" int oxrxEntryPoint(std::uint32_t message, void* packet);  // HostMessages.h
//
// The first one is called with reason 1 when the library has been opened, and may refuse by answering 0; with reason 0
// before it is closed. A module that refuses at any step leaves nothing behind, nor does one that throws.
//
// A later module may stand on an earlier one, so only the newest can leave.
class HostModules {
public:
    HostModules();
    ~HostModules();

    // `eFileNotFound`; `eFileInternalErr` for a file that is no module of this host; `eDuplicateKey` for a module that
    // is loaded, from whichever folder, or has a class of another one; else what the module itself answered. The debug
    // output says more.
    [[nodiscard]] Quarn::ErrorStatus load(const CString& path);
    void unloadNewest();
    bool empty() const { return modules_.empty(); }

    // Tells all modules that a document has its drawing.
    void tellDrawing(HostDrawingPacket packet);

private:
    class Module;
    std::vector<std::unique_ptr<Module>> modules_;
};

// The version data of a module's file. The build puts it into each module, exported as `oxrxGetModuleVersion`.
struct HostModuleVersion {
    const char* version;  // four numbers: "13.0.0.0"
    const char* productName;
    const char* buildTag;
};
