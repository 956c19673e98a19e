#pragma once

#include "ObjectProperties/ObjectProperties.h"

// Properties as users see them: a row for each, under its category, and a column for each object, or for each moment of
// one object.
//
//                      Entry      School
//     Road Sign
//       Sign Type      Warning    Information
class PropertyTable {
public:
    void addColumn(const CString& heading, const std::vector<ObjectProperties::Property>& properties);
    // Leaves the rows in which columns differ.
    void keepDifferences();
    void print() const;

private:
    struct Row {
        CString category, name;
        std::vector<CString> values;  // one for each column
    };
    Row& rowOf(const ObjectProperties::Property& property);

    std::vector<CString> headings_;
    std::vector<Row> rows_;
};
