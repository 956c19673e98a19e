#pragma once

#include "units/UnitArithmetic.h"
#include "units/UnitTable.h"

class IVyreAttributeBin;

// Common base of areas and volumes: a value with a unit that reads text such as "2.5hectares". The two differ only in
// their units.
//
// An empty string or a unit without a number is 0. Text with an unknown word is refused.
class VyreMeasure : public VyreString {
public:
    // Sets square feet or cubic yards for imperial units, square or cubic metres for metric ones.
    void setDefaultFormat(int unitSystem) override;

    VYRE_UNIT_ACCESS
    // Returns the unit's name, as it is shown after the number.
    virtual CString getUnitText(std::uint32_t unit) const;
    // Returns 0, or 3 with a message if a part of the text can't be read.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    // Returns the unit after a number: the value's own unit if there is none, or 0 if the word is unknown.
    virtual std::uint32_t parseUnitWord(const CString& text) const;

protected:
    struct Kind {
        VyreUnit::Kind units;
        std::uint32_t imperialUnit;
        std::uint32_t metricUnit;
        std::uint32_t messageId;
        // These turn the word for a length into a unit: `power` in "ft2", `marks` in "square feet", "sq ft" and "sf".
        char16_t power;
        std::u16string_view marks[3];

        // Returns 0 if the word names no unit.
        std::uint32_t unitOf(const CString& typed) const;
        // Returns the length whose square or cube the word names, or 0 if there is none.
        std::uint32_t sideOf(std::u16string_view word) const;
    };
    static const Kind areas;
    static const Kind volumes;

    VyreMeasure(const Kind& kind, const VyreString& number, std::uint32_t unit, std::uint32_t unitScheme)
        : VyreString(number), unit_(unit), unitScheme_(unitScheme), kind_(&kind) {}

private:
    std::uint32_t unit_;
    std::uint32_t unitScheme_;
    const Kind* kind_;
};

class VyreStringArea : public VyreMeasure {
public:
    VyreStringArea(int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringArea(const CString& prefix, double value, const CString& suffix, int precision,
                   const CString& decimalSymbol);
    VyreStringArea(const CString& prefix, const CString& suffix);
    // `value` is an area in square drawing units. Unit, precision and rounding come from the drawing's settings.
    VyreStringArea(double value, const IVyreAttributeBin& settings);
    VyreStringArea(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
};

class VyreStringVolume : public VyreMeasure {
public:
    VyreStringVolume(int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringVolume(const CString& prefix, double value, const CString& suffix, int precision,
                     const CString& decimalSymbol);
    VyreStringVolume(const CString& prefix, const CString& suffix);
    // Ignores the rounding, the sign format and the output part (VyreOutputPart) of `format`.
    VyreStringVolume(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreStringVolume(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
};

class VyreArea : public VyreStringArea {
public:
    VyreArea(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);

    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ASSIGNMENT(VyreArea)
    VYRE_UNIT_OPERATORS(VyreArea)
    VYRE_CONVERTING_ASSIGNMENTS(VyreArea)

    double numberOf(const VyreArea& other) const;
};

class VyreVolume : public VyreStringVolume {
public:
    VyreVolume(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreVolume(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreVolume(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme);

    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ASSIGNMENT(VyreVolume)
    VYRE_UNIT_OPERATORS(VyreVolume)
    VYRE_CONVERTING_ASSIGNMENTS(VyreVolume)

    double numberOf(const VyreVolume& other) const;
};
