#pragma once

#include <array>

#include "Utils/KivULongList.h"
#include "typeinfo/IntegerTypeInfos.h"

// Colours as the host names them. Whatever is shown can be typed back: "Red", "ByLayer", "Color 12", "10,20,30"; so can
// an index from 0 (by block) to 256 (by layer). Values that are whole numbers hold such an index.
class VyreAttributeTypeInfoColor : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoColor);
    VyreAttributeTypeInfoColor();

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // The index of a named colour; else the number behind the first blank.
    std::int32_t findNamedValue(const CString& text) const override;
};

// Hundredths of a millimetre, or an OxDb::LineWeight; typed as that number. They are shown in the unit that the host
// has for them, and not at all while nobody tells it.
class VyreAttributeTypeInfoLineWeight : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLineWeight);
    VyreAttributeTypeInfoLineWeight();

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

private:
    VyreHostCallback displayUnitCallback_;
};

// What the user interface gets to fill in when it is asked for that unit, by kEditLineWeight. Only the unit is read.
struct VyreLineWeightDisplay {
    std::array<std::byte, 48> reserved{};
    std::uint32_t reservedCode = 0;
    std::uint64_t reservedWords[2] = {};
    KivULongList reservedList;
    std::uint32_t unit = 0;  // 0 inches, else millimetres
    OxDbObjectId reservedId;
    bool reservedFlag = false;
};
