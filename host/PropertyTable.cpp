/*
 * Collects property values column by column and prints them as aligned text. Rows are created when
 * a property is first mentioned, and they keep that order. The number of headings determines how
 * many values a row needs: addColumn fills up all rows to it, and print relies on this. Notes
 * should therefore follow the columns, since a row that only a note has created has no values
 * until the next addColumn.
 */
#include "PropertyTable.h"

#include <algorithm>

#include "editor/CommandLine.h"

// Shortens long strings, so that table rows fit on the screen.
static CString cell(const CString& text) {
    // The ellipsis is included in the limit: a text of 25 characters keeps its first 23 and
    // becomes 24 long.
    constexpr int most = 24;
    return text.GetLength() > most ? text.Left(most - 1) + u"…" : text;
}

static CString padded(CString text, int width) {
    while (text.GetLength() < width) text += u' ';
    return text;
}

// The reference points into the vector, so it is valid only until another row is added.
PropertyTable::Row& PropertyTable::rowOf(const CString& category, const CString& name) {
    const auto found =
        std::ranges::find_if(rows_, [&](const Row& row) { return row.name == name && row.category == category; });
    return found != rows_.end() ? *found : rows_.emplace_back(Row{category, name});
}

void PropertyTable::addColumn(const CString& heading, const std::vector<Cell>& cells) {
    headings_.push_back(heading);
    for (const auto& [category, name, value] : cells) {
        Row& row = rowOf(category, name);
        // The new heading is already counted, so the last value belongs to this column. A property
        // first met in the third column gets two empty values before its own.
        row.values.resize(headings_.size());
        row.values.back() = value;
    }
    for (Row& row : rows_) row.values.resize(headings_.size());
}

void PropertyTable::setNote(const CString& category, const CString& name, const CString& note) {
    rowOf(category, name).note = note;
}

void PropertyTable::keepDifferences() {
    std::erase_if(rows_, [](const Row& row) {
        // A missing property counts as an empty value, so its row stays if another column has text
        // for it. With a single column, all rows are removed.
        return std::ranges::all_of(row.values, [&](const CString& value) { return value == row.values[0]; });
    });
}

void PropertyTable::print() const {
    if (rows_.empty()) return;
    int nameWidth = 0;
    std::vector<int> widths;
    for (const CString& heading : headings_) widths.push_back(cell(heading).GetLength());
    for (const Row& row : rows_) {
        // Names are printed in full, so they are measured without cell(), unlike headings and
        // values.
        nameWidth = std::max(nameWidth, row.name.GetLength());
        for (std::size_t i = 0; i < widths.size(); ++i)
            widths[i] = std::max(widths[i], cell(row.values[i]).GetLength());
    }
    const auto printLine = [&](const CString& name, const std::vector<CString>& cells, const CString& note) {
        CString line = u"      " + padded(name, nameWidth);
        for (std::size_t i = 0; i < cells.size(); ++i) line += u"   " + padded(cell(cells[i]), widths[i]);
        if (!note.IsEmpty()) line += u"   " + note;
        oxutPrint(line.TrimRight() + u"\n");
    };
    printLine({}, headings_, {});
    std::vector<CString> printed;
    for (const Row& first : rows_) {
        // Rows of a category needn't be adjacent, because a later column can add some. The
        // category is printed at its first row, together with all its rows from the whole table.
        if (std::ranges::count(printed, first.category)) continue;
        printed.push_back(first.category);
        oxutPrint(u"    " + first.category + u"\n");
        for (const Row& row : rows_)
            if (row.category == first.category) printLine(row.name, row.values, row.note);
    }
}
