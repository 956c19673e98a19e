#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "text/CString.h"

// The strings of a resource module by id.
//
// A table is a UTF-8 text file. Each line consists of an id, a tab and the string, including any blanks. \t, \n, \r and
// \\ stand for a tab, a line feed, a carriage return and a backslash. Lines of any other form are ignored, such as
// empty lines and comments beginning with "#". If an id occurs twice, the first string is used.
class StringTable {
public:
    StringTable() = default;
    // If the file can't be read, the table is empty.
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
