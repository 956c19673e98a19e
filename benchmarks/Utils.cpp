// Hash tables of the module against the standard one.
#include <random>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "Utils/VyreULHashTableT.h"

int main() {
    constexpr int count = 10000;
    std::mt19937 random(1);
    VyreULHashTable ours;
    std::unordered_map<std::uint32_t, void*> reference;
    std::vector<std::uint32_t> keys;
    while (reference.size() < count) {
        const auto key = static_cast<std::uint32_t>(random());
        if (!reference.emplace(key, &ours).second) continue;
        ours.add(key, &ours);
        keys.push_back(key);
    }
    std::ranges::shuffle(keys, random);

    bench::pair(
        "look up 10,000 keys", 1000,
        [&] {
            for (const std::uint32_t key : keys) bench::keep(ours.get(key));
        },
        [&] {
            for (const std::uint32_t key : keys) bench::keep(reference.find(key)->second);
        });
}
