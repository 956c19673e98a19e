#include "resources/StringTable.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <string>
#include <system_error>

namespace {

std::string contentOf(const std::filesystem::path& file) {
    std::error_code error;
    // A folder can be opened like a file, and reports any size.
    if (!std::filesystem::is_regular_file(file, error)) return {};
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    if (!stream) return {};
    std::string content(static_cast<std::size_t>(std::max<std::streamoff>(stream.tellg(), 0)), '\0');
    stream.seekg(0);
    stream.read(content.data(), static_cast<std::streamsize>(content.size()));
    content.resize(static_cast<std::size_t>(stream.gcount()));
    return content;
}

// Replaces escape sequences in the same buffer, since the result is never longer. Returns its end.
char* unescape(char* begin, char* end) {
    char* to = std::find(begin, end, '\\');
    for (char* from = to; from != end; ++from) {
        if (*from == '\\' && from + 1 != end) {
            ++from;
            *to++ = *from == 't' ? '\t' : *from == 'n' ? '\n' : *from == 'r' ? '\r' : *from;
        } else {
            *to++ = *from;
        }
    }
    return to;
}

}  // namespace

StringTable::StringTable(const std::filesystem::path& file) {
    std::string content = contentOf(file);
    char* const end = content.data() + content.size();
    char* const start = content.data() + (content.starts_with("\xEF\xBB\xBF") ? 3 : 0);  // a byte-order mark
    for (char *line = start, *next; line < end; line = next) {
        char* lineEnd = std::find(line, end, '\n');
        next = lineEnd + 1;
        if (lineEnd != line && lineEnd[-1] == '\r') --lineEnd;

        std::uint32_t id = 0;
        const auto [tab, error] = std::from_chars(line, lineEnd, id);
        if (error != std::errc() || tab == lineEnd || *tab != '\t') continue;

        char* const text = line + (tab - line) + 1;
        *unescape(text, lineEnd) = '\0';  // writes no further than the end of the line
        texts_.push_back({id, CString(text)});
    }
    std::stable_sort(texts_.begin(), texts_.end(), [](const Text& a, const Text& b) { return a.id < b.id; });
}

CString StringTable::at(std::uint32_t id) const {
    const auto found =
        std::lower_bound(texts_.begin(), texts_.end(), id, [](const Text& a, auto b) { return a.id < b; });
    return found != texts_.end() && found->id == id ? found->text : CString();
}

void StringTable::set(std::uint32_t id, const CString& text) {
    const auto place =
        std::lower_bound(texts_.begin(), texts_.end(), id, [](const Text& a, auto b) { return a.id < b; });
    if (place != texts_.end() && place->id == id)
        place->text = text;
    else
        texts_.insert(place, {id, text});
}
