#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// Base class of everything that is measured along a line. It has a unit, and reads text such as "12.5ft" or "3m".
class VyreStringLinear : public VyreString {
public:
    VyreStringLinear(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringLinear(int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringLinear(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    // These constructors set the unit to metres.
    VyreStringLinear(const CString& prefix, double value, const CString& suffix, int precision,
                     const CString& decimalSymbol);
    VyreStringLinear(const CString& prefix, const CString& suffix);

    void setDefaultFormat(int unitSystem) override;

    VYRE_UNIT_ACCESS
    // Reads a number and its unit. Returns 0, or 3 with a message for the user if the text can't be read. An unknown
    // unit is a failure only if the caller passes a message; otherwise `unit` is set to 0.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    // Returns the unit after a number: the value's own unit if there is none, or 0 if the word is unknown. There must
    // be no blank before the word: the unit of "12 in" is unknown.
    virtual std::uint32_t parseUnitWord(const CString& text) const;
    // Returns the text that is shown after a number in this unit. It may be empty.
    virtual CString getUnitText(std::uint32_t unit) const;
    // If this is set, typed numbers without a unit are in millimetres for metric drawings and in inches for others.
    virtual void setUseDrawingUnits(bool use) { useDrawingUnits_ = use; }

    // Returns 0 if the word names no unit.
    static std::uint32_t unitOfWord(std::u16string_view word);
    // Returns the name of the unit that users see.
    static CString getUnitName(std::uint32_t unit);

protected:
    // Does the same as `parseText`, but accepts an unknown unit. `isMalformed` is called with the text after the number
    // and the decimal symbol.
    int readQuantity(const CString& text, bool (*isMalformed)(std::u16string_view, std::u16string_view), double* value,
                     std::uint32_t* unit, CString* message) const;

private:
    std::uint32_t unit_ = kMetre;
    std::uint32_t unitScheme_ = kStandardUnits;
    bool useDrawingUnits_ = false;
};

// A ratio of two lengths. It has no unit, so typed text needs none.
class VyreStringRatio : public VyreStringLinear {
public:
    VyreStringRatio(double value, int precision) : VyreStringLinear(value, precision, kMetre, kStandardUnits) {}

    std::uint32_t getUnit() const override { return kUnitNone; }
    void setUnit(std::uint32_t) override {}
    // Returns `eInvalidInput` even for a plain number, because it has no unit, but then without a message. Callers must
    // check the message instead of the status.
    int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const override;
};

class VyreDistance : public VyreStringLinear {
public:
    VyreDistance(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreDistance(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
    // The value is 0 if the text can't be read.
    VyreDistance(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme);

    // Shows infinity and NaN without prefix and suffix.
    CString toString() const override;

    virtual void setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to);
    // Converts the number into the value's own unit. Keeps the old value if the text or its unit can't be read.
    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ASSIGNMENT(VyreDistance)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreDistance)

    double numberOf(const VyreDistance& other) const;
};
