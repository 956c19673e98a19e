#include "expressions/ExpressionEvaluator.h"

#include <cstring>
#include <limits>
#include <typeinfo>

#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "expressions/ExpressionArithmetic.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionSteps.h"
#include "expressions/FloatingPointGuard.h"
#include "runtime/HostAbort.h"

using Evaluator = IVyreAttrExpressionEvaluator;
using Key = VyreAttributeTableKey;
using Opcode = ExpressionOpcode;

// The attribute with which DRVSTN converts a raw station to a derived station of an alignment. The evaluator can't
// convert stations. It passes this attribute with the raw station to the object for which the expression is evaluated,
// and the object replaces the value.
static constexpr std::uint32_t derivedStation = kGeneralDrvStnFcn;
static constexpr double noNumber = std::numeric_limits<double>::quiet_NaN();
// The number of values that a program can keep in an array on the stack. If it needs more, the array is on the heap.
// This number is small, because evaluations can be nested.
static constexpr std::size_t few = 64;

namespace {

// Where a program stopped: its last instruction, the error code or 0, and the index of the last word that was read.
struct Stop {
    std::uint32_t opcode = 0;
    std::uint32_t errorCode = Evaluator::kNoCode;
    std::uint32_t wordIndex = 0;
};

using Step = ExpressionSteps::Step;

void copyConstants(const ExpressionSteps& program, double* places) {
    for (const auto& constants : program.constants) {
        std::memcpy(places, &constants, sizeof constants);
        places += constants.size();
    }
}

// Runs a program without checking for errors. This is only possible if every error in the program results in infinity
// or NaN (`ExpressionSteps::isPlain`). Returns the step where the program stopped: its END, or the first step that
// resulted in infinity or NaN. `reader` reads the attributes, and returns NaN if an attribute has no number.
template <class Reader>
[[gnu::always_inline]] inline const Step* runWithoutChecks(const Step* const steps, double* const places,
                                                           Reader& reader) {
    for (const Step* step = steps;; ++step) {
        double value;
        switch (step->opcode) {
            case Opcode::END:
                return step;
            case Opcode::ATTRID:
                value = reader.readNumber(step->first);
                break;
            case Opcode::INT_ATTRID:
                value = reader.readWholeNumber(step->first);
                break;
            case Opcode::JZ:
                if (places[step->first] == 0) step = steps + step->second - 1;
                continue;
            case Opcode::JMP:
                step = steps + step->second - 1;
                continue;
            case Opcode::NOP:
                value = places[step->first];
                break;

            // The most frequent operations are calculated here, which is faster than calling `calculate`.
            case Opcode::ADD:
                value = places[step->first] + places[step->second];
                break;
            case Opcode::SUB:
                value = places[step->first] - places[step->second];
                break;
            case Opcode::MUL:
                value = places[step->first] * places[step->second];
                break;
            case Opcode::DIV:
                value = places[step->first] / places[step->second];
                break;
            case Opcode::SQRT:
                value = std::sqrt(places[step->first]);
                break;
            case Opcode::PWR:
                value = ExpressionArithmetic::power(places[step->first], places[step->second]);
                break;
            case Opcode::NEG:
                value = -places[step->first];
                break;
            case Opcode::LT:
                value = places[step->first] < places[step->second];
                break;
            case Opcode::GT:
                value = places[step->first] > places[step->second];
                break;
            case Opcode::LTE:
                value = places[step->first] <= places[step->second];
                break;
            case Opcode::GTE:
                value = places[step->first] >= places[step->second];
                break;
            default:
                value = ExpressionArithmetic::calculate(step->opcode, places[step->first], places[step->second]);
        }
        if (!std::isfinite(value)) [[unlikely]]
            return step;
        places[step->result] = value;
    }
}

// Return NaN if the attribute doesn't hold a number.
double numberOfExpression(const VyreAttribute& attribute) {
    double value = noNumber;
    if (attribute.kind() == VyreAttribute::kEXPRESSION)
        if (const auto* const expression = attribute.value<VyreAttribute::Expr*>()) expression->getResult(value);
    return value;
}
double numberOf(const VyreAttribute& attribute) {
    return attribute.kind() == VyreAttribute::kDOUBLE ? attribute.value<double>() : numberOfExpression(attribute);
}
double wholeNumberOf(const VyreAttribute& attribute) {
    switch (attribute.kind()) {
        case VyreAttribute::kINT:
        case VyreAttribute::kENUM:
        case VyreAttribute::kBOOL:
        case VyreAttribute::kATOM:
            return attribute.value<std::int32_t>();
        case VyreAttribute::kINT64:
            return static_cast<double>(attribute.value<std::int64_t>());
        default:
            return noNumber;
    }
}

// Reads the attributes that a program uses directly from a VyreAttributeBucket, without copying them.
struct BucketReader {
    double readNumber(std::uint32_t id) const {
        const VyreAttribute* const found = bucket.find(id);
        return found ? numberOf(*found) : noNumber;
    }
    double readWholeNumber(std::uint32_t id) const {
        const VyreAttribute* const found = bucket.find(id);
        return found ? wholeNumberOf(*found) : noNumber;
    }

    const VyreAttributeBucket& bucket;
};

// Runs any program with any source of attributes, and finds out why the program fails.
//
// Checking the floating-point flags takes longer than running most formulas. So the program first runs without checks
// until a step results in infinity or NaN, as almost every error does. Such a value can also come from an attribute,
// which isn't an error. So the program then continues from this step, and the flags are checked for each operation.
class Machine {
public:
    Machine(const ExpressionSteps& program, double* places, const IVyreAttributeBin* bin, const Key& key)
        : program_(program), places_(places), bin_(bin), key_(key) {
        copyConstants(program, places);
    }

    bool run(double& result, Stop& stop) {
        const Step* last = program_.steps.data();
        if (program_.isPlain && FloatingPointGuard::isUsual()) last = runWithoutChecks(last, places_, *this);
        if (last->opcode != Opcode::END && !error_) last = runWithChecks(last);
        if (last->opcode == Opcode::END) {
            result = places_[last->first];
            if (!std::isnan(result)) return true;
        }
        stop = {static_cast<std::uint32_t>(last->opcode), error_, program_.lastWords[last - program_.steps.data()]};
        return false;
    }

    // Read an attribute. If this fails, set `error_`.
    double readNumber(std::uint32_t id) {
        if (!bin_) return 0;
        VyreAttribute attribute(id);
        if (!bin_->getAttribute(attribute, key_)) return fail(Evaluator::kNoValue);
        const double value = numberOf(attribute);
        if (!std::isnan(value) || attribute.kind() == VyreAttribute::kDOUBLE) return value;
        VyreAttribute::Expr::Error error;
        if (const auto* const expression = VyreAttribute::Expr::of(attribute)) expression->getError(error);
        return fail(error.code ? error.code : Evaluator::kNoValue);
    }
    double readWholeNumber(std::uint32_t id) {
        if (!bin_) return 0;
        VyreAttribute attribute(id);
        const double value = bin_->getAttribute(attribute, key_) ? wholeNumberOf(attribute) : noNumber;
        return std::isnan(value) ? fail(Evaluator::kNoValue) : value;
    }

private:
    [[gnu::noinline]] const Step* runWithChecks(const Step* step) {
        const FloatingPointGuard guard(FloatingPointGuard::WithoutFaults);
        for (const Step* const steps = program_.steps.data();; ++step) {
            double& result = places_[step->result];
            switch (step->opcode) {
                case Opcode::ATTRID:
                    result = readNumber(step->first);
                    break;
                case Opcode::INT_ATTRID:
                    result = readWholeNumber(step->first);
                    break;
                case Opcode::DRVSTN:
                    result = readDerivedStation(places_[step->first]);
                    break;
                case Opcode::JZ:
                    if (ExpressionArithmetic::isZero(places_[step->first])) step = steps + step->second - 1;
                    break;
                case Opcode::JMP:
                    step = steps + step->second - 1;
                    break;
                case Opcode::NOP:
                    result = places_[step->first];
                    break;
                case Opcode::HLT:
                    error_ = Evaluator::kInvalidOperation;
                    [[fallthrough]];
                case Opcode::END:
                case Opcode::SEQ:
                case Opcode::ARRREF:
                    return step;
                default:
                    result = calculate(step->opcode, places_[step->first], places_[step->second]);
            }
            if (error_) return step;
        }
    }

    [[gnu::noinline]] double calculate(Opcode opcode, double first, double second) {
        double value = ExpressionArithmetic::calculate(opcode, first, second);
        if (std::isfinite(value) && !ExpressionArithmetic::hidesFaults(opcode)) return value;

        FloatingPointGuard::clear();
        value = ExpressionArithmetic::calculate(opcode, first, second);
        if (const int raised = FloatingPointGuard::raised())
            error_ = raised & FE_DIVBYZERO  ? Evaluator::kDivisionByZero
                     : raised & FE_OVERFLOW ? Evaluator::kOverflow
                                            : Evaluator::kInvalidOperation;
        return value;
    }
    double fail(std::uint32_t error) {
        error_ = error;
        return noNumber;
    }
    [[gnu::noinline]] double readDerivedStation(double station) {
        if (!bin_) return fail(Evaluator::kNoValue);
        VyreAttribute attribute(derivedStation);
        attribute.setValue<double>(station);
        if (!bin_->getAttribute(attribute, key_)) return fail(Evaluator::kNoValue);
        const double value = numberOf(attribute);
        if (!std::isnan(value) || attribute.kind() == VyreAttribute::kDOUBLE) return value;
        return attribute.kind() == VyreAttribute::kEXPRESSION ? VyreAttribute::Expr::noValue
                                                              : fail(Evaluator::kNoValue);
    }

    const ExpressionSteps& program_;
    double* const places_;
    const IVyreAttributeBin* const bin_;
    const Key& key_;
    std::uint32_t error_ = Evaluator::kNoCode;
};

bool run(const ExpressionSteps& program, const IVyreAttributeBin* bin, const Key& key, double& result, Stop& stop) try {
    double places[few];
    if (program.placeCount <= few) return Machine(program, places, bin, key).run(result, stop);
    const auto many = std::make_unique<double[]>(program.placeCount);
    return Machine(program, many.get(), bin, key).run(result, stop);
} catch (const HostAborted&) {
    throw;
} catch (...) {
    // If reading an attribute throws an exception, the evaluation fails without an error code.
    return false;
}

class EvaluatorOfBin final : public Evaluator {
public:
    EvaluatorOfBin(const IVyreAttributeBin* bin, const Key& key) : bin_(bin), key_(key) {}

    bool evaluate(const std::vector<std::uint32_t>& program, const std::uint64_t& maxDepth, double& result) override {
        stop_ = {};
        const ExpressionSteps steps(program, maxDepth);
        return steps && run(steps, bin_, key_, result, stop_);
    }
    bool getErrorPosition(std::uint32_t& opcode, std::uint32_t& errorCode, std::uint32_t& wordIndex) const override {
        opcode = stop_.opcode;
        errorCode = stop_.errorCode;
        wordIndex = stop_.wordIndex;
        return true;
    }

private:
    const IVyreAttributeBin* const bin_;
    const Key key_;
    Stop stop_;
};

}  // namespace

std::unique_ptr<Evaluator> Evaluator::create(const IVyreAttributeBin* bin, const Key& key) {
    return std::make_unique<EvaluatorOfBin>(bin, key);
}

// Compiles the text that was read from the drawing. All copies of the expression share the new program. If the text
// uses an attribute that doesn't exist yet, compiling fails, and the next evaluation tries again.
bool VyreAttributeExpr::compileAsRead() const {
    VyreAttributeExpr formula(steps_->textToCompile);
    if (!formula.isValidSource()) return false;
    *steps_ = std::move(*formula.steps_);
    return true;
}

bool VyreAttributeExpr::evaluate(IVyreAttributeBin* bin, const Key& key) {
    if (!steps_ || !bin) return false;
    error_ = {};
    if (!steps_->textToCompile.IsEmpty() && !compileAsRead()) {
        value_ = noValue;
        return false;
    }
    if (!steps_->isConstant) return run(*bin, key);
    value_ = steps_->constants.front().front();
    return true;
}

// Runs the program in the fastest way. This is possible if `isPlain` is set, the attributes are in a
// VyreAttributeBucket, and no error occurs. In all other cases, `runWithAnyBin` runs the program.
[[gnu::noinline]] bool VyreAttributeExpr::run(const IVyreAttributeBin& bin, const Key& key) {
    const ExpressionSteps& program = *steps_;
    // A class that is derived from VyreAttributeBucket may read attributes in another way, so only the exact type is
    // accepted.
    const bool isUsual = program.isPlain && program.placeCount <= few && &typeid(bin) == &typeid(VyreAttributeBucket) &&
                         !key.isTableKey() && FloatingPointGuard::isUsual();
    if (!isUsual) return runWithAnyBin(bin, key);
    double places[few];
    copyConstants(program, places);
    const BucketReader reader{static_cast<const VyreAttributeBucket&>(bin)};
    const Step* const last = runWithoutChecks(program.steps.data(), places, reader);
    if (last->opcode != Opcode::END) return runWithAnyBin(bin, key);
    value_ = places[last->first];
    return true;
}

[[gnu::noinline]] bool VyreAttributeExpr::runWithAnyBin(const IVyreAttributeBin& bin, const Key& key) {
    Stop stop;
    if (*steps_ && ::run(*steps_, &bin, key, value_, stop)) return true;
    value_ = noValue;
    error_ = {stop.errorCode, getOperationAtom(stop.opcode), stop.wordIndex};
    return false;
}
