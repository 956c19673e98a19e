// Measures how long it takes to show a value in the palette or a label, compared with only converting the number to
// text. Also measures look-ups of type infos.
#include <random>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "database/OxDbDatabase.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "support/BuiltFile.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "units/VyreStringLinear.h"

void* moduleInstanceHandle = nullptr;

namespace {

using A = VyreAttribute;

using Map = std::unordered_map<std::uint32_t, VyreAttributeTypeInfo*>;

// Not inlined, because our look-up can't be either.
[[gnu::noinline]] VyreAttributeTypeInfo* find(const Map& map, std::uint32_t id) {
    const auto found = map.find(id);
    return found == map.end() ? nullptr : found->second;
}

}  // namespace

int main() {
    HostSession host;
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    OxDbDatabase& drawing = *host.newDocument();
    // Set the precision and units in the root settings. They apply to every object that has no settings node of its
    // own.
    const OxDbObjectId object = VyreDbRootSettingsNode::getRootSettingsNode(&drawing, true);
    {
        const SmartObject<VyreDbRootSettingsNode> settings(object, OxDb::kForWrite);
        settings->setInt(kNumberSettings | VyreFormatPart::Precision, 2);
        settings->setInt(kDistanceSettings | VyreFormatPart::Precision, 2);
        settings->setInt(kDistanceSettings | VyreFormatPart::Unit, kMillimetre);
        settings->setInt(kSettingsDrawingUnit, kMillimetre);
    }

    std::mt19937 random(1);
    std::vector<VyreAttribute> values(1000, VyreAttribute(A::kDOUBLE | 1));
    for (VyreAttribute& value : values) value.setValue<double>(std::uniform_real_distribution(-1e6, 1e6)(random));
    const auto measure = [&](const char* name, const VyreAttributeTypeInfo& info, VyreString&& bare) {
        bench::pair(
            name, 1000,
            [&] {
                for (const VyreAttribute& value : values) bench::keep(info.formatValueForObject(value, object));
            },
            [&] {
                for (const VyreAttribute& value : values) {
                    bare.setValue(value.value<double>());
                    bench::keep(bare.toString());
                }
            });
    };
    measure("show 1,000 numbers of an object / only format them", VyreAttributeTypeInfoDouble(), VyreString(0, 2));
    measure("show 1,000 lengths of an object / only format them (at most 3)", VyreAttributeTypeInfoDistance(),
            VyreDistance(0, VyreFormatInfo(kMillimetre, 2, u"."), kStandardUnits));

    // Register type infos for 1,024 ids, about as many as the product has, and look them up in random order. Another
    // 1,024 ids have none, so the type info for their kind of value is used.
    Map map;
    std::vector<std::uint32_t> own, others;
    registerAttributeTypeInfo(A::kDOUBLE, std::make_unique<VyreAttributeTypeInfoDouble>());
    map[A::kDOUBLE] = A::lookupTypeInfo(A::kDOUBLE, nullptr);
    for (std::uint32_t id = A::kDOUBLE | 0x4000; id < (A::kDOUBLE | 0x4800); id += 2) {
        registerAttributeTypeInfo(id, std::make_unique<VyreAttributeTypeInfoDouble>());
        map[id] = A::lookupTypeInfo(id, nullptr);
        own.push_back(id);
        others.push_back(id + 1);
    }
    std::shuffle(own.begin(), own.end(), random);
    std::shuffle(others.begin(), others.end(), random);
    bench::pair(
        "find 1,024 type infos by id / hash map", 2000,
        [&] {
            for (const std::uint32_t id : own) bench::keep(A::getTypeInfo(id, &drawing));
        },
        [&] {
            for (const std::uint32_t id : own) bench::keep(find(map, id));
        });
    bench::pair(
        "find 1,024 type infos by kind / hash map, two look-ups", 2000,
        [&] {
            for (const std::uint32_t id : others) bench::keep(A::getTypeInfo(id, &drawing));
        },
        [&] {
            for (const std::uint32_t id : others) {
                VyreAttributeTypeInfo* info = find(map, id);
                if (!info) info = find(map, A::kindOf(id));
                bench::keep(info);
            }
        });
}
