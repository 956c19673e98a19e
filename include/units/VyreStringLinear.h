#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// Everything that is measured along a line. It adds a unit, and reads texts such as "12.5ft", "3m" or "1 1/2in".
class VyreStringLinear : public VyreString {
public:
    VyreStringLinear(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringLinear(int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringLinear(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    // In metres.
    VyreStringLinear(const CString& prefix, double value, const CString& suffix, int precision,
                     const CString& decimalSymbol);
    VyreStringLinear(const CString& prefix, const CString& suffix);

    void setDefaultFormat(int unitSystem) override;

    VYRE_UNIT_ACCESS
    // Number and unit of a typed text; 0 when done, else 3 with a message for the user. Without a message wanted, an
    // unknown unit is no failure and gives unit 0.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    // The unit that the word behind a number names: the value's own without a word, 0 for an unknown one. A blank
    // belongs to the word, and no unit begins with one.
    virtual std::uint32_t parseUnitWord(const CString& text) const;
    // What stands behind a number in that unit; may be empty.
    virtual CString getUnitText(std::uint32_t unit) const;
    // Numbers without a unit word are then in the small unit of the drawing: millimetres or inches.
    virtual void setUseDrawingUnits(bool use) { useDrawingUnits_ = use; }

    // 0 for a word that names none.
    static std::uint32_t unitOfWord(std::u16string_view word);
    // The unit's name for the user.
    static CString getUnitName(std::uint32_t unit);

protected:
    // parseText, but an unknown unit isn't refused. `isMalformed` sees what follows the number, and the decimal symbol.
    int readQuantity(const CString& text, bool (*isMalformed)(std::u16string_view, std::u16string_view), double* value,
                     std::uint32_t* unit, CString* message) const;

private:
    std::uint32_t unit_ = kMetre;
    std::uint32_t unitScheme_ = kStandardUnits;
    bool useDrawingUnits_ = false;
};

// A ratio of two lengths. It has no unit of its own, so typed text needs none.
class VyreStringRatio : public VyreStringLinear {
public:
    VyreStringRatio(double value, int precision) : VyreStringLinear(value, precision, kMetre, kStandardUnits) {}

    std::uint32_t getUnit() const override { return kUnitNone; }
    void setUnit(std::uint32_t) override {}
    // A plain number answers `eInvalidInput` here too, but without a message: callers look at the message.
    int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const override;
};

// A length.
class VyreDistance : public VyreStringLinear {
public:
    VyreDistance(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreDistance(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
    // 0 when the text can't be read.
    VyreDistance(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme);

    // Infinity and NaN go without prefix and suffix.
    CString toString() const override;

    virtual void setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to);
    // Converted into the value's own unit. The value stays when the text can't be read or names an unknown unit.
    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ASSIGNMENT(VyreDistance)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreDistance)

    double numberOf(const VyreDistance& other) const;
};
