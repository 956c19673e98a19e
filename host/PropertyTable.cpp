#include "PropertyTable.h"

#include <algorithm>

#include "Utils/KivULongList.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "dbobject/VyreBaseProtocols.h"
#include "editor/CommandLine.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

CString nameOf(std::uint32_t id, const VyreAttributeTypeInfo& info) {
    const CString name = info.getDisplayName();
    return name.IsEmpty() ? CString(VyreAttribute::getAttrNameText(id, true)) : name;
}

// Calls with the type info of each attribute that the object shows.
template <class Call>
void forEachProperty(OxDbObject& object, Call&& call) {
    KivULongList ids;
    VyreBaseProtocols::of(&object)->getPropertyAttrIds(&object, ids, vyreDefaultAttributeKey);
    for (const std::uint32_t id : ids) {
        const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, object.database());
        if (info && !info->isHidden()) call(id, *info);
    }
}

CString padded(CString text, int width) {
    while (text.GetLength() < width) text += u' ';
    return text;
}

}  // namespace

PropertyTable::Row& PropertyTable::rowOf(std::uint32_t id) {
    const auto found = std::ranges::find(rows_, id, &Row::id);
    return found == rows_.end() ? rows_.emplace_back(Row{id, {}, {}, {}}) : *found;
}

bool PropertyTable::addColumn(const CString& heading, OxDbObject& object) {
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(&object);
    if (!attributes) return false;
    const std::size_t column = headings_.size();
    bool isAdded = false;
    const OxDbObjectId settings = VyreBaseProtocols::of(&object)->getDisplayContextId(&object);
    forEachProperty(object, [&](std::uint32_t id, const VyreAttributeTypeInfo& info) {
        VyreAttribute value(id);
        if (!attributes->getAttribute(value)) return;
        Row& row = rowOf(id);
        row.category = info.getCategoryName();
        row.name = nameOf(id, info);
        row.values.resize(column + 1);
        row.values[column] = info.formatValueForObject(value, settings);
        isAdded = true;
    });
    if (!isAdded) return false;
    headings_.push_back(heading);
    for (Row& row : rows_) row.values.resize(headings_.size());
    return true;
}

void PropertyTable::keepDifferences() {
    std::erase_if(rows_, [](const Row& row) {
        return std::ranges::all_of(row.values, [&](const CString& value) { return value == row.values[0]; });
    });
}

void PropertyTable::print() const {
    if (rows_.empty()) return;
    std::vector<int> widths(headings_.size() + 1);
    for (std::size_t i = 0; i < headings_.size(); ++i) widths[i + 1] = headings_[i].GetLength();
    for (const Row& row : rows_) {
        widths[0] = std::max(widths[0], row.name.GetLength());
        for (std::size_t i = 0; i < row.values.size(); ++i)
            widths[i + 1] = std::max(widths[i + 1], row.values[i].GetLength());
    }
    const auto printLine = [&](const CString& name, const std::vector<CString>& cells) {
        CString line = u"      " + padded(name, widths[0]);
        for (std::size_t i = 0; i < cells.size(); ++i) line += u"   " + padded(cells[i], widths[i + 1]);
        oxutPrint(line.TrimRight() + u"\n");
    };
    printLine({}, headings_);
    std::vector<CString> printed;
    for (const Row& first : rows_) {
        if (std::ranges::count(printed, first.category)) continue;
        printed.push_back(first.category);
        oxutPrint(u"    " + first.category + u"\n");
        for (const Row& row : rows_)
            if (row.category == first.category) printLine(row.name, row.values);
    }
}

CString typeProperty(OxDbObject& object, const CString& name, const CString& text) {
    CString refusal = u"There is no " + name + u".";
    const OxDbObjectId settings = VyreBaseProtocols::of(&object)->getDisplayContextId(&object);
    forEachProperty(object, [&](std::uint32_t id, const VyreAttributeTypeInfo& info) {
        if (nameOf(id, info) != name) return;
        refusal.Empty();
        VyreAttribute value(id);
        const bool isTaken = !info.isReadOnly(id, object.objectId()) &&
                             info.parseValue(text, value, settings, &refusal) &&
                             info.validateValue(value, settings, &refusal, VyreAttributeTypeInfo::noTyping) &&
                             vyreGetAttributeBin(&object)->setAttribute(value);
        if (!isTaken && refusal.IsEmpty()) refusal = name + u" can't be changed.";
    });
    return refusal;
}
