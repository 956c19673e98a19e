// Compares attribute buckets with a standard map of the same attributes, and filing them with direct calls to the
// filer.
#include <random>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "attributes/VyreAttributeBucket.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

namespace {

using Map = std::unordered_map<std::uint32_t, VyreAttribute>;

// Attributes like those of a settings node: half of them are doubles, the others integers, booleans, enums and strings.
VyreAttribute setting(std::uint32_t number) {
    using Kind = VyreAttribute::Kind;
    // Indexed by `number % 8`: 0 to 3 give one of each other kind, 4 to 7 give doubles.
    static constexpr Kind kinds[] = {Kind::kINT,    Kind::kBOOL,   Kind::kSTRING, Kind::kENUM,
                                     Kind::kDOUBLE, Kind::kDOUBLE, Kind::kDOUBLE, Kind::kDOUBLE};
    // The kind and the number together make the id, and kind() takes the kind from it again.
    // Number 13 gets kinds[5], a double, with 13 in the low bits and 6.5 as its value.
    VyreAttribute attribute(kinds[number % 8] | number);
    if (attribute.kind() == Kind::kSTRING)
        attribute.setString(u"Standard");
    else if (attribute.kind() == Kind::kDOUBLE)
        attribute.setValue<double>(number * 0.5);
    else
        attribute.setValue<std::int32_t>(1);
    return attribute;
}

// Files the same fields without a bucket. `noipa` keeps the compiler from using the filer's concrete class, which a
// bucket doesn't know either.
[[gnu::noipa]] void write(OxDbDwgFiler& filer, const Map& map) {
    // The count comes first, then each id with its value. read() takes the fields in exactly this
    // order, and the kind in the id tells it which type follows.
    filer.writeUInt32(static_cast<std::uint32_t>(map.size()));
    CString text;
    for (const auto& [id, value] : map) {
        filer.writeUInt32(id);
        switch (value.kind()) {
            case VyreAttribute::kDOUBLE:
                filer.writeDouble(value.value<double>());
                break;
            case VyreAttribute::kBOOL:
                // Booleans take a single byte, unlike the integers and enums below.
                filer.writeUInt8(value.value<std::uint8_t>());
                break;
            case VyreAttribute::kSTRING:
                value.getString(text), filer.writeText(text);
                break;
            default:
                filer.writeInt32(value.value<std::int32_t>());
        }
    }
    // Stands for the flag that read() takes as `hasTables` after the last attribute.
    filer.writeBool(false);
}

[[gnu::noipa]] void read(OxDbDwgFiler& filer, Map& map) {
    std::uint32_t count = 0, id = 0;
    std::int32_t number = 0;
    double real = 0;
    std::uint8_t flag = 0;
    CString text;
    bool hasTables = false;
    // `count` is filled by the loop's first statement and then counts down, so a count of zero
    // reads no attributes.
    for (filer.readUInt32(count); count; --count) {
        filer.readUInt32(id);
        // The new attribute gets its kind from the id, and the switch relies on that. An id that
        // comes twice would reuse its entry and overwrite the value.
        VyreAttribute& value = map.try_emplace(id, id).first->second;
        switch (value.kind()) {
            case VyreAttribute::kDOUBLE:
                filer.readDouble(real), value.setValue<double>(real);
                break;
            case VyreAttribute::kBOOL:
                filer.readUInt8(flag), value.setValue<std::int32_t>(flag);
                break;
            case VyreAttribute::kSTRING:
                filer.readText(text), value.setString(text);
                break;
            default:
                filer.readInt32(number), value.setValue<std::int32_t>(number);
        }
    }
    filer.readBool(hasTables);
}

}  // namespace

int main() {
    constexpr int count = 500, rounds = 3000;
    Map map;
    VyreAttributeBucket bucket;
    std::vector<std::uint32_t> ids;
    for (int i = 0; i < count; ++i) {
        const VyreAttribute attribute = setting(i);
        map.emplace(attribute.id(), attribute);
        bucket.setAttribute(attribute);
        ids.push_back(attribute.id());
    }
    // Without this, the look-ups would follow the order in which the attributes were added.
    std::ranges::shuffle(ids, std::mt19937(1));

    bench::pair(
        "get 500 attributes / std::unordered_map", rounds,
        [&] {
            for (const std::uint32_t id : ids) {
                VyreAttribute attribute(id);
                bucket.getAttribute(attribute);
                bench::keep(attribute);
            }
        },
        [&] {
            for (const std::uint32_t id : ids) {
                // No check for end() is needed, because `ids` and `map` were filled by the same
                // loop.
                const VyreAttribute attribute = map.find(id)->second;
                bench::keep(attribute);
            }
        });

    // Declared out here because reading replays `record` after the last round of writing.
    DwgRecord record, reference;
    bench::pair(
        "write a bucket of 500 attributes / direct calls", rounds,
        [&] {
            record.clear();
            DwgRecorder filer(record);
            bucket.dwgOut(&filer, 1214);
        },
        [&] {
            reference.clear();
            DwgRecorder filer(reference);
            write(filer, map);
        });
    // Only the sizes are compared, because a hash map yields its attributes in no particular order
    // and the bytes may therefore differ.
    if (record.size() != reference.size()) std::puts("The two records differ.");

    bench::pair(
        "read a bucket of 500 attributes / direct calls", rounds,
        [&] {
            DwgPlayer filer(record);
            VyreAttributeBucket again;
            again.dwgIn(&filer, 1214);
        },
        [&] {
            // Reads the record of the bucket, not `reference`, so read() has to match the layout
            // that dwgOut() writes.
            DwgPlayer filer(record);
            Map again;
            read(filer, again);
        });
}
