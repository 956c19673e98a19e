#include "expressions/ExpressionEvaluator.h"

#include "attributes/GeneralAttributes.h"
#include "attributes/IVyreAttributeBin.h"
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
// To ask for the floating-point flags after each operation would take longer than most operations. So all is simply
// done, and only when the flags tell in the end that something went wrong, it's done again to find out what.
class Machine {
public:
    Machine(const ExpressionSteps& program, double* places, const IVyreAttributeBin* bin, const Key& key)
        : program_(program), places_(places), bin_(bin), key_(key) {
        for (std::size_t i = 0; i < program.constants.size(); ++i) places[i] = program.constants[i];
    }

    bool run(double& result, Stop& stop) {
        const Step* last = runQuickly();
        if (FloatingPointGuard::raised()) [[unlikely]]
            last = findFault(last);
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
            double& result = places[step->result];
            switch (step->opcode) {
                case Opcode::ATTRID:
                    result = readNumber(step->first);
                    if (error_) [[unlikely]]
                        return step;
                    continue;
                case Opcode::INT_ATTRID:
                    result = readWholeNumber(step->first);
                    if (error_) return step;
                    continue;
                case Opcode::DRVSTN:
                    result = readDerivedStation(places[step->first]);
                    if (error_) return step;
                    continue;
                case Opcode::JZ:
                    if (ExpressionArithmetic::isZero(places[step->first])) step = steps + step->second - 1;
                    continue;
                case Opcode::JMP:
                    step = steps + step->second - 1;
                    continue;
                case Opcode::NOP:
                    result = places[step->first];
                    continue;
                case Opcode::HLT:
                    error_ = Evaluator::kInvalidOperation;
                    [[fallthrough]];
                case Opcode::END:
                case Opcode::SEQ:
                case Opcode::ARRREF:
                    return step;

                // The most frequent ones.
                case Opcode::ADD:
                    result = places[step->first] + places[step->second];
                    continue;
                case Opcode::SUB:
                    result = places[step->first] - places[step->second];
                    continue;
                case Opcode::MUL:
                    result = places[step->first] * places[step->second];
                    continue;
                case Opcode::DIV:
                    result = places[step->first] / places[step->second];
                    continue;
                default:
                    result = ExpressionArithmetic::calculate(step->opcode, places[step->first], places[step->second]);
            }
        }
    }

    // The same way again, with the attributes that were read. A fault may also have come from a bin.
    [[gnu::noinline]] const Step* findFault(const Step* last) {
        const std::uint32_t error = std::exchange(error_, Evaluator::kNoCode);
        const Step* const steps = program_.steps.data();
        for (const Step* step = steps;; ++step) {
            if (step == last) {
                error_ = error;
                return step;
            }
            const double first = isRead(*step) ? 0 : places_[step->first];
            if (step->opcode == Opcode::JMP || (step->opcode == Opcode::JZ && ExpressionArithmetic::isZero(first)))
                step = steps + step->second - 1;
            else if (step->opcode == Opcode::NOP)
                places_[step->result] = first;
            else if (step->opcode == Opcode::DRVSTN)
                places_[step->result] = readDerivedStation(first);
            else if (!isRead(*step) && step->opcode != Opcode::JZ)
                places_[step->result] = calculate(step->opcode, first, places_[step->second]);
            if (error_) return step;
        }
    }
    static bool isRead(const Step& step) { return step.opcode == Opcode::ATTRID || step.opcode == Opcode::INT_ATTRID; }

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

    const FloatingPointGuard guard_;
    const ExpressionSteps& program_;
    double* const places_;
    const IVyreAttributeBin* const bin_;
    const Key& key_;
    std::uint32_t error_ = Evaluator::kNoCode;
};

bool run(const ExpressionSteps& program, const IVyreAttributeBin* bin, const Key& key, double& result, Stop& stop) try {
    // Enough for what people write. Expressions may read each other, so each run takes little of the machine's stack.
    double few[64];
    std::unique_ptr<double[]> many;
    if (program.placeCount > std::size(few)) many = std::make_unique<double[]>(program.placeCount);
    return Machine(program, many ? many.get() : few, bin, key).run(result, stop);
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
