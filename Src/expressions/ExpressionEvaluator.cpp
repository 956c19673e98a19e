#include "expressions/ExpressionEvaluator.h"

#include "attributes/GeneralAttributes.h"
#include "attributes/IVyreAttributeBin.h"
#include "expressions/ExpressionArithmetic.h"
#include "expressions/ExpressionAttribute.h"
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

// Runs one sound program.
//
// To look at the floating-point flags takes longer than most operations. But nearly everything that goes wrong shows in
// the result, which is an infinity or no number. So an operation is simply done, and only such a result makes it be
// done again, with the flags telling whether it was a fault or came from the values.
class Machine {
public:
    Machine(const IVyreAttributeBin* bin, const Key& key) : bin_(bin), key_(key) {}

    // The topmost value is in `top`, the one below it at `below`.
    bool run(const std::uint32_t* program, double* below, double& result, Stop& stop) {
        const std::uint32_t* next = program;
        const auto stopAt = [&](Opcode opcode) {
            stop = {static_cast<std::uint32_t>(opcode), error_, static_cast<std::uint32_t>(next - program - 1)};
            return false;
        };
        double top = 0;
        for (;;) {
            const auto opcode = static_cast<Opcode>(*next++);
            double value = 0;
            switch (opcode) {
                case Opcode::CONSTANT:
                    *++below = top;
                    top = std::bit_cast<double>(next[0] | std::uint64_t{next[1]} << 32);
                    next += 2;
                    // Mostly an attribute follows, as in `Width * 2`.
                    if (static_cast<Opcode>(*next) != Opcode::ATTRID) continue;
                    ++next;
                    [[fallthrough]];
                case Opcode::ATTRID:
                    *++below = top;
                    top = readNumber(*next++);
                    if (error_) [[unlikely]]
                        return stopAt(Opcode::ATTRID);
                    continue;
                case Opcode::INT_ATTRID:
                    *++below = top;
                    top = readWholeNumber(*next++);
                    if (error_) return stopAt(opcode);
                    continue;
                case Opcode::DRVSTN:
                    top = readDerivedStation(top);
                    if (error_) return stopAt(opcode);
                    continue;
                case Opcode::JZ:
                    next += ExpressionArithmetic::isZero(top) ? *next + 1 : 1;
                    top = *below--;
                    continue;
                case Opcode::JMP:
                    next += *next + 1;
                    continue;
                case Opcode::NOP:
                    continue;
                case Opcode::END:
                    result = top;
                    return std::isnan(top) ? stopAt(opcode) : true;
                case Opcode::HLT:
                    error_ = Evaluator::kInvalidOperation;
                    return stopAt(opcode);
                case Opcode::SEQ:
                case Opcode::ARRREF:
                    return stopAt(opcode);

                // The most frequent ones. All others are left to `calculate`, like those that give nothing finite.
                case Opcode::ADD:
                    value = top + *below--;
                    break;
                case Opcode::SUB:
                    value = top - *below--;
                    break;
                case Opcode::MUL:
                    value = top * *below--;
                    break;
                case Opcode::DIV:
                    value = top / *below--;
                    break;
                case Opcode::SQRT:
                    value = std::sqrt(top);
                    break;
                default:
                    below -= operationOf(opcode).takes - 1;
                    value = std::numeric_limits<double>::infinity();
            }
            if (!std::isfinite(value)) [[unlikely]] {
                value = calculate(opcode, top, operationOf(opcode).takes == 2 ? below[1] : 0);
                if (error_) return stopAt(opcode);
            }
            top = value;
        }
    }

private:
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
    const IVyreAttributeBin* const bin_;
    const Key& key_;
    std::uint32_t error_ = Evaluator::kNoCode;
};

// Of a sound program.
bool run(std::span<const std::uint32_t> program, std::uint64_t depth, const IVyreAttributeBin* bin, const Key& key,
         double& result, Stop& stop) try {
    // Enough for what people write. Expressions may read each other, so each run takes little of the machine's stack.
    double few[64];
    std::unique_ptr<double[]> many;
    if (depth >= std::size(few)) many = std::make_unique<double[]>(depth + 1);
    return Machine(bin, key).run(program.data(), many ? many.get() : few, result, stop);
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
        return isSoundProgram(program, maxDepth) && run(program, maxDepth, bin_, key_, result, stop_);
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
    if (isSound_ && run(code_, maxDepth_, bin, key, value_, stop)) return true;
    value_ = noValue;
    error_ = {stop.errorCode, getOperationAtom(stop.opcode), stop.wordIndex};
    return false;
}
