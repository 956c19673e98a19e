#pragma once

#include <span>
#include <vector>

#include "text/CString.h"

// Localized texts that name a unit: one text, or a row of texts whose ids follow each other.
struct UnitWords {
    std::uint32_t unit;
    std::uint32_t firstTextId;
    std::uint32_t lastTextId = firstTextId;
};

// Unit words as they are typed. The texts mostly begin with a blank, since they are what is shown behind a number.
class UnitWordTable {
public:
    // `before` stands before each text.
    explicit UnitWordTable(std::span<const UnitWords> words, TextView before = {});

    // The unit of the first text that is the word, whatever its case; 0 for none.
    std::uint32_t find(std::u16string_view word) const;
    // Then also with exactly one blank in front of the word.
    std::uint32_t findWithBlank(std::u16string_view word) const;

private:
    struct Entry {
        std::uint32_t unit;
        CString text;
    };
    std::vector<Entry> entries_;
};
