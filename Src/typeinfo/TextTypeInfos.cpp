/*
 * Handles attributes whose values are text: plain strings and atoms, object names, hatch patterns
 * and lists of attributes. Parsing checks the length and stores the text, while validation also
 * applies the character rule. Object names add a test for forbidden characters to both steps. A
 * hatch pattern is stored as one string of numbers and a name separated by semicolons, of which
 * only the name is shown. A list is shown as the joined texts of its elements.
 */
#include "typeinfo/TextTypeInfos.h"

#include <algorithm>

#include "Utils/NameValidation.h"
#include "atoms/VyreAtom.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "text/Characters.h"
#include "text/Words.h"
#include "typeinfo/Refusal.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoString, VyreAttributeTypeInfo, 21103)

VyreAttributeTypeInfoString::VyreAttributeTypeInfoString(std::uint32_t characterRule, Traits traits)
    : characterRule_(characterRule) {
    // The settings group is the same for each text type, so it replaces whatever group the
    // caller's traits contain.
    traits.settingsGroup = kGeneralSettings;
    setUp(traits);
}

// --- strings and atoms ---

static bool refuseTextKind(CString* message, const VyreAttribute& value) {
    // refuseKind puts its argument between "non-'" and "'". The quotes inside this one complete
    // the phrase as "non-'kSTRING' or non-'kATOM'".
    return refuseKind(message, u"kSTRING' or non-'kATOM", value);
}

// Both limits are inclusive. With limits of 1 and 3, a text of three characters passes and an
// empty text is refused.
bool VyreAttributeTypeInfoString::hasLength(const CString& text, const VyreAttribute& value, CString* message) const {
    const auto length = static_cast<std::uint32_t>(text.GetLength());
    // "%1!s! must have %2!d! to %3!d! characters."
    return (length >= shortest_ && length <= longest_) ||
           refuse(message, 19526, value.getAttrNameText(true), shortest_, longest_);
}

bool VyreAttributeTypeInfoString::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId,
                                             CString* message) const {
    // The length is checked before anything is stored, so a text of the wrong length neither
    // changes the value nor creates an atom.
    if (!hasLength(text, value, message)) return false;
    // An atom value must stay an atom, so the text is looked up or added as one. For other kinds,
    // setString reports whether the value can hold text.
    if (value.kind() == VyreAttribute::kATOM)
        value.setValue<VyreAtom>(VyreAtom::findOrCreate(text, VyreAtom()));
    else if (value.setString(text))
        return refuseTextKind(message, value);
    return true;
}

bool VyreAttributeTypeInfoString::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                                char16_t) const {
    CString text;
    if (value.getString(text)) return refuseTextKind(message, value);
    if (!hasLength(text, value, message)) return false;
    static constexpr struct {
        bool (*isAllowed)(char16_t);
        std::uint32_t messageId;
    } rules[] = {
        {isLetter, 19533},
        {isDigit, 19534},
        {isLetterOrDigit, 19528},
        {[](char16_t character) { return !isWhiteSpace(character); }, 19537},
    };
    // Rules are numbered from 1, so rule 1 uses row 0 and accepts only letters. A number beyond
    // the end of the table accepts any text, just as kAnyCharacter does.
    if (characterRule_ == kAnyCharacter || characterRule_ > std::size(rules)) return true;
    const auto& rule = rules[characterRule_ - 1];
    // all_of is true for an empty text, so only the length limits can refuse one.
    return std::ranges::all_of(text.View(), rule.isAllowed) || refuse(message, vyreText(rule.messageId));
}

CString VyreAttributeTypeInfoString::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                 OxDbDatabase*) const {
    CString text;
    value.getString(text);
    return convertCase(text, static_cast<std::uint32_t>(format.getCaseCode()));
}

CString VyreAttributeTypeInfoString::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    OxDbDatabase* const drawing =
        object.isNull() ? oxdbHostApplicationServices()->workingDatabase() : object.database();
    // The default format is used here, so the object's own settings have no effect. This class's
    // formatValue ignores the drawing, which therefore matters only to an override.
    return formatValue(value, VyreFormatInfo(), drawing);
}

// --- names ---

bool VyreAttributeTypeInfoObjectNameString::isValidObjectName(const CString& name) {
    // The "::" is needed. Without it, the name would mean this member function, which would then
    // call itself without end.
    return ::isValidObjectName(name);
}

static bool refuseName(CString* message, const VyreAttribute& value) {
    // "%1!s! can't contain these characters: %2!s!"
    return refuse(message, 19507, value.getAttrNameText(true), getInvalidNameCharacters());
}

bool VyreAttributeTypeInfoObjectNameString::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                                       CString* message) const {
    // The name is checked before the base class stores anything. A text that is both invalid as a
    // name and too long therefore gets the message about characters.
    if (!isValidObjectName(text)) return refuseName(message, value);
    return VyreAttributeTypeInfoString::parseValue(text, value, object, message);
}

bool VyreAttributeTypeInfoObjectNameString::validateValue(const VyreAttribute& value, OxDbObjectId object,
                                                          CString* message, char16_t typed) const {
    if (!VyreAttributeTypeInfoString::validateValue(value, object, message, typed)) return false;
    CString name;
    value.getString(name);
    // validateObjectName returns 0 for a valid name, which is the opposite sense to
    // isValidObjectName.
    return !validateObjectName(name) || refuseName(message, value);
}

// --- hatch patterns ---

VyreAttributeTypeInfoHatchPattern::VyreAttributeTypeInfoHatchPattern(std::uint32_t characterRule)
    : VyreAttributeTypeInfoString(characterRule, {.editor = kHatchPatternEditor, .callback = kChooseHatchPattern}) {
    setMessageId(19504);
}

// Writes six numbers, each followed by a semicolon, and then the name. The integers are written
// from last to first: integers 1, 2, 3 with reals 0.5, 1, 0 and the name BRICK give
// "3;2;1;0.50000000;1.00000000;0.00000000;BRICK". formatValueForObject counts these semicolons, so
// a change to the number of fields must be made in both places.
void VyreAttributeTypeInfoHatchPattern::formatPatternText(const VyreHatchPatternData& pattern, CString& text) const {
    const auto& [name, reals, integers] = pattern;
    text.Format(u"%d;%d;%d;%.8f;%.8f;%.8f;%s", integers[2], integers[1], integers[0], reals[0], reals[1], reals[2],
                name);
}

CString VyreAttributeTypeInfoHatchPattern::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    CString text;
    value.getString(text);
    int nameStart = 0;  // the position after the sixth semicolon
    for (int number = 0; number < 6; ++number) {
        const int end = text.Find(u';', nameStart);
        // A text with fewer than six semicolons isn't in the stored form, so it is shown whole.
        if (end < 0) return text;
        nameStart = end + 1;
    }
    // Only the first six semicolons are counted, so a name that contains semicolons itself stays
    // complete.
    return text.Mid(nameStart);
}

// --- several values ---

CString VyreAttributeTypeInfoAttributeVector::formatValueForObject(const VyreAttribute& value,
                                                                   OxDbObjectId object) const {
    CString texts;
    if (value.kind() != VyreAttribute::kATTRIBUTEVECTOR) return texts;
    const char16_t* separator = u"";
    // The value holds a pointer to the vector, which must not be null here. An empty vector gives
    // an empty text.
    for (const VyreAttribute& element : *value.value<std::vector<VyreAttribute>*>()) {
        CString text;
        // The separator is empty for the first element only, so three elements give "A, B, C" with
        // no comma at either end.
        texts += separator;
        texts += element.formatValue(text, object);
        separator = u", ";
    }
    return texts;
}

CString VyreAttributeTypeInfoAttributeVector::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                          OxDbDatabase* drawing) const {
    const OxDbObjectId settings = getAmbientSettingsNodeId(drawing);
    if (!settings.isValid()) return {};
    // The elements are formatted with the ambient settings. Only the letter case is taken from
    // `format`, and it is applied to the whole joined text.
    return convertCase(formatValueForObject(value, settings), static_cast<std::uint32_t>(format.getCaseCode()));
}
