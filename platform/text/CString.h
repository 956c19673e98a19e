#pragma once

#include <compare>
#include <functional>
#include <string>
#include <string_view>

#include "text/FormatArgument.h"

// Anything that can be looked at as UTF-16 text. A null pointer counts as the empty text.
template <class T>
concept WideText = std::convertible_to<const T&, std::u16string_view>;

template <WideText T>
std::u16string_view viewOf(const T& text) {
    if constexpr (std::is_pointer_v<T>)
        if (!text) return {};
    return text;
}

// UTF-16 text, one pointer wide.
//
// A character is one UTF-16 code unit; lengths, positions and orders count units. A text may hold null characters and
// lone surrogates. Copies share one buffer until one of them changes. The pointer word 0 is the empty text, so
// zero-filled memory holds a valid empty text.
class CString {
public:
    CString() noexcept = default;
    CString(const CString& other) noexcept : data_(other.data_) { share(); }
    CString(CString&& other) noexcept : data_(other.data_) { other.data_ = nullptr; }
    CString(const char16_t* text) : CString(viewOf(text)) {}
    CString(const char16_t* text, int count) : CString(std::u16string_view(text, count)) {}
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
    CString& operator=(char16_t character) { return *this = CString(character); }

    int GetLength() const noexcept { return data_ ? header()->length : 0; }
    bool IsEmpty() const noexcept { return GetLength() == 0; }
    void Empty() noexcept { *this = CString(); }
    // Size of the buffer in characters, 0 for the empty text.
    int GetAllocLength() const noexcept { return data_ ? header()->capacity : 0; }

    // Never a null pointer, always ended by a null character.
    const char16_t* GetString() const noexcept { return data_ ? data_ : u""; }
    operator const char16_t*() const noexcept { return GetString(); }
    // The whole text, null characters included: the lossless way to `std::u16string`.
    std::u16string_view View() const noexcept { return {GetString(), static_cast<std::size_t>(GetLength())}; }
    operator std::u16string_view() const noexcept { return View(); }

    // The index may equal the length, which gives 0. Any other bad index throws CInvalidArgException.
    char16_t GetAt(int index) const;
    char16_t operator[](std::integral auto index) const { return GetAt(static_cast<int>(index)); }
    void SetAt(int index, char16_t character);

    // An own, unshared buffer of at least `size` characters. ReleaseBuffer(-1) takes the text up to the first null.
    char16_t* GetBuffer(int size);
    void ReleaseBuffer(int length = -1);

    CString& operator+=(std::u16string_view text);
    CString& operator+=(const CString& text) { return *this += text.View(); }
    CString& operator+=(const char16_t* text) { return *this += viewOf(text); }
    CString& operator+=(const std::u16string& text) { return *this += std::u16string_view(text); }
    CString& operator+=(char16_t character) { return *this += std::u16string_view(&character, 1); }

    int Compare(std::u16string_view other) const noexcept;
    // After the one-to-one lower-case mapping of each unit.
    int CompareNoCase(std::u16string_view other) const noexcept;
    // The order of the layer's locale. Never for look-up keys: texts that differ only in characters without weight are
    // equal here.
    int Collate(std::u16string_view other) const;
    int CollateNoCase(std::u16string_view other) const;

    // Positions, or -1. An empty search text is found at the start position.
    int Find(std::u16string_view text, int start = 0) const noexcept;
    int Find(const char16_t* text, int start = 0) const noexcept { return Find(viewOf(text), start); }
    int Find(char16_t character, int start = 0) const noexcept;
    int ReverseFind(char16_t character) const noexcept;
    int FindOneOf(std::u16string_view set) const noexcept;

    // Out-of-range values are cut to the text.
    CString Left(int count) const;
    CString Right(int count) const;
    CString Mid(int start) const;
    CString Mid(int start, int count) const;

    int Insert(int index, std::u16string_view text);
    int Insert(int index, char16_t character) { return Insert(index, std::u16string_view(&character, 1)); }
    int Delete(int index, int count = 1);
    int Replace(std::u16string_view oldText, std::u16string_view newText);
    int Replace(char16_t oldCharacter, char16_t newCharacter);
    int Remove(char16_t character);

    CString& Trim();
    CString& Trim(std::u16string_view set);
    CString& Trim(char16_t character) { return Trim(std::u16string_view(&character, 1)); }
    CString& TrimLeft();
    CString& TrimLeft(std::u16string_view set);
    CString& TrimRight();
    CString& TrimRight(std::u16string_view set);

    // One unit to one unit, so that positions in the changed text match the original.
    CString& MakeUpper();
    CString& MakeLower();

    // The printf-like language.
    template <class... T>
    void Format(std::u16string_view format, const T&... arguments) {
        *this = formatted(&formatText, format, arguments...);
    }
    template <class... T>
    void AppendFormat(std::u16string_view format, const T&... arguments) {
        *this += formatted(&formatText, format, arguments...).View();
    }
    // The insert language: %1!s!, %2!d!, …
    template <class... T>
    void FormatMessage(std::u16string_view format, const T&... arguments) {
        *this = formatted(&formatInserts, format, arguments...);
    }

    template <WideText T>
    friend bool operator==(const CString& a, const T& b) noexcept {
        return a.View() == viewOf(b);
    }
    template <WideText T>
    friend std::strong_ordering operator<=>(const CString& a, const T& b) noexcept {
        return a.View().compare(viewOf(b)) <=> 0;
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

    Header* header() const noexcept { return reinterpret_cast<Header*>(data_) - 1; }
    void share() const noexcept {
        if (data_) __atomic_fetch_add(&header()->references, 1, __ATOMIC_RELAXED);
    }
    void release() noexcept;

    char16_t* data_ = nullptr;
};

inline FormatArgument::FormatArgument(const CString& text) : kind(Kind::WideText), wide(text.View()) {}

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
