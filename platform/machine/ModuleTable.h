#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "text/CString.h"

// Version data that the build embeds in a module's file. Each part may be missing.
struct VersionData {
    struct Number {
        std::uint32_t high = 0, low = 0;  // version 13.0.21.7 is 13 << 16 | 0 and 21 << 16 | 7
    };
    struct Translation {
        std::uint16_t language = 0x409, codePage = 1200;
        std::map<CString, CString> texts;  // "BuildTag", "ProductName", "ProductVersion"
    };

    std::optional<Number> number;
    std::vector<Translation> translations;
};

// Identifies a module while it is in the table.
using ModuleHandle = void*;

struct Module {
    CString path;
    std::map<std::string, void*, std::less<>> symbols = {};
    std::optional<VersionData> version = {};
    bool loaded = true;
    ModuleHandle handle = nullptr;  // created by `ModuleTable::add` if null
    CString stringTable = {};       // a string table that is used in addition to the one named like its file
};

// The modules of the process, with their paths, handles, symbols and version data.
//
// The table never loads code. Modules are found by full path, by file name, or by file name without ".dll". Case is
// ignored.
class ModuleTable {
public:
    ModuleTable();

    // The host program. Some code behaves differently depending on this program's file name, so tests change its path.
    Module& host() { return modules_.front(); }

    // Adds a module and returns its handle. Replaces a module that has the same path.
    ModuleHandle add(Module module);
    void remove(ModuleHandle handle);

    // Returns null if the module isn't loaded. The name "quarn.exe" always means the host program.
    ModuleHandle find(TextView name) const;
    // Marks a module in the table as loaded and returns its handle. Returns null if the module isn't in the table.
    ModuleHandle load(TextView name);
    const std::vector<Module>& all() const { return modules_; }
    // Returns the module with this handle, or null if there is none. A null handle means the host program.
    const Module* module(ModuleHandle handle) const;
    void setStringTable(ModuleHandle handle, const CString& name);
    void* symbol(ModuleHandle handle, std::string_view name) const;
    // Returns the version data of the module with this path or file name, or null.
    const VersionData* versionData(TextView path) const;

    // Results of the functions in ExtensionModule.h. Tests change them to make these functions fail.
    bool canStartExtensions = true;
    bool canStartLoaderLockProbe = true;
    std::optional<bool> loaderLockHeld = false;

private:
    std::size_t indexOf(TextView name) const;

    std::vector<Module> modules_;  // the host program first
};
