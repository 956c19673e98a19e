#pragma once

#include "units/VyreStringLinear.h"

// A share of a whole: 0.25 is always shown as "25%". A typed number is a percentage or the fraction itself; "%" and "d"
// behind it say which, and without them the value's own form does.
class VyrePercent : public VyreStringRatio {
public:
    enum Form { Percent = 0, Fraction = 1 };

    VyrePercent(double value, const VyreFormatInfo& format);

    void setDefaultFormat(int unitSystem) override;
    CString toString() const override;

    // The value stays, with status `eInvalidInput`, when the text can't be read.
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
    // Success leaves the message as it was, so pass an empty one. Words behind the number don't matter.
    double parseText(const CString& text, int percentFormat, CString* message) const;

    double numberOf(const VyrePercent& other) const { return other.getValue(); }

private:
    int percentFormat_ = Percent;
    CString percentSymbol_ = u"%";
    CString fractionSymbol_ = u"d";
};
