/*
 * Reads, checks and shows true-or-false values through a pair of words. The words are kept as
 * atoms in a VyreEnumMapBool, which setBoolStrings replaces as a whole. Parsing and formatting
 * both fetch them from that map, so new words take effect in both at once. The values are stored
 * as the integers 1 and 0 and don't depend on the words. createBoolTypeInfo picks the class of a
 * type info by its code.
 */
#include "typeinfo/BoolTypeInfos.h"

#include "Utils/MemoryUsage.h"
#include "Utils/TextTests.h"
#include "atoms/VyreAtom.h"
#include "settings/base/SettingIds.h"
#include "text/Numbers.h"
#include "typeinfo/IntValue.h"
#include "typeinfo/Refusal.h"
#include "typeinfo/TypeInfoMaker.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoBool, VyreAttributeTypeInfo, 21093)

VyreAttributeTypeInfoBool::VyreAttributeTypeInfoBool() {
    setUp({.editor = kListEditor, .settingsGroup = kGeneralSettings});
    setBoolStrings(3752, 3753);  // True, False
}

// --- words ---

void VyreAttributeTypeInfoBool::setBoolStrings(std::uint32_t trueAtom, std::uint32_t falseAtom) {
    setEnumMap(std::make_unique<VyreEnumMapBool>(trueAtom, falseAtom));
}

// Looks both texts up as atoms, creating those that don't exist yet, because the enum map holds
// atom ids and not text ids.
void VyreAttributeTypeInfoBool::setBoolTexts(std::uint32_t trueTextId, std::uint32_t falseTextId) {
    const VyreAtom falseAtom = VyreAtom::findOrCreate(vyreText(falseTextId), VyreAtom(), true);
    setBoolStrings(VyreAtom::findOrCreate(vyreText(trueTextId), VyreAtom(), true).id(), falseAtom.id());
}

// Returns null if the enum map is absent or of another class, because the cast then fails.
const char16_t* VyreAttributeTypeInfoBool::getTrueString() const {
    const auto* const words = dynamic_cast<const VyreEnumMapBool*>(getEnumMap());
    return words ? VyreAtom(words->trueAtom()).name(true) : nullptr;
}
const char16_t* VyreAttributeTypeInfoBool::getFalseString() const {
    const auto* const words = dynamic_cast<const VyreEnumMapBool*>(getEnumMap());
    return words ? VyreAtom(words->falseAtom()).name(true) : nullptr;
}

// --- values ---

bool VyreAttributeTypeInfoBool::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId,
                                           CString* message) const {
    const char16_t* const trueWord = getTrueString();
    const char16_t* const falseWord = getFalseString();
    // Both getters return null when there is no VyreEnumMapBool, so one check covers that case for
    // both words.
    if (!trueWord) return false;

    std::u16string_view rest;
    // The order of these two matters: readInteger has to fill rest before rest.empty() can tell
    // whether the whole text was a number. "5" leaves nothing and means true, while "5x" leaves
    // "x" and can only match as a word.
    const bool isOtherThan0 = readInteger(text, 0, &rest) != 0, isNumber = rest.empty();
    // A number other than 0 always means true, even if the word for false is this number.
    if (equalsIgnoringCase(text, trueWord) || (isNumber && isOtherThan0))
        storeInt(value, 1);
    else if (equalsIgnoringCase(text, falseWord) || isNumber)
        storeInt(value, 0);
    else
        // "Enter %1!s! or %2!s!."
        return refuse(message, 19519, trueWord, falseWord);
    return true;
}

bool VyreAttributeTypeInfoBool::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                              char16_t) const {
    return value.kind() == VyreAttribute::kBOOL || refuseKind(message, u"kBool", value);
}

CString VyreAttributeTypeInfoBool::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    return value.value<std::int32_t>() ? getTrueString() : getFalseString();
}

// The range of a bool is its pair of words, with the word for false as the minimum. Note that
// setBoolStrings takes them the other way round.
bool VyreAttributeTypeInfoBool::setRangeFromAttributes(const VyreAttribute& falseWord, const VyreAttribute& trueWord,
                                                       const bool*, const bool*) {
    if (falseWord.kind() != VyreAttribute::kATOM || trueWord.kind() != VyreAttribute::kATOM) return false;
    const auto trueAtom = trueWord.value<std::uint32_t>(), falseAtom = falseWord.value<std::uint32_t>();
    // With equal words, text could no longer be parsed to false, since parseValue tries the word
    // for true first. The earlier words stay in place.
    if (trueAtom == falseAtom) return false;
    setBoolStrings(trueAtom, falseAtom);
    return true;
}

// Returns the bounds as values of kind kBOOL, not as the atoms that setRangeFromAttributes
// accepts.
bool VyreAttributeTypeInfoBool::getRangeAsAttributes(VyreAttribute& falseValue, VyreAttribute& trueValue, bool*,
                                                     bool*) const {
    falseValue.changeAttrIdTo(VyreAttribute::kBOOL);
    trueValue.changeAttrIdTo(VyreAttribute::kBOOL);
    trueValue.setValue<std::int32_t>(1);
    return true;
}

std::uint64_t VyreAttributeTypeInfoBool::ownMemory() const {
    return memoryUsage(linkedIds_, false);
}

// --- type infos by their codes ---

std::unique_ptr<VyreAttributeTypeInfo> createBoolTypeInfo(std::uint32_t kindCode) {
    static constexpr TypeInfoMaker makers[] = {
        makeTypeInfo<VyreAttributeTypeInfoBool>,
        makeTypeInfo<VyreAttributeTypeInfoBoolNoYes>,
        makeTypeInfo<VyreAttributeTypeInfoBoolLabelTag>,
        makeTypeInfo<VyreAttributeTypeInfoBoolStraightSpline>,
        makeTypeInfo<VyreAttributeTypeInfoBoolStackedText>,
        makeTypeInfo<VyreAttributeTypeInfoBoolDisabledEnabled>,
        makeTypeInfo<VyreAttributeTypeInfoBoolOffOn>,
        makeTypeInfo<VyreAttributeTypeInfoBoolRightLeft>,
        makeTypeInfo<VyreAttributeTypeInfoBoolDecimalFractional>,
        makeTypeInfo<VyreAttributeTypeInfoBoolInOutCurve>,
    };
    // The code is the position in the table, so the order of the rows must not change. Code 3
    // makes the StraightSpline class, and codes from 10 on make the plain bool.
    return makers[kindCode < std::size(makers) ? kindCode : 0]();
}
