/*
 * Builds, copies and walks records, in which tagged values follow one another without gaps in one
 * growing block of memory. Bytes are added through `extend`, which calls `enlarge` when the block
 * is full. Reading rests on `firstDwgItem`: `values` and `writeTo` take the first item, cut its
 * `size` off the front and repeat until nothing is left or an item has the kind `None`. The two
 * handle functions translate ids for records that must outlive the process.
 */
#include "filers/DwgRecord.h"

#include <algorithm>
#include <new>

#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

namespace {

// The size of a value for each tag, or 0 if there is no such tag.
constexpr auto sizeByTag = [] {
    struct {
        std::uint8_t sizes[256] = {};
    } table;
#define OXDB_DWG_SIZE(name, tag, size) table.sizes[tag] = size;
    OXDB_DWG_KINDS(OXDB_DWG_SIZE)
#undef OXDB_DWG_SIZE
    return table;
}();

}  // namespace

// Looks up the size by tag and, for `Bytes` and `Text`, multiplies it by the count. For a `Text`
// with count 3, `size` is 2 * 3 = 6 and `start` is 1 + 4 = 5, so the whole item takes 11 bytes.
// `content` points into the given bytes and is valid only as long as they are.
DwgItem firstDwgItem(std::span<const std::byte> bytes) {
    if (bytes.empty()) return {};
    const auto tag = std::to_integer<std::uint8_t>(bytes[0]);
    std::size_t size = sizeByTag.sizes[tag];
    std::size_t start = 1;
    if (!size) return {};
    const auto kind = static_cast<DwgKind>(tag);
    if (kind == DwgKind::Bytes || kind == DwgKind::Text) {
        std::uint32_t count;
        start += sizeof count;
        // Without this check, a record cut off within the count would be read past its end, and
        // the subtraction below would wrap around.
        if (bytes.size() < start) return {};
        std::memcpy(&count, bytes.data() + 1, sizeof count);
        size *= count;
    }
    // `start` is never greater than the number of bytes here, so the difference can't wrap,
    // however large a damaged count is.
    if (bytes.size() - start < size) return {};
    return {kind, bytes.subspan(start, size), start + size};
}

CString dwgTextOf(std::span<const std::byte> content) {
    const int length = static_cast<int>(content.size() / sizeof(char16_t));
    CString text;
    if (!length) return text;
    std::memcpy(text.GetBuffer(length), content.data(), content.size());
    // The explicit length keeps null characters within the text. Without it, the text would end at
    // the first one.
    text.ReleaseBuffer(length);
    return text;
}

// An id of another drawing gives 0 just like a null id, because its handle would mean a different
// object in this drawing.
std::uint64_t dwgHandleOf(OxDbDatabase* database, OxDbObjectId id) {
    const ObjectStore::Slot* slot = ObjectStore::slotOf(id);
    return slot && ObjectStore::databaseOf(id) == database ? slot->handle : 0;
}

OxDbObjectId dwgIdOfHandle(OxDbDatabase* database, std::uint64_t handle) {
    return database && handle ? database->objects().find(OxDbHandle(handle)) : OxDbObjectId();
}

DwgRecord::DwgRecord(std::span<const std::byte> bytes, Ids ids) : ids_(ids) {
    if (bytes.empty()) return;
    std::byte* to = extend(bytes.size());
    if (!to) throw std::bad_alloc();
    std::memcpy(to, bytes.data(), bytes.size());
}

// The new record always has `Ids::session`, whatever record the values came from.
DwgRecord::DwgRecord(const std::vector<DwgValue>& values) {
    for (const DwgValue& value : values) {
        const bool counted = value.kind() == DwgKind::Bytes || value.kind() == DwgKind::Text;
        const std::string& content = value.content();
        std::byte* to = extend(1 + (counted ? sizeof(std::uint32_t) : 0) + content.size());
        if (!to) throw std::bad_alloc();
        *to++ = static_cast<std::byte>(value.kind());
        if (counted) {
            // The count is in elements, not bytes: 8 bytes of text are filed as count 4.
            const auto count = static_cast<std::uint32_t>(content.size() / (value.kind() == DwgKind::Text ? 2 : 1));
            std::memcpy(to, &count, sizeof count);
            to += sizeof count;
        }
        std::memcpy(to, content.data(), content.size());
    }
}

DwgRecord::~DwgRecord() {
    operator delete(data_);
}

// At least doubles the block, so that many small additions cause few copies. With 60 of 64 bytes
// used and 10 more needed, the new capacity is max(70, 128, 64) = 128. The old block is released
// only after the copy, so a failure leaves the record as it was.
bool DwgRecord::enlarge(std::size_t more) {
    const std::size_t capacity = std::max({size_ + more, capacity_ * 2, std::size_t{64}});
    auto* const data = static_cast<std::byte*>(operator new(capacity, std::nothrow));
    if (!data) return false;
    if (size_) std::memcpy(data, data_, size_);
    operator delete(data_);
    data_ = data;
    capacity_ = capacity;
    return true;
}

std::vector<DwgValue> DwgRecord::values() const {
    std::vector<DwgValue> values;
    for (auto rest = bytes();;) {
        const DwgItem item = firstDwgItem(rest);
        if (item.kind == DwgKind::None) return values;
        values.emplace_back(item.kind, item.content.data(), item.content.size());
        rest = rest.subspan(item.size);
    }
}

Quarn::ErrorStatus DwgRecord::writeTo(OxDbDwgFiler* filer, OxDbDatabase* database) const {
    // If the ids in both records have the same form and belong to the same drawing, the bytes can be copied unchanged.
    if (auto* recorder = dynamic_cast<DwgRecorder*>(filer); recorder && recorder->canCopyBytesOf(*this, database))
        return recorder->writeRecord(bytes());

    for (auto rest = bytes(); !rest.empty();) {
        const DwgItem item = firstDwgItem(rest);
        // The player sees the bytes of just one item, so each value is read on its own, with the
        // id form of this record.
        DwgPlayer player(rest.first(item.size), ids_, filer->filerType(), database, nullptr);
        rest = rest.subspan(item.size);
        switch (item.kind) {
#define OXDB_WRITE_KIND(Type, Name) \
    case DwgKind::Name: {           \
        DwgVariable<Type> value{};  \
        player.read##Name(value);   \
        filer->write##Name(value);  \
        break;                      \
    }
            OXDB_FIELD_TYPES(OXDB_WRITE_KIND)
#undef OXDB_WRITE_KIND
            case DwgKind::Bytes:
                filer->writeBytes(item.content.data(), item.content.size());
                break;
            case DwgKind::Address: {
                void* value = nullptr;
                player.readAddress(value);
                filer->writeAddress(value);
                break;
            }
            // A damaged item has size 0, so `rest` didn't get shorter. Returning here also keeps
            // the loop from running forever.
            case DwgKind::None:
                return Quarn::eFileInternalErr;
        }
        if (const auto status = filer->filerStatus()) return status;
    }
    return filer->filerStatus();
}
