#pragma once

#include "units/VyreStringLinear.h"

// A grade or slope. The value is always rise over run; only its text has different forms: 0.02 is "2%", "20‰", "1:50"
// or "50:1".
//
// Level ground has no ratio and a vertical wall has no percentage. Both are represented by the number 1e8 and shown as
// a word.
class VyreGrade : public VyreStringRatio {
public:
    enum Form { Slope = 0, Percent = 1, OneToN = 2, NToOne = 3, PerMille = 4 };

    VyreGrade(double value, const VyreFormatInfo& format, std::uint32_t firstUnitScheme,
              std::uint32_t secondUnitScheme);
    VyreGrade(double value, int precision, int gradeFormat, std::uint32_t firstUnit, std::uint32_t secondUnit,
              std::uint32_t firstUnitScheme, std::uint32_t secondUnitScheme);
    VyreGrade(const CString& text, int precision, int gradeFormat, std::uint32_t firstUnit, std::uint32_t secondUnit,
              std::uint32_t firstUnitScheme, std::uint32_t secondUnitScheme);

    void setDefaultFormat(int unitSystem) override;
    CString toString() const override;
    // Reads a single number, whatever the grade's form is. Leaves the message unchanged on success.
    int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const override;

    // Accepts text in any form. Returns `eInvalidInput` and keeps the old value if the text can't be read.
    virtual int setValueFromText(const CString& text);

    // Units of rise and run, for callers that show them as labels. The grade itself doesn't use them.
    virtual std::uint32_t getFirstUnit() const { return first_.unit; }
    virtual void setFirstUnit(std::uint32_t unit);
    virtual std::uint32_t getSecondUnit() const { return second_.unit; }
    virtual void setSecondUnit(std::uint32_t unit);
    virtual std::uint32_t getFirstUnitScheme() const { return first_.scheme; }
    virtual void setFirstUnitScheme(std::uint32_t scheme) { first_.scheme = scheme; }
    virtual std::uint32_t getSecondUnitScheme() const { return second_.scheme; }
    virtual void setSecondUnitScheme(std::uint32_t scheme) { second_.scheme = scheme; }
    virtual CString getFirstUnitText() const { return first_.text; }
    virtual void setFirstUnitText(const CString& text) { first_.text = text; }
    virtual CString getSecondUnitText() const { return second_.text; }
    virtual void setSecondUnitText(const CString& text) { second_.text = text; }

    virtual int getGradeFormat() const { return gradeFormat_; }
    virtual void setGradeFormat(int form) { gradeFormat_ = form; }
    // Not used by the grade; kept for callers.
    virtual int getGradeOption() const { return gradeOption_; }
    virtual void setGradeOption(int option) { gradeOption_ = option; }

    virtual CString getPercentSymbol() const { return percentSymbol_; }
    virtual void setPercentSymbol(const CString& text) { percentSymbol_ = text; }
    virtual CString getRatioSymbol() const { return ratioSymbol_; }
    virtual void setRatioSymbol(const CString& text) { ratioSymbol_ = text; }
    // The mark that users type after a slope, as in "0.03d".
    virtual CString getThirdSymbol() const { return slopeSymbol_; }
    virtual void setThirdSymbol(const CString& text) { slopeSymbol_ = text; }
    virtual CString getPerMilleSymbol() const { return perMilleSymbol_; }
    virtual void setPerMilleSymbol(const CString& text) { perMilleSymbol_ = text; }

    VYRE_UNIT_ASSIGNMENT(VyreGrade)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreGrade)

    // If this is set, ratio forms don't invert the value: 50 is shown as "1:50".
    bool getKeepRatioUninverted() const { return keepsRatio_; }
    void setKeepRatioUninverted(bool keep) { keepsRatio_ = keep; }

    // Returns the form that the text is written in, judging by its symbols, or the grade's own form if it has none.
    int getTextFormat(const CString& text) const;
    // Returns the slope for text in the given form. An empty string is 0, but not a valid ratio. Leaves the message
    // unchanged on success, so pass an empty one.
    double parseText(const CString& text, int gradeFormat, CString* message) const;
    // `divisor` is the other side of a ratio.
    double convertGrade(int fromFormat, int toFormat, double value, double divisor = 1) const;
    // Returns whether the whole text is a number or the word for 1e8.
    bool checkNumberText(const CString& text, double* value) const;

    double numberOf(const VyreGrade& other) const { return other.getValue(); }

private:
    struct LabelUnit {
        std::uint32_t unit = kMetre;
        std::uint32_t scheme = kStandardUnits;
        CString text = {};
    };

    bool isRatio(int form) const { return form == OneToN || form == NToOne; }
    CString wordForLimit() const;
    // Reads one side of a ratio, or a percentage or slope without its symbol.
    double readSide(const CString& text, CString* message) const;

    LabelUnit first_;
    LabelUnit second_;
    int gradeFormat_ = Slope;
    int gradeOption_ = 1;
    CString percentSymbol_ = u"%";
    CString ratioSymbol_ = u":";
    CString slopeSymbol_ = u"d";
    CString perMilleSymbol_ = u"‰";
    bool keepsRatio_ = false;
};
