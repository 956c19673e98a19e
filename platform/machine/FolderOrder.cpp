/*
 * Orders paths as a tree by comparing them without regard to case and with the separator ranked
 * lowest. Both operators use `compareAsTree`, so searches with `Start` agree with the order of the
 * keys.
 */
#include "machine/FolderOrder.h"

#include <algorithm>

#include "machine/PathParts.h"
#include "text/Characters.h"

namespace {

// Brings paths to a common form, so that different spellings of one path compare as equal.
CString comparable(const CString& path) {
    if (isPlainPath(path)) return path;
    const PathParts parts(path);
    return parts.root == PathParts::Root::Current ? u"Z:" + parts.text() : parts.text();
}

// Compares paths regardless of case. A separator sorts before all other characters, so that "P\x" comes before "P 2".
std::strong_ordering compareAsTree(const CString& a, const CString& b) {
    const CString first = comparable(a), second = comparable(b);
    const auto withoutEnd = [](std::u16string_view path) {
        return path.ends_with(u'\\') ? path.substr(0, path.size() - 1) : path;
    };
    const std::u16string_view x = withoutEnd(first), y = withoutEnd(second);
    // Skipping the identical start is only a shortcut, as equal characters have equal ranks.
    const auto [atX, atY] = std::ranges::mismatch(x, y);
    return std::lexicographical_compare_three_way(atX, x.end(), atY, y.end(), [](char16_t c, char16_t d) {
        const auto rank = [](char16_t unit) { return unit == u'\\' ? char16_t(0) : toLower(unit); };
        return rank(c) <=> rank(d);
    });
}

}  // namespace

bool FolderOrder::operator()(const VyreFilename& a, const VyreFilename& b) const {
    const std::strong_ordering order = compareAsTree(a.text(), b.text());
    // The second comparison keeps paths apart that are equal as a tree, such as "C:\A" and "c:\a".
    return order < 0 || (order == 0 && a < b);
}

// Spellings of the folder itself aren't less than `Start`, so `lower_bound` stops at the first of
// them.
bool FolderOrder::operator()(const VyreFilename& path, const Start& start) const {
    return compareAsTree(path.text(), start.folder.text()) < 0;
}
