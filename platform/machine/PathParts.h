#pragma once

#include <string_view>
#include <vector>

#include "text/CString.h"

constexpr bool isPathSeparator(char16_t c) {
    return c == u'\\' || c == u'/';
}

// "C:\a\b" or "$\a\b", with nothing to resolve: nearly all are so, and can be compared as they are.
bool isPlainPath(std::u16string_view path);

// A path taken apart: its root, and its elements with "." and ".." resolved. Elements look into the text they came
// from.
struct PathParts {
    enum class Root {
        None,      // x\y
        Current,   // \x
        Drive,     // C:\x
        Network,   // \\server\share\x: the first two elements stay
        Document,  // $\x: the first element is "$", and stays
    };

    explicit PathParts(std::u16string_view path);

    // Joined by "\"; without elements a root keeps its "\", and a relative path becomes ".".
    CString text() const;

    Root root = Root::None;
    char16_t drive = 0;  // upper case
    std::vector<std::u16string_view> elements;
    bool endsInSeparator = false;

private:
    std::u16string_view path_;
};
