/*
 * Converts numbers between units by means of one table, which holds the dimension, SI factor,
 * label and INSUNITS code of each unit. An index built at compile time leads from a unit number to
 * its row. `factorTo` and `convertTo` share `convert`, which checks both units before it
 * calculates and leaves the number alone on failure. Powers apply to dimension and factor alike,
 * so an area can be given as feet with power 2 or as a unit of its own.
 */
#include "units/KivUnit.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// Exponents of the basic quantities that a unit is made of: an area has length 2.
struct Dimension {
    std::int8_t length = 0;
    std::int8_t time = 0;
    std::int8_t angle = 0;
    std::int8_t pressure = 0;

    friend constexpr bool operator==(const Dimension&, const Dimension&) = default;
    // Raising a unit to a power multiplies its exponents: length 1 and time -1 squared are 2 and
    // -2. Feet with power 2 thus have the same dimension as acres with power 1.
    constexpr Dimension operator*(int power) const {
        const auto raised = [power](std::int8_t exponent) { return static_cast<std::int8_t>(exponent * power); };
        return {raised(length), raised(time), raised(angle), raised(pressure)};
    }
};

constexpr Dimension length{.length = 1}, area = length * 2, volume = length * 3;
constexpr Dimension duration{.time = 1}, velocity{.length = 1, .time = -1}, acceleration{.length = 1, .time = -2};
constexpr Dimension flow{.length = 3, .time = -1}, angle{.angle = 1}, pressure{.pressure = 1};

constexpr long double foot = 0.3048L, surveyFoot = 1200.0L / 3937, mile = 5280 * foot, surveyMile = 5280 * surveyFoot;
constexpr long double pi = 3.141592653589793238462643L;

// Numbers must differ, since a repeated one would replace the earlier row in the index. Texts may
// repeat: "ft" labels both kinds of foot, so it can't identify a row.
struct Row {
    std::uint16_t number;
    Dimension dimension;
    long double factor;  // converts to the SI unit
    const char16_t* text;
    int insunits = 0;  // code of the length in INSUNITS, or 0
};

// Products such as `(foot * foot)` are grouped as `raised` computes them, so that equal factors
// cancel exactly. The year is 365.2425 days of 86400 seconds. Survey units have no INSUNITS code.
constexpr Row rows[] = {
    {2, length, 1, u"m", 6},
    {20, length, 1000, u"km", 7},
    {23, length, 0.1L, u"dm", 14},
    {24, length, 0.01L, u"cm", 5},
    {25, length, 0.001L, u"mm", 4},
    {30, length, foot, u"ft", 2},
    {31, length, foot / 12, u"in", 1},
    {33, length, 3 * foot, u"yd", 10},
    {44, length, mile, u"mi", 3},
    {54, length, surveyFoot, u"ft"},
    {334, length, surveyFoot / 12, u"in"},
    {335, length, 3 * surveyFoot, u"yd"},
    {337, length, surveyMile, u"mi"},

    {55, area, 1, u"sq.m"},
    {61, area, 10000, u"hectares"},
    {75, area, 1000000, u"sq.km"},
    {56, area, foot* foot, u"sq.ft"},
    {93, area, 9 * (foot * foot), u"sq.yd"},
    {57, area, 43560 * (foot * foot), u"acres"},
    {340, area, mile* mile, u"sq.mi"},
    {92, area, surveyFoot* surveyFoot, u"sq.ft"},
    {338, area, 9 * (surveyFoot * surveyFoot), u"sq.yd"},
    {339, area, 43560 * (surveyFoot * surveyFoot), u"acres"},
    {83, area, surveyMile* surveyMile, u"sq.mi"},

    {96, volume, 1, u"cu.m"},
    {130, volume, foot* foot* foot, u"cu.ft"},
    {153, volume, 27 * (foot * foot * foot), u"cu.yd"},
    {152, volume, surveyFoot* surveyFoot* surveyFoot, u"cu.ft"},
    {341, volume, 27 * (surveyFoot * surveyFoot * surveyFoot), u"cu.yd"},

    {8, angle, 1, u"r"},
    {179, angle, pi / 180, u"d"},
    {181, angle, pi / 200, u"g"},

    {3, duration, 1, u"sec"},
    {167, duration, 60, u"min"},
    {168, duration, 3600, u"hr"},
    {169, duration, 86400, u"day"},
    {173, duration, 31556952, u"yr"},

    {265, velocity, 1, u"m/s"},
    {324, velocity, 1 / 3.6L, u"km/h"},
    {285, velocity, foot, u"ft/s"},
    {330, velocity, mile / 3600, u"mph"},
    {289, velocity, surveyFoot, u"ft/s"},
    {343, velocity, surveyMile / 3600, u"mph"},

    {293, acceleration, 1, u"m/s2"},
    {292, acceleration, foot, u"ft/s2"},
    {294, acceleration, surveyFoot, u"ft/s2"},

    {268, flow, 1, u"cms"},
    {286, flow, foot* foot* foot, u"cfs"},
    {290, flow, surveyFoot* surveyFoot* surveyFoot, u"cfs"},

    {13, pressure, 1, u"Pa"},
    {240, pressure, 1000, u"kPa"},
    {241, pressure, 1000000, u"MPa"},
    {261, pressure, 100000, u"bar"},
    {242, pressure, 6894.757293168362L, u"psi"},
};

// For each unit number, the index of its row plus 1, or 0 if there is no such unit.
constexpr auto rowOfNumber = [] {
    std::array<std::uint8_t, std::ranges::max(rows, {}, &Row::number).number + 1> index{};
    // An entry is one byte, so the table can have at most 255 rows.
    for (std::uint8_t i = 0; i < std::size(rows); ++i) index[rows[i].number] = i + 1;
    return index;
}();

const Row* findRow(const KivUnit& unit) {
    const std::uint8_t index = unit.number() < rowOfNumber.size() ? rowOfNumber[unit.number()] : 0;
    return index ? &rows[index - 1] : nullptr;
}

// Only for powers 1 to 3, which `convert` checks first. Other values would be cubed.
long double raised(long double factor, int power) {
    return power == 1 ? factor : power == 2 ? factor * factor : factor * factor * factor;
}

// Calculates in extended precision until the end, so that 43560 square feet are exactly one acre.
KivUnitStatus convert(double& number, const KivUnit& source, const KivUnit& target) {
    // Comes before the lookups, so equal units succeed even if their number is unknown or their
    // power is out of range.
    if (source.number() == target.number() && source.power() == target.power()) return kKivUnitDone;
    const Row* const from = findRow(source);
    const Row* const to = findRow(target);
    if (!from) return kKivUnitUnknownSource;
    if (!to) return kKivUnitUnknownTarget;
    for (int power : {source.power(), target.power()})
        if (power < 1 || power > 3) return kKivUnitBadPower;
    if (!(from->dimension * source.power() == to->dimension * target.power())) return kKivUnitOtherKind;

    // From cm to m, both with power 2, 20000 becomes 20000 × 0.0001 / 1 = 2.
    const auto converted =
        static_cast<double>(number * raised(from->factor, source.power()) / raised(to->factor, target.power()));
    // An infinite input stays infinite without an error. Only a finite number that outgrows a
    // double is refused.
    if (std::isinf(converted) && !std::isinf(number)) return kKivUnitOverflow;
    number = converted;
    return kKivUnitDone;
}

}  // namespace

int kivInsertionUnits(std::uint32_t length) {
    const Row* const row = findRow(KivUnit(length));
    return row ? row->insunits : 0;
}

std::optional<std::uint32_t> kivLengthOfInsertion(int insunits) {
    constexpr int feet = 2, surveyFeet = 21;  // treat survey feet as feet
    if (insunits == surveyFeet) insunits = feet;
    const Row* const row = std::ranges::find(rows, insunits, &Row::insunits);
    // Code 0 would match the first row without a code, the survey foot, so it is ruled out here.
    return insunits && row != std::end(rows) ? std::optional<std::uint32_t>(row->number) : std::nullopt;
}

KivUnitStatus KivUnit::factorTo(const KivUnit& target, double& factor) const {
    // The converted 1 is the factor, 1000 for km to m. `factor` is written only on success.
    double one = 1;
    const KivUnitStatus status = convert(one, *this, target);
    if (status == kKivUnitDone) factor = one;
    return status;
}

// The power isn't considered: metres with power 2 also give "m".
const char16_t* KivUnit::displayText() const {
    const Row* const row = findRow(*this);
    return row ? row->text : u"";
}

KivUnitStatus KivQuantity::convertTo(const KivUnit& target) {
    const KivUnitStatus status = convert(number_, unit_, target);
    // `convert` has already replaced the number, so the unit must follow. On failure both keep
    // their old values and still belong together.
    if (status == kKivUnitDone) unit_ = target;
    return status;
}
