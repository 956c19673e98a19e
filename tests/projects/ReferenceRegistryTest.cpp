/*
 * Exercises a registry reached through static functions: workers are registered per type under an
 * owner number, then queried, first while types are missing and then after they have been made
 * available. Each scenario runs inside inFreshProcess, because the registry and the fallbacks
 * counter are global and would otherwise carry over. The type codes must be made available before
 * the first query, or the fallback runs and the workers registered so far are not returned.
 */
#include "Utils/FreshProcess.h"
#include "projects/VyreDataReferenceRegistry.h"

namespace {

using Registry = VyreDataReferenceRegistry;

int fallbacks = 0;
// Queries the registry while the fallback is still running. That query must return nothing and not
// start the fallback again, or the counter would exceed 1.
struct Fallback : VyreDataReferenceFallback {
    void run() override {
        ++fallbacks;
        EXPECT_TRUE(Registry::getPairWorkers().empty()) << "requested again by the fallback";
    }
};

void registerWorkers() {
    // Both owners register for type 1. Only the second worker returns true, which shows whose
    // worker is stored.
    Registry::registerObjectWorker(
        1, [](auto&&...) { return false; }, 10);
    Registry::registerObjectWorker(
        1, [](auto&&...) { return true; }, 20);
    const Registry::PairWorker worker = [](auto&&...) { return true; };
    Registry::registerPairWorkers(2, {{5, worker}, {4, worker}}, 10);
    Registry::registerPairWorkers(2, {{3, worker}}, 20);
}

}  // namespace

TEST(ReferenceRegistryTest, ReturnsNoWorkersIfATypeIsMissing) {
    inFreshProcess([] {
        registerWorkers();
        Registry::setFallbackAction(std::make_unique<Fallback>());
        EXPECT_TRUE(Registry::getObjectWorkers().empty());
        EXPECT_TRUE(Registry::getPairWorkers().empty());
        EXPECT_EQ(fallbacks, 1);
        registerWorkers();
        EXPECT_EQ(Registry::getObjectWorkers().size(), 1u) << "workers that are registered later are kept";
    });
    inFreshProcess([] { EXPECT_TRUE(Registry::getObjectWorkers().empty()) << "without a fallback"; });
}

TEST(ReferenceRegistryTest, ReturnsTheWorkersThatModulesHaveRegistered) {
    inFreshProcess([] {
        for (int type = 0; type < 5; ++type) Registry::setTypeAvailable(type);
        registerWorkers();
        EXPECT_TRUE(Registry::getObjectWorkers().at(1).worker(nullptr, {}, false)) << "the second one";
        std::vector<int> subCodes;
        for (const auto& [type, entry] : Registry::getPairWorkers()) subCodes.push_back(entry.subCode);
        // Registration order, not ascending sub-codes.
        EXPECT_EQ(subCodes, (std::vector{5, 4, 3}));
        Registry::unregisterOwner(20);
        EXPECT_EQ(Registry::getPairWorkers().size(), 2u);
        // Owner 20 had replaced owner 10's worker for type 1, and removing it does not bring the
        // earlier one back.
        EXPECT_TRUE(Registry::getObjectWorkers().empty());

        EXPECT_EQ(Registry::callProvider1(nullptr, nullptr), 0) << "without a provider";
        EXPECT_FALSE(Registry::callProvider8(nullptr).has_value());
        Registry::setSecondValues({7, 8}, 3);
        EXPECT_EQ(Registry::getSecondValueTable(), (Registry::Values{{7, 3}, {8, 3}}));
    });
}
