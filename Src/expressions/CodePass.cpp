#include "attributes/VyreAttribute.h"
#include "expressions/ExpressionPasses.h"

using Node = VyreAttrExpressionNodeTypesBase;
using Opcode = ExpressionOpcode;

namespace {

// Writes the program of an expression. For each operation, it first writes the operands, beginning with the last one,
// and then the operation itself.
//
// Expressions can be nested so deeply that recursive functions would overflow the stack. Instead, `waiting_` contains
// the parts that still have to be written. The part that was added last is written first.
class CodePass final : public VyreAttrExpressionVisitor {
public:
    explicit CodePass(ExpressionCode& code) : code_(code) {}

    std::uint32_t write(VyreBinaryTreeNode& root) {
        for (later(root); !waiting_.empty();) {
            const Step next = waiting_.back();
            waiting_.pop_back();
            if (next.node)
                next.node->accept(*this);
            else
                writeOperation(next.opcode);
        }
        appendOpcode(code_, Opcode::END);
        return loads_;
    }

    void visitNode(Node& node) override {
        later(operatorOf(node)->opcode);
        if (node.left()) later(*node.left());
        later(*node.right());
    }
    void visitPARENS(VyreAttrExpressionPARENS& node) override { later(*node.right()); }
    void visitSEQ(VyreAttrExpressionSEQ& node) override {
        later(*node.left());
        if (node.right()) later(*node.right());
    }
    void visitFCN(VyreAttrExpressionFCN& node) override {
        const Opcode function =
            findExpressionFunction(static_cast<VyreAttrExpressionATTRID&>(*node.left()).atom)->opcode;
        if (function != Opcode::IF) {
            later(function);
            later(*node.right());
            return;
        }
        // An IF is written as: condition, JZ, first value, JMP, second value. If the condition is 0, JZ jumps to the
        // second value. The parts are added in reverse order, because the last one is written first.
        const VyreBinaryTreeNode* const values = node.right()->right();
        later(Opcode::IF);
        later(*argumentOf(values->right()));
        later(Opcode::JMP);
        later(*values->left());
        later(Opcode::JZ);
        later(*node.right()->left());
    }
    // An expression with an index can't be compiled. Only a name can have an index, and `visitNAME` throws an
    // exception.
    void visitARRREF(VyreAttrExpressionARRREF& node) override { later(*node.left()); }
    void visitNAME(VyreAttrExpressionNAME& node) override {
        throwExpressionError<3>(VyreAttrExpressionCompiler::kUnresolvedName, node);
    }

    void visitCONST(VyreAttrExpressionCONST& node) override {
        appendConstant(code_, node.value);
        ++loads_;
    }
    void visitATTRID(VyreAttrExpressionATTRID& node) override {
        const auto kind = VyreAttribute::kindOf(node.atom);
        const bool isReal = kind == VyreAttribute::kDOUBLE || kind == VyreAttribute::kEXPRESSION;
        appendOpcode(code_, isReal ? Opcode::ATTRID : Opcode::INT_ATTRID);
        code_.push_back(node.atom);
        ++loads_;
    }

private:
    struct Step {
        VyreBinaryTreeNode* node = nullptr;
        Opcode opcode = Opcode::NOP;
    };

    void later(VyreBinaryTreeNode& node) { waiting_.push_back({&node}); }
    void later(Opcode opcode) { waiting_.push_back({nullptr, opcode}); }

    // Writes an instruction. The distance of a jump is only known when its target is reached, so it is 0 until then. JZ
    // jumps to the instruction after JMP, and JMP to the end of the IF.
    void writeOperation(Opcode opcode) {
        if (opcode != Opcode::IF) appendOpcode(code_, opcode);
        if (opcode == Opcode::JZ || opcode == Opcode::JMP) code_.push_back(0);
        if (opcode == Opcode::IF || opcode == Opcode::JMP) {
            code_[jumps_.back()] = static_cast<std::uint32_t>(code_.size() - jumps_.back() - 1);
            jumps_.pop_back();
        }
        if (opcode == Opcode::JZ || opcode == Opcode::JMP) jumps_.push_back(code_.size() - 1);
    }

    ExpressionCode& code_;
    std::vector<Step> waiting_;
    std::vector<std::size_t> jumps_;  // positions of jump distances that aren't known yet
    std::uint32_t loads_ = 0;
};

}  // namespace

std::uint32_t writeProgram(VyreAttrExpressionPARENS& root, ExpressionCode& code) {
    return CodePass(code).write(root);
}
