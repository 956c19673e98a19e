/*
 * Translates between the numbers stored in enumerated attributes and the texts shown for them. The
 * maps differ in where the texts come from: string resources of a module, a table of strings, the
 * names of two atoms, or a list of names whose positions are the values. Validation is shared and
 * relies only on `getValues`, so a map decides what is valid through the values it lists there. An
 * unknown value gives an empty text, but the result for an unknown text depends on the map.
 */
#include "attributes/VyreEnumMap.h"

#include <algorithm>

#include "Utils/MemoryUsage.h"
#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"

namespace {

template <class Table>
KivULongPtrList keysOf(const Table& table) {
    KivULongPtrList keys;
    for (const auto& [value, text] : table) keys.push_back(value);
    return keys;
}

// Relies on `findValue` leaving `value` alone when the text isn't found, so an unknown text gives
// 0.
VyreEnumMap::Value valueOrZero(const VyreEnumMap& map, const CString& text) {
    VyreEnumMap::Value value = 0;
    map.findValue(text, value);
    return value;
}

CString nameOf(std::uint32_t atom) {
    return VyreAtom(atom).name(true);
}

}  // namespace

// Accepts integer, enumeration and object id attributes, and refuses other kinds before reading a
// value. The drawing of `object` is passed to `getValues`, so a map can list different values for
// each drawing. `message` may be null, and it is only written on failure.
bool VyreEnumMap::validate(const VyreAttribute& attribute, const OxDbObjectId& object, CString* message,
                           char16_t) const {
    const auto kind = attribute.kind();
    const bool isShort = kind == VyreAttribute::kINT || kind == VyreAttribute::kENUM;
    if (!isShort && !attribute.isObjectId() && kind != VyreAttribute::kINT64) {
        if (message)
            message->Format(
                u"Error: attempting to validate non-'kENUM' or non='object id' attribute type for attribute '%s'",
                attribute.getAttrNameText(true));
        return false;
    }
    // The value must be read with the width that belongs to its kind: 32 bits for `kINT` and
    // `kENUM`, 64 bits for `kINT64` and object ids.
    const Value value = isShort ? attribute.value<std::uint32_t>() : attribute.value<std::uint64_t>();
    if (getValues(object.database()).found(value)) return true;
    // "%1!u! is not a valid value of %2!s!."
    if (message)
        *message = vyreFormattedText(20986, static_cast<std::uint32_t>(value), attribute.getAttrNameText(true));
    return false;
}

// --- VyreEnumMapStatic ---

VyreEnumMapStatic::VyreEnumMapStatic(Table texts, CString module)
    : texts_(std::move(texts)), module_(std::move(module)) {
    // `getString` does a binary search, so the table must be sorted by value and have no
    // duplicates. The stable sort keeps equal values in their given order, so the first text wins:
    // {2,a}, {1,b}, {2,c} becomes {1,b}, {2,a}.
    std::ranges::stable_sort(texts_, {}, &Table::value_type::first);
    const auto rest = std::ranges::unique(texts_, {}, &Table::value_type::first);
    texts_.erase(rest.begin(), rest.end());
}

KivULongPtrList VyreEnumMapStatic::getValues(OxDbDatabase*) const {
    return keysOf(texts_);
}

CString VyreEnumMapStatic::getString(Value value) const {
    const auto found = std::ranges::lower_bound(texts_, value, {}, &Table::value_type::first);
    return found == texts_.end() || found->first != value ? CString() : KivResMgr::load(module_, found->second);
}

// The table contains numbers of string resources, so each text is loaded for the comparison until
// one matches. If several values have the same text, the lowest value is found, because the table
// is sorted.
bool VyreEnumMapStatic::findValue(const CString& text, Value& value) const {
    const auto found =
        std::ranges::find_if(texts_, [&](const auto& entry) { return KivResMgr::load(module_, entry.second) == text; });
    if (found == texts_.end()) return false;
    value = found->first;
    return true;
}

// An unknown text gives 0, which may also be a listed value. Use `findValue` to tell the two
// apart.
VyreEnumMap::Value VyreEnumMapStatic::getValue(const CString& text) const {
    return valueOrZero(*this, text);
}

// Assigns a newly constructed map, so that the new table is sorted and freed of duplicates too.
bool VyreEnumMapStatic::set(const Table& texts, const CString& module) {
    *this = VyreEnumMapStatic(texts, module);
    return true;
}

std::uint64_t VyreEnumMapStatic::getMemorySize(bool includeSelf) const {
    constexpr std::uint64_t entry = 40;
    return (includeSelf ? sizeof *this : 0) + entry * texts_.size() + memoryUsage(module_, false);
}

// --- VyreEnumMapString ---

KivULongPtrList VyreEnumMapString::getValues(OxDbDatabase*) const {
    return keysOf(texts_);
}

CString VyreEnumMapString::getString(Value value) const {
    const auto found = texts_.find(value);
    return found == texts_.end() ? CString() : found->second;
}

// Searches the texts one by one, because the table is keyed by value. `value` stays unchanged if
// there is no match.
bool VyreEnumMapString::findValue(const CString& text, Value& value) const {
    const auto found = std::ranges::find(texts_, text, &Table::value_type::second);
    if (found == texts_.end()) return false;
    value = found->first;
    return true;
}

VyreEnumMap::Value VyreEnumMapString::getValue(const CString& text) const {
    return valueOrZero(*this, text);
}

bool VyreEnumMapString::set(const Table& texts) {
    texts_ = texts;
    return true;
}

std::uint64_t VyreEnumMapString::getMemorySize(bool includeSelf) const {
    return (includeSelf ? sizeof *this : 0) + memoryUsage(texts_, false);
}

// --- VyreEnumMapBool ---

KivULongPtrList VyreEnumMapBool::getValues(OxDbDatabase*) const {
    KivULongPtrList values;
    values.push_back(0);
    values.push_back(1);
    return values;
}

CString VyreEnumMapBool::getString(Value value) const {
    CString text;
    getBoolString(value, text);
    return text;
}

// An unknown text gives 0, the same result as the text for false. `getBoolValue` reports the
// difference.
VyreEnumMap::Value VyreEnumMapBool::getValue(const CString& text) const {
    Value value = 0;
    getBoolValue(text, value);
    return value;
}

// Values above 1 are refused and leave `text` unchanged, which is why `getString` returns an empty
// text for them.
bool VyreEnumMapBool::getBoolString(Value value, CString& text) const {
    if (value > 1) return false;
    text = nameOf(value ? trueAtom_ : falseAtom_);
    return true;
}

// The text must be the name of an existing atom, and that atom must be one of the two of this map.
// Otherwise, `value` isn't changed.
bool VyreEnumMapBool::getBoolValue(const CString& text, Value& value) const {
    VyreAtom atom;
    if (!VyreAtom::lookup(text, atom, true) || (atom != trueAtom_ && atom != falseAtom_)) return false;
    value = atom == trueAtom_;
    return true;
}

// --- VyreEnumMapUserDefined ---

KivULongPtrList VyreEnumMapUserDefined::getValues(OxDbDatabase*) const {
    KivULongPtrList values;
    for (Value value = 0; value < names_.size(); ++value) values.push_back(value);
    return values;
}

CString VyreEnumMapUserDefined::getString(Value value) const {
    return value < names_.size() ? names_[value] : CString();
}

// `getValue` reports an unknown text as the number of names, so this comparison must match what it
// returns.
bool VyreEnumMapUserDefined::findValue(const CString& text, Value& value) const {
    const Value found = getValue(text);
    if (found == names_.size()) return false;
    value = found;
    return true;
}

// Unlike in the other maps, an unknown text doesn't give 0, because 0 is the position of the first
// name. With three names, the valid values are 0 to 2 and an unknown text gives 3, for which
// `getString` returns an empty text.
VyreEnumMap::Value VyreEnumMapUserDefined::getValue(const CString& text) const {
    return static_cast<Value>(std::ranges::find(names_, text) - names_.begin());
}

// An empty list is refused and the previous names are kept. As values are positions, a list in
// another order gives existing values another meaning.
bool VyreEnumMapUserDefined::setNames(const std::vector<CString>& names) {
    if (names.empty()) return false;
    names_ = names;
    return true;
}

std::uint64_t VyreEnumMapUserDefined::getMemorySize(bool includeSelf) const {
    return (includeSelf ? sizeof *this : 0) + memoryUsage(names_, false);
}
