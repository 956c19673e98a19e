#pragma once

#include <array>

#include "Utils/KivULongList.h"
#include "typeinfo/IntegerTypeInfos.h"

// Colours, shown by the host's names for them: "Red", "ByLayer", "Color 12" or "10,20,30". Users can type all of these,
// and also an index from 0 (by block) to 256 (by layer). If the attribute is an integer, it contains such an index.
class VyreAttributeTypeInfoColor : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoColor);
    VyreAttributeTypeInfoColor();

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Returns the index of a named colour. For other text, such as "12" or "Color 12", returns the number in it.
    std::int32_t findNamedValue(const CString& text) const override;
};

// Line weights in hundredths of a millimetre, or one of the special values in `OxDb::LineWeight`. Users type them as
// this number. They are shown in the host's unit for line weights, or as an empty string if the user interface doesn't
// provide this unit.
class VyreAttributeTypeInfoLineWeight : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLineWeight);
    VyreAttributeTypeInfoLineWeight();

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

private:
    VyreHostCallback displayUnitCallback_;
};

// The user interface fills in this record when it is asked for the unit by the callback kEditLineWeight. Only `unit` is
// used.
struct VyreLineWeightDisplay {
    std::array<std::byte, 48> reserved{};
    std::uint32_t reservedCode = 0;
    std::uint64_t reservedWords[2] = {};
    KivULongList reservedList;
    std::uint32_t unit = 0;  // 0: inches, any other number: millimetres
    OxDbObjectId reservedId;
    bool reservedFlag = false;
};
