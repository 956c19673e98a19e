#pragma once

#include "units/VyreStringLinear.h"

// A share of a whole: 0.25 is always shown as "25%". A typed number may be a percentage ("25%"), per mille ("250‰") or
// a fraction ("0.25d"). Without a symbol, the value's own form decides.
class VyrePercent : public VyreStringRatio {
public:
    enum Form { Percent = 0, Fraction = 1, PerMille = 2 };

    VyrePercent(double value, const VyreFormatInfo& format);

    void setDefaultFormat(int unitSystem) override;
    CString toString() const override;

    // Returns `eInvalidInput` and keeps the old value if the text can't be read.
    virtual int setValueFromText(const CString& text);
    virtual int getPercentFormat() const { return percentFormat_; }
    virtual void setPercentFormat(int form) { percentFormat_ = form; }
    virtual CString getPercentSymbol() const { return percentSymbol_; }
    virtual void setPercentSymbol(const CString& text) { percentSymbol_ = text; }
    virtual CString getPlainSymbol() const { return fractionSymbol_; }
    virtual void setPlainSymbol(const CString& text) { fractionSymbol_ = text; }
    VYRE_UNIT_ASSIGNMENT(VyrePercent)
    VYRE_UNIT_OPERATORS(VyrePercent)

    int getTextFormat(const CString& text) const;
    using VyreStringRatio::parseText;
    // Leaves the message unchanged on success, so pass an empty one. Ignores words after the number.
    double parseText(const CString& text, int percentFormat, CString* message) const;

    double numberOf(const VyrePercent& other) const { return other.getValue(); }

private:
    int percentFormat_ = Percent;
    CString percentSymbol_ = u"%";
    CString fractionSymbol_ = u"d";
};
