#pragma once

#include <array>

#include "Utils/KivULongList.h"
#include "typeinfo/IntegerTypeInfos.h"

// Colours, shown by the names that the host uses: "Red", "ByLayer", "Color 12" or "10,20,30". Users can type such a
// name, or a colour index from 0 (by block) to 256 (by layer). An attribute that holds an integer contains the colour
// index.
class VyreAttributeTypeInfoColor : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoColor);
    VyreAttributeTypeInfoColor();

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Returns the colour index for a name, such as 1 for "Red". For text such as "12" or "Color 12", returns the number
    // in the text.
    std::int32_t findNamedValue(const CString& text) const override;
};

// Line weights, stored in hundredths of a millimetre or as a special value in `OxDb::LineWeight`, such as "by layer".
// Users type the stored number. They see the line weight in millimetres or inches: the user interface decides which. If
// the user interface doesn't say which unit to use, nothing is shown.
class VyreAttributeTypeInfoLineWeight : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLineWeight);
    VyreAttributeTypeInfoLineWeight();

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

private:
    VyreHostCallback displayUnitCallback_;
};

// To learn in which unit line weights are shown, the type info passes this record to the callback `kEditLineWeight`.
// The user interface then fills in the record. Only `unit` is used.
struct VyreLineWeightDisplay {
    std::array<std::byte, 48> reserved{};
    std::uint32_t reservedCode = 0;
    std::uint64_t reservedWords[2] = {};
    KivULongList reservedList;
    std::uint32_t unit = 0;  // 0: inches, any other number: millimetres
    OxDbObjectId reservedId;
    bool reservedFlag = false;
};
