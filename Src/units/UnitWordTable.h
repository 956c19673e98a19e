#pragma once

#include <span>
#include <vector>

#include "text/CString.h"

// The localized strings that name a unit: a single one, or several with consecutive ids.
struct UnitWords {
    std::uint32_t unit;
    std::uint32_t firstTextId;
    std::uint32_t lastTextId = firstTextId;
};

// The unit words that users can type. Most of them begin with a blank, because they are also shown after numbers.
class UnitWordTable {
public:
    // Puts `before` in front of each text.
    explicit UnitWordTable(std::span<const UnitWords> words, TextView before = {});

    // Returns the unit that the word names, or 0. Ignores case.
    std::uint32_t find(std::u16string_view word) const;
    // Does the same, but if the word isn't found, looks it up again with exactly one blank before it.
    std::uint32_t findWithBlank(std::u16string_view word) const;

private:
    struct Entry {
        std::uint32_t unit;
        CString text;
    };
    std::vector<Entry> entries_;
};
