#pragma once

#include <string_view>
#include <vector>

#include "text/CString.h"

constexpr bool isPathSeparator(char16_t c) {
    return c == u'\\' || c == u'/';
}

// Returns whether a path begins with "C:\" (or another drive) or "$\" and needs no normalising. Nearly all paths are
// like that, and can be compared as strings.
bool isPlainPath(std::u16string_view path);

// A path split into its root and its elements, with "." and ".." resolved. The elements are views into the string that
// was passed to the constructor.
struct PathParts {
    enum class Root {
        None,      // x\y
        Current,   // \x
        Drive,     // C:\x
        Network,   // \\server\share\x: ".." never removes the first two elements
        Document,  // $\x: the first element is "$", and ".." never removes it
    };

    explicit PathParts(std::u16string_view path);

    // Joins the elements with "\". If there are no elements, a root such as "C:\" keeps its "\", and a relative path
    // becomes ".".
    CString text() const;

    Root root = Root::None;
    char16_t drive = 0;  // upper case
    std::vector<std::u16string_view> elements;
    bool endsInSeparator = false;

private:
    std::u16string_view path_;
};
