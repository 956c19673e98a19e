#pragma once

#include "units/UnitArithmetic.h"
#include "units/UnitTable.h"

class IVyreAttributeBin;

// What areas and volumes share: a unit, and reading texts such as "2.5hectares". Only their tables of units differ.
//
// These values are tolerant: an empty text and a mere unit word are 0, and a word that names no unit leaves the value's
// own. But digits are never dropped: "1 234" and "(5.00)acres" are refused.
class VyreMeasure : public VyreString {
public:
    // Square feet or cubic yards for imperial units, square or cubic metres for metric ones.
    void setDefaultFormat(int unitSystem) override;

    VYRE_UNIT_ACCESS
    // The unit's name, which stands behind the number.
    virtual CString getUnitText(std::uint32_t unit) const;
    // 0 when done; 3 with a message for a text that isn't read to its last digit.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    virtual std::uint32_t parseUnitWord(const CString& text) const;

protected:
    struct Kind {
        VyreUnit::Kind units;
        std::uint32_t imperialUnit;
        std::uint32_t metricUnit;
        std::uint32_t messageId;
        // With a length's word these name a unit: "ft2", and "square feet", "sq ft" or "sf".
        char16_t power;
        std::u16string_view marks[3];

        // 0 for a word that names none.
        std::uint32_t unitOf(const CString& typed) const;
        // The length whose square or cube the word names; 0 for none.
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
    // An area in square drawing units, shown as the drawing's settings say.
    VyreStringArea(double value, const IVyreAttributeBin& settings);
    VyreStringArea(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
};

class VyreStringVolume : public VyreMeasure {
public:
    VyreStringVolume(int precision, std::uint32_t unit, std::uint32_t unitScheme);
    VyreStringVolume(const CString& prefix, double value, const CString& suffix, int precision,
                     const CString& decimalSymbol);
    VyreStringVolume(const CString& prefix, const CString& suffix);
    // Takes only the format's symbols, grouping and zeros.
    VyreStringVolume(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreStringVolume(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme);
};

class VyreArea : public VyreStringArea {
public:
    VyreArea(double value, const VyreFormatInfo& format, std::uint32_t unitScheme);

    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ASSIGNMENT(VyreArea)
    VYRE_UNIT_OPERATORS(VyreArea)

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

    double numberOf(const VyreVolume& other) const;
};
