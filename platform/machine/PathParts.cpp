/*
 * Splits a path into a root and elements, resolving "." and ".." by text alone, and joins them
 * again in normalized form. The constructor does the parsing and `text` the writing, so neither
 * looks at the disk. `isPlainPath` is a separate, quick test for paths with a drive or "$" root.
 */
#include "machine/PathParts.h"

#include <utility>

#include "text/Characters.h"

bool isPlainPath(std::u16string_view path) {
    const bool hasDrive = path.size() > 2 && path[1] == u':' && path[2] == u'\\' && isLetterOrDigit(path[0]);
    if (!hasDrive && !path.starts_with(u"$\\")) return false;
    // Errs on the strict side: "C:\.config" isn't plain either, because any "." after a separator
    // is refused.
    for (std::size_t i = 0; i < path.size(); ++i)
        if (path[i] == u'/' ||
            (path[i] == u'\\' && i + 1 < path.size() && (path[i + 1] == u'\\' || path[i + 1] == u'.')))
            return false;
    return true;
}

PathParts::PathParts(std::u16string_view path) : path_(path) {
    const std::size_t size = path.size();
    std::size_t at = 0;
    // Setting bit 0x20 turns "C" into "c", so one range covers both cases. Clearing it below
    // stores the drive in upper case.
    if (size >= 2 && path[1] == u':' && (path[0] | 0x20) >= u'a' && (path[0] | 0x20) <= u'z') {
        root = Root::Drive;
        drive = path[0] & ~0x20;
        at = 2;
    } else if (size >= 2 && isPathSeparator(path[0]) && isPathSeparator(path[1])) {
        root = Root::Network;
    } else if (size && isPathSeparator(path[0])) {
        root = Root::Current;
    } else if (size && path[0] == u'$' && (size == 1 || isPathSeparator(path[1]))) {
        root = Root::Document;
    }
    // Leading elements that ".." can't remove: server and share, or the "$". So "\\srv\share\..\x"
    // becomes "\\srv\share\x".
    const std::size_t fixed = root == Root::Network ? 2 : root == Root::Document ? 1 : 0;

    while (at < size) {
        std::size_t end = at;
        while (end < size && !isPathSeparator(path[end])) ++end;
        const std::u16string_view element = path.substr(at, end - at);
        at = end + 1;
        if (element.empty() || element == u".") continue;
        if (element != u"..")
            elements.push_back(element);
        else if (elements.size() > fixed && elements.back() != u"..")
            elements.pop_back();
        else if (root == Root::None)
            elements.push_back(element);
    }
    endsInSeparator = size && isPathSeparator(path.back());
}

CString PathParts::text() const {
    std::u16string text;
    text.reserve(path_.size() + 1);
    switch (root) {
        case Root::None:
            break;
        case Root::Current:
            text = u"\\";
            break;
        case Root::Drive:
            text = path_.substr(0, 2);
            if (path_.size() > 2) text += u'\\';  // "C:" gets no "\"
            break;
        case Root::Network:
            text = u"\\\\";
            break;
        case Root::Document:
            break;
    }
    for (bool first = true; const std::u16string_view element : elements) {
        if (!std::exchange(first, false)) text += u'\\';
        text += element;
    }
    // The root "$\" keeps its separator, while a lone "$" gets none.
    if (root == Root::Document && elements.size() == 1 && path_.size() > 1) text += u'\\';
    // "a\.." leaves no elements and becomes "."; an empty path stays empty.
    if (text.empty() && !path_.empty()) text = u".";
    return text;
}
