#include "runtime/HostModules.h"

#include <dlfcn.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <new>

#include "machine/Desktop.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/VyreFilename.h"
#include "runtime/HostAbort.h"
#include "runtime/OxRxService.h"
#include "runtime/UnloadingModule.h"

using Quarn::ErrorStatus;

namespace {

constexpr std::uint32_t apiVersion = 0x180000;

VersionData versionData(const HostModuleVersion& embedded) {
    VersionData data;
    std::uint16_t part[4] = {};  // missing numbers are 0
    if (std::sscanf(embedded.version, "%hu.%hu.%hu.%hu", &part[0], &part[1], &part[2], &part[3]) > 0)
        data.number = {std::uint32_t{part[0]} << 16 | part[1], std::uint32_t{part[2]} << 16 | part[3]};
    data.translations.resize(1);
    data.translations[0].texts = {{u"BuildTag", embedded.buildTag},
                                  {u"ProductName", embedded.productName},
                                  {u"ProductVersion", embedded.version}};
    return data;
}

// Calls a function of a module, and converts its exceptions to a status. Exceptions must be handled here, while the
// module is still loaded, because it contains their code.
template <class Call>
ErrorStatus callModule(Call&& call) try {
    return call();
} catch (const HostAborted&) {
    throw;
} catch (const std::bad_alloc&) {
    return Quarn::eOutOfMemory;
} catch (const std::exception& error) {
    writeDebugOutput(CString(error.what()));
    return Quarn::eFileInternalErr;
} catch (...) {
    return Quarn::eFileInternalErr;
}

// The classes and services that were registered when this object was created. `removeNewEntries` removes all that were
// added since, because a module that failed to load may not be able to remove its own.
class RegistrySnapshot {
public:
    void removeNewEntries() const {
        for (const auto& [name, object] : oxrxClassDictionary()->newIterator())
            if (!std::ranges::binary_search(classes_, std::pair(name, object)))
                deleteOxRxClass(static_cast<OxRxClass*>(object));
        for (const auto& [name, object] : oxrxServiceDictionary()->newIterator())
            if (!std::ranges::binary_search(services_, std::pair(name, object)))
                deletePlainService(oxrxServiceDictionary()->remove(name));
    }

private:
    using Entries = std::vector<std::pair<CString, OxRxObject*>>;
    const Entries classes_ = oxrxClassDictionary()->newIterator(), services_ = oxrxServiceDictionary()->newIterator();
};

}  // namespace

// An open library. The destructor closes it.
class HostModules::Module {
public:
    explicit Module(const CString& path) : path_(path), library_(dlopen(toMachinePath(path).c_str(), RTLD_NOW)) {}
    ~Module() {
        const UnloadingModule leaving(library_);
        if (attached_) libraryEntry_(library_, Detach, nullptr);
        if (attached_) OnModuleUnload::callAll(leaving, OnModuleUnload::BeforeCodeIsUnloaded);
        if (entryPoint_) Machine::current().modules.remove(library_);
        if (library_) dlclose(library_);
        if (attached_) OnModuleUnload::callAll(leaving, OnModuleUnload::AfterCodeIsUnloaded);
    }
    Module(const Module&) = delete;
    Module& operator=(const Module&) = delete;

    void* library() const { return library_; }

    // Passes the module its handle. All its static objects are already initialised.
    bool attach() {
        const auto version = symbol<std::uint32_t (*)()>("oxrxGetApiVersion");
        libraryEntry_ = symbol<LibraryEntry>("oxrxLibraryEntry");
        entryPoint_ = symbol<EntryPoint>("oxrxEntryPoint");
        if (!version || !libraryEntry_ || !entryPoint_) return false;

        ::Module entry;
        entry.path = path_;
        entry.handle = library_;
        if (const auto embedded = symbol<const HostModuleVersion* (*)()>("oxrxGetModuleVersion"))
            entry.version = versionData(*embedded());
        Machine::current().modules.add(std::move(entry));
        attached_ = libraryEntry_(library_, Attach, nullptr) != 0;
        return attached_ && version() >> 16 == apiVersion >> 16;
    }
    ErrorStatus tell(HostMessage message, void* packet = nullptr) {
        return callModule(
            [&] { return static_cast<ErrorStatus>(entryPoint_(static_cast<std::uint32_t>(message), packet)); });
    }

private:
    enum Reason : std::uint32_t { Detach = 0, Attach = 1 };
    using LibraryEntry = int (*)(void* handle, std::uint32_t reason, void* reserved);
    using EntryPoint = int (*)(std::uint32_t message, void* packet);

    template <class T>
    T symbol(const char* name) const {
        return library_ ? reinterpret_cast<T>(dlsym(library_, name)) : nullptr;
    }

    const CString path_;
    void* const library_;
    LibraryEntry libraryEntry_ = nullptr;
    EntryPoint entryPoint_ = nullptr;
    bool attached_ = false;
};

HostModules::HostModules() = default;
HostModules::~HostModules() = default;

ErrorStatus HostModules::load(const CString& path) {
    if (!exists(path)) return Quarn::eFileNotFound;
    // A module is identified by its file name, whatever its folder.
    if (Machine::current().modules.find(VyreFilename(path).fileName())) return Quarn::eDuplicateKey;
    auto module = std::make_unique<Module>(path);
    if (!module->library()) {
        writeDebugOutput(CString(dlerror()));
        return Quarn::eFileInternalErr;
    }
    if (std::ranges::any_of(modules_, [&](const auto& other) { return other->library() == module->library(); }))
        return Quarn::eDuplicateKey;

    const RegistrySnapshot before;
    const ErrorStatus loaded = callModule(
        [&] { return module->attach() ? module->tell(HostMessage::Load) : ErrorStatus{Quarn::eFileInternalErr}; });
    if (loaded) {
        before.removeNewEntries();
        return loaded;
    }
    if (const ErrorStatus status = module->tell(HostMessage::SecondPhase)) {
        module->tell(HostMessage::EndSecondPhase);
        module->tell(HostMessage::Unload);
        before.removeNewEntries();
        return status;
    }
    modules_.push_back(std::move(module));
    return Quarn::eOk;
}

void HostModules::unloadNewest() {
    const std::unique_ptr<Module> module = std::move(modules_.back());
    modules_.pop_back();
    module->tell(HostMessage::EndSecondPhase);
    module->tell(HostMessage::Unload);
}

void HostModules::notifyDrawing(HostDrawingPacket packet) {
    for (const auto& module : modules_) module->tell(HostMessage::Drawing, &packet);
}
