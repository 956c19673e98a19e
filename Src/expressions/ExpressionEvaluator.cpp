#include "expressions/ExpressionEvaluator.h"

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

// Asked for by DRVSTN: the bin gets a raw station and answers what alignments make of it.
static constexpr std::uint32_t derivedStation = kGeneralDrvStnFcn;
static constexpr double noValue = -1e20;

namespace {

// Where a program stopped: its last instruction, the error code if there is one, and the last word that was read.
struct Stop {
    std::uint32_t opcode = 0;
    std::uint32_t errorCode = Evaluator::kNoCode;
    std::uint32_t wordIndex = 0;
};

// Runs the steps of one program.
//
// To ask for the floating-point flags takes longer than most formulas. But nearly everything that goes wrong shows in a
// value that is an infinity or no number. So all is simply done until one turns up, be it from an attribute; from there
// on the flags tell for each operation whether it was a fault.
class Machine {
public:
    Machine(const ExpressionSteps& program, double* places, const IVyreAttributeBin* bin, const Key& key)
        : program_(program), places_(places), bin_(bin), bucket_(plainBucket(bin, key)), key_(key) {
        const double* constant = program.constants.data();
        for (double* const end = places + program.constants.size(); places != end;) {
            *places++ = *constant++;
            asm("" : "+r"(places));  // there are too few for a call of memcpy
        }
    }

    bool run(double& result, Stop& stop) {
        const Step* const last = runQuickly();
        if (last->opcode == Opcode::END) [[likely]] {
            result = places_[last->first];
            if (!std::isnan(result)) [[likely]]
                return true;
        }
        stop = {static_cast<std::uint32_t>(last->opcode), error_, program_.lastWords[last - program_.steps.data()]};
        return false;
    }

private:
    using Step = ExpressionSteps::Step;

    // Both answer the last step.
    const Step* runQuickly() {
        const Step* const steps = program_.steps.data();
        double* const places = places_;
        for (const Step* step = steps;; ++step) {
            double value;
            switch (step->opcode) {
                case Opcode::ATTRID:
                    value = readNumber(step->first);
                    if (error_) [[unlikely]]
                        return step;
                    places[step->result] = value;
                    if (!std::isfinite(value)) [[unlikely]]
                        return runCarefully(step + 1);
                    continue;
                case Opcode::INT_ATTRID:
                    places[step->result] = readWholeNumber(step->first);
                    if (error_) return step;
                    continue;
                case Opcode::JZ:
                    if (places[step->first] == 0) step = steps + step->second - 1;
                    continue;
                case Opcode::JMP:
                    step = steps + step->second - 1;
                    continue;
                case Opcode::NOP:
                    places[step->result] = places[step->first];
                    continue;
                case Opcode::END:
                    return step;

                // The most frequent ones.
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
                    places[step->result] = -places[step->first];
                    continue;
                case Opcode::LT:
                    places[step->result] = places[step->first] < places[step->second];
                    continue;
                case Opcode::GT:
                    places[step->result] = places[step->first] > places[step->second];
                    continue;
                case Opcode::LTE:
                    places[step->result] = places[step->first] <= places[step->second];
                    continue;
                case Opcode::GTE:
                    places[step->result] = places[step->first] >= places[step->second];
                    continue;

                case Opcode::DRVSTN:
                case Opcode::HLT:
                case Opcode::SEQ:
                case Opcode::ARRREF:
                    return runCarefully(step);
                // These may fail and still leave a finite number.
                case Opcode::FLR:
                case Opcode::CEIL:
                case Opcode::ROUND:
                case Opcode::TRUNC:
                case Opcode::ROUNDUP:
                case Opcode::ROUNDDOWN:
                case Opcode::SECH:
                case Opcode::CSCH:
                    return runCarefully(step);
                default:
                    value = ExpressionArithmetic::calculate(step->opcode, places[step->first], places[step->second]);
            }
            if (!std::isfinite(value)) [[unlikely]]
                return runCarefully(step);
            places[step->result] = value;
        }
    }

    [[gnu::noinline]] const Step* runCarefully(const Step* step) {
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

    // These set `error_` when they fail.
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
        return 0;
    }
    double readNumber(std::uint32_t id) {
        if (!bucket_) return readNumberOfBin(id);
        const VyreAttribute* const found = bucket_->find(id);
        if (found && found->kind() == VyreAttribute::kDOUBLE) [[likely]]
            return found->value<double>();
        return found ? readExpression(*found) : fail(Evaluator::kNoValue);
    }
    [[gnu::noinline]] double readNumberOfBin(std::uint32_t id) {
        if (!bin_) return 0;
        VyreAttribute attribute(id);
        const bool found = bin_->getAttribute(attribute, key_);
        if (found && attribute.kind() == VyreAttribute::kDOUBLE) [[likely]]
            return attribute.value<double>();
        return found ? readExpression(attribute) : fail(Evaluator::kNoValue);
    }
    [[gnu::noinline]] double readExpression(const VyreAttribute& attribute) {
        const auto* const expression = expressionOf(attribute);
        double value = 0;
        if (!expression) return fail(Evaluator::kNoValue);
        if (expression->getValue(value)) return value;
        VyreAttribute::Expr::Error error;
        expression->getError(error);
        return fail(error.code ? error.code : Evaluator::kNoValue);
    }
    [[gnu::noinline]] double readWholeNumber(std::uint32_t id) {
        if (!bin_) return 0;
        VyreAttribute attribute(id);
        if (!bin_->getAttribute(attribute, key_)) return fail(Evaluator::kNoValue);
        switch (attribute.kind()) {
            case VyreAttribute::kINT:
            case VyreAttribute::kENUM:
            case VyreAttribute::kBOOL:
            case VyreAttribute::kATOM:
                return attribute.value<std::int32_t>();
            case VyreAttribute::kINT64:
                return static_cast<double>(attribute.value<std::int64_t>());
            default:
                return fail(Evaluator::kNoValue);
        }
    }
    [[gnu::noinline]] double readDerivedStation(double station) {
        if (!bin_) return fail(Evaluator::kNoValue);
        VyreAttribute attribute(derivedStation);
        attribute.setValue<double>(station);
        if (!bin_->getAttribute(attribute, key_)) return fail(Evaluator::kNoValue);
        if (attribute.kind() == VyreAttribute::kDOUBLE) return attribute.value<double>();
        if (attribute.kind() != VyreAttribute::kEXPRESSION) return fail(Evaluator::kNoValue);
        const auto* const expression = expressionOf(attribute);
        return expression && expression->getValue(station) ? station : noValue;
    }
    static const VyreAttribute::Expr* expressionOf(const VyreAttribute& attribute) {
        return attribute.kind() == VyreAttribute::kEXPRESSION ? attribute.value<VyreAttribute::Expr*>() : nullptr;
    }

    // Its attributes can be read where they lie. Bins of derived classes may have their own way of reading.
    static const VyreAttributeBucket* plainBucket(const IVyreAttributeBin* bin, const Key& key) {
        return bin && &typeid(*bin) == &typeid(VyreAttributeBucket) && !key.isTableKey()
                   ? static_cast<const VyreAttributeBucket*>(bin)
                   : nullptr;
    }

    const ExpressionSteps& program_;
    double* const places_;
    const IVyreAttributeBin* const bin_;
    const VyreAttributeBucket* const bucket_;
    const Key& key_;
    std::uint32_t error_ = Evaluator::kNoCode;
};

bool run(const ExpressionSteps& program, const IVyreAttributeBin* bin, const Key& key, double& result, Stop& stop) try {
    // What folds to one value has nothing that could fail.
    if (program.steps.front().opcode == Opcode::END && !std::isnan(program.constants.front())) {
        result = program.constants.front();
        return true;
    }
    // Enough for what people write. Expressions may read each other, so each run takes little of the machine's stack.
    double few[64];
    std::unique_ptr<double[]> many;
    if (program.placeCount > std::size(few)) many = std::make_unique<double[]>(program.placeCount);
    Machine machine(program, many ? many.get() : few, bin, key);
    if (FloatingPointGuard::isUsual()) [[likely]]
        return machine.run(result, stop);
    const FloatingPointGuard guard;
    return machine.run(result, stop);
} catch (const HostAborted&) {
    throw;
} catch (...) {
    // Whatever went wrong in the bin isn't the caller's business.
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

bool VyreAttributeExpr::evaluate(IVyreAttributeBin* bin, const Key& key) {
    if (code_.size() < 2 || !bin) return false;
    error_ = {};
    Stop stop;
    if (*steps_ && run(*steps_, bin, key, value_, stop)) return true;
    value_ = noValue;
    error_ = {stop.errorCode, getOperationAtom(stop.opcode), stop.wordIndex};
    return false;
}
