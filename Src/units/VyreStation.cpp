/*
 * Writes and reads stations such as "12+34.50", where a symbol splits the whole number a set
 * number of digits before the decimals. Output goes through `formatOutputPart`, which gets the
 * padded digits, inserts the symbol, cuts out the wanted part and adds the sign. Input is first
 * split from any leading text, then the symbol and sign marks are reduced to a plain signed number
 * for the inherited parser. In interval mode the value itself is recoded, so that the digits
 * before the symbol count whole intervals.
 */
#include "units/VyreStation.h"

#include <algorithm>
#include <cmath>

#include "Utils/ModuleText.h"
#include "runtime/ErrorStatus.h"
#include "text/Characters.h"
#include "units/DecimalNumber.h"
#include "units/NumberParsing.h"
#include "units/VyreFormatInfo.h"

VyreStation::VyreStation(double value, const VyreFormatInfo& format, std::uint32_t unitScheme, int /*symbolDigits*/,
                         double majorInterval)
    : VyreStringLinear(value, format, unitScheme),
      symbolDigits_(format.getStationIndexCode()),
      stationSymbol_(format.getSymbol()),
      minimumWidth_(format.getStationFormatIndex()),
      dropsZeroDecimals_(format.getEOption() == kDropZeroFraction),
      noIntervalPadding_(format.getDOption() == kDropLeadingZeros),
      usesStationFormat_(format.getFormatCode() == kStationForm),
      majorInterval_(majorInterval) {
    setSuffix(getUnitText(format.getUnit()));
    if (format.getFormatCode() != kStationIntervalForm) return;
    // `usesStationFormat_` is still false for this format code; `applyMajorInterval` turns it on.
    intervalMode_ = 1;
    applyMajorInterval(value, majorInterval);
}

VyreStation::VyreStation(const CString& text, int precision, int symbolDigits, double majorInterval, int intervalMode)
    : VyreStation(CString(), 0, precision, symbolDigits, majorInterval, 0) {
    // The delegated constructor got mode 0, so that the interval is applied to the parsed distance
    // and not to the initial 0.
    intervalMode_ = intervalMode;
    VyreStation::parseWithMarker(text, u" ", nullptr);
    if (intervalMode) applyMajorInterval(getValue(), majorInterval);
}

VyreStation::VyreStation(const CString& leadingText, double value, int precision, int symbolDigits,
                         double majorInterval, int intervalMode)
    : VyreStringLinear(value, precision, kMetre, kStandardUnits),
      leadingText_(leadingText),
      symbolDigits_(symbolDigits),
      majorInterval_(majorInterval),
      intervalMode_(intervalMode) {
    if (intervalMode) applyMajorInterval(value, majorInterval);
}

VyreStation::VyreStation(double value, int precision, int symbolDigits, double majorInterval, int intervalMode)
    : VyreStation(CString(), value, precision, symbolDigits, majorInterval, intervalMode) {
    openText_.Empty();
    closeText_.Empty();
}

void VyreStation::setDefaultFormat(int unitSystem) {
    VyreStringLinear::setDefaultFormat(unitSystem);
    stationSymbol_ = u"+";
    leadingSeparator_ = u" ";
    // With 2 digits 1234.5 is split as "12+34.5", with 3 as "1+234.5". Other unit systems keep the
    // current digits.
    if (unitSystem == 0) symbolDigits_ = 2;
    if (unitSystem == 1) symbolDigits_ = 3;
}

int VyreStation::setSymbolDigits(int digits) {
    if (digits < -1 || digits > 5) return Quarn::eInvalidInput;
    symbolDigits_ = digits;
    return Quarn::eOk;
}

// Replaces the distance with a number whose leading digits count whole intervals and whose last
// digits hold the remainder. For 150 with interval 60, `count` is 2 and `rest` is 30, so the value
// becomes 230 and is shown as "2+30". Because the value is overwritten, call this once per
// distance: a second call would recode the 230.
void VyreStation::applyMajorInterval(double distance, double interval) {
    usesStationFormat_ = true;
    // With no usable interval, the station format is on but the value stays as it is.
    if (interval < 0 || vyreSameNumber(interval, 0) || !std::isfinite(distance)) return;

    const double length = std::abs(distance);
    double count = std::trunc(length / interval), rest = vyreSameNumber(length, 0) ? 0 : std::fmod(length, interval);
    const int decimals = std::min(getPrecision(), 25);
    const auto shown = [&] { return DecimalNumber(rest, decimals, getRounding()); };
    // If the remainder would be shown as a whole interval, count one more interval instead.
    if (vyreSameNumber(rest, interval) || shown().value() >= interval) {
        // With interval 60 and 2 decimals, 119.999 leaves 59.999, which would be shown as 60.00.
        // It becomes 2 intervals and 0 instead.
        rest = 0;
        ++count;
    }
    // A remainder that is almost 10 or 100, or is rounded up to it, needs as many digits as 10 or 100.
    for (double power = 10; power < interval; power *= 10)
        if (vyreSameNumber(rest, power)) rest = power;
    const CString digits = shown().text(decimals);
    const int places = digits.GetLength() - (decimals > 0 ? decimals + 1 : 0);

    // The power of ten makes room for the remainder's digits, and the symbol is placed at the same
    // spot: 100 * 2 + 30.
    const double number = std::pow(10, places) * count + rest;
    setValue(distance < 0 ? -number : number);
    setSymbolDigits(places);
}

// --- Formatting

int VyreStation::findDecimalSymbol(const CString& text) const {
    const int found = text.ReverseFind(getDecimalSymbol()[0]);
    // Without decimals the end of the text stands in, so callers can cut there in either case.
    return found < 0 ? text.GetLength() : found;
}

// Search from the end, because the sign at the start may look like the station symbol.
int VyreStation::findShownSymbol(const CString& text) const {
    const CString symbol = getShownStationSymbol();
    const std::u16string_view left = text.View().substr(0, findDecimalSymbol(text));
    return symbol.IsEmpty() ? -1 : static_cast<int>(left.rfind(symbol.View()));  // -1 if not found
}

CString VyreStation::getShownStationSymbol() const {
    const CString symbol = getStationSymbol();
    return symbol != u"±" ? symbol : CString(getValue() < 0 ? u"-" : u"+");
}

CString VyreStation::formatStationNumber(int* symbolPosition) const {
    CString number;
    double shown = 0;
    formatNumber(number, &shown);
    *symbolPosition = -1;
    if (!usesStationFormat_) return number;

    const int decimalAt = findDecimalSymbol(number), digits = getSymbolDigits();
    int paddedTo = decimalAt + std::max(0, getMinimumWidth() - number.GetLength());
    // At least one digit must stand before the symbol. With 2 digits, "5.00" is padded to "005.00"
    // and the symbol goes to index 1: "0+05.00".
    if (digits >= decimalAt) paddedTo = std::max(paddedTo, digits + 1);
    *symbolPosition = paddedTo - digits;

    const CString decimals = number.Mid(decimalAt + getDecimalSymbol().GetLength());
    if (dropsZeroDecimals_ && CString(decimals).TrimRight(u'0').IsEmpty()) number = number.Left(decimalAt);
    return paddedTo > decimalAt ? CString(u'0', paddedTo - decimalAt) + number : number;
}

// Moves `decimalAt` and `afterSymbol` along with the inserted text, since the caller cuts by these
// indexes. `afterSymbol` comes in as the symbol's position and leaves as the place behind it. A
// position outside the whole number inserts nothing.
void VyreStation::insertStationSymbol(int position, CString& text, int& decimalAt, int& afterSymbol) const {
    if (position < 0 || position >= decimalAt) return;
    const CString symbol = getShownStationSymbol();
    text.Insert(position, symbol);
    decimalAt += symbol.GetLength();
    afterSymbol += symbol.GetLength();
}

CString& VyreStation::formatOutputPart(CString& out, int part) const {
    if (!usesStationFormat_ || !std::isfinite(getValue())) return VyreStringLinear::formatOutputPart(out, part);
    if (part == kStationSymbolOnly) return out = getShownStationSymbol();
    if (part == kDecimalSymbolOnly) return out = getDecimalSymbol();

    int symbolAt = -1;
    out = formatStationNumber(&symbolAt);
    int decimalAt = findDecimalSymbol(out), afterSymbol = symbolAt;
    insertStationSymbol(symbolAt, out, decimalAt, afterSymbol);

    // "12+34.50" gives "12+34" and "50" around the decimal symbol, "12" and "34.50" around the
    // station symbol, and "34" between them.
    switch (part) {
        case kLeftOfDecimalSymbol:
            out = out.Left(decimalAt);
            break;
        case kRightOfDecimalSymbol:
            out = out.Mid(decimalAt + getDecimalSymbol().GetLength());
            break;
        case kLeftOfStationSymbol:
            if (symbolAt >= 1) out = out.Left(symbolAt);
            break;
        case kRightOfStationSymbol:
            if (symbolAt < out.GetLength()) out = out.Mid(afterSymbol);
            break;
        case kBetweenSymbols:
            if (afterSymbol >= 0 && afterSymbol < decimalAt) out = out.Mid(afterSymbol, decimalAt - afterSymbol);
            break;
        default:
            // The padding measures the text with its sign, so the sign goes on first.
            applySign(out);
            return padIntervalText(out);
    }
    // An empty part stays empty instead of becoming a lone sign.
    return out.IsEmpty() ? out : applySign(out);
}

// Fills the remainder with zeros to the digits of the interval. With interval 100, "2+50.00" needs
// 3 digits and has 2, so it becomes "2+050.00".
CString& VyreStation::padIntervalText(CString& text) const {
    if (!intervalMode_ || noIntervalPadding_ || !(majorInterval_ > 0)) return text;
    int width = 2;
    if (const DecimalNumber interval(majorInterval_); interval.status() >= 0)
        width = DecimalNumber(std::trunc(majorInterval_)).text(0).GetLength() + interval.scale();

    const int decimalAt = findDecimalSymbol(text), symbolAt = findShownSymbol(text);
    const CString symbol = getShownStationSymbol();
    // The remainder starts behind the symbol. If the symbol is empty, the start is found by
    // counting digits back from the decimals.
    const int restAt = symbolAt >= 0      ? symbolAt + symbol.GetLength()
                       : symbol.IsEmpty() ? std::max(0, decimalAt - getSymbolDigits())
                                          : 0;
    const int zeros = width - (decimalAt - restAt) - (symbolAt < 0);
    if (zeros > 0) text.Insert(restAt, CString(u'0', zeros));
    return text;
}

// The position is searched in the finished text, because sign and padding may have moved the
// symbol.
CString& VyreStation::formatNumber(CString& out, int* symbolPosition) const {
    formatOutputPart(out, getOutputPart());
    *symbolPosition = usesStationFormat_ ? findShownSymbol(out) : -1;
    return out;
}

CString& VyreStation::formatNumber(CString& out) const {
    return formatOutputPart(out, getOutputPart());
}

CString VyreStation::getDisplayText(bool withLeadingText, int* symbolPosition) const {
    CString before = getPrefix(), number;
    if (withLeadingText && !leadingText_.IsEmpty()) before += leadingText_ + leadingSeparator_;
    formatNumber(number, symbolPosition);
    if (*symbolPosition >= 0) *symbolPosition += before.GetLength();
    return before + number + getSuffix();
}

CString VyreStation::getDisplayText(bool withLeadingText) const {
    int symbolPosition = -1;
    return getDisplayText(withLeadingText, &symbolPosition);
}

// Without the station format the entire number counts as left of the symbol, and
// `getRightOfSymbol` returns an empty text.
CString VyreStation::getLeftOfSymbol() const {
    CString text;
    return formatOutputPart(text, usesStationFormat_ ? kLeftOfStationSymbol : kWholeText);
}

CString VyreStation::getRightOfSymbol() const {
    CString text;
    return usesStationFormat_ ? formatOutputPart(text, kRightOfStationSymbol) : text;
}

// --- Parsing

// Returns the text before the decimals or the fraction. If `symbol` is "/" or ".", that character doesn't end the whole
// number.
std::u16string_view VyreStation::wholeNumberOf(std::u16string_view typed, const CString& symbol) const {
    // If there is no blank, `rfind` gives npos and npos + 1 is 0, so "1/2" has no whole number at
    // all.
    const CString separator = getFractionSeparator();
    // The blank before a numerator belongs to the fraction: "12 1/2".
    if (const std::size_t slash = typed.find(separator[0]); slash != typed.npos && symbol != separator)
        typed = typed.substr(0, typed.rfind(u' ', slash) + 1);
    typed = typed.substr(0, typed.rfind(getDecimalSymbol()[0]));
    // A "." begins the decimals even if the decimal symbol is another one.
    return symbol == u"." ? typed : typed.substr(0, typed.find(u'.'));
}

// The symbol may be a blank, "/" or any text that the user has chosen, so it is only recognized between digits of the
// whole number. There may be blanks around it.
bool VyreStation::unifyStationSymbol(CString& text) const {
    const CString symbol = getStationSymbol();
    // If the symbol is also the grouping symbol, a grouped number such as "1,234" is left to the
    // number parser.
    if (symbol.IsEmpty() || (symbol == getDigitGroupingSymbol() && isGroupedNumber(*this, text))) return false;
    const std::u16string_view whole = wholeNumberOf(text, symbol);
    for (std::size_t first = whole.size(); first > 0;) {
        // The search runs from the end, and only the last fitting symbol is replaced: "12 + 34"
        // becomes "12+34".
        first = whole.rfind(symbol.View(), first - 1);
        if (first == whole.npos) break;
        std::size_t last = first + symbol.GetLength();
        while (first > 0 && isWhiteSpace(whole[first - 1])) --first;
        while (last < whole.size() && isWhiteSpace(whole[last])) ++last;
        if (first == 0 || last == whole.size() || !isDigit(whole[first - 1]) || !isDigit(whole[last])) continue;
        // `whole` views the characters of `text` and must not be used after this.
        text = text.Left(static_cast<int>(first)) + u'+' + text.Mid(static_cast<int>(last));
        return true;
    }
    return false;
}

// Decides whether the text before the marker is a label or belongs to the number. It is a label if
// the rest is a station of its own, as in "5 12+34", or if it can't be read as a number with a
// known unit. In "12 1/2" the 12 can be read, so it stays in the number.
bool VyreStation::isLeadingText(const CString& before, const CString& behind) const {
    CString number = CString(before).Trim(u" +-(");
    if (number.IsEmpty()) return false;  // only a sign
    if (CString rest = behind; unifyStationSymbol(rest)) return true;
    unifyStationSymbol(number);
    number.Remove(u'+');
    double value = 0;
    std::uint32_t unit = kUnitNone;
    return parseText(number, &value, &unit, nullptr) || (unit == kUnitNone && getUnit());
}

int VyreStation::parseWithMarker(const CString& text, const CString& marker, CString* message) {
    const int at = marker.IsEmpty() ? -1 : text.Find(marker), behind = at + marker.GetLength();
    const bool isGrouped = marker == getDigitGroupingSymbol() && isGroupedNumber(*this, text);
    if (at < 0 || isGrouped || !isLeadingText(text.Left(at), text.Mid(behind))) {
        leadingText_.Empty();
        return parseStation(text, message);
    }
    leadingText_ = text.Left(at);
    // Kept so that `getDisplayText` joins label and number as they were typed.
    leadingSeparator_ = marker;
    return parseStation(text.Mid(behind), message);
}

// Returns whether the text has a mark that can't be the station symbol, because it is the second one or is in the
// decimals or in a fraction: "1+-5", "1+2+3", "1.2+3" and "100-1/2". If the station symbol is "/", a second "/" is such
// a mark too.
bool VyreStation::hasStrayMark(std::u16string_view typed) const {
    constexpr std::u16string_view digits = u"0123456789";
    const CString symbol = getStationSymbol();
    const CString marks = symbol == u"_" || symbol == getFractionSeparator() ? u"+-()" + symbol : CString(u"+-()");
    const std::size_t lastDigit = typed.find_last_of(digits);
    // The search starts at the first digit, so a leading sign isn't a mark.
    const std::size_t mark = typed.find_first_of(marks.View(), typed.find_first_of(digits));
    if (mark == typed.npos || mark > lastDigit) return false;
    return mark >= wholeNumberOf(typed, u"+").size() || typed.find_first_of(marks.View(), mark + 1) < lastDigit;
}

int VyreStation::parseStation(const CString& text, CString* message) {
    CString plain = text;
    // The symbol becomes "+" first, because the check and the clean-up below work with that form.
    unifyStationSymbol(plain);
    if (hasStrayMark(plain)) {
        if (message) *message = vyreFormattedText(19525, text);  // "'%1!s!' is not a valid number."
        return Quarn::eInvalidInput;
    }
    plain.Trim();
    // "5)" is negative too: some formats mark negative numbers only at the end.
    const bool isClosed = plain.Remove(u')') > 0 && plain.Find(u'(') < 0;
    for (const char16_t mark : {u'+', u'_'}) plain.Remove(mark);
    // The opening mark has to be read before the next line removes it. "(12+34)" ends up as
    // "-1234".
    const bool isNegative = isClosed || (!plain.IsEmpty() && (plain[0] == u'-' || plain[0] == u'('));
    for (const char16_t mark : {u'-', u'('}) plain.Remove(mark);
    if (isNegative) plain.TrimLeft().Insert(0, u'-');

    double value = 0;
    std::uint32_t unit = kUnitNone;
    if (const int status = parseText(plain, &value, &unit, message)) return status;
    if (unit == kUnitNone && getUnit() != kUnitNone) return Quarn::eInvalidInput;
    // Unit and value change only now, so a refused text leaves both as they were.
    setUnit(unit);
    setStation(value);
    return Quarn::eOk;
}

VyreStation& VyreStation::operator=(const CString& text) {
    parseWithMarker(text, u" ", nullptr);
    return *this;
}

VyreStation& VyreStation::operator=(double value) {
    setValue(value);
    return *this;
}
