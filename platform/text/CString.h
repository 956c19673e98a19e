#pragma once

#include <sys/single_threaded.h>

#include <compare>
#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "text/CException.h"
#include "text/FormatArgument.h"
#include "text/TextView.h"

// A UTF-16 string that is as large as a pointer.
//
// A character is one UTF-16 code unit: lengths and positions count code units, and strings are compared by code units.
// A string may contain null characters and unpaired surrogates. Copies share a buffer until one of them changes. An
// empty string is a null pointer, so zero-filled memory is a valid empty string.
//
// Copies can be made and destroyed on any thread. Any other use is limited to one thread at a time.
class CString {
public:
    CString() noexcept = default;
    CString(std::nullptr_t) noexcept {}
    CString(const CString& other) noexcept : data_(other.data_) { share(); }
    CString(CString&& other) noexcept : data_(other.data_) { other.data_ = nullptr; }
    CString(const char16_t* text) : CString(viewOf(text)) {}
    CString(const char16_t* text, int count)
        : CString(std::u16string_view(text, text && count > 0 ? static_cast<std::size_t>(count) : 0)) {}
    CString(std::u16string_view text);
    CString(const std::u16string& text) : CString(std::u16string_view(text)) {}
    explicit CString(char16_t character, int count = 1);
    CString(const char* utf8);
    ~CString() {
        if (data_) release();
    }

    CString& operator=(const CString& other) noexcept {
        CString copy(other);
        std::swap(data_, copy.data_);
        return *this;
    }
    CString& operator=(CString&& other) noexcept {
        std::swap(data_, other.data_);
        return *this;
    }
    template <WideText T>
    CString& operator=(const T& text) {
        return *this = CString(viewOf(text));
    }
    // This is a template, so that `text = {}` empties the string instead of assigning a null character.
    template <std::same_as<char16_t> Character>
    CString& operator=(Character character) {
        return *this = CString(character);
    }

    int GetLength() const noexcept { return data_ ? header()->length : 0; }
    bool IsEmpty() const noexcept { return GetLength() == 0; }
    void Empty() noexcept { *this = CString(); }
    // Returns the size of the buffer in characters, or 0 for the empty string.
    int GetAllocLength() const noexcept { return data_ ? header()->capacity : 0; }

    // Never returns null. The string ends with a null character.
    const char16_t* GetString() const noexcept { return data_ ? data_ : u""; }
    operator const char16_t*() const noexcept { return GetString(); }
    // Returns the whole string, including null characters. To assign it to a standard string, write `string =
    // text.View()`.
    std::u16string_view View() const noexcept { return {GetString(), static_cast<std::size_t>(GetLength())}; }
    operator std::u16string_view() const noexcept { return View(); }
    operator std::u16string() const { return std::u16string(View()); }

    // If the index equals the length, returns 0. Any other index outside the string throws CInvalidArgException.
    char16_t GetAt(int index) const {
        if (index < 0 || index > GetLength()) AfxThrowInvalidArgException();
        return GetString()[index];
    }
    char16_t operator[](std::integral auto index) const { return GetAt(static_cast<int>(index)); }
    void SetAt(int index, char16_t character);

    // Returns a buffer that no other string shares. It has room for at least `size` characters, and begins with the
    // current string. After writing to it, call `ReleaseBuffer` with the new length, or with -1 if the string ends at
    // the first null character.
    char16_t* GetBuffer(int size = 0);
    void ReleaseBuffer(int length = -1);

    CString& operator+=(std::u16string_view text);
    CString& operator+=(const CString& text) { return *this += text.View(); }
    CString& operator+=(const char16_t* text) { return *this += viewOf(text); }
    CString& operator+=(const std::u16string& text) { return *this += std::u16string_view(text); }
    CString& operator+=(char16_t character) {
        if (!data_ || isShared() || header()->length == header()->capacity)
            return *this += std::u16string_view(&character, 1);
        data_[header()->length++] = character;
        data_[header()->length] = 0;
        return *this;
    }

    int Compare(TextView other) const noexcept { return compareText(View(), other); }
    // Compares without case, see text/Characters.h.
    int CompareNoCase(TextView other) const noexcept { return compareTextNoCase(View(), other); }
    // Returns -1, 0 or 1 by the sorting rules of the machine's locale. Don't use it to find keys: strings that differ
    // only in characters that the locale ignores are equal here.
    int Collate(TextView other) const;
    // Returns 0 only if the strings differ in nothing but case.
    int CollateNoCase(TextView other) const;

    // Return a position, or -1 if nothing was found. An empty search string is found at the start position.
    int Find(TextView text, int start = 0) const noexcept;
    int Find(char16_t character, int start = 0) const noexcept;
    int ReverseFind(char16_t character) const noexcept;
    int FindOneOf(TextView set) const noexcept;

    // Return a part of the string. Values outside the string are limited to its range.
    CString Left(int count) const { return Mid(0, count); }
    CString Right(int count) const;
    CString Mid(int start) const { return Mid(start, GetLength()); }
    CString Mid(int start, int count) const;

    // Both return the new length. `Insert` appends if the index is beyond the end.
    int Insert(int index, TextView text);
    int Insert(int index, char16_t character) { return Insert(index, std::u16string_view(&character, 1)); }
    int Delete(int index, int count = 1);
    // Replace or remove all occurrences, and return their number. Case must match. An empty old string is never found.
    int Replace(TextView oldText, TextView newText);
    int Replace(char16_t oldCharacter, char16_t newCharacter);
    int Remove(char16_t character);

    // Remove white space from the start and end, or the characters in `set`.
    CString& Trim() { return TrimRight().TrimLeft(); }
    CString& Trim(TextView set) { return TrimRight(set).TrimLeft(set); }
    CString& Trim(char16_t character) { return Trim(std::u16string_view(&character, 1)); }
    CString& TrimLeft();
    CString& TrimLeft(TextView set);
    CString& TrimLeft(char16_t character) { return TrimLeft(std::u16string_view(&character, 1)); }
    CString& TrimRight();
    CString& TrimRight(TextView set);
    CString& TrimRight(char16_t character) { return TrimRight(std::u16string_view(&character, 1)); }

    // Change the case of each code unit. The length doesn't change, so positions in the original remain valid.
    CString& MakeUpper();
    CString& MakeLower();

    // Format as `printf` does, see `formatText`.
    template <class... T>
    void Format(TextView format, const T&... arguments) {
        *this = formatted(&formatText, format, arguments...);
    }
    template <class... T>
    void AppendFormat(TextView format, const T&... arguments) {
        *this += formatted(&formatText, format, arguments...).View();
    }
    // Formats a string with numbered inserts, such as "%1!s! of %2!d!". See `formatInserts`.
    template <class... T>
    void FormatMessage(TextView format, const T&... arguments) {
        *this = formatted(&formatInserts, format, arguments...);
    }

    template <WideText T>
    friend bool operator==(const CString& a, const T& b) noexcept {
        return sameText(a.View(), viewOf(b));
    }
    template <WideText T>
    friend std::strong_ordering operator<=>(const CString& a, const T& b) noexcept {
        return compareText(a.View(), viewOf(b)) <=> 0;
    }

private:
    // Stored directly before the characters.
    struct Header {
        std::int32_t references;  // changed atomically
        std::int32_t length;
        std::int32_t capacity;
    };

    template <class... T>
    static CString formatted(CString (*language)(std::u16string_view, std::span<const FormatArgument>),
                             std::u16string_view format, const T&... arguments) {
        if constexpr (sizeof...(T) == 0)
            return language(format, {});
        else {
            const FormatArgument list[sizeof...(T)] = {FormatArgument(arguments)...};
            return language(format, {list, sizeof...(T)});
        }
    }

    // Returns a new buffer with one reference and a null character at `length`. The caller must fill in the characters.
    static char16_t* allocate(std::size_t length, std::size_t capacity);

    Header* header() const noexcept { return reinterpret_cast<Header*>(data_) - 1; }
    bool isShared() const noexcept { return __atomic_load_n(&header()->references, __ATOMIC_ACQUIRE) != 1; }
    void share() const noexcept {
        if (!data_) return;
        // Atomic operations take ten times as long, and most programs never start a second thread.
        if (__libc_single_threaded)
            ++header()->references;
        else
            __atomic_fetch_add(&header()->references, 1, __ATOMIC_RELAXED);
    }
    // Inline, because most strings that are destroyed share their buffer, and then this only has to decrease a number.
    void release() noexcept {
        if (isShared() && __libc_single_threaded)
            --header()->references;
        else
            releaseLast();
        data_ = nullptr;
    }
    void releaseLast() noexcept;
    void setLength(int length) noexcept;
    // Shortens the string to the characters from `from` up to `to`.
    CString& keep(std::size_t from, std::size_t to);

    char16_t* data_ = nullptr;
};

inline CString operator+(const CString& a, const CString& b) {
    return CString(a) += b;
}
inline CString operator+(const CString& a, const char16_t* b) {
    return CString(a) += b;
}
inline CString operator+(const char16_t* a, const CString& b) {
    return CString(a) += b;
}
inline CString operator+(const CString& a, char16_t b) {
    return CString(a) += b;
}
inline CString operator+(char16_t a, const CString& b) {
    return CString(a) += b;
}
inline CString operator+(CString&& a, const CString& b) {
    return std::move(a += b);
}
inline CString operator+(CString&& a, const char16_t* b) {
    return std::move(a += b);
}
inline CString operator+(CString&& a, char16_t b) {
    return std::move(a += b);
}

// The resource manager's string class.
using KivRmCString = CString;

template <>
struct std::hash<CString> {
    std::size_t operator()(const CString& text) const noexcept { return std::hash<std::u16string_view>()(text.View()); }
};
