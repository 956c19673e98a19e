#include "drawings/DrawingFileContent.h"

#include <algorithm>
#include <cstring>

#include "database/OxDbObject.h"
#include "filers/DwgPlayer.h"

using namespace drawing_file;

namespace {

// Removes a value from the start of the bytes. Returns false if there aren't enough bytes.
template <class T>
bool take(std::span<std::byte>& bytes, T& value) {
    if (bytes.size() < sizeof value) return false;
    std::memcpy(&value, bytes.data(), sizeof value);
    bytes = bytes.subspan(sizeof value);
    return true;
}

// Returns the handle of an object's owner, or 0. The owner is the first value of every record.
std::uint64_t ownerOf(std::span<const std::byte> record) {
    const DwgItem first = firstDwgItem(record);
    std::uint64_t owner = 0;
    if (first.kind == DwgKind::SoftPointerId) std::memcpy(&owner, first.content.data(), sizeof owner);
    return owner;
}

void clearOwner(std::span<std::byte> record) {
    std::ranges::fill(record.subspan(1, sizeof(std::uint64_t)), std::byte{0});
}

}  // namespace

DrawingFileContent::DrawingFileContent(std::string&& bytes) : bytes_(std::move(bytes)) {
    readSections(std::as_writable_bytes(std::span(bytes_)).subspan(sizeof(Head)));
    breakOwnerRings();
}

void DrawingFileContent::readSections(std::span<std::byte> rest) {
    // The end mark contains the number of objects. Here it is only used to reserve memory.
    Section section;
    auto end = rest.last(std::min(rest.size(), sizeof section));
    if (take(end, section)) objects.reserve(std::min<std::uint64_t>(section.size, rest.size() / sizeof(Entry)));

    while (take(rest, section)) {
        if (section.name == SectionName::end) {
            const std::uint64_t count = objects.size();
            damages += section.size != count || !rest.empty() ||
                       section.checksum != checksumOf(std::as_bytes(std::span(&count, 1)));
            return;
        }
        if (section.size > rest.size()) ++damages;
        const Content content{rest.first(std::min<std::uint64_t>(section.size, rest.size())), section.checksum};
        rest = rest.subspan(content.bytes.size());
        if (section.name == SectionName::info) {
            damages += checksumOf(content.bytes) != content.checksum;
            info = content.bytes;
        } else if (section.name == SectionName::classes) {
            readClasses(content);
        } else if (section.name == SectionName::objects) {
            readObjects(content);
        } else {
            break;
        }
    }
    ++damages;  // the end mark is missing
}

void DrawingFileContent::readClasses(const Content& content) {
    damages += checksumOf(content.bytes) != content.checksum;
    DwgPlayer player(content.bytes, DwgRecord::Ids::handles, OxDbDwgFiler::kFileFiler, nullptr, nullptr);
    FieldReader fields(&player);
    std::uint32_t count = 0;
    fields.value(count);
    for (std::uint32_t i = 0; i < count; ++i) {
        FiledClass filed;
        if (filed.fields(fields)) break;
        OxRxClass* const found = oxrxFindOxRxClass(filed.name);
        const bool isLoaded = found && found->isDerivedFrom(OxDbObject::desc()) && !isProxyClass(found);
        classes.push_back({std::make_shared<FiledClass>(std::move(filed)), isLoaded ? found : nullptr});
    }
    damages += fields.status() != Quarn::eOk;
}

void DrawingFileContent::readObjects(const Content& content) {
    auto records = content.bytes;
    std::uint64_t count = 0;
    take(records, count);
    if (count > records.size() / sizeof(Entry)) {
        ++damages;
        count = records.size() / sizeof(Entry);
    }
    const auto entries = records.first(count * sizeof(Entry));
    records = records.subspan(entries.size());
    damages += checksumOf(content.bytes.first(content.bytes.size() - records.size())) != content.checksum;

    const auto entryAt = [&](std::uint64_t index) {
        Entry entry{0, records.size(), 0, 0};  // for the index after the last entry
        if (index < count) std::memcpy(&entry, &entries[index * sizeof entry], sizeof entry);
        return entry;
    };
    for (std::uint64_t i = 0; i < count; ++i) {
        const Entry entry = entryAt(i);
        const std::uint64_t end = entryAt(i + 1).start;
        Object object{
            entry.handle, {}, entry.classNumber & ~Entry::damagedMark, (entry.classNumber & Entry::damagedMark) != 0};
        if (entry.start <= end && end <= records.size())
            object.record = records.subspan(entry.start, end - entry.start);
        object.isWhole = checksumOf(entry, object.record) == entry.checksum && object.classNumber < classes.size();
        damages += !object.isWhole;
        enter(object);
    }
}

// Adds an object and keeps `objects` sorted by handle. The handle of a damaged object can't be trusted. If it breaks
// the order, the damaged object is dropped and the intact ones are kept.
void DrawingFileContent::enter(const Object& object) {
    bool fits = object.handle > 0 && object.handle < highestHandle;
    while (fits && !objects.empty() && objects.back().handle >= object.handle) {
        fits = object.isWhole && !objects.back().isWhole;
        if (fits) objects.pop_back();
    }
    if (fits)
        objects.push_back(object);
    else
        ++damages;
}

std::size_t DrawingFileContent::find(std::uint64_t handle) const {
    const auto at = std::ranges::lower_bound(objects, handle, {}, &Object::handle);
    return at != objects.end() && at->handle == handle ? at - objects.begin() : objects.size();
}

// If objects own each other in a ring, the oldest one of them loses its owner. Otherwise, a loop from owner to owner
// would never end.
void DrawingFileContent::breakOwnerRings() {
    // Objects are usually newer than their owners. In a ring, at least one object is older than its owner. So if there
    // is no such object, there is no ring.
    const auto isOlderThanOwner = [](const Object& object) { return ownerOf(object.record) >= object.handle; };
    if (std::ranges::none_of(objects, isOlderThanOwner)) return;

    const std::size_t none = objects.size();
    const auto ownerIndex = [&](std::size_t index) { return find(ownerOf(objects[index].record)); };
    std::vector<std::size_t> passedFrom(none, none);  // for each object, the start of the first walk that reached it
    for (std::size_t start = 0; start < none; ++start) {
        std::size_t at = start;
        for (; at != none && passedFrom[at] == none; at = ownerIndex(at)) passedFrom[at] = start;
        if (at == none || passedFrom[at] != start) continue;
        std::size_t oldest = at;
        for (std::size_t next = ownerIndex(at); next != at; next = ownerIndex(next)) oldest = std::min(oldest, next);
        clearOwner(objects[oldest].record);
    }
}
