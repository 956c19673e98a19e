/*
 * Shows an angle kept in radians as a latitude or longitude and reads such text back. A hemisphere
 * name can take the place of the sign: one table ties each direction format to a layout and says
 * which name is used, on which side and with what gap. For output, the angle is converted to the
 * display unit and written unsigned beside the name. For input, the name is taken out first, the
 * base class parses the rest, and the name then decides the sign.
 */
#include "units/VyreLatLong.h"

#include "text/Characters.h"
#include "units/AngleValues.h"
#include "units/AngleWords.h"
#include "units/VyreFormatInfo.h"

namespace {

// Where and how the name of the hemisphere is shown.
struct NameLayout {
    int directionFormat;
    VyreLatLong::Layout layout;
    bool isLong, isBefore, isSpaced;
};
// `Signed` has no row, so a loop over the table finds nothing for it and the number is shown with
// a minus sign instead.
constexpr NameLayout nameLayouts[] = {
    {kLetterBefore, VyreLatLong::ShortBefore, false, true, false},
    {kNameBefore, VyreLatLong::LongBefore, true, true, false},
    {kLetterAfter, VyreLatLong::ShortAfter, false, false, false},
    {kNameAfter, VyreLatLong::LongAfter, true, false, false},
    {kLetterBeforeSpaced, VyreLatLong::ShortBeforeSpaced, false, true, true},
    {kNameBeforeSpaced, VyreLatLong::LongBeforeSpaced, true, true, true},
    {kLetterAfterSpaced, VyreLatLong::ShortAfterSpaced, false, false, true},
    {kNameAfterSpaced, VyreLatLong::LongAfterSpaced, true, false, true},
};

// Indexes of the upper-case names in `cardinalTextAt`: first the positive hemisphere, then the negative one.
struct Hemispheres {
    int shortNames[2];
    int longNames[2];
};
constexpr Hemispheres latitudes = {{1, 7}, {4, 10}}, longitudes = {{13, 19}, {16, 22}};

const Hemispheres& hemispheresOf(int kind) {
    return kind == VyreLatLong::Longitude ? longitudes : latitudes;
}

// Removes a direction's name from an upper-case string, wherever it stands for the direction (`isDirectionName`).
// Returns false if there is none. Numbers before and after the name stay separate: "45N30" becomes "45 30".
bool takeOut(CString& text, const CString& name) {
    // `from` is where the part not yet copied to `left` begins. It is past 0 after the first
    // removal, so 0 at the end means that nothing was taken out. An empty name skips the loop,
    // which could not move on with a length of 0.
    const int length = name.GetLength();
    CString left;
    int from = 0;
    for (int at = 0; length > 0 && (at = text.Find(name, at)) >= 0; at += length) {
        if (!isDirectionName(text, at, length)) continue;
        left += text.View().substr(from, at - from);
        from = at + length;
        // Without the blank, "45N30" would be read as 4530.
        if (!left.IsEmpty() && isDigit(left[left.GetLength() - 1]) && isDigit(text[from])) left += u' ';
    }
    if (from == 0) return false;
    text = left + text.Mid(from);
    return true;
}

}  // namespace

VyreLatLong::VyreLatLong(double value, int kind, int latLongFormat, int precision, int angleUnit, int angleFormat)
    : VyreStringAngular(value, precision), kind_(kind), layout_(latLongFormat) {
    setDirectionKind(kind == Latitude ? 3 : 4);
    setAngleFormat(angleFormat);
    setAngleUnit(angleUnit);
}

VyreLatLong::VyreLatLong(double value, int kind, const VyreFormatInfo& format)
    : VyreLatLong(value, kind, Signed, format.getPrecision(), kDegree, kDecimalForm) {
    VyreLatLong::setLatLongFormat(format);
    applyAngleFormat(format);
}

VyreLatLong::VyreLatLong(const CString& text, int kind, int precision, int angleUnit, int angleFormat)
    : VyreLatLong(0, kind, Signed, precision, angleUnit, angleFormat) {
    VyreLatLong::setValueFromText(text);
}

void VyreLatLong::setLatLongFormat(const VyreFormatInfo& format) {
    layout_ = Signed;
    for (const NameLayout& row : nameLayouts)
        if (row.directionFormat == format.getDirectionFormat()) layout_ = row.layout;
}

void VyreLatLong::setFromTwoPoints(const OxGePoint3d& from, const OxGePoint3d& to) {
    // The arguments are x before y, so the angle starts at the positive y axis and grows
    // clockwise: a point straight along x gives pi / 2. The z values play no part.
    setValue(std::atan2(to.x - from.x, to.y - from.y));
}

CString VyreLatLong::toString() const {
    const int part = getAngleOutputPart();
    if (part == kDecimalSymbolOnly) return getDecimalSymbol();

    const double angle = convertAngle(getValue(), kRadian, getAngleUnit());
    // The number in the display unit goes into a copy, so this object keeps its radians.
    VyreStringAngular shown(*this);
    shown.setValue(angle);
    shown.setSignFormat(layout_ == Signed ? kMinusSign : kNoSign);

    const Hemispheres& names = hemispheresOf(kind_);
    CString before, after;
    for (const NameLayout& row : nameLayouts) {
        if (row.layout != layout_) continue;
        // The comparison gives index 0 or 1, so an angle of exactly 0 gets the name of the
        // positive hemisphere.
        const CString& name = cardinalTextAt((row.isLong ? names.longNames : names.shortNames)[angle < 0]);
        const CString gap = row.isSpaced ? u" " : u"";
        (row.isBefore ? before : after) = row.isBefore ? name + gap : gap + name;
    }
    // If only a part of the number is shown, show the name only with the part next to it.
    if (part != kWholeText && part != kLeftOfDecimalSymbol && part != kDegreesOnly) before.Empty();
    if (part != kWholeText && part != kRightOfDecimalSymbol && part != kSecondsOnly) after.Empty();
    return getPrefix() + before + shown.formatValue() + after + getSuffix();
}

int VyreLatLong::parseText(const CString& text, double* value, int* unit, CString* message) const {
    CString typed = CString(text).MakeUpper();
    const Hemispheres& names = hemispheresOf(kind_);
    // Gives 1 for the positive name, -1 for the negative one and 0 for neither. The negative name
    // isn't looked for once the positive one is found.
    const auto takeEither = [&](const int(&pair)[2]) {
        return takeOut(typed, cardinalTextAt(pair[0])) ? 1 : takeOut(typed, cardinalTextAt(pair[1])) ? -1 : 0;
    };
    int sign = takeEither(names.longNames);
    if (!sign) sign = takeEither(names.shortNames);

    const int status = VyreStringAngular::parseText(typed, value, unit, message);
    // A number that is already negative stays negative: "-45S" is the same as "-45N".
    if (status == Quarn::eOk && sign < 0 && *value > 0) *value = -*value;
    return status;
}

int VyreLatLong::setValueFromText(const CString& text) {
    return takeTypedAngle(*this, text, kRadian);
}
