#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "text/TextView.h"

class KivULongList;
class VyreAttribute;
class VyreAttributeExpr;
class VyreAttrExpressionNodeTypesBase;
class VyreBinaryTreeNode;

// Compiles the text of an expression. The result is a program, which the evaluator runs (ExpressionEvaluator.h), and
// `maxDepth`: how many values the evaluator may have to keep at the same time.
//
//     VyreAttrExpressionCompiler compiler;
//     compiler.setAttributeIds({slope});
//     compiler.compile(u"SIN(Slope) * 2", code, maxDepth);
//
// The compiler checks names and calls, calculates constant parts, and writes the program. At the first error it throws
// an exception with the number of the error and its position in the text. The static functions return the error
// instead.
//
// In the text, attributes have the names that `VyreAtom(id).name(true)` returns. Names with blanks or operators must be
// in braces: `{Road width} * 2`. Always write the names of user-defined attributes in braces, because they begin with a
// GUID, which could be read as a number. The text can also contain the number pi and these functions, with one, two or
// three arguments:
//
//     ABS CEIL FLR ROUND TRUNC SQR SQRT EXP LOG LOG10 POW10 DRVSTN
//     SIN COS TAN SEC CSC COT ASIN ACOS ATAN SINH COSH TANH SECH CSCH COTH
//     DEG2RAD DEG2GRD RAD2DEG RAD2GRD GRD2DEG GRD2RAD
//
//     POW ATAN2 FMOD MIN MAX ROUNDUP ROUNDDOWN
//     IF(condition, then, otherwise)
//
// These are the operators, beginning with the lowest precedence. The comparisons with ~ ignore small differences:
//
//     = ~ !=    & |    < <= <~ > >= >~    + -    * /    ^    - !
//
// So = needs parentheses next to &: `(Width = 2) & (Height = 1)`.
//
// Src/expressions/ExpressionProgram.h explains how to add a function.
class VyreAttrExpressionCompiler {
public:
    using Code = std::vector<std::uint32_t>;
    using Ids = std::set<std::uint32_t>;

    // Don't change these numbers, because callers have messages for them.
    enum ErrorCode : std::uint32_t {
        kMissingOperand = 1,
        kUnknownName = 2,
        kAttributeNotPermitted = 3,
        kNoFunction = 4,
        kWrongNode = 5,
        kNotInTextForm = 6,
        kWrongArgumentCount = 7,
        kDivisionByZero = 10,
        kInfiniteResult = 11,
        kNotANumber = 12,
        kZeroToNegativePower = 13,
        kFunctionAsValue = 14,
        kUnresolvedName = 15,
        kSyntaxError = 16
    };

    // `start` and `end` are positions in the text. Only syntax errors have a message.
    struct ErrorInfo {
        std::uint32_t code = 0;
        std::uint32_t start = 0;
        std::uint32_t end = 0;
        std::u16string message;
    };
    class ExceptionBase : public std::exception {
    public:
        explicit ExceptionBase(const ErrorInfo& info) : info(info) {}
        virtual int getPass() const = 0;

        const ErrorInfo info;
    };
    // `pass` is the step of the compiler that failed: 1 for syntax, names and calls, 2 for constant parts, 3 for
    // writing the program, and 0 for `assemble`.
    template <int pass>
    class Exception : public ExceptionBase {
    public:
        using ExceptionBase::ExceptionBase;
        int getPass() const override { return pass; }
    };

    // Sets the attributes that expressions may use. Without this call, they may use none.
    void setAttributeIds(const KivULongList& ids);
    void disableAttributeIdCheck() { permitsAnyId_ = true; }
    // `ids` receives the attributes that an expression uses, even if a later step of the compiler fails. The set must
    // exist as long as the compiler uses it.
    void setReferencedIds(Ids* ids) { referencedIds_ = ids; }

    // After an error, `code` and `maxDepth` are unchanged.
    void compile(TextView source, Code& code, std::uint32_t& maxDepth) const;
    void compile(VyreAttributeExpr& expression) const;
    // Compiles the expression in an attribute. Returns false if the attribute doesn't contain a VyreAttributeExpr.
    bool compile(const VyreAttribute& attribute) const;
    // Compiles an expression tree. Returns false if `root` isn't a node of an expression.
    bool compileTree(std::unique_ptr<VyreBinaryTreeNode> root, Code& code, std::uint32_t& maxDepth) const;

    static bool compile(TextView source, const KivULongList& permittedIds, Code& code, std::uint32_t& maxDepth,
                        ErrorInfo& error, Ids* referencedIds = nullptr);
    static bool compile(VyreAttributeExpr& expression, const KivULongList& permittedIds, ErrorInfo& error,
                        Ids* referencedIds = nullptr);
    // Returns false and leaves `error` unchanged if the attribute doesn't contain a VyreAttributeExpr.
    static bool compile(const VyreAttribute& attribute, const KivULongList& permittedIds, ErrorInfo& error,
                        Ids* referencedIds = nullptr);

    // Converts a program from text to words, and appends the words to `code`. Each line of the text contains one
    // instruction: `ATTRID {Pipe length}`, `CONSTANT 2.5`, `JZ 4`. Lines that begin with anything else are skipped.
    // ARRREF and VARIABLE aren't supported, and cause an exception.
    static void assemble(TextView text, Code& code);

    static bool isFunction(std::uint32_t atom);
    // Sets `opcode` to the instruction for a function. Returns false and leaves `opcode` unchanged if the atom isn't a
    // function.
    static bool getOpcode(std::uint32_t atom, std::uint32_t& opcode);

private:
    Ids permittedIds_;
    Ids* referencedIds_ = nullptr;
    bool permitsAnyId_ = false;
};
