#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "text/CString.h"

// The texts of one resource module by id.
//
// A table is a UTF-8 file. A line is an id, a tab and the text, blanks included; \t, \n, \r and \\ stand for
// themselves. Empty lines and those that begin with # are for the reader, as is any line without that form. Of two
// texts with one id the first stays.
class StringTable {
public:
    StringTable() = default;
    // A file that can't be read gives an empty table.
    explicit StringTable(const std::filesystem::path& file);

    CString at(std::uint32_t id) const;
    void set(std::uint32_t id, const CString& text);

    auto begin() const { return texts_.begin(); }
    auto end() const { return texts_.end(); }

private:
    struct Text {
        std::uint32_t id;
        CString text;
    };

    std::vector<Text> texts_;  // sorted by id
};
