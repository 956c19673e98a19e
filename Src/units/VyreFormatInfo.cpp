/*
 * Turns a flat list of numeric format codes into the settings of one number format, and translates
 * between codes, texts and plain numbers. The range in which a code lies tells which setting it
 * belongs to, so `set` passes each code to `applyCode`, which looks up the range and calls the
 * matching setter. Symbols are kept as a pair of code and text, and their setters derive one from
 * the other. Codes for locale symbols are resolved through number settings that are read from the
 * machine once and then shared.
 */
#include "units/VyreFormatInfo.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Utils/KivULongList.h"
#include "filers/FieldFiler.h"
#include "machine/Locale.h"
#include "machine/Machine.h"

namespace {

// Both ends belong to the range.
struct CodeRange {
    int first;
    int last;
    void (*store)(VyreFormatInfo& format, int code);
};

// The setter is a template argument, so the lambda captures nothing and the unary plus can turn it
// into the ordinary function pointer that `CodeRange` stores.
template <void (VyreFormatInfo::*setter)(int)>
constexpr auto plain = +[](VyreFormatInfo& format, int code) { (format.*setter)(code); };
// A code list carries no texts, so the setter gets a null text and looks the symbol up by its
// code.
template <void (VyreFormatInfo::*setter)(int, const char16_t*)>
constexpr auto symbol = +[](VyreFormatInfo& format, int code) { (format.*setter)(code, nullptr); };

// The ranges must not overlap, because the first match ends the search. Codes in the gaps, such as
// 2374 to 2384, are ignored.
constexpr CodeRange codeRanges[] = {
    {2081, 2373, [](auto& format, int code) { format.setUnit(VyreFormatInfo::settingsUnitToBuiltinUnit(code)); }},
    {2385, 2405, plain<&VyreFormatInfo::setPrecisionCode>},
    {2433, 2436, plain<&VyreFormatInfo::setRounding>},
    {2449, 2452, plain<&VyreFormatInfo::setCaseCode>},
    {2465, 2476, plain<&VyreFormatInfo::setFormatCode>},
    {2545, 2557, plain<&VyreFormatInfo::setDirectionFormat>},
    {2593, 2599, plain<&VyreFormatInfo::setSignFormat>},
    {2609, 2620, plain<&VyreFormatInfo::setOutputPart>},
    {2657, 2660, symbol<&VyreFormatInfo::setDecimalSymbolCode>},
    {2673, 2677, plain<&VyreFormatInfo::setStationIndexCode>},
    {2689, 2698, symbol<&VyreFormatInfo::setSymbolCode>},
    {2705, 2706, plain<&VyreFormatInfo::setEOption>},
    {2707, 2708, plain<&VyreFormatInfo::setDOption>},
    {2709, 2710, plain<&VyreFormatInfo::setZeroSuppression>},
    {2721, 2753, plain<&VyreFormatInfo::setStationFormat>},
    {2785, 2787, plain<&VyreFormatInfo::setDirectionStyle>},
    {2801, 2805, symbol<&VyreFormatInfo::setDigitGroupingSymbolCode>},
    {2817, 2821, plain<&VyreFormatInfo::setDigitGroupingCode>},
};

// Symbols or patterns with consecutive codes. Code 0 stands for the default one. The strings are loaded only once,
// because a format record is made for every number that is shown.
struct SymbolTexts {
    int firstCode;
    int defaultCode;
    std::vector<CString> texts;

    // A code outside the table gives an empty text. That alone doesn't reveal an unknown code,
    // since some tables hold an empty text as a regular entry.
    CString textOf(int code) const {
        const int index = (code ? code : defaultCode) - firstCode;
        return index >= 0 && index < std::ssize(texts) ? texts[index] : CString();
    }
    // Returns the first code for a string, or `other` if there is none.
    int codeOf(const CString& text, int other) const {
        const auto found = std::ranges::find(texts, text);
        return found == texts.end() ? other : firstCode + static_cast<int>(found - texts.begin());
    }
};
const SymbolTexts& decimalSymbols() {
    static const SymbolTexts texts{kDecimalPoint, kDecimalPoint, {u".", u","}};
    return texts;
}
// The default isn't the first entry here: code 0 stands for the comma, not for the blank.
const SymbolTexts& groupingSymbols() {
    static const SymbolTexts texts{kGroupingBlank, kGroupingComma, {u" ", u".", u","}};
    return texts;
}
// A text's position determines its code, so a new entry in the middle would shift the codes of all
// entries after it.
const SymbolTexts& stationSymbols() {
    static const SymbolTexts texts{kStationPlus, kStationPlus, {u"+", u"-", u"±", u"_", u" ", u"", u"/", u"C", u"K"}};
    return texts;
}
const SymbolTexts& groupings() {
    static const SymbolTexts texts{kNoGrouping, kNoGrouping, {u"", u"3;0", u"3;2;0", u"4;0"}};
    return texts;
}

// Returns the index of a code in the range from `first` to `last`, or `other` if it lies outside.
constexpr int indexOf(int code, int first, int last, int other) {
    return code >= first && code <= last ? code - first : other;
}

// The free text counts only together with the free code. With any other code it is ignored and the
// lookup decides.
CString textForCode(int code, int freeCode, const char16_t* freeText, CString (*textOf)(int)) {
    return code == freeCode && freeText ? CString(freeText) : textOf(code);
}

}  // namespace

const VyreFormatInfo::UsualTexts& VyreFormatInfo::usualTexts() {
    static const UsualTexts texts;
    return texts;
}

// No reset is needed, because the delegated constructor has just set the defaults.
VyreFormatInfo::VyreFormatInfo(const KivULongList& codes) : VyreFormatInfo() {
    set(codes, false);
}

VyreFormatInfo::VyreFormatInfo(int unit, int precision, CString decimalSymbol) : VyreFormatInfo() {
    unit_ = unit;
    setPrecision(precision);
    setDecimalSymbol(decimalSymbol);
}

// Without a reset, settings that no code mentions keep their values. If two codes belong to the
// same setting, the later one wins.
void VyreFormatInfo::set(const KivULongList& codes, bool reset) {
    if (reset) *this = VyreFormatInfo();
    for (const std::uint32_t code : codes) applyCode(static_cast<int>(code));
}

void VyreFormatInfo::applyCode(int code) {
    for (const CodeRange& range : codeRanges)
        if (code >= range.first && code <= range.last) return range.store(*this, code);
}

// Text and code must change together. A text that has no code of its own gets the locale's code or
// the custom one.
void VyreFormatInfo::setDecimalSymbol(const CString& text) {
    decimalSymbol_ = text;
    decimalSymbolCode_ = decimalSymbolToCode(text);
}
void VyreFormatInfo::setDecimalSymbolCode(int code, const char16_t* text) {
    decimalSymbolCode_ = code;
    decimalSymbol_ = textForCode(code, kCustomDecimalSymbol, text, decimalSymbolCodeToText);
}

void VyreFormatInfo::setDigitGroupingSymbol(const CString& text) {
    groupingSymbol_ = text;
    groupingSymbolCode_ = digitGroupingSymbolToCode(text);
}
void VyreFormatInfo::setDigitGroupingSymbolCode(int code, const char16_t* text) {
    groupingSymbolCode_ = code;
    groupingSymbol_ = textForCode(code, kFreeGroupingSymbol, text, digitGroupingSymbolCodeToText);
}

void VyreFormatInfo::setSymbol(const CString& text) {
    symbol_ = text;
    symbolCode_ = symbolToCode(text);
}
void VyreFormatInfo::setSymbolCode(int code, const char16_t* text) {
    symbolCode_ = code;
    symbol_ = textForCode(code, kFreeStationSymbol, text, symbolCodeToText);
}

void VyreFormatInfo::setDigitGroupingCode(int code) {
    groupingCode_ = code;
    grouping_ = digitGroupingCodeToText(code);
}

int VyreFormatInfo::settingsUnitToBuiltinUnit(int settingsCode) {
    const auto* const row = std::ranges::find(vyreUnits, settingsCode, &VyreUnit::settingsCode);
    return row == std::end(vyreUnits) ? kUnitNone : row->code;
}
// An unknown unit is treated as `kUnitNone`, so the unit table must contain a row for that.
int VyreFormatInfo::builtinUnitToSettingsUnit(int unit) {
    const VyreUnit* const row = findUnit(unit);
    return (row ? *row : *findUnit(kUnitNone)).settingsCode;
}

// Three decimals give `kNoDecimals + 3`, while -1 or 13 gives 0, which names no precision.
int VyreFormatInfo::precisionToCode(int decimals) {
    return decimals >= 0 && decimals <= 12 ? kNoDecimals + decimals : 0;
}
// Accepts more codes than `precisionToCode` produces: offsets 13 to 25 can be decoded but not
// encoded there. Other codes give -1, because 0 is a valid number of decimals.
int VyreFormatInfo::precisionCodeToDigits(int code) {
    return indexOf(code, kNoDecimals, kNoDecimals + 25, -1);
}

CString VyreFormatInfo::decimalSymbolCodeToText(int code) {
    return code == kLocaleDecimalSymbol ? getLocaleNumberFormat().decimalSymbol.Left(1) : decimalSymbols().textOf(code);
}
// The table takes precedence over the locale: a comma gets the comma's code even where the locale
// uses a comma too. The locale is compared by first character only, just as
// `decimalSymbolCodeToText` returns only that one.
int VyreFormatInfo::decimalSymbolToCode(const CString& text) {
    const bool isLocale = !text.IsEmpty() && text[0] == getLocaleNumberFormat().decimalSymbol[0];
    return decimalSymbols().codeOf(text, isLocale ? kLocaleDecimalSymbol : kCustomDecimalSymbol);
}

CString VyreFormatInfo::digitGroupingSymbolCodeToText(int code) {
    return code == kLocaleGroupingSymbol ? getLocaleNumberFormat().groupingSymbol : groupingSymbols().textOf(code);
}
// Unlike the decimal symbol, this one must match the locale's text as a whole.
int VyreFormatInfo::digitGroupingSymbolToCode(const CString& text) {
    const bool isLocale = text == getLocaleNumberFormat().groupingSymbol;
    return groupingSymbols().codeOf(text, isLocale ? kLocaleGroupingSymbol : kFreeGroupingSymbol);
}

CString VyreFormatInfo::digitGroupingCodeToText(int code) {
    return code == kLocaleGrouping ? getLocaleNumberFormat().grouping : groupings().textOf(code);
}

CString VyreFormatInfo::symbolCodeToText(int code) {
    return stationSymbols().textOf(code);
}
int VyreFormatInfo::symbolToCode(const CString& text) {
    return stationSymbols().codeOf(text, kFreeStationSymbol);
}

int VyreFormatInfo::stationIndexToCode(int digits) {
    return digits >= 1 && digits <= 5 ? kNoStationDigits + digits : 0;
}
// Returns 0 both for "no digits" and for a code outside the range, so callers can't tell these
// apart.
int VyreFormatInfo::stationIndexCodeToIndex(int code) {
    return indexOf(code, kNoStationDigits, kNoStationDigits + 5, 0);
}
int VyreFormatInfo::stationFormatToCode(int width) {
    return width >= 0 && width <= 32 ? kNoStationWidth + width : 0;
}
int VyreFormatInfo::stationFormatCodeToIndex(int code) {
    return indexOf(code, kNoStationWidth, kNoStationWidth + 32, 0);
}

// Writing and reading share this function, so the order of the values can't differ between them.
// Changing the order or adding a value changes the stored layout.
template <class Fields>
Quarn::ErrorStatus VyreFormatInfo::file(Fields record) {
    record.value(unit_);
    record.value(precision_);
    record.value(decimalSymbol_);
    return record.status();
}
// `file` can't be const because it also reads. The cast relies on `FieldWriter` leaving the fields
// as they are.
Quarn::ErrorStatus VyreFormatInfo::dwgOutFields(OxDbDwgFiler* filer) const {
    return const_cast<VyreFormatInfo*>(this)->file(FieldWriter(filer));
}
Quarn::ErrorStatus VyreFormatInfo::dwgInFields(OxDbDwgFiler* filer) {
    return file(FieldReader(filer));
}

VyreLocaleNumberFormat VyreLocaleNumberFormat::ofMachine() {
    // If the locale's text is too long, use the default.
    const auto read = [](LocaleItem item, int longest, const char16_t* otherwise) {
        const std::optional<CString> text = Machine::current().locale.item(item);
        return text && text->GetLength() <= longest ? *text : CString(otherwise);
    };
    // The numbers are the greatest accepted lengths. A missing item also gets the default, but an
    // empty text is accepted as the locale's choice.
    return {.decimalSymbol = read(LocaleItem::DecimalSymbol, 3, u"."),
            .groupingSymbol = read(LocaleItem::ThousandsSymbol, 3, u","),
            .listSeparator = read(LocaleItem::ListSeparator, 3, u","),
            .grouping = read(LocaleItem::DigitGrouping, 9, u"")};
}

// The locale is read at the first call only, so later changes to the machine's settings have no
// effect while the program runs.
const VyreLocaleNumberFormat& getLocaleNumberFormat() {
    static const VyreLocaleNumberFormat format = VyreLocaleNumberFormat::ofMachine();
    return format;
}
