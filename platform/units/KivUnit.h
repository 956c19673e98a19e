#pragma once

#include <cstdint>
#include <optional>

// The unit engine: converts numbers between units that measure the same thing.
//
// A unit is a number of the engine's own table and a power: 1 for a length, 2 for its square, 3 for its cube. So square
// feet are either the foot with power 2 or the square foot with power 1, and both convert into acres. "Survey" units
// rest on the US survey foot, 1200/3937 m.

// What a conversion answers; callers show these to the user.
enum KivUnitStatus : int {
    kKivUnitDone = 0,
    kKivUnitOtherKind = 1,  // the two units measure different things
    kKivUnitUnknownSource = 2,
    kKivUnitUnknownTarget = 3,
    kKivUnitOverflow = 4,  // a finite number became infinite
    kKivUnitBadPower = 5   // outside 1 to 3
};

// INSUNITS, by which the host names the unit of a drawing, for the units of length that it has; 0 for none.
int kivInsertionUnits(std::uint32_t length);
std::optional<std::uint32_t> kivLengthOfInsertion(int insunits);

class KivUnit {
public:
    // Takes any number; an unknown one shows when it is converted.
    constexpr explicit KivUnit(std::uint32_t number, int power = 1) : number_(number), power_(power) {}

    constexpr std::uint32_t number() const { return number_; }
    constexpr int power() const { return power_; }

    // What a number in this unit must be multiplied by to be one in the target unit. A failure leaves `factor` alone.
    KivUnitStatus factorTo(const KivUnit& target, double& factor) const;

    // "sq.ft"; empty for an unknown unit.
    const char16_t* displayText() const;

private:
    std::uint32_t number_;
    int power_;
};

// A number of units: `number` × `unit` to the power `power`.
class KivQuantity {
public:
    constexpr KivQuantity(double number, const KivUnit& unit, int power = 1)
        : number_(number), unit_(unit.number(), unit.power() * power) {}

    constexpr double number() const { return number_; }

    // A failure leaves the quantity as it was. NaN and infinities stay what they are.
    KivUnitStatus convertTo(const KivUnit& target);

private:
    double number_;
    KivUnit unit_;
};
