#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "projects/base/VyreShortcutPair.h"
#include "runtime/UnloadingModule.h"

// Another module implements this class, for all types of references. The meaning of the arguments is only known to that
// module and its callers.
class VyreDataReferenceProvider {
public:
    virtual ~VyreDataReferenceProvider() = default;
    virtual std::int64_t operation1(void* a1, void* a2) = 0;
    virtual std::any operation2(void* a1, void* a2) = 0;
    virtual std::int64_t operation3(void* a1, void* a2, std::int16_t a3, std::uint8_t a4) = 0;
    virtual std::int64_t operation4() { return 0; }
    virtual std::int64_t operation5(void* a1) = 0;
    virtual std::int64_t operation6(void* a1, void* a2) = 0;
    virtual std::int64_t operation7(void* a1, void* a2) = 0;
    virtual std::any operation8(void* a1) = 0;
};

// Called if the module for a type of references is missing.
class VyreDataReferenceFallback {
public:
    virtual void run() = 0;
    virtual ~VyreDataReferenceFallback() = default;
};

// Contains the functions with which other modules update data references.
//
// Each module registers its functions, called workers, and reports its types of references as available. When the
// workers are first requested, all types from 0 to 4 must be available. If one is missing, all workers are removed, and
// the action that was set by `setFallbackAction` runs once.
class VyreDataReferenceRegistry {
public:
    using PairWorker =
        std::function<bool(OxDbDatabase*, const VyreDataSharing::VyreShortcutPair&, const OxDbObjectId&, bool)>;
    using ObjectWorker = std::function<bool(OxDbDatabase*, const OxDbObjectId&, bool)>;
    struct PairEntry {
        std::int32_t subCode;
        PairWorker worker;
        std::uint32_t owner;
    };
    struct ObjectEntry {
        ObjectWorker worker;
        std::uint32_t owner;
    };
    using PairWorkers = std::multimap<std::int32_t, PairEntry>;  // by type, in the order of registration
    using ObjectWorkers = std::map<std::int32_t, ObjectEntry>;
    using Values = std::map<std::uint64_t, std::uint32_t>;

    static VyreDataReferenceRegistry& getInstance();

    // --- workers by type of reference ---
    static PairWorkers& getPairWorkers();
    static ObjectWorkers& getObjectWorkers();
    static void registerPairWorkers(std::int32_t type, const std::vector<std::pair<std::int32_t, PairWorker>>& workers,
                                    std::uint32_t owner);
    // Registers the worker for a type. It replaces the worker that was registered for this type before.
    static void registerObjectWorker(std::int32_t type, ObjectWorker worker, std::uint32_t owner);
    // Modules must call this function before they are unloaded.
    static void unregisterOwner(std::uint32_t owner);
    static void setTypeAvailable(std::int32_t type) { getInstance().available_[type] = true; }
    static void setFallbackAction(std::unique_ptr<VyreDataReferenceFallback> fallback) {
        getInstance().fallback_ = std::move(fallback);
    }
    static void finalize(VyreDataReferenceRegistry& registry);

    // --- numbers that modules exchange ---
    static void setFirstValue(std::uint64_t key, std::uint32_t value) { getInstance().firstValues_[key] = value; }
    static void setSecondValues(const std::vector<std::uint64_t>& keys, std::uint32_t value) {
        for (const std::uint64_t key : keys) getInstance().secondValues_[key] = value;
    }
    static Values& getSecondValueTable() { return getInstance().secondValues_; }

    // --- provider ---
    // If there is no provider, the functions return 0 or an empty value.
    static void setProvider(std::unique_ptr<VyreDataReferenceProvider> provider) {
        getInstance().provider_ = std::move(provider);
    }
#define VYRE_PROVIDER_CALL(call, operation)                                                                  \
    template <class... A>                                                                                    \
    static auto call(A... arguments) {                                                                       \
        VyreDataReferenceProvider* const provider = getInstance().provider_.get();                           \
        return provider ? provider->operation(arguments...) : decltype(provider->operation(arguments...))(); \
    }
    VYRE_PROVIDER_CALL(callProvider1, operation1)
    VYRE_PROVIDER_CALL(callProvider2, operation2)
    VYRE_PROVIDER_CALL(callProvider3, operation3)
    VYRE_PROVIDER_CALL(callProvider5, operation5)
    VYRE_PROVIDER_CALL(callProvider6, operation6)
    VYRE_PROVIDER_CALL(callProvider7, operation7)
    VYRE_PROVIDER_CALL(callProvider8, operation8)
#undef VYRE_PROVIDER_CALL

private:
    void forget(const UnloadingModule& module);

    Values firstValues_, secondValues_;
    PairWorkers pairWorkers_;
    ObjectWorkers objectWorkers_;
    std::unique_ptr<VyreDataReferenceProvider> provider_;
    std::unique_ptr<VyreDataReferenceFallback> fallback_;
    std::map<std::int32_t, bool> available_ = {{0, false}, {1, false}, {2, false}, {3, false}, {4, false}};
    bool isFinalized_ = false;
    const OnModuleUnload forget_{[this](const UnloadingModule& module) { forget(module); }};
};
