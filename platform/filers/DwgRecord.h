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

// The kinds of values in a record: name, tag, and size in bytes. In a record, the tag is followed by the value. For
// `Bytes` and `Text`, a 32-bit count comes between them, and the size is that of one element.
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
// Returns whether a value of kind `filed` can be read as `asked`. All kinds of ids can be read as each other, and so
// can signed and unsigned numbers of the same width.
constexpr bool isReadableAs(DwgKind filed, DwgKind asked) {
    const int tag = static_cast<int>(asked);
    const int spared = isIdKind(asked) ? 3 : asked >= DwgKind::Int16 && asked <= DwgKind::UInt64 ? 1 : 0;
    return ((static_cast<int>(filed) ^ tag) & ~spared) == 0;
}

// The kind of value that is written for a variable of type T.
template <class T>
inline constexpr DwgKind dwgKindOf = DwgKind::None;
#define OXDB_DWG_KIND_OF(Type, Name) \
    template <>                      \
    inline constexpr DwgKind dwgKindOf<Type> = DwgKind::Name;
OXDB_FIELD_TYPES(OXDB_DWG_KIND_OF)
#undef OXDB_DWG_KIND_OF

// A value within the bytes of a record. `content` doesn't include the tag and the count.
struct DwgItem {
    DwgKind kind = DwgKind::None;
    std::span<const std::byte> content;
    std::size_t size = 0;  // including tag and count
};
// Returns the first value in the bytes. If there is none or it is damaged, its kind is `None`.
DwgItem firstDwgItem(std::span<const std::byte> bytes);
CString dwgTextOf(std::span<const std::byte> content);
inline bool isDwgTextOf(const CString& text, std::span<const std::byte> content) {
    const auto bytes = std::as_bytes(std::span(text.View()));
    return bytes.size() == content.size() && !std::memcmp(bytes.data(), content.data(), bytes.size());
}

// Convert between ids, which are valid only in this process, and handles, which are stored in files. If the object
// isn't in the drawing, the result is 0 or null.
std::uint64_t dwgHandleOf(OxDbDatabase* database, OxDbObjectId id);
OxDbObjectId dwgIdOfHandle(OxDbDatabase* database, std::uint64_t handle);

// A single value. It can be created from a variable of any type that a field can have. For ids, this must be one of the
// four reference types, such as `OxDbHardPointerId`.
class DwgValue {
public:
    DwgValue(DwgKind kind, const void* content, std::size_t size)
        : kind_(kind), content_(static_cast<const char*>(content), size) {}
    DwgValue(const CString& text) : DwgValue(DwgKind::Text, text.GetString(), text.GetLength() * sizeof(char16_t)) {}
    DwgValue(const char16_t* text) : DwgValue(CString(text)) {}
    template <class T>
    DwgValue(const T& value) requires(dwgKindOf<T> != DwgKind::None) : DwgValue(dwgKindOf<T>, &value, sizeof value) {}

    DwgKind kind() const { return kind_; }
    // Returns the bytes of the value as they are in memory.
    const std::string& content() const { return content_; }
    // Returns the value as a T. If the value has a different size, all bytes of the result are 0.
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

// The fields of an object as tagged values in one block of memory. Files, undo, copies, clones and proxies all use this
// form. `DwgRecorder` writes it and `DwgPlayer` reads it.
//
// Tests can edit a record as a list of values, and then read the result with a `DwgPlayer`:
//
//     auto list = record.values();
//     list[0] = std::int16_t{1213};
//     list.erase(list.begin() + 4);
//     DwgRecord older(list);
class DwgRecord {
public:
    // How a record stores ids: unchanged, which is only valid in this process, or as handles, which are also valid in
    // files.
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
    // Both functions keep the allocated memory.
    void clear() { size_ = 0; }
    void cutTo(std::size_t size) { size_ = std::min(size_, size); }

    // Adds bytes at the end, which the caller must fill immediately. Returns null if memory runs out.
    std::byte* extend(std::size_t more) {
        if (capacity_ - size_ < more) [[unlikely]]
            if (!enlarge(more)) return nullptr;
        return data_ + std::exchange(size_, size_ + more);
    }

    // Returns all values up to the first damaged one.
    std::vector<DwgValue> values() const;
    // Writes all values to any filer. If the record stores handles, they belong to `database`.
    Quarn::ErrorStatus writeTo(OxDbDwgFiler* filer, OxDbDatabase* database = nullptr) const;
    // Replaces all ids of a record that doesn't store handles. `change` is called with the kind and the id, and returns
    // the new id.
    template <class Change>
    void changeIds(Change&& change);

    // Returns one line for each value, such as `Int16 1214`, `Text "Road 1"`, `SoftPointerId 0` or `Bytes 01 02`.
    // Characters that aren't ASCII are written as \uXXXX.
    std::string toText() const;
    // Returns no value if a line can't be read.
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

// Makes test failures readable.
std::ostream& operator<<(std::ostream& out, const DwgRecord& record);
