#pragma once

#include <vector>

#include "text/CString.h"

class OxDbObject;

// Attributes of objects as users see them: a row for each attribute, under its category, and a column for each object,
// or for each moment of one object.
//
//                      Entry      School
//     Road Sign
//       Sign Type      Warning    Information
class PropertyTable {
public:
    // False for an object that shows none.
    bool addColumn(const CString& heading, OxDbObject& object);
    // Leaves the rows in which columns differ.
    void keepDifferences();
    void print() const;

private:
    struct Row {
        std::uint32_t id;
        CString category, name;
        std::vector<CString> values;
    };
    Row& rowOf(std::uint32_t id);

    std::vector<CString> headings_;
    std::vector<Row> rows_;
};

// As a user does it: finds the attribute by its name, and reads and checks the text. Empty, or why it is refused.
CString typeProperty(OxDbObject& object, const CString& name, const CString& text);
