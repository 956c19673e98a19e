/*
 * Keeps a plain ratio but shows it as a percentage: 0.25 becomes 25 with the percent symbol. Typed
 * text goes the other way: its symbol selects the scale, and the parsed number is divided by 100
 * or 1000 or taken as it is.
 */
#include "units/VyrePercent.h"

#include "runtime/ErrorStatus.h"
#include "units/DecimalNumber.h"
#include "units/VyreFormatInfo.h"

VyrePercent::VyrePercent(double value, const VyreFormatInfo& format)
    : VyreStringRatio(value, format.getPrecision()),
      percentFormat_(format.getFormatCode() == kDecimalForm ? Fraction : Percent) {
    applyNumberFormat(format);
}

void VyrePercent::setDefaultFormat(int unitSystem) {
    VyreStringRatio::setDefaultFormat(unitSystem);
    percentFormat_ = Percent;
}

CString VyrePercent::toString() const {
    VyreString number(*this);
    number.setValue(getValue() * 100);
    // The sign is added after the symbol, so that it applies to number and symbol together.
    number.setSignFormat(kNoSign);
    CString text = number.formatValue() + percentSymbol_;
    return getPrefix() + applySign(text) + getSuffix();
}

int VyrePercent::getTextFormat(const CString& text) const {
    const auto holds = [&](const CString& symbol) { return !symbol.IsEmpty() && text.Find(symbol) >= 0; };
    if (holds(percentSymbol_)) return Percent;
    if (holds(u"‰")) return PerMille;
    // Without a symbol, the object's own format decides how the number is read.
    return holds(fractionSymbol_) ? int{Fraction} : percentFormat_;
}

double VyrePercent::parseText(const CString& text, int percentFormat, CString* message) const {
    // A failure shows only in `message`, so callers must check that before they use the result.
    double value = 0;
    std::uint32_t unit = kUnitNone;
    parseText(text, &value, &unit, message);
    if (percentFormat == Percent) return decimalQuotient(value, 100);
    if (percentFormat == PerMille) return decimalQuotient(value, 1000);
    return percentFormat == Fraction ? value : 0;
}

int VyrePercent::setValueFromText(const CString& text) {
    CString message;
    const double value = parseText(text, getTextFormat(text), &message);
    if (!message.IsEmpty()) return Quarn::eInvalidInput;
    setValue(value);
    return Quarn::eOk;
}
