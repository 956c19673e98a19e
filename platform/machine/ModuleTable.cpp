/*
 * Keeps the list of modules and answers lookups by name or handle. Names go through `indexOf`,
 * which returns the table size if nothing matches; `find`, `load` and `versionData` turn that into
 * null. The host program is at index 0 from construction on, and `add` and `remove` start their
 * search behind it, so the table is never empty. The functions at the end report results that are
 * set in the current machine's table.
 */
#include "machine/ModuleTable.h"

#include <algorithm>
#include <atomic>

#include "machine/ExtensionModule.h"
#include "machine/Machine.h"
#include "machine/PathParts.h"

namespace {

// Returns a new handle. Handles are only compared, never dereferenced. They aren't used again, so the handle of a
// removed module never finds another module.
ModuleHandle newHandle() {
    // Shared by all tables, so modules of different machines get different handles too. The sum is
    // returned after adding, so the first handle is 0x10000 and not null.
    static std::atomic<std::uintptr_t> last = 0;
    return reinterpret_cast<ModuleHandle>(last += 0x10000);
}

std::u16string_view fileNameOf(std::u16string_view path) {
    const std::size_t separator = path.find_last_of(u"\\/");
    return separator == path.npos ? path : path.substr(separator + 1);
}

}  // namespace

ModuleTable::ModuleTable() {
    modules_.push_back({.path = u"C:\\Program Files\\Vantoro\\Quarnix\\quarnhost.exe", .handle = newHandle()});
}

// A replacement gets a new handle unless the caller sets one, so the old handle then finds
// nothing. Appending can move the modules in memory; don't keep pointers from `module` or
// `versionData` across this call.
ModuleHandle ModuleTable::add(Module module) {
    if (!module.handle) module.handle = newHandle();
    const auto same = std::find_if(modules_.begin() + 1, modules_.end(),
                                   [&](const Module& other) { return other.path.CompareNoCase(module.path) == 0; });
    const ModuleHandle handle = module.handle;
    if (same != modules_.end())
        *same = std::move(module);
    else
        modules_.push_back(std::move(module));
    return handle;
}

// An unknown handle, a null handle and the host's handle all remove nothing.
void ModuleTable::remove(ModuleHandle handle) {
    modules_.erase(std::remove_if(modules_.begin() + 1, modules_.end(),
                                  [&](const Module& module) { return module.handle == handle; }),
                   modules_.end());
}

std::size_t ModuleTable::indexOf(TextView name) const {
    if (name.empty()) return modules_.size();
    if (compareTextNoCase(name, u"quarn.exe") == 0) return 0;

    const bool isPath = std::any_of(name.begin(), name.end(), isPathSeparator);
    // A name with a separator is normalized and compared with whole paths: "C:\a\..\b\x.dll" finds
    // "C:\b\x.dll". The stored path is compared as it stands, so it should be added in normalized
    // form.
    const CString wanted = isPath ? PathParts(name).text() : CString(name);
    for (std::size_t index = 0; index < modules_.size(); ++index) {
        const std::u16string_view path = modules_[index].path;
        const std::u16string_view file = isPath ? path : fileNameOf(path);
        // The first match wins, so of two modules with the same file name, the one added earlier
        // is found.
        if (wanted.CompareNoCase(file) == 0 || (wanted + u".dll").CompareNoCase(file) == 0) return index;
    }
    return modules_.size();
}

ModuleHandle ModuleTable::find(TextView name) const {
    const std::size_t index = indexOf(name);
    return index < modules_.size() && modules_[index].loaded ? modules_[index].handle : nullptr;
}

ModuleHandle ModuleTable::load(TextView name) {
    const std::size_t index = indexOf(name);
    if (index == modules_.size()) return nullptr;
    modules_[index].loaded = true;
    return modules_[index].handle;
}

const Module* ModuleTable::module(ModuleHandle handle) const {
    if (!handle) return &modules_.front();
    for (const Module& module : modules_)
        if (module.handle == handle) return &module;
    return nullptr;
}

// Unlike in `module`, a null handle doesn't mean the host here; it matches nothing.
void ModuleTable::setStringTable(ModuleHandle handle, const CString& name) {
    for (Module& module : modules_)
        if (module.handle == handle) module.stringTable = name;
}

void* ModuleTable::symbol(ModuleHandle handle, std::string_view name) const {
    const Module* owner = module(handle);
    if (!owner) return nullptr;
    const auto found = owner->symbols.find(name);
    return found == owner->symbols.end() ? nullptr : found->second;
}

// Also answers for modules that aren't loaded.
const VersionData* ModuleTable::versionData(TextView path) const {
    const std::size_t index = indexOf(path);
    return index < modules_.size() && modules_[index].version ? &*modules_[index].version : nullptr;
}

// If starting is refused, the module's handle stays as it was.
bool startExtensionModule(ExtensionModule& module, ModuleHandle handle) {
    if (!Machine::current().modules.canStartExtensions) return false;
    module.handle = handle;
    return true;
}

void endExtensionModule(ExtensionModule& module) {
    module.handle = nullptr;
}

bool startLoaderLockProbe() {
    return Machine::current().modules.canStartLoaderLockProbe;
}

std::optional<bool> probeLoaderLock() {
    return Machine::current().modules.loaderLockHeld;
}
