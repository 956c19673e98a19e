#pragma once

#include <vector>

#include "text/CString.h"

// Values side by side: a row for each property, under its category, and a column for each object, or for each moment of
// one object. Behind them may stand what can be chosen.
//
//                      Entry      School
//     Road Sign
//       Sign Type      Warning    Information   Information | Warning | Prohibition
class PropertyTable {
public:
    struct Cell {
        CString category, name, value;
        bool operator==(const Cell&) const = default;
    };

    void addColumn(const CString& heading, const std::vector<Cell>& cells);
    // What there is to say of the property beside its values.
    void setNote(const CString& category, const CString& name, const CString& note);
    // Leaves the rows in which columns differ.
    void keepDifferences();
    void print() const;

private:
    struct Row {
        CString category, name;
        std::vector<CString> values = {};  // one for each column
        CString note = {};
    };
    Row& rowOf(const CString& category, const CString& name);

    std::vector<CString> headings_;
    std::vector<Row> rows_;
};
