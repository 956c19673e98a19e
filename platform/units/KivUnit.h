#pragma once

#include <cstdint>
#include <optional>

// The unit engine: converts numbers between units of the same quantity.
//
// A unit is a number from the engine's own table and a power: 1 for a length, 2 for its square, 3 for its cube. Square
// feet are therefore either the foot with power 2 or the square foot with power 1, and both can be converted to acres.
// "Survey" units are based on the US survey foot, 1200/3937 m.

// The result of a conversion. Callers show it to the user.
enum KivUnitStatus : int {
    kKivUnitDone = 0,
    kKivUnitOtherKind = 1,  // the units measure different quantities
    kKivUnitUnknownSource = 2,
    kKivUnitUnknownTarget = 3,
    kKivUnitOverflow = 4,  // a finite number became infinite
    kKivUnitBadPower = 5   // not 1 to 3
};

// Convert between the engine's number for a length and INSUNITS, the host's code for the unit of a drawing. Return 0 or
// no value if there is no such unit.
int kivInsertionUnits(std::uint32_t length);
std::optional<std::uint32_t> kivLengthOfInsertion(int insunits);

class KivUnit {
public:
    // Accepts any number. An unknown unit is only reported when it is converted.
    constexpr explicit KivUnit(std::uint32_t number, int power = 1) : number_(number), power_(power) {}

    constexpr std::uint32_t number() const { return number_; }
    constexpr int power() const { return power_; }

    // Gets the factor that converts a number from this unit to the target unit. It is written only on success.
    KivUnitStatus factorTo(const KivUnit& target, double& factor) const;

    // Returns a string such as "sq.ft". It is empty for an unknown unit.
    const char16_t* displayText() const;

private:
    std::uint32_t number_;
    int power_;
};

// A number with its unit. `power` is an additional power of the unit.
class KivQuantity {
public:
    constexpr KivQuantity(double number, const KivUnit& unit, int power = 1)
        : number_(number), unit_(unit.number(), unit.power() * power) {}

    constexpr double number() const { return number_; }

    // Leaves the quantity unchanged on failure. NaN and infinity stay as they are.
    KivUnitStatus convertTo(const KivUnit& target);

private:
    double number_;
    KivUnit unit_;
};
