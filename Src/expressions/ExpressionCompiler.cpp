/*
 * Turns the text of an attribute expression into a program of 32-bit words. The text is parsed
 * into a tree, and `compileTree` checks the tree, folds its constants and writes the program, in
 * this order. The non-static functions report errors by throwing. The static overloads with an
 * `ErrorInfo` run the same path on a temporary compiler and turn its exceptions into a return
 * value. Separately, `assemble` builds a program from a list of instructions in text form, without
 * a tree or any of these passes.
 */
#include "expressions/ExpressionCompiler.h"

#include "Utils/KivULongList.h"
#include "atoms/VyreAtom.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionParser.h"
#include "expressions/ExpressionPasses.h"
#include "text/Numbers.h"
#include "text/Words.h"

using Compiler = VyreAttrExpressionCompiler;
using Opcode = ExpressionOpcode;

// Replaces the earlier list with a copy. `compileTree` only uses the list while `permitsAnyId_` is
// false.
void Compiler::setAttributeIds(const KivULongList& ids) {
    permittedIds_ = Ids(ids.begin(), ids.end());
}

// --- compiling ---

void Compiler::compile(TextView source, Code& code, std::uint32_t& maxDepth) const try {
    compileTree(std::move(VyreAttrExpressionParseContext(source).root()), code, maxDepth);
} catch (const VyreAttrExpression::ParseException& error) {
    // Keeps the parser's columns and message, so that `reportErrors` can pass them on in its
    // `ErrorInfo`.
    throw Exception<1>({kSyntaxError, error.firstColumn, error.lastColumn, error.message});
}

void Compiler::compile(VyreAttributeExpr& expression) const {
    // The program is built in local variables. If compiling throws, `setProgram` isn't reached and
    // the expression keeps its program.
    Code code;
    std::uint32_t maxDepth = 0;
    compile(expression.source(), code, maxDepth);
    expression.setProgram(std::move(code), maxDepth);
}

// Returns false only if the attribute holds no expression. Errors in the expression are thrown.
bool Compiler::compile(const VyreAttribute& attribute) const {
    VyreAttributeExpr* const expression = VyreAttributeExpr::of(attribute);
    if (expression) compile(*expression);
    return expression;
}

// Takes ownership of the tree. If it is null or its top node has another base type, returns false
// and leaves `code` and `maxDepth` unchanged.
bool Compiler::compileTree(std::unique_ptr<VyreBinaryTreeNode> tree, Code& code, std::uint32_t& maxDepth) const {
    if (!dynamic_cast<VyreAttrExpressionNodeTypesBase*>(tree.get())) return false;
    // The extra node gives the top of the tree a parent, so `root` stays valid for all passes even
    // if the node below it is replaced.
    VyreAttrExpressionPARENS root;
    root.setChild(VyreBinaryTreeNode::Right, std::move(tree));

    // Must run before folding, so that the ids are checked in the tree as it was typed.
    checkExpression(root, {permitsAnyId_ ? nullptr : &permittedIds_, referencedIds_});
    foldConstants(root);
    // `code` is replaced, not extended, and only after `writeProgram` has returned. An exception
    // leaves the caller's program intact.
    Code program;
    maxDepth = writeProgram(root, program);
    code = std::move(program);
    return true;
}

// --- functions that return errors ---

template <class Compile>
static bool reportErrors(const KivULongList& permittedIds, Compiler::Ids* referencedIds, Compiler::ErrorInfo& error,
                         Compile&& compile) try {
    Compiler compiler;
    compiler.setAttributeIds(permittedIds);
    compiler.setReferencedIds(referencedIds);
    compile(compiler);
    // Success only resets the code. The other fields of `error` keep their old contents, so read
    // them only after a failure.
    error.code = 0;
    return true;
} catch (const Compiler::ExceptionBase& exception) {
    error = exception.info;
    return false;
}

bool Compiler::compile(TextView source, const KivULongList& permittedIds, Code& code, std::uint32_t& maxDepth,
                       ErrorInfo& error, Ids* referencedIds) {
    return reportErrors(permittedIds, referencedIds, error,
                        [&](const Compiler& compiler) { compiler.compile(source, code, maxDepth); });
}

bool Compiler::compile(VyreAttributeExpr& expression, const KivULongList& permittedIds, ErrorInfo& error,
                       Ids* referencedIds) {
    return reportErrors(permittedIds, referencedIds, error,
                        [&](const Compiler& compiler) { compiler.compile(expression); });
}

bool Compiler::compile(const VyreAttribute& attribute, const KivULongList& permittedIds, ErrorInfo& error,
                       Ids* referencedIds) {
    VyreAttributeExpr* const expression = VyreAttributeExpr::of(attribute);
    // False has two meanings: without an expression, `error` isn't touched; after a failed
    // compilation, it describes the error.
    return expression && compile(*expression, permittedIds, error, referencedIds);
}

// --- operators and functions ---

const ExpressionOperation* operatorOf(const VyreAttrExpressionNodeTypesBase& node) {
    switch (node.typeCode()) {
#define VYRE_OPERATOR_CASE(NAME, code) \
    case code:                         \
        return &operationOf(ExpressionOpcode::NAME);
        // Expands to one case per operator in the list, so a new entry there needs no change here.
        VYRE_EXPRESSION_OPERATORS(VYRE_OPERATOR_CASE)
#undef VYRE_OPERATOR_CASE
        default:
            return nullptr;
    }
}

bool Compiler::isFunction(std::uint32_t atom) {
    return findExpressionFunction(atom);
}

// `opcode` is only written if the atom is a function.
bool Compiler::getOpcode(std::uint32_t atom, std::uint32_t& opcode) {
    const ExpressionOperation* const function = findExpressionFunction(atom);
    if (function) opcode = static_cast<std::uint32_t>(function->opcode);
    return function;
}

// --- programs as text ---

static const ExpressionOperation* findOperation(std::u16string_view name) {
    static constexpr ExpressionOperation end{Opcode::END, u"END", 0, 0, 0, 0};
    if (name == end.name) return &end;
    // IF is passed over, so `assemble` treats a line with this name like one with an unknown name
    // and skips it.
    for (const ExpressionOperation& operation : expressionOperations)
        if (name == operation.name && operation.opcode != Opcode::IF) return &operation;
    return nullptr;
}

// Appends to `code` without clearing it. If a line throws, the words of the lines before it
// remain. For example, `JMP 7` appends the opcode and then the word 7.
void Compiler::assemble(TextView text, Code& code) {
    for (const std::u16string_view line : tokensOf(text, u"\n")) {
        const CString instruction = CString(line).Trim();
        // Without an operand, `FindOneOf` returns -1, which becomes the largest length, so
        // `substr` takes the whole line.
        const std::u16string_view name = instruction.View().substr(0, instruction.FindOneOf(u" \t"));
        const ExpressionOperation* const operation = findOperation(name);
        if (!operation) continue;
        const CString operand = instruction.Mid(static_cast<int>(name.size())).Trim();
        VyreAtom atom;
        switch (operation->opcode) {
            case Opcode::CONSTANT:
                appendConstant(code, readDouble(operand));
                break;
            case Opcode::JZ:
            case Opcode::JMP:
                appendOpcode(code, operation->opcode);
                // The target is stored as typed. It isn't adjusted to words that `code` already
                // contained.
                code.push_back(static_cast<std::uint32_t>(toInt(operand)));
                break;
            case Opcode::ATTRID:
            case Opcode::INT_ATTRID:
                if (!VyreAtom::lookup(CString(operand).Trim(u"{}"), atom) || atom.isNull())
                    throw Exception<0>({kNotInTextForm, 0, 0, {}});
                appendOpcode(code, operation->opcode);
                code.push_back(atom.id());
                break;
            case Opcode::ARRREF:
            case Opcode::VARIABLE:
                throw Exception<0>({kNotInTextForm, 0, 0, {}});
            default:
                // These instructions have no operand in the text form, so anything after the name
                // is ignored.
                appendOpcode(code, operation->opcode);
        }
    }
}
