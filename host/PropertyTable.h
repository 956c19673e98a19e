#pragma once

#include <vector>

#include "text/CString.h"

// A table of property values. It has a row for each property, grouped by category, and a column for each object, or for
// each state of one object. A note, for example the values to choose from, can follow at the end of a row.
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
    // Sets the note that is printed after the property's values.
    void setNote(const CString& category, const CString& name, const CString& note);
    // Removes all rows whose values are the same in every column.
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
