#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "projects/base/VyreShortcutPair.h"
#include "runtime/LeavingModule.h"

// Another module's, which answers for all types of references. What the arguments mean is between it and its callers.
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

// What happens when a module with a type of references is missing.
class VyreDataReferenceFallback {
public:
    virtual void run() = 0;
    virtual ~VyreDataReferenceFallback() = default;
};

// Where the product's modules meet that know how references of some type are brought up to date.
//
// Each registers its workers and says that its types are available. Whoever first asks for the workers gets them only
// when the types 0 to 4 all are; else there are none, and the fallback runs, once.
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
    using PairWorkers = std::multimap<std::int32_t, PairEntry>;  // of one type in the order of registration
    using ObjectWorkers = std::map<std::int32_t, ObjectEntry>;
    using Values = std::map<std::uint64_t, std::uint32_t>;

    static VyreDataReferenceRegistry& getInstance();

    // --- workers by type ---
    static PairWorkers& getPairWorkers();
    static ObjectWorkers& getObjectWorkers();
    static void registerPairWorkers(std::int32_t type, const std::vector<std::pair<std::int32_t, PairWorker>>& workers,
                                    std::uint32_t owner);
    // In place of the type's former one.
    static void registerObjectWorker(std::int32_t type, ObjectWorker worker, std::uint32_t owner);
    // Whoever unloads takes out what's his.
    static void unregisterOwner(std::uint32_t owner);
    static void setTypeAvailable(std::int32_t type) { getInstance().available_[type] = true; }
    static void setFallbackAction(std::unique_ptr<VyreDataReferenceFallback> fallback) {
        getInstance().fallback_ = std::move(fallback);
    }
    static void finalize(VyreDataReferenceRegistry& registry);

    // --- numbers that modules leave for each other ---
    static void setFirstValue(std::uint64_t key, std::uint32_t value) { getInstance().firstValues_[key] = value; }
    static void setSecondValues(const std::vector<std::uint64_t>& keys, std::uint32_t value) {
        for (const std::uint64_t key : keys) getInstance().secondValues_[key] = value;
    }
    static Values& getSecondValueTable() { return getInstance().secondValues_; }

    // --- the provider; without one the answers are 0 or empty ---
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
    void forget(const LeavingModule& module);

    Values firstValues_, secondValues_;
    PairWorkers pairWorkers_;
    ObjectWorkers objectWorkers_;
    std::unique_ptr<VyreDataReferenceProvider> provider_;
    std::unique_ptr<VyreDataReferenceFallback> fallback_;
    std::map<std::int32_t, bool> available_ = {{0, false}, {1, false}, {2, false}, {3, false}, {4, false}};
    bool isFinalized_ = false;
    const WhenModuleLeaves forget_{[this](const LeavingModule& module) { forget(module); }};
};
