/*
 * Converts records to text and back, one line for each value. `toText` goes through `values` and
 * writes the name of the kind and then its content. `fromText` splits the text into lines, and
 * `valueOf` turns each into a value. Both directions share `kindRows` for the names and
 * `withNumberOf` for the number types, so a change to either affects writing and reading alike.
 * The text doesn't say how ids are stored, so a record read back always has `Ids::session`.
 */
#include <algorithm>
#include <ostream>

#include "filers/DwgRecord.h"
#include "filers/RecordText.h"

namespace {

// For `Bytes` and `Text`, `size` is that of one element, and reading doesn't use it.
struct KindRow {
    DwgKind kind;
    std::string_view name;
    std::size_t size;
};
constexpr KindRow kindRows[] = {
#define OXDB_DWG_KIND_ROW(name, tag, size) {DwgKind::name, #name, size},
    OXDB_DWG_KINDS(OXDB_DWG_KIND_ROW)
#undef OXDB_DWG_KIND_ROW
};

// Calls `visit` with a 0 of the number type that values of this kind consist of.
template <class Visit>
auto withNumberOf(DwgKind kind, Visit&& visit) {
    // All calls of `visit` must return the same type, because the return type is deduced from
    // them.
    switch (kind) {
        case DwgKind::Bool:
        case DwgKind::UInt8:
            return visit(std::uint8_t{});
        case DwgKind::Int16:
            return visit(std::int16_t{});
        case DwgKind::UInt16:
            return visit(std::uint16_t{});
        case DwgKind::Int32:
            return visit(std::int32_t{});
        case DwgKind::UInt32:
            return visit(std::uint32_t{});
        case DwgKind::Int64:
            return visit(std::int64_t{});
        case DwgKind::Double:
        case DwgKind::Point2d:
        case DwgKind::Vector2d:
        case DwgKind::Point3d:
        case DwgKind::Vector3d:
            return visit(double{});
        default:  // ids and addresses
            return visit(std::uint64_t{});
    }
}

// --- writing ---

// Writes each number with the fewest digits from which it can be read back exactly.
void appendNumbers(std::string& line, const DwgValue& value) {
    // The size of the content decides how many numbers are written: a `Point3d` has 24 bytes and
    // gives three doubles.
    withNumberOf(value.kind(), [&](auto number) {
        for (std::size_t at = 0; at < value.content().size(); at += sizeof number) {
            std::memcpy(&number, value.content().data() + at, sizeof number);
            appendNumber(line, number);
        }
    });
}

// --- reading ---
// The `take…` functions remove their part from the start of the line. They return false if it isn't there.

bool takeNumbers(std::string_view& line, const KindRow& row, std::string& content) {
    // Appends numbers until the content has the size of the kind, so `content` must be empty at
    // first. A `Point2d` needs 16 bytes and takes two doubles. Further numbers stay in the line,
    // and `valueOf` then rejects it.
    return withNumberOf(row.kind, [&](auto number) {
        for (; content.size() < row.size; content.append(reinterpret_cast<const char*>(&number), sizeof number)) {
            if (!takeNumber(line, number)) return false;
        }
        return true;
    });
}

// A line without any bytes is valid and gives empty content. The loop ends at the first character
// that isn't a space, and `valueOf` checks that nothing is left.
bool takeBytes(std::string_view& line, std::string& content) {
    unsigned byte;
    while (line.starts_with(' ')) {
        line.remove_prefix(1);
        if (!takeHex(line, 2, byte)) return false;
        content += static_cast<char>(byte);
    }
    return true;
}

// Reads a value that takes up a whole line.
std::optional<DwgValue> valueOf(std::string_view line) {
    // If there is no space, `find` returns `npos` and the name is the whole line, as for an empty
    // `Bytes`.
    const auto name = line.substr(0, line.find(' '));
    const auto row = std::ranges::find(kindRows, name, &KindRow::name);
    if (row == std::end(kindRows)) return {};
    line.remove_prefix(name.size());
    std::string content;
    std::u16string text;
    const bool taken = row->kind == DwgKind::Text    ? takeQuoted(line, text)
                       : row->kind == DwgKind::Bytes ? takeBytes(line, content)
                                                     : takeNumbers(line, *row, content);
    // `Int16 12 13` fails here: 12 fills the two bytes, and the rest of the line remains.
    if (!taken || !line.empty()) return {};
    if (row->kind == DwgKind::Text) return CString(text);
    return DwgValue(row->kind, content.data(), content.size());
}

}  // namespace

std::string DwgRecord::toText() const {
    std::string text;
    for (const DwgValue& value : values()) {
        // The search can't fail, because `values` stops before any item whose tag isn't in the
        // list of kinds.
        text += std::ranges::find(kindRows, value.kind(), &KindRow::kind)->name;
        // Bytes go through `unsigned char`, since a negative `char` would otherwise become a huge
        // number instead of two digits.
        if (value.kind() == DwgKind::Text)
            appendQuoted(text, value.as<CString>());
        else if (value.kind() == DwgKind::Bytes)
            for (const char byte : value.content()) appendHex(text += ' ', static_cast<unsigned char>(byte), 2);
        else
            appendNumbers(text, value);
        text += '\n';
    }
    return text;
}

// A single bad line discards everything read before it.
std::optional<DwgRecord> DwgRecord::fromText(std::string_view text) {
    std::vector<DwgValue> values;
    for (std::string_view line; takeLine(text, line);) {
        const auto value = valueOf(line);
        if (!value) return {};
        values.push_back(*value);
    }
    return DwgRecord(values);
}

std::ostream& operator<<(std::ostream& out, const DwgRecord& record) {
    // The line break puts the first value on a line of its own, below the text of the test
    // message.
    return out << '\n' << record.toText();
}
