/*
 * Implements a copy-on-write string whose reference count, length and capacity lie directly before
 * its characters. Changes in place need a buffer that no other string shares, which `GetBuffer`
 * provides by copying if necessary; `setLength` then records a new length and restores the final
 * null. Insertions and text replacements build their result in a second buffer and swap it in, so
 * their arguments may point into the string being changed. The trim methods only work out which
 * range remains, and `keep` does the shortening.
 */
#include "text/CString.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <new>

#include "text/Characters.h"
#include "text/Encodings.h"

namespace {

// An empty string has a null `data_`, and `memcpy` must not get a null pointer even for zero
// bytes.
void copyUnits(char16_t* to, const char16_t* from, std::size_t count) {
    if (count) std::memcpy(to, from, count * sizeof(char16_t));
}

int positionOf(std::size_t found) {
    return found == std::u16string_view::npos ? -1 : static_cast<int>(found);
}

}  // namespace

// Returns the first position at which two strings differ, or the shorter length if there is none. Compares four code
// units at a time.
static std::size_t firstDifference(std::u16string_view a, std::u16string_view b) noexcept {
    const std::size_t common = std::min(a.size(), b.size());
    std::size_t i = 0;
    for (; i + 4 <= common; i += 4) {
        std::uint64_t four, others;
        // `memcpy` is used because the characters need not be aligned for an eight-byte read.
        std::memcpy(&four, a.data() + i, sizeof four);
        std::memcpy(&others, b.data() + i, sizeof others);
        // On a little-endian machine the unit with the lowest index is in the lowest bits. If
        // units 0 and 1 match and unit 2 differs, the XOR has 32 to 47 trailing zero bits, and
        // dividing by 16 gives 2.
        if (four != others) return i + std::countr_zero(four ^ others) / 16;
    }
    while (i < common && a[i] == b[i]) ++i;
    return i;
}

int compareText(std::u16string_view a, std::u16string_view b) noexcept {
    const std::size_t i = firstDifference(a, b);
    // Surrogates (D800 to DFFF) sort before E000 to FFFF here, so the order can differ from code
    // point order. If one string is the start of the other, the shorter one comes first.
    if (i < a.size() && i < b.size()) return a[i] < b[i] ? -1 : 1;
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

int compareTextNoCase(std::u16string_view a, std::u16string_view b) noexcept {
    const std::size_t common = std::min(a.size(), b.size());
    // Units before the first exact difference are equal in any case, so folding starts there.
    for (std::size_t i = firstDifference(a, b); i < common; ++i) {
        if (a[i] == b[i]) continue;
        const char16_t x = toLower(a[i]), y = toLower(b[i]);
        if (x != y) return x < y ? -1 : 1;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

// --- The buffer ---

char16_t* CString::allocate(std::size_t length, std::size_t capacity) {
    // Keeps the length and capacity within the header's 32-bit fields. The extra unit allocated
    // below is for the final null and isn't part of the capacity.
    if (capacity > std::numeric_limits<std::int32_t>::max() / sizeof(char16_t)) throw std::bad_alloc();
    void* block = ::operator new(sizeof(Header) + (capacity + 1) * sizeof(char16_t));
    auto* header = new (block) Header{1, static_cast<std::int32_t>(length), static_cast<std::int32_t>(capacity)};
    auto* units = reinterpret_cast<char16_t*>(header + 1);
    units[length] = 0;
    return units;
}

// Doesn't clear `data_`; `release` does that. When several threads drop their references at once,
// only the one whose decrement returns 1 frees the buffer, and the acquire-release order makes the
// other threads' earlier accesses finish before that.
void CString::releaseLast() noexcept {
    // If this is the only owner, an atomic write isn't needed.
    if (!isShared() || __atomic_fetch_sub(&header()->references, 1, __ATOMIC_ACQ_REL) == 1) ::operator delete(header());
}

// The buffer must be unshared and have room for `length`. Length 0 frees the buffer, which brings
// the string back to a null pointer.
void CString::setLength(int length) noexcept {
    if (length == 0) return Empty();
    header()->length = length;
    data_[length] = 0;
}

// The length stays as it was even if the buffer grows. An empty string gets a real buffer here,
// even for size 0, until `ReleaseBuffer` or `setLength` drops it.
char16_t* CString::GetBuffer(int size) {
    const int length = GetLength();
    if (!data_ || isShared() || size > GetAllocLength()) {
        char16_t* units = allocate(length, std::max(length, size));
        copyUnits(units, data_, length);
        if (data_) release();
        data_ = units;
    }
    return data_;
}

void CString::ReleaseBuffer(int length) {
    if (!data_) return;
    const int capacity = GetAllocLength();
    // The search stops at the capacity, so a buffer without a null character counts as full.
    if (length < 0) length = static_cast<int>(std::find(data_, data_ + capacity, u'\0') - data_);
    setLength(std::min(length, capacity));
}

// --- Creating and changing ---

CString::CString(std::u16string_view text) {
    if (text.empty()) return;
    data_ = allocate(text.size(), text.size());
    copyUnits(data_, text.data(), text.size());
}

CString::CString(char16_t character, int count) {
    if (count <= 0) return;
    data_ = allocate(count, count);
    std::fill_n(data_, count, character);
}

CString::CString(const char* utf8) {
    if (utf8) *this = textOfUtf8(utf8);
}

void CString::SetAt(int index, char16_t character) {
    // Unlike in `GetAt`, an index equal to the length is refused, because writing there would
    // overwrite the final null. The check comes before `GetBuffer`, so a bad index causes no copy.
    if (index < 0 || index >= GetLength()) AfxThrowInvalidArgException();
    GetBuffer()[index] = character;
}

CString& CString::operator+=(std::u16string_view text) {
    if (text.empty()) return *this;
    const std::size_t length = GetLength(), sum = length + text.size();
    if (data_ && !isShared() && sum <= static_cast<std::size_t>(GetAllocLength())) {
        copyUnits(data_ + length, text.data(), text.size());
        setLength(static_cast<int>(sum));
        return *this;
    }
    // The first time text is appended, the new buffer has exactly the size that is needed. If more text follows, the
    // buffer grows by at least half, so that appending in a loop is fast. The old buffer is released last, because
    // `text` may be part of it.
    const bool growing = data_ && !isShared();
    // An unshared string of 10 characters that gains 1 gets room for max(11, 15) = 15; an empty or
    // shared one gets exactly `sum`. If the allocation throws, the string is unchanged.
    char16_t* units = allocate(sum, growing ? std::max(sum, length + length / 2) : sum);
    copyUnits(units, data_, length);
    copyUnits(units + length, text.data(), text.size());
    if (data_) release();
    data_ = units;
    return *this;
}

int CString::Insert(int index, TextView text) {
    const std::size_t length = GetLength(), at = std::clamp<std::size_t>(std::max(index, 0), 0, length);
    if (at == length) {
        *this += text;
    } else if (!text.empty()) {
        CString result;
        result.data_ = allocate(length + text.size(), length + text.size());
        copyUnits(result.data_, data_, at);
        copyUnits(result.data_ + at, text.data(), text.size());
        copyUnits(result.data_ + at + text.size(), data_ + at, length - at);
        *this = std::move(result);
    }
    return GetLength();
}

int CString::Delete(int index, int count) {
    const int length = GetLength();
    index = std::max(index, 0);
    if (index >= length || count <= 0) return length;
    // Limits the count to what follows the index: deleting 10 characters at index 4 of "abcdef"
    // deletes 2.
    count = std::min(count, length - index);
    char16_t* units = GetBuffer();
    std::memmove(units + index, units + index + count, (length - index - count) * sizeof(char16_t));
    setLength(length - count);
    return length - count;
}

int CString::Replace(TextView oldText, TextView newText) {
    if (oldText.empty()) return 0;
    const std::u16string_view text = View();
    int count = 0;
    for (std::size_t at = text.find(oldText); at != text.npos; at = text.find(oldText, at + oldText.size())) ++count;
    if (!count) return 0;

    // The first pass only counts, so that one allocation of the exact size is enough. Replacing
    // "X" by "yz" in "aXbX" gives 4 - 2 + 4 = 6. The second pass must find the same matches, or
    // the copies wouldn't fit this length.
    const std::size_t length = text.size() - count * oldText.size() + count * newText.size();
    CString result;
    // If nothing remains, `result` keeps its null pointer, the form of an empty string.
    if (length) {
        result.data_ = allocate(length, length);
        char16_t* to = result.data_;
        std::size_t from = 0;
        for (int i = 0; i < count; ++i) {
            const std::size_t at = text.find(oldText, from);
            copyUnits(to, text.data() + from, at - from);
            copyUnits(to + (at - from), newText.data(), newText.size());
            to += at - from + newText.size();
            from = at + oldText.size();
        }
        copyUnits(to, text.data() + from, text.size() - from);
    }
    *this = std::move(result);
    return count;
}

int CString::Replace(char16_t oldCharacter, char16_t newCharacter) {
    const auto count = std::count(View().begin(), View().end(), oldCharacter);
    // Without a real change, `GetBuffer` isn't called, so a shared buffer stays shared. The
    // matches are still counted.
    if (count && oldCharacter != newCharacter) {
        char16_t* units = GetBuffer();
        std::replace(units, units + GetLength(), oldCharacter, newCharacter);
    }
    return static_cast<int>(count);
}

int CString::Remove(char16_t character) {
    if (Find(character) < 0) return 0;
    char16_t* units = GetBuffer();
    const int length = GetLength();
    const int left = static_cast<int>(std::remove(units, units + length, character) - units);
    setLength(left);
    return length - left;
}

CString& CString::keep(std::size_t from, std::size_t to) {
    const std::size_t length = GetLength();
    // Trimming a string that has nothing to trim neither copies nor writes.
    if (from == 0 && to == length) return *this;
    if (from >= to)
        Empty();
    else if (isShared())
        *this = CString(View().substr(from, to - from));
    else {
        // The ranges can overlap, so this needs `memmove`.
        std::memmove(data_, data_ + from, (to - from) * sizeof(char16_t));
        setLength(static_cast<int>(to - from));
    }
    return *this;
}

CString& CString::TrimLeft() {
    const std::u16string_view text = View();
    std::size_t from = 0;
    while (from < text.size() && isWhiteSpace(text[from])) ++from;
    return keep(from, text.size());
}

CString& CString::TrimLeft(TextView set) {
    // If all characters are in `set`, the search returns `npos`, which `min` turns into the
    // length, and `keep` empties the string.
    return keep(std::min(View().find_first_not_of(set), View().size()), View().size());
}

CString& CString::TrimRight() {
    std::u16string_view text = View();
    while (!text.empty() && isWhiteSpace(text.back())) text.remove_suffix(1);
    return keep(0, text.size());
}

CString& CString::TrimRight(TextView set) {
    return keep(0, View().find_last_not_of(set) + 1);  // not found is -1
}

CString& CString::MakeUpper() {
    // `GetBuffer` would allocate a buffer for an empty string.
    if (IsEmpty()) return *this;
    char16_t* units = GetBuffer();
    std::transform(units, units + GetLength(), units, toUpper);
    return *this;
}

CString& CString::MakeLower() {
    if (IsEmpty()) return *this;
    char16_t* units = GetBuffer();
    std::transform(units, units + GetLength(), units, toLower);
    return *this;
}

// --- Searching ---

int CString::Find(TextView text, int start) const noexcept {
    // A start beyond the end finds nothing, even for an empty search text.
    return positionOf(View().find(text, std::max(start, 0)));
}

int CString::Find(char16_t character, int start) const noexcept {
    return positionOf(View().find(character, std::max(start, 0)));
}

int CString::ReverseFind(char16_t character) const noexcept {
    return positionOf(View().rfind(character));
}

int CString::FindOneOf(TextView set) const noexcept {
    return positionOf(View().find_first_of(set));
}

CString CString::Right(int count) const {
    return Mid(GetLength() - std::clamp(count, 0, GetLength()));
}

CString CString::Mid(int start, int count) const {
    const int length = GetLength();
    start = std::clamp(start, 0, length);
    // Limiting `count` to the rest avoids adding `start` and `count`, which could overflow.
    // `Mid(4, 10)` of "abcdef" has 2 characters left.
    count = std::clamp(count, 0, length - start);
    // The whole string is returned as a copy that shares the buffer, without an allocation.
    if (count == length) return *this;
    return View().substr(start, count);
}
