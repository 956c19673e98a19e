#include "expressions/ExpressionSteps.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "attributes/VyreAttribute.h"
#include "expressions/ExpressionArithmetic.h"

using Opcode = ExpressionOpcode;
using Step = ExpressionSteps::Step;

namespace {

// Converts a program that was written for a stack machine to steps that work without a stack. The steps keep their
// values in an array, and refer to the elements of this array as places.
//
// This class goes through the program once. `stack_` contains the place of each value that would be on the stack. Each
// constant and each attribute has its own place. The result of an operation has the place that belongs to its height on
// the stack. At a jump and at its target, all values are copied to the places of their heights. So they are in the same
// places whether the target is reached by the jump or from the previous step.
class StepMaker {
public:
    StepMaker(std::span<const std::uint32_t> code, std::uint64_t depth, ExpressionSteps& made)
        : code_(code), depth_(depth), made_(made), targets_(code.size()) {}

    bool make() {
        if (depth_ > code_.size()) return false;
        // Whether the program can reach the current word. Words that it can't reach aren't checked.
        bool isReached = true;
        for (std::size_t at = 0; at <= lastTarget_; at = next_) {
            if (at == code_.size()) return false;
            next_ = at + 1;
            if (targets_[at].isReached()) {
                if (!arrive(targets_[at], isReached)) return false;
                isReached = true;
            }
            if (!isReached) continue;
            if (!add(at, isReached)) return false;
            if (isReached) lastTarget_ = std::max(lastTarget_, next_);
        }
        numberPlaces();
        return true;
    }

private:
    static constexpr std::uint32_t none = std::numeric_limits<std::uint32_t>::max();
    // It is only known at the end how many places the constants and attributes need. Until then, each kind of value has
    // its own numbers, and the two highest bits of a place contain the kind.
    enum Range : std::uint32_t { OfHeight = 0, OfConstant = 1u << 30, OfAttribute = 2u << 30 };

    // Describes a word of the program to which a jump leads.
    struct Target {
        bool isReached() const { return firstJump != none; }

        std::uint32_t firstJump = none;
        std::uint32_t height = 0;
        std::uint32_t step = 0;
    };
    struct Attribute {
        std::uint32_t place;
        bool isRead;
    };

    bool arrive(Target& target, bool isReachedFromAbove) {
        if (isReachedFromAbove) {
            settle(next_ - 1);
            if (stack_.size() != target.height) return false;
        }
        stack_.resize(target.height);
        for (std::uint32_t height = 0; height < target.height; ++height) stack_[height] = height;
        // A jump to this word skips all steps since the jump. Attributes that were read in the skipped steps must be
        // read again.
        while (!reads_.empty() && reads_.back().first > target.firstJump) {
            reads_.back().second->isRead = false;
            reads_.pop_back();
        }
        target.step = static_cast<std::uint32_t>(made_.steps.size());
        return true;
    }

    void settle(std::size_t at) {
        for (std::uint32_t height = 0; height < stack_.size(); ++height)
            if (stack_[height] != height) {
                addStep({Opcode::NOP, height, stack_[height], 0}, at);
                stack_[height] = height;
            }
    }

    // Adds the step for the instruction at the word `at`. Sets `isReached` to whether the program can continue with the
    // next instruction. Returns false if the program isn't sound.
    bool add(std::size_t at, bool& isReached) {
        const auto opcode = static_cast<Opcode>(code_[at]);
        isReached = false;
        if (opcode == Opcode::END) {
            if (stack_.empty()) return false;
            addStep({opcode, 0, stack_.back(), 0}, at);
            return true;
        }
        if (opcode == Opcode::SEQ || opcode == Opcode::ARRREF || opcode == Opcode::HLT) {
            addStep({opcode, 0, 0, 0}, at);
            return true;
        }
        if (code_[at] >= std::size(expressionOperations) || opcode == Opcode::IF || opcode == Opcode::VARIABLE)
            return false;
        const ExpressionOperation& operation = operationOf(opcode);
        next_ = at + 1 + operation.operandWords;
        if (next_ > code_.size() || stack_.size() < static_cast<std::size_t>(operation.takes)) return false;
        // No jump may lead into the middle of an instruction.
        for (std::size_t word = at + 1; word < next_; ++word)
            if (targets_[word].isReached()) return false;

        isReached = true;
        switch (opcode) {
            case Opcode::NOP:
                return true;
            case Opcode::JZ:
            case Opcode::JMP:
                isReached = opcode == Opcode::JZ;
                return jump(opcode, at);
            case Opcode::CONSTANT:
                stack_.push_back(OfConstant | constantCount_);
                if (constantCount_ % 4 == 0) made_.constants.emplace_back();
                made_.constants.back()[constantCount_++ % 4] =
                    std::bit_cast<double>(code_[at + 1] | std::uint64_t{code_[at + 2]} << 32);
                break;
            case Opcode::ATTRID:
            case Opcode::INT_ATTRID:
                stack_.push_back(read(opcode, at));
                break;
            default: {
                const std::uint32_t first = stack_.back(),
                                    second = operation.takes == 2 ? stack_[stack_.size() - 2] : first;
                stack_.resize(stack_.size() - operation.takes + 1);
                stack_.back() = static_cast<std::uint32_t>(stack_.size() - 1);
                addStep({opcode, stack_.back(), first, second}, at);
            }
        }
        mostHeight_ = std::max(mostHeight_, stack_.size());
        return stack_.size() <= depth_;
    }

    bool jump(Opcode opcode, std::size_t at) {
        std::uint32_t condition = 0;
        if (opcode == Opcode::JZ) {
            condition = stack_.back();
            stack_.pop_back();
        }
        const auto distance = static_cast<std::int32_t>(code_[at + 1]);
        if (distance < 0 || static_cast<std::size_t>(distance) >= code_.size() - next_) return false;
        const std::size_t word = next_ + distance;
        Target& target = targets_[word];
        if (target.isReached() && target.height != stack_.size()) return false;
        if (!target.isReached()) {
            target.firstJump = static_cast<std::uint32_t>(at);
            target.height = static_cast<std::uint32_t>(stack_.size());
        }
        lastTarget_ = std::max(lastTarget_, word);
        settle(at + 1);
        addStep({opcode, 0, condition, static_cast<std::uint32_t>(word)}, at + 1);
        return true;
    }

    std::uint32_t read(Opcode opcode, std::size_t at) {
        const std::uint32_t id = code_[at + 1];
        const std::uint64_t key = std::uint64_t{code_[at]} << 32 | id;
        Attribute& attribute =
            attributes_.try_emplace(key, OfAttribute | static_cast<std::uint32_t>(attributes_.size()), false)
                .first->second;
        if (!attribute.isRead) {
            addStep({opcode, attribute.place, id, 0}, at + 1);
            attribute.isRead = true;
            reads_.emplace_back(static_cast<std::uint32_t>(at), &attribute);
        }
        return attribute.place;
    }

    void addStep(const Step& step, std::size_t lastWord) {
        made_.steps.push_back(step);
        made_.lastWords.push_back(static_cast<std::uint32_t>(lastWord));
    }

    void numberPlaces() {
        const auto constants = static_cast<std::uint32_t>(4 * made_.constants.size()),
                   attributes = static_cast<std::uint32_t>(attributes_.size());
        const auto number = [&](std::uint32_t& place) {
            constexpr std::uint32_t range = 3u << 30;
            const std::uint32_t first = (place & range) == OfConstant    ? 0
                                        : (place & range) == OfAttribute ? constants
                                                                         : constants + attributes;
            place = first + (place & ~range);
        };
        for (Step& step : made_.steps) {
            const bool reads = step.opcode == Opcode::ATTRID || step.opcode == Opcode::INT_ATTRID;
            const bool jumps = step.opcode == Opcode::JZ || step.opcode == Opcode::JMP;
            number(step.result);
            if (!reads) number(step.first);
            if (jumps)
                step.second = targets_[step.second].step;
            else
                number(step.second);
        }
        made_.placeCount = constants + attributes + std::max<std::size_t>(mostHeight_, 1);
    }

    const std::span<const std::uint32_t> code_;
    const std::uint64_t depth_;
    ExpressionSteps& made_;
    std::vector<Target> targets_;
    std::uint32_t constantCount_ = 0;
    std::size_t next_ = 0, lastTarget_ = 0, mostHeight_ = 0;
    std::vector<std::uint32_t> stack_;
    std::unordered_map<std::uint64_t, Attribute> attributes_;
    // The attributes that have certainly been read before the current word, so that they needn't be read again. Each
    // entry begins with the position of the instruction that reads the attribute.
    std::vector<std::pair<std::uint32_t, Attribute*>> reads_;
};

}  // namespace

static bool isPlain(const Step& step) {
    using enum ExpressionOpcode;
    return step.opcode != DRVSTN && step.opcode != HLT && step.opcode != SEQ && step.opcode != ARRREF &&
           !ExpressionArithmetic::hidesFaults(step.opcode);
}

ExpressionSteps::ExpressionSteps(std::span<const std::uint32_t> code, std::uint64_t depth) {
    if (!StepMaker(code, depth, *this).make()) {
        steps.clear();
        return;
    }
    const bool isFinite = std::ranges::all_of(constants, [](const auto& four) {
        return std::ranges::all_of(four, [](double value) { return std::isfinite(value); });
    });
    isPlain = isFinite && std::ranges::all_of(steps, ::isPlain);
    isConstant = isFinite && steps.size() == 1 && steps.front().opcode == Opcode::END && steps.front().first == 0;
}

bool ExpressionSteps::readsUserAttribute() const {
    return std::ranges::any_of(steps, [](const Step& step) {
        return (step.opcode == Opcode::ATTRID || step.opcode == Opcode::INT_ATTRID) &&
               VyreAttribute::isUserDefined(step.first);
    });
}
