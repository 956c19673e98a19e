/*
 * Supplies the values that users can choose from, and their names, for attributes whose choices
 * depend on a drawing or on a given list. getValues collects the choices; for tables and
 * arrowheads it also stores their names in names_, so it has to run again when the drawing
 * changes. The other methods translate between a value and its text or check a value. Text styles,
 * blocks and arrowheads are identified by object ids, classifications by atom ids.
 */
#include "typeinfo/DrawingEnumMaps.h"

#include <algorithm>

#include "Utils/MemoryUsage.h"
#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "attributes/Categories.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttribute.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDmUtil.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"

// --- records in a drawing's tables ---

KivULongPtrList VyreEnumMapOfTable::readNames(OxDbObjectId table) const {
    KivULongPtrList ids;
    VyreEnumMapString::Table names;
    if (const SmartObject<OxDbSymbolTable> records(table); records)
        for (const auto& entry : records->records()) {
            // The id is listed even if the record can't be opened. Such an id has no entry in
            // names.
            ids.push_back(entry.id.value());
            if (const SmartObject<OxDbSymbolTableRecord> record(entry.id); record)
                names.emplace(entry.id.value(), record->getName());
        }
    // Puts a new map in place instead of changing the old one, so whoever still shares the old map
    // keeps its names unchanged.
    names_ = std::make_shared<VyreEnumMapString>(std::move(names));
    return ids;
}

// Unlike blocks, text styles don't fall back to the working drawing: without a drawing the list is
// empty.
KivULongPtrList VyreEnumMapTextStyle::getValues(OxDbDatabase* drawing) const {
    return readNames(drawing ? drawing->textStyleTableId() : OxDbObjectId());
}

KivULongPtrList VyreEnumMapBlock::getValues(OxDbDatabase* drawing) const {
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    return readNames(drawing ? drawing->blockTableId() : OxDbObjectId());
}

// Looks only at the names from the last readNames. If there is no name, text keeps its earlier
// content.
bool VyreEnumMapBlock::findString(Value value, CString& text) const {
    const CString name = names_->getString(value);
    if (!name.IsEmpty()) text = name;
    return !name.IsEmpty();
}

// --- arrowheads ---

namespace {

// The position of an arrowhead in this table is its code. Users can only choose arrowheads that have a string.
constexpr struct {
    const char16_t* block;
    std::uint32_t textId;
} arrowheads[] = {
    {u"", 19548},  // the closed and filled arrowhead
    {u"_ClosedBlank", 0},
    {u"_Closed", 0},
    {u"_Dot", 19549},
    {u"_ArchTick", 19542},
    {u"_Oblique", 19554},
    {u"_Open", 19555},
    {u"_Origin", 19558},
    {u"_Origin2", 19559},
    {u"_Open90", 19557},
    {u"_Open30", 19556},
    {u"_DotSmall", 19551},
    {u"_DotBlank", 19550},
    {u"_Small", 19560},
    {u"_BoxBlank", 19543},
    {u"_BoxFilled", 19544},
    {u"_DatumBlank", 19546},
    {u"_DatumFilled", 19547},
    {u"_Integral", 19552},
    {u"_None", 19553},
};

}  // namespace

// Lists positions in the arrowheads table, not block ids, and leaves out rows without a text.
// Position 3 is "_Dot", for example, while 1 and 2 are skipped.
KivULongPtrList VyreEnumMapArrowhead::getValues(OxDbDatabase* drawing) const {
    // Remembered because getValue has no drawing parameter but needs one to find the block.
    blockTable_ = drawing ? drawing->blockTableId() : OxDbObjectId();
    KivULongPtrList codes;
    VyreEnumMapString::Table names;
    for (Value code = 0; code < std::size(arrowheads); ++code)
        if (const std::uint32_t textId = arrowheads[code].textId) {
            codes.push_back(code);
            names.emplace(code, vyreText(textId));
        }
    names_ = std::make_shared<VyreEnumMapString>(std::move(names));
    return codes;
}

// Takes the object id of a block, not a code from getValues. Blocks that aren't arrowheads, and
// arrowheads without a text, give an empty string.
CString VyreEnumMapArrowhead::getString(Value blockId) const {
    std::optional<CString> name = OxDmUtil::globalArrowName(OxDbObjectId(blockId));
    if (!name) return {};
    // The table's names start with an underscore, so "Dot" has to become "_Dot" to match. An empty
    // name stays empty and matches the first row.
    if (!name->IsEmpty()) name->Insert(0, u'_');
    const auto* const found = std::ranges::find_if(arrowheads, [&](const auto& row) { return *name == row.block; });
    return found == std::end(arrowheads) || !found->textId ? CString() : vyreText(found->textId);
}

// Goes from the text to a code, from the code to the block's name, and from there to the block's
// id in the drawing that getValues saw last. getArrowId returns 0 on success, hence the negation.
// Unknown text and a failed search both give 0.
VyreEnumMap::Value VyreEnumMapArrowhead::getValue(const CString& text) const {
    Value code = 0;
    OxDbObjectId block;
    const bool isKnown =
        findValue(text, code) && !OxDmUtil::getArrowId(arrowheads[code].block, block, blockTable_.database());
    return isKnown ? block.value() : 0;
}

bool VyreEnumMapArrowhead::validate(const VyreAttribute& attribute, const OxDbObjectId&, CString* message,
                                    char16_t) const {
    const char16_t* const name = attribute.getAttrNameText(true);
    if (!attribute.isObjectId()) {
        if (message)
            message->Format(u"Error: attempting to validate non='object id' attribute type for attribute '%s'", name);
        return false;
    }
    // Any block that counts as an arrowhead passes, even one that getValues doesn't offer because
    // it has no text.
    if (OxDmUtil::arrowName(attribute.value<OxDbObjectId>())) return true;
    // "%1!u! is not a valid value of %2!s!."
    if (message) *message = vyreFormattedText(20986, attribute.value<std::uint32_t>(), name);
    return false;
}

// --- classifications ---

KivULongPtrList VyreEnumMapUDPClassification::getValues(OxDbDatabase* drawing) const {
    constexpr std::uint32_t none = 87;  // the atom "NONE"
    KivULongPtrList values;
    // The order of the choices is fixed: NONE first, then the drawing's own classifications, then
    // All.
    values.add_tail(none);
    const VyreAttribute keys = readObjectSetting(findClassNode(drawing, oxrxFindOxRxClass(u"VyreDbCogoPoint")),
                                                 kUnclassifiedUserDefinedAttrClassificationList);
    for (const std::uint32_t key : *keys.value<KivULongList*>()) values.add_tail(key);
    values.add_tail(VyreCategory::All);
    return values;
}
CString VyreEnumMapUDPClassification::getString(Value value) const {
    return VyreAtom(static_cast<std::uint32_t>(value)).name(true);
}
// Only looks for an existing atom and never creates one. The atom found needn't be a
// classification; validate checks that.
bool VyreEnumMapUDPClassification::findValue(const CString& text, Value& value) const {
    VyreAtom atom;
    if (text.IsEmpty() || !VyreAtom::lookup(text, atom)) return false;
    value = atom.id();
    return true;
}
VyreEnumMap::Value VyreEnumMapUDPClassification::getValue(const CString& text) const {
    Value value = 0;
    findValue(text, value);
    return value;
}
bool VyreEnumMapUDPClassification::validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString*,
                                            char16_t) const {
    if (attribute.kind() != VyreAttribute::kATOM || attribute.value<VyreAtom>().isNull()) return false;
    // Reads the list afresh from the object's drawing, so a classification added since the last
    // call is accepted.
    return getValues(object.database()).found(attribute.value<VyreAtom>().id());
}

// --- VyreEnumListObjectIdToString ---

KivULongPtrList VyreEnumListObjectIdToString::getValues(OxDbDatabase*) const {
    KivULongPtrList ids;
    for (const auto& [id, text] : entries_) ids.push_back(id.value());
    return ids;
}

CString VyreEnumListObjectIdToString::getString(Value value) const {
    const auto found = std::ranges::find(entries_, OxDbObjectId(value), &Entries::value_type::first);
    return found == entries_.end() ? CString() : found->second;
}

// Compares the whole text exactly. If several entries share a text, the first one wins, so the
// order of the entries matters.
bool VyreEnumListObjectIdToString::findValue(const CString& text, Value& value) const {
    const auto found = std::ranges::find(entries_, text, &Entries::value_type::second);
    if (found == entries_.end()) return false;
    value = found->first.value();
    return true;
}

VyreEnumMap::Value VyreEnumListObjectIdToString::getValue(const CString& text) const {
    // findValue leaves this 0 untouched if no entry has the text.
    Value value = 0;
    findValue(text, value);
    return value;
}

// Pass false for includeSelf if the size of the object itself is already counted elsewhere.
std::uint64_t VyreEnumListObjectIdToString::getMemorySize(bool includeSelf) const {
    return (includeSelf ? sizeof *this : 0) + memoryUsage(entries_, false);
}

// Copies the entries and drops the earlier ones. Duplicates aren't rejected, and the result is
// always true.
bool VyreEnumListObjectIdToString::set(const Entries& entries) {
    entries_ = entries;
    return true;
}
