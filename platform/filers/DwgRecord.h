#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <iosfwd>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "filers/FieldFiler.h"

// The kinds of values in a record: name, tag, and the size of what follows the tag. Behind the tags of blocks and texts
// stands a 32-bit count, and the size is that of one element.
// clang-format off
#define OXDB_DWG_KINDS(entry)                                                                 \
    entry(Bool, 0x01, 1) entry(UInt8, 0x02, 1)                                                \
    entry(Int16, 0x04, 2) entry(UInt16, 0x05, 2) entry(Int32, 0x06, 4) entry(UInt32, 0x07, 4) \
    entry(Int64, 0x08, 8) entry(UInt64, 0x09, 8) entry(Double, 0x0A, 8)                       \
    entry(Point2d, 0x0C, 16) entry(Vector2d, 0x0D, 16)                                        \
    entry(Point3d, 0x0E, 24) entry(Vector3d, 0x0F, 24)                                        \
    entry(SoftPointerId, 0x10, 8) entry(HardPointerId, 0x11, 8)                               \
    entry(SoftOwnershipId, 0x12, 8) entry(HardOwnershipId, 0x13, 8)                           \
    entry(Address, 0x14, 8) entry(Bytes, 0x20, 1) entry(Text, 0x21, 2)
// clang-format on

enum class DwgKind : std::uint8_t {
    None = 0,
#define OXDB_DWG_KIND(name, tag, size) name = tag,
    OXDB_DWG_KINDS(OXDB_DWG_KIND)
#undef OXDB_DWG_KIND
};

constexpr bool isIdKind(DwgKind kind) {
    return kind >= DwgKind::SoftPointerId && kind <= DwgKind::HardOwnershipId;
}
// Whether a value may be read as another kind: the ids for each other, signed and unsigned numbers of one width.
constexpr bool isReadableAs(DwgKind filed, DwgKind asked) {
    const int tag = static_cast<int>(asked);
    const int spared = isIdKind(asked) ? 3 : asked >= DwgKind::Int16 && asked <= DwgKind::UInt64 ? 1 : 0;
    return ((static_cast<int>(filed) ^ tag) & ~spared) == 0;
}

// The kind that a variable is filed as, by its type.
template <class T>
inline constexpr DwgKind dwgKindOf = DwgKind::None;
#define OXDB_DWG_KIND_OF(Type, Name) \
    template <>                      \
    inline constexpr DwgKind dwgKindOf<Type> = DwgKind::Name;
OXDB_FIELD_TYPES(OXDB_DWG_KIND_OF)
#undef OXDB_DWG_KIND_OF

// A value where it stands in a record. The content is what comes behind tag and count.
struct DwgItem {
    DwgKind kind = DwgKind::None;
    std::span<const std::byte> content;
    std::size_t size = 0;  // with tag and count
};
// The value that the bytes begin with. Kind None: there is none, or it is damaged.
DwgItem firstDwgItem(std::span<const std::byte> bytes);
CString dwgTextOf(std::span<const std::byte> content);
inline bool isDwgTextOf(const CString& text, std::span<const std::byte> content) {
    const auto bytes = std::as_bytes(std::span(text.View()));
    return bytes.size() == content.size() && !std::memcmp(bytes.data(), content.data(), bytes.size());
}

// Between a session's ids and the handles that last in files; null and 0 for what isn't in the drawing.
std::uint64_t dwgHandleOf(OxDbDatabase* database, OxDbObjectId id);
OxDbObjectId dwgIdOfHandle(OxDbDatabase* database, std::uint64_t handle);

// A value by itself, made from a variable of the field's type. Ids must say by their type what they mean.
class DwgValue {
public:
    DwgValue(DwgKind kind, const void* content, std::size_t size)
        : kind_(kind), content_(static_cast<const char*>(content), size) {}
    DwgValue(const CString& text) : DwgValue(DwgKind::Text, text.GetString(), text.GetLength() * sizeof(char16_t)) {}
    DwgValue(const char16_t* text) : DwgValue(CString(text)) {}
    template <class T>
    DwgValue(const T& value) requires(dwgKindOf<T> != DwgKind::None) : DwgValue(dwgKindOf<T>, &value, sizeof value) {}

    DwgKind kind() const { return kind_; }
    // Blocks and texts as they are, other values as in memory.
    const std::string& content() const { return content_; }
    // The value as a T; a T of zeros when it has another size.
    template <class T>
    T as() const {
        T value{};
        if constexpr (std::is_same_v<T, CString>)
            value = dwgTextOf(std::as_bytes(std::span(content_)));
        else if (content_.size() == sizeof value)
            std::memcpy(static_cast<void*>(&value), content_.data(), sizeof value);
        return value;
    }

    friend bool operator==(const DwgValue&, const DwgValue&) = default;

private:
    DwgKind kind_;
    std::string content_;
};

// The fields of an object as tagged values in one block of memory: the one form for files, undo, copies, clones and
// proxies. `DwgRecorder` fills it, `DwgPlayer` reads it.
//
// Tests look at a record as a list of values, edit the list, and play it:
//
//     auto list = record.values();
//     list[0] = std::int16_t{1213};
//     list.erase(list.begin() + 4);
//     DwgRecord older(list);
class DwgRecord {
public:
    // What stands for an id: the session's id itself, or the handle, which lasts in files.
    enum class Ids : std::uint8_t { session, handles };

    explicit DwgRecord(Ids ids = Ids::session) : ids_(ids) {}
    DwgRecord(std::span<const std::byte> bytes, Ids ids);
    explicit DwgRecord(const std::vector<DwgValue>& values);
    DwgRecord(std::initializer_list<DwgValue> values) : DwgRecord(std::vector(values)) {}
    DwgRecord(const DwgRecord& other) : DwgRecord(other.bytes(), other.ids_) {}
    DwgRecord(DwgRecord&& other) noexcept { swap(other); }
    DwgRecord& operator=(DwgRecord other) noexcept {
        swap(other);
        return *this;
    }
    ~DwgRecord();
    void swap(DwgRecord& other) noexcept {
        std::swap(data_, other.data_);
        std::swap(size_, other.size_);
        std::swap(capacity_, other.capacity_);
        std::swap(ids_, other.ids_);
    }

    std::span<const std::byte> bytes() const { return {data_, size_}; }
    std::size_t size() const { return size_; }
    bool isEmpty() const { return size_ == 0; }
    Ids ids() const { return ids_; }
    // Both keep the memory.
    void clear() { size_ = 0; }
    void cutTo(std::size_t size) { size_ = std::min(size_, size); }

    // Room for more bytes at the end, which the caller fills at once; null when the heap has nothing left.
    std::byte* extend(std::size_t more) {
        if (capacity_ - size_ < more) [[unlikely]]
            if (!enlarge(more)) return nullptr;
        return data_ + std::exchange(size_, size_ + more);
    }

    // Up to the first damaged value, if there is one.
    std::vector<DwgValue> values() const;
    // Writes value by value through any filer. `database` is the drawing that handles belong to.
    Quarn::ErrorStatus writeTo(OxDbDwgFiler* filer, OxDbDatabase* database = nullptr) const;
    // Replaces each id of a record that holds session ids: `change` gets the kind and the id and answers the new one.
    template <class Change>
    void changeIds(Change&& change);

    // One value a line, such as `Int16 1214`, `Text "Road 1"`, `SoftPointerId 0`, `Bytes 01 02`. All in ASCII: other
    // characters are written as \uXXXX.
    std::string toText() const;
    // Nothing when a line can't be read.
    static std::optional<DwgRecord> fromText(std::string_view text);

    friend bool operator==(const DwgRecord& a, const DwgRecord& b) {
        return a.size_ == b.size_ && (a.size_ == 0 || std::memcmp(a.data_, b.data_, a.size_) == 0);
    }

private:
    bool enlarge(std::size_t more);

    std::byte* data_ = nullptr;
    std::size_t size_ = 0;
    std::size_t capacity_ = 0;
    Ids ids_ = Ids::session;
};

template <class Change>
void DwgRecord::changeIds(Change&& change) {
    for (std::size_t at = 0; at < size_;) {
        const DwgItem item = firstDwgItem(bytes().subspan(at));
        if (item.kind == DwgKind::None) return;
        at += item.size;
        if (!isIdKind(item.kind)) continue;
        std::uint64_t id;
        std::byte* const place = data_ + at - sizeof id;
        std::memcpy(&id, place, sizeof id);
        id = change(item.kind, OxDbObjectId(id)).value();
        std::memcpy(place, &id, sizeof id);
    }
}

// For readable test failures.
std::ostream& operator<<(std::ostream& out, const DwgRecord& record);
