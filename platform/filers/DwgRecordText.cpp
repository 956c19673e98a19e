#include <algorithm>
#include <charconv>
#include <ostream>

#include "filers/DwgRecord.h"

namespace {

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

// Calls `visit` with a number of the type that the kind consists of.
template <class Visit>
auto withNumberOf(DwgKind kind, Visit&& visit) {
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

constexpr char hexDigits[] = "0123456789ABCDEF";

void appendHex(std::string& line, unsigned value, int digits) {
    while (digits--) line += hexDigits[value >> 4 * digits & 15];
}

void appendQuoted(std::string& line, std::u16string_view text) {
    line += " \"";
    for (const char16_t c : text)
        if (c == u'"' || c == u'\\')
            (line += '\\') += static_cast<char>(c);
        else if (c >= 0x20 && c < 0x7F)
            line += static_cast<char>(c);
        else
            appendHex(line += "\\u", c, 4);
    line += '"';
}

// The shortest digits that read back as the same numbers.
void appendNumbers(std::string& line, const DwgValue& value) {
    withNumberOf(value.kind(), [&](auto number) {
        for (std::size_t at = 0; at < value.content().size(); at += sizeof number) {
            std::memcpy(&number, value.content().data() + at, sizeof number);
            char digits[40];
            (line += ' ').append(digits, std::to_chars(digits, std::end(digits), number).ptr);
        }
    });
}

// --- reading: each takes its part off the line and answers whether it was there ---

bool takeNumbers(std::string_view& line, const KindRow& row, std::string& content) {
    return withNumberOf(row.kind, [&](auto number) {
        for (; content.size() < row.size; content.append(reinterpret_cast<const char*>(&number), sizeof number)) {
            if (!line.starts_with(' ')) return false;
            const auto [end, error] = std::from_chars(line.data() + 1, line.data() + line.size(), number);
            if (error != std::errc()) return false;
            line.remove_prefix(end - line.data());
        }
        return true;
    });
}

bool takeHex(std::string_view& line, std::size_t digits, unsigned& value) {
    if (line.size() < digits) return false;
    const char* const end = line.data() + digits;
    const bool whole = std::from_chars(line.data(), end, value, 16).ptr == end;
    line.remove_prefix(digits);
    return whole;
}

bool takeQuoted(std::string_view& line, std::u16string& text) {
    if (!line.starts_with(" \"")) return false;
    line.remove_prefix(2);
    while (!line.empty()) {
        unsigned c = static_cast<unsigned char>(line.front());
        line.remove_prefix(1);
        if (c == '"') return true;
        if (c == '\\') {
            if (line.empty()) return false;
            c = static_cast<unsigned char>(line.front());
            line.remove_prefix(1);
            if (c == 'u' && !takeHex(line, 4, c)) return false;
        }
        text += static_cast<char16_t>(c);
    }
    return false;
}

bool takeBytes(std::string_view& line, std::string& content) {
    unsigned byte;
    while (line.starts_with(' ')) {
        line.remove_prefix(1);
        if (!takeHex(line, 2, byte)) return false;
        content += static_cast<char>(byte);
    }
    return true;
}

// The value on a whole line.
std::optional<DwgValue> valueOf(std::string_view line) {
    const auto name = line.substr(0, line.find(' '));
    const auto row = std::ranges::find(kindRows, name, &KindRow::name);
    if (row == std::end(kindRows)) return {};
    line.remove_prefix(name.size());
    std::string content;
    std::u16string text;
    const bool taken = row->kind == DwgKind::Text    ? takeQuoted(line, text)
                       : row->kind == DwgKind::Bytes ? takeBytes(line, content)
                                                     : takeNumbers(line, *row, content);
    if (!taken || !line.empty()) return {};
    if (row->kind == DwgKind::Text) return CString(text);
    return DwgValue(row->kind, content.data(), content.size());
}

}  // namespace

std::string DwgRecord::toText() const {
    std::string text;
    for (const DwgValue& value : values()) {
        text += std::ranges::find(kindRows, value.kind(), &KindRow::kind)->name;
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

std::optional<DwgRecord> DwgRecord::fromText(std::string_view text) {
    std::vector<DwgValue> values;
    while (!text.empty()) {
        const auto line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (line.empty()) continue;
        const auto value = valueOf(line);
        if (!value) return {};
        values.push_back(*value);
    }
    return DwgRecord(values);
}

std::ostream& operator<<(std::ostream& out, const DwgRecord& record) {
    return out << '\n' << record.toText();
}
