/*
 * Shows and reads a direction, kept as an angle that grows clockwise from north in the object's
 * own unit, as a north azimuth, a south azimuth or a quadrant bearing. On output, `toString` picks
 * the form by direction style, `bearing` splits the value into letters and angle, and the angular
 * base class formats the number. On input, `parseText` strips the letters, lets the base class
 * read the rest and rebuilds the clockwise angle. Both ways rely on the same quadrant bounds, and
 * `normalizes_` decides whether values are brought into one turn.
 */
#include "units/VyreDirection.h"

#include <numbers>

#include "Utils/ModuleText.h"
#include "units/AngleValues.h"
#include "units/AngleWords.h"
#include "units/DecimalNumber.h"
#include "units/VyreFormatInfo.h"

namespace {

int bearingTextOf(int directionFormat) {
    switch (directionFormat) {
        case kNamesAround:
            return VyreDirection::LongNames;
        case kLettersAroundSpaced:
            return VyreDirection::SpacedShortNames;
        case kNamesAroundSpaced:
            return VyreDirection::SpacedLongNames;
        default:
            return VyreDirection::ShortNames;
    }
}

// Index of the direction's first name in `cardinalTextAt`. The functions below return the names in upper case.
enum Cardinal { North = 0, South = 6, East = 12, West = 18 };
// Same order as the first four quadrant bounds, so one index serves both: index 1 is East and 90
// degrees.
constexpr Cardinal clockwise[] = {North, East, South, West};
const CString& shortName(Cardinal cardinal) {
    return VyreStringAngular::cardinalTextAt(cardinal + 1);
}
const CString& longName(Cardinal cardinal) {
    return VyreStringAngular::cardinalTextAt(cardinal + 4);
}

bool takeFromFront(CString& text, const CString& name) {
    if (name.IsEmpty() || !text.View().starts_with(name.View()) || !isDirectionName(text, 0, name.GetLength()))
        return false;
    text.Delete(0, name.GetLength());
    return true;
}

bool takeFromEnd(CString& text, const CString& name) {
    const int at = text.GetLength() - name.GetLength();
    if (name.IsEmpty() || !text.View().ends_with(name.View()) || !isDirectionName(text, at, name.GetLength()))
        return false;
    text.Delete(at, name.GetLength());
    return true;
}

}  // namespace

VyreDirection::VyreDirection(double value, int precision, int unit, int angleFormat, int bearingTextStyle,
                             int directionStyle, bool normalize)
    : VyreStringAngular(value, precision), bearingTextStyle_(bearingTextStyle), normalizes_(normalize) {
    setAngleFormat(angleFormat);
    setAngleUnit(unit);
    VyreDirection::setDirectionStyle(directionStyle);
}

VyreDirection::VyreDirection(const CString& text, int precision, int unit, int angleFormat, int bearingTextStyle,
                             int directionStyle, bool normalize)
    : VyreDirection(0, precision, unit, angleFormat, bearingTextStyle, directionStyle, normalize) {
    double value = 0;
    int typedUnit = unit;
    VyreDirection::parseText(text, &value, &typedUnit, nullptr);
    // The text may name its own unit, so the number is converted first: 100 grads become 90 in a
    // direction kept in degrees.
    VyreDirection::setValue(convertAngle(value, typedUnit, unit));
}

VyreDirection::VyreDirection(double value, const VyreFormatInfo& format, bool normalize)
    : VyreStringAngular(value, format.getPrecision()),
      showsCardinalAngle_(true),
      bearingTextStyle_(bearingTextOf(format.getDirectionFormat())),
      normalizes_(normalize) {
    applyAngleFormat(format);
    VyreDirection::setDirectionStyle(format.getDirectionStyle());
}

void VyreDirection::setDefaultFormat(int unitSystem) {
    VyreStringAngular::setDefaultFormat(unitSystem);
    showsCardinalAngle_ = true;
}

void VyreDirection::setValue(double value) {
    VyreStringAngular::setValue(normalizes_ ? normalizeAngle(value, getAngleUnit()) : value);
}

int VyreDirection::setValueFromText(const CString& text) {
    return takeTypedAngle(*this, text, getAngleUnit());
}

void VyreDirection::setFromTwoPoints(const OxGePoint3d& from, const OxGePoint3d& to) {
    // With dx before dy, `atan2` measures clockwise from north: a point due east has dx = 1 and dy
    // = 0 and gives pi / 2. Due west gives -pi / 2, which becomes 270 degrees only when
    // normalizing.
    setValue(convertAngle(std::atan2(to.x - from.x, to.y - from.y), kRadian, getAngleUnit()));
}

void VyreDirection::setDirectionStyle(int style) {
    directionStyle_ = style;
    setDirectionKind(style == kBearing ? 1 : style == kNorthAzimuth || style == kSouthAzimuth ? 2 : 0);
}

double VyreDirection::numberOf(const VyreDirection& other) const {
    return angleInUnitOf(*this, other);
}

// The fifth bound is north again, so index 4 is also the full turn. Units other than degrees and
// grads get radians.
const double (&VyreDirection::getQuadrantBounds(int unit))[5] {
    constexpr double pi = std::numbers::pi;
    static constexpr double radians[] = {0, pi / 2, pi, 3 * pi / 2, 2 * pi}, degrees[] = {0, 90, 180, 270, 360},
                            grads[] = {0, 100, 200, 300, 400};
    return unit == int{kDegree} ? degrees : unit == int{kGrad} ? grads : radians;
}

// --- Formatting

double VyreDirection::withoutRoundingError(double angle, int decimals) const {
    // Subtracting angles leaves binary noise, as in 180 - 179.9, which isn't exactly 0.1. Only
    // decimal output is rounded here; infinite and NaN values pass unchanged.
    const bool isDecimal = getAngleFormat() == kDecimalForm && std::isfinite(angle);
    return isDecimal ? DecimalNumber(angle, decimals, kRoundNearest).value() : angle;
}

CString VyreDirection::angleText(double angle) const {
    // Copying just the base part makes the base class's virtual functions do the formatting, so no
    // letters are added and this class's `toString` isn't entered again.
    VyreStringAngular shown(*this);
    shown.setValue(angle);
    return shown.formatValue();
}

double VyreDirection::shownAngle(double angle) const {
    if (!normalizes_) return angle;
    const double turned = normalizeAngle(angle, getAngleUnit());
    return showsFullCircle(turned) ? 0 : turned;
}

bool VyreDirection::isRoundedToZero(double angle) const {
    if (getRounding() == kRoundTruncate) return angle == 0;
    VyreDirection whole(*this);
    // The current output part may be a fragment, such as the seconds, in which different angles
    // look alike, so whole texts are compared.
    whole.setAngleOutputPart(kWholeText);
    return whole.angleText(angle) == whole.angleText(0);
}

VyreDirection::Bearing VyreDirection::bearing() const {
    const auto& bounds = getQuadrantBounds(getAngleUnit());
    double value = normalizes_ ? getNormalizedValue() : getValue();
    // Snapping to the axes comes first because the tests below compare exactly: 89.999999999
    // degrees counts as 90.
    for (const double axis : bounds)
        if (std::abs(value - axis) < 5e-9) value = axis;  // equal to eight decimals
    // Just west of north, a remainder that would be shown as zero counts as north itself.
    // Otherwise the text would end in West after a zero angle.
    if (normalizes_ && value > bounds[4] - 1 && isRoundedToZero(bounds[4] - value)) value = 0;

    const bool isLong = bearingTextStyle_ == LongNames || bearingTextStyle_ == SpacedLongNames;
    const bool isSpaced = bearingTextStyle_ == SpacedLongNames || bearingTextStyle_ == SpacedShortNames;
    const CString gap = isSpaced ? u" " : u"";
    const auto name = [&](Cardinal cardinal) { return isLong ? longName(cardinal) : shortName(cardinal); };
    const auto quadrant = [&](Cardinal before, double angle, Cardinal after) {
        return Bearing{name(before) + gap, angleText(withoutRoundingError(angle, 8)), gap + name(after)};
    };

    if (!showsCardinalAngle_)
        for (int i = 0; i < 4; ++i)
            if (value == bounds[i]) return {name(clockwise[i]), {}, {}};
    // The negated test also catches NaN. Without normalizing, -10 or 400 degrees lies in no
    // quadrant and is shown as a bare angle.
    if (!(value >= bounds[0] && value <= bounds[4])) return {{}, angleText(value), {}};
    // Angles count from the nearer end of the north-south axis: in degrees, 135 gives S 45 E, 225
    // gives S 45 W and 300 gives N 60 W. On the axes, 180 gives S 0 E and 270 gives N 90 W.
    if (value <= bounds[1]) return quadrant(North, value, East);
    if (value <= bounds[2]) return quadrant(South, bounds[2] - value, East);
    if (value < bounds[3]) return quadrant(South, value - bounds[2], West);
    return quadrant(North, bounds[4] - value, West);
}

CString VyreDirection::toString() const {
    const int part = getAngleOutputPart();
    if (part == kDecimalSymbolOnly) return getDecimalSymbol();

    // A south azimuth is the value less half a turn: 200 degrees is shown as 20, and 90 as 270, or
    // as -90 without normalizing.
    Bearing text;
    if (directionStyle_ == kNorthAzimuth)
        text.angle = angleText(shownAngle(getValue()));
    else if (directionStyle_ == kSouthAzimuth)
        text.angle = angleText(shownAngle(withoutRoundingError(getValue() - getFullCircle() / 2, 12)));
    else
        text = bearing();
    switch (part) {
        case kWholeText:
            return getPrefix() + text.before + text.angle + text.after + getSuffix();
        case kLeftOfDecimalSymbol:
        case kDegreesOnly:
            return getPrefix() + text.before + text.angle;
        case kRightOfDecimalSymbol:
        case kSecondsOnly:
            return text.angle + text.after + getSuffix();
        default:
            return text.angle;
    }
}

// --- Parsing

int VyreDirection::parseText(const CString& text, double* value, int* unit, CString* message) const {
    const bool fromSouth = directionStyle_ == kSouthAzimuth;
    *unit = getAngleUnit();
    const auto& ownBounds = getQuadrantBounds(*unit);
    *value = fromSouth ? ownBounds[2] : 0;
    CString typed = CString(text).MakeUpper().Trim();
    if (typed.IsEmpty()) return Quarn::eInvalidInput;

    for (int i = 0; i < 4; ++i)
        if (typed == shortName(clockwise[i]) || typed == longName(clockwise[i])) {
            *value = ownBounds[i];
            return Quarn::eOk;
        }

    // After the letters, there may be a remark in parentheses, such as the unit.
    CString remark;
    const int open = typed.Find(u'('), close = typed.Find(u')', std::max(open, 0));
    // The remark would hide the trailing letters from `takeFromEnd`, so it is set aside here and
    // joined to the number again for the base parser.
    if (open >= 0 && close > open) {
        remark = typed.Mid(open, close - open + 1);
        typed.Delete(open, close - open + 1);
        typed.TrimRight();
    }

    // Typed letters override the style, so "N 30 E" counts from north even for a south azimuth.
    // Long names are tried first because a short name can be the beginning of a long one.
    bool startsSouth = fromSouth;
    if (takeFromFront(typed, longName(North)) || takeFromFront(typed, shortName(North)))
        startsSouth = false;
    else if (takeFromFront(typed, longName(South)) || takeFromFront(typed, shortName(South)))
        startsSouth = true;
    else if (typed.GetLength() > 1 && findNonNumeric(typed) == 0) {
        if (message) *message = vyreText(20725);  // "The text is no direction."
        return Quarn::eInvalidInput;
    }
    const bool endsEast = takeFromEnd(typed, longName(East)) || takeFromEnd(typed, shortName(East));
    const bool endsWest = !endsEast && (takeFromEnd(typed, longName(West)) || takeFromEnd(typed, shortName(West)));

    if (const int status = VyreStringAngular::parseText(typed.Trim() + remark, value, unit, message)) return status;
    // The turn is taken in the typed unit, which may differ from the object's own.
    const double fullTurn = getQuadrantBounds(*unit)[4], halfTurn = fullTurn / 2;
    // In degrees, S 30 E gives 180 - 30 = 150, S 30 W gives 210 and N 30 W gives 330. A south
    // azimuth typed without letters takes the same path as S 30 W, so 20 gives 200.
    if (startsSouth)
        *value = endsEast ? halfTurn - *value : halfTurn + *value;
    else if (endsWest)
        *value = fullTurn - *value;
    if (normalizes_) *value = normalizeAngle(*value, *unit);
    return Quarn::eOk;
}
