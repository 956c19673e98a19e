/*
 * Implements the attribute value that holds an expression, together with its compiled program and
 * its error state. Creating an attribute compiles the source at once, but a source that doesn't
 * compile still yields an attribute. `setProgram` replaces the code, its depth and the steps built
 * from them together, so that they always match.
 */
#include "expressions/ExpressionAttribute.h"

#include <array>
#include <memory>

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "expressions/ExpressionCompiler.h"
#include "expressions/ExpressionEvaluator.h"
#include "expressions/ExpressionSteps.h"

using Expr = VyreAttribute::Expr;
using Opcode = ExpressionOpcode;

VYRE_DEFINE_CLASS(VyreAttributeExpr, VyreAttribute::Expr, .creator = oxrxCreate<VyreAttributeExpr>,
                  .module = vyreResourceModule)

VyreAttributeExpr* VyreAttributeExpr::of(const VyreAttribute& attribute) {
    return dynamic_cast<VyreAttributeExpr*>(Expr::of(attribute));
}

VyreAttribute VyreAttributeExpr::makeAttribute(std::uint32_t id, const CString& source) {
    auto expression = std::make_unique<VyreAttributeExpr>(source);
    // Called for its effect of compiling the expression in place. The result is ignored, and the
    // smart pointer still owns the object if another kind of exception escapes.
    expression->isValidSource();
    VyreAttribute attribute(id);
    attribute.setValue<Expr*>(expression.release());
    return attribute;
}

bool VyreAttributeExpr::isValidSource() try {
    VyreAttrExpressionCompiler compiler;
    compiler.disableAttributeIdCheck();
    compiler.compile(*this);
    return true;
} catch (const VyreAttrExpressionCompiler::ExceptionBase&) {
    return false;
}

void VyreAttributeExpr::setProgram(Code code, std::uint32_t maxDepth) {
    code_ = std::move(code);
    maxDepth_ = maxDepth;
    // Built from `code_`, because `code` has been moved from. Very short programs have no steps,
    // so `steps_` can be null.
    steps_ = code_.size() < 2 ? nullptr : std::make_shared<ExpressionSteps>(code_, maxDepth_);
}

Quarn::ErrorStatus VyreAttributeExpr::copyFrom(const OxRxObject* other) {
    if (!other) return Quarn::eNullObjectPointer;
    const auto* const source = oxrxCast<VyreAttributeExpr>(other);
    if (!source) return Quarn::eWrongObjectType;
    *this = *source;
    return Quarn::eOk;
}

Expr& VyreAttributeExpr::operator=(const Expr& other) {
    // An expression of another class is silently ignored, and this object stays unchanged.
    if (const auto* const source = dynamic_cast<const VyreAttributeExpr*>(&other)) *this = *source;
    return *this;
}

// --- evaluation ---

void VyreAttributeExpr::invalidate() {
    // Changes only the error; the source and the program are kept.
    error_ = {IVyreAttrExpressionEvaluator::kCircular, 0, 0};
}

std::uint32_t VyreAttributeExpr::getOperationAtom(std::uint32_t opcode) {
    if (opcode >= std::size(expressionOperations)) return 0;
    static constexpr const char16_t* names[] = {u"~", u"<~", u">~", u"&&", u"||"};
    switch (const auto operation = static_cast<Opcode>(opcode)) {
        // The names of these operators aren't built-in atoms, so an atom is created when it is needed.
        case Opcode::FEQ:
        case Opcode::FLTE:
        case Opcode::FGTE:
        case Opcode::AND:
        case Opcode::OR:
            // The index is the distance from FEQ, so the five opcodes must stay consecutive and in
            // the order of `names`. AND, for example, is 3 after FEQ and gives "&&".
            return VyreAtom::findOrCreate(names[opcode - static_cast<std::uint32_t>(Opcode::FEQ)], {}).id();
        default:
            return operationOf(operation).atom;
    }
}
