/*
 * Holds one process-wide set of worker tables keyed by object type. Modules register workers under
 * an owner number, and both getters run `finalize` before they hand out a table, so the fallback
 * gets its chance before the first look-up. Entries leave by owner or, when a module unloads, by
 * where their worker lies.
 */
#include "projects/VyreDataReferenceRegistry.h"

#include <algorithm>

VyreDataReferenceRegistry& VyreDataReferenceRegistry::getInstance() {
    static VyreDataReferenceRegistry registry;
    return registry;
}

void VyreDataReferenceRegistry::finalize(VyreDataReferenceRegistry& registry) {
    if (std::exchange(registry.isFinalized_, true)) return;  // the fallback may call this function again
    if (std::ranges::all_of(registry.available_, [](const auto& type) { return type.second; })) return;
    // Reached if an entry of `available_` is false. Workers registered so far are dropped as well,
    // so the fallback starts with empty tables.
    registry.pairWorkers_.clear();
    registry.objectWorkers_.clear();
    if (registry.fallback_) registry.fallback_->run();
}

VyreDataReferenceRegistry::PairWorkers& VyreDataReferenceRegistry::getPairWorkers() {
    finalize(getInstance());
    return getInstance().pairWorkers_;
}

VyreDataReferenceRegistry::ObjectWorkers& VyreDataReferenceRegistry::getObjectWorkers() {
    finalize(getInstance());
    return getInstance().objectWorkers_;
}

void VyreDataReferenceRegistry::registerPairWorkers(std::int32_t type,
                                                    const std::vector<std::pair<std::int32_t, PairWorker>>& workers,
                                                    std::uint32_t owner) {
    for (const auto& [subCode, worker] : workers)
        getInstance().pairWorkers_.emplace(type, PairEntry{subCode, worker, owner});
}

void VyreDataReferenceRegistry::registerObjectWorker(std::int32_t type, ObjectWorker worker, std::uint32_t owner) {
    // A later worker for the same type replaces the earlier one and its owner. Unregistering the
    // former owner then leaves the entry alone.
    getInstance().objectWorkers_.insert_or_assign(type, ObjectEntry{std::move(worker), owner});
}

void VyreDataReferenceRegistry::unregisterOwner(std::uint32_t owner) {
    const auto isOwners = [owner](const auto& entry) { return entry.second.owner == owner; };
    std::erase_if(getInstance().pairWorkers_, isOwners);
    std::erase_if(getInstance().objectWorkers_, isOwners);
}

void VyreDataReferenceRegistry::forget(const UnloadingModule& module) {
    // Tests the worker itself, not the owner number, so entries that were never unregistered are
    // found too.
    const auto isModules = [&](const auto& entry) { return module.has(entry.second.worker); };
    std::erase_if(pairWorkers_, isModules);
    std::erase_if(objectWorkers_, isModules);
    if (module.has(provider_.get())) provider_.reset();
    if (module.has(fallback_.get())) fallback_.reset();
}
