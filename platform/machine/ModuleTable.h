#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "text/CString.h"

// What the build embeds in a module's file. Each piece may be missing.
struct VersionData {
    struct Number {
        std::uint32_t high = 0, low = 0;  // two 16-bit numbers each: 13.0 and 21.7 of 13.0.21.7
    };
    struct Translation {
        std::uint16_t language = 0x409, codePage = 1200;
        std::map<CString, CString> texts;  // "BuildTag", "ProductName", "ProductVersion"
    };

    std::optional<Number> number;
    std::vector<Translation> translations;
};

// Stands for a module while it's registered; null for none.
using ModuleHandle = void*;

struct Module {
    CString path;
    std::map<std::string, void*, std::less<>> symbols = {};
    std::optional<VersionData> version = {};
    bool loaded = true;
    ModuleHandle handle = nullptr;  // the table makes one when it's missing
};

// The modules of the process: names, handles, symbols and version data.
//
// The table opens no library: asking for a module never loads code. Modules are found by full path, by file name, or by
// a name without its ".dll", always without case.
class ModuleTable {
public:
    ModuleTable();

    // The program that runs everything. Its bare name steers the system's behaviour, so tests change its path.
    Module& host() { return modules_.front(); }

    // A module with the same path is replaced.
    ModuleHandle add(Module module);
    void remove(ModuleHandle handle);

    // None while the module isn't loaded. "quarn.exe" is the host program, whatever its name.
    ModuleHandle find(TextView name) const;
    // Marks a registered module as loaded; none for all others.
    ModuleHandle load(TextView name);
    const std::vector<Module>& all() const { return modules_; }
    // No handle means the host program; an unknown one gives none.
    const Module* module(ModuleHandle handle) const;
    void* symbol(ModuleHandle handle, std::string_view name) const;
    // By the module's file.
    const VersionData* versionData(TextView path) const;

    // What tests can take away: see ExtensionModule.h.
    bool startsExtensions = true;
    bool startsLoaderLockProbe = true;
    std::optional<bool> loaderLockHeld = false;

private:
    std::size_t indexOf(TextView name) const;

    std::vector<Module> modules_;  // the host program first
};
