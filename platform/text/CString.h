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

// UTF-16 text, one pointer wide.
//
// A character is one UTF-16 code unit; lengths, positions and orders count units. A text may hold null characters and
// lone surrogates. Copies share one buffer until one of them changes. The pointer word 0 is the empty text, so
// zero-filled memory holds a valid empty text.
//
// Copies may be made and dropped on any thread; everything else is for one thread at a time.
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
    // A template, so that `text = {}` empties.
    template <std::same_as<char16_t> Character>
    CString& operator=(Character character) {
        return *this = CString(character);
    }

    int GetLength() const noexcept { return data_ ? header()->length : 0; }
    bool IsEmpty() const noexcept { return GetLength() == 0; }
    void Empty() noexcept { *this = CString(); }
    // Size of the buffer in characters, 0 for the empty text.
    int GetAllocLength() const noexcept { return data_ ? header()->capacity : 0; }

    // Never a null pointer, always ended by a null character.
    const char16_t* GetString() const noexcept { return data_ ? data_ : u""; }
    operator const char16_t*() const noexcept { return GetString(); }
    // The whole text, null characters included. `string = text.View()` assigns to a standard string.
    std::u16string_view View() const noexcept { return {GetString(), static_cast<std::size_t>(GetLength())}; }
    operator std::u16string_view() const noexcept { return View(); }
    operator std::u16string() const { return std::u16string(View()); }

    // The index may equal the length, which gives 0. Any other bad index throws CInvalidArgException.
    char16_t GetAt(int index) const {
        if (index < 0 || index > GetLength()) AfxThrowInvalidArgException();
        return GetString()[index];
    }
    char16_t operator[](std::integral auto index) const { return GetAt(static_cast<int>(index)); }
    void SetAt(int index, char16_t character);

    // An own, unshared buffer of at least `size` characters that begins with the text. ReleaseBuffer(-1) takes the text
    // up to the first null.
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
    // After the one-to-one lower-case mapping of each unit.
    int CompareNoCase(TextView other) const noexcept { return compareTextNoCase(View(), other); }
    // The order of the layer's locale: -1, 0 or 1. Never for look-up keys: texts that differ only in characters without
    // weight are equal here.
    int Collate(TextView other) const;
    // 0 only for texts that are the same but for case.
    int CollateNoCase(TextView other) const;

    // Positions, or -1. An empty search text is found at the start position.
    int Find(TextView text, int start = 0) const noexcept;
    int Find(char16_t character, int start = 0) const noexcept;
    int ReverseFind(char16_t character) const noexcept;
    int FindOneOf(TextView set) const noexcept;

    // Out-of-range values are cut to the text.
    CString Left(int count) const { return Mid(0, count); }
    CString Right(int count) const;
    CString Mid(int start) const { return Mid(start, GetLength()); }
    CString Mid(int start, int count) const;

    // An index behind the end appends. Both answer the new length.
    int Insert(int index, TextView text);
    int Insert(int index, char16_t character) { return Insert(index, std::u16string_view(&character, 1)); }
    int Delete(int index, int count = 1);
    // Every occurrence, left to right, exact case; both answer how many. An empty old text replaces nothing.
    int Replace(TextView oldText, TextView newText);
    int Replace(char16_t oldCharacter, char16_t newCharacter);
    int Remove(char16_t character);

    // White space, or the characters of a set.
    CString& Trim() { return TrimRight().TrimLeft(); }
    CString& Trim(TextView set) { return TrimRight(set).TrimLeft(set); }
    CString& Trim(char16_t character) { return Trim(std::u16string_view(&character, 1)); }
    CString& TrimLeft();
    CString& TrimLeft(TextView set);
    CString& TrimLeft(char16_t character) { return TrimLeft(std::u16string_view(&character, 1)); }
    CString& TrimRight();
    CString& TrimRight(TextView set);
    CString& TrimRight(char16_t character) { return TrimRight(std::u16string_view(&character, 1)); }

    // One unit to one unit, so that positions in the changed text match the original.
    CString& MakeUpper();
    CString& MakeLower();

    // The printf-like language.
    template <class... T>
    void Format(TextView format, const T&... arguments) {
        *this = formatted(&formatText, format, arguments...);
    }
    template <class... T>
    void AppendFormat(TextView format, const T&... arguments) {
        *this += formatted(&formatText, format, arguments...).View();
    }
    // The insert language: %1!s!, %2!d!, …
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
    // Stands right before the characters.
    struct Header {
        std::int32_t references;  // counted atomically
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

    // A new buffer with one reference, ended at `length`; the characters are left to the caller.
    static char16_t* allocate(std::size_t length, std::size_t capacity);

    Header* header() const noexcept { return reinterpret_cast<Header*>(data_) - 1; }
    bool isShared() const noexcept { return __atomic_load_n(&header()->references, __ATOMIC_ACQUIRE) != 1; }
    void share() const noexcept {
        if (!data_) return;
        // Atomic steps cost ten times as much, and most programs never start a second thread.
        if (__libc_single_threaded)
            ++header()->references;
        else
            __atomic_fetch_add(&header()->references, 1, __ATOMIC_RELAXED);
    }
    // In line, since most texts that end are shared with another one.
    void release() noexcept {
        if (isShared() && __libc_single_threaded)
            --header()->references;
        else
            releaseLast();
        data_ = nullptr;
    }
    void releaseLast() noexcept;
    void setLength(int length) noexcept;
    // Cuts the text to a part of itself.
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

// The resource manager's text is the same class.
using KivRmCString = CString;

template <>
struct std::hash<CString> {
    std::size_t operator()(const CString& text) const noexcept { return std::hash<std::u16string_view>()(text.View()); }
};
