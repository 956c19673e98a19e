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

// Turns the text of an attribute expression into a program: 32-bit words for the evaluator, and how many values it may
// have to keep at a time.
//
//     VyreAttrExpressionCompiler compiler;
//     compiler.setAttributeIds({slope});
//     compiler.compile(u"SIN(Slope) * 2", code, maxDepth);
//
// Names and calls are checked, constant parts are worked out, and the program is written. The first error ends it and
// is thrown, with its number and the place in the text. The static operations report it instead.
//
// An attribute's name is `VyreAtom(id).name(true)`. In braces any will do, and those of users' attributes need them:
// `{Road width} * 2`. There are the number pi and these functions, of one number, two or three:
//
//     ABS CEIL FLR ROUND TRUNC SQR SQRT EXP LOG LOG10 POW10 DRVSTN
//     SIN COS TAN SEC CSC COT ASIN ACOS ATAN SINH COSH TANH SECH CSCH COTH
//     DEG2RAD DEG2GRD RAD2DEG RAD2GRD GRD2DEG GRD2RAD
//
//     POW ATAN2 FMOD MIN MAX ROUNDUP ROUNDDOWN
//     IF(condition, then, otherwise)
//
// The operators, from those that bind least; with ~ a small difference doesn't count:
//
//     = ~ !=    & |    < <= <~ > >= >~    + -    * /    ^    - !
//
// So = needs parentheses beside &: `(Width = 2) & (Height = 1)`.
//
// Src/expressions/ExpressionProgram.h says how a new one is added.
class VyreAttrExpressionCompiler {
public:
    using Code = std::vector<std::uint32_t>;
    using Ids = std::set<std::uint32_t>;

    // The numbers are known to callers, who have messages for them.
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

    // `start` and `end` are places in the text. Only syntax errors have a message.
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
    // 1: syntax, names and calls; 2: constant parts; 3: writing the program; 0: the text form of programs.
    template <int pass>
    class Exception : public ExceptionBase {
    public:
        using ExceptionBase::ExceptionBase;
        int getPass() const override { return pass; }
    };

    // The attributes that expressions may name: none until they are given.
    void setAttributeIds(const KivULongList& ids);
    void disableAttributeIdCheck() { permitsAnyId_ = true; }
    // Collects those that expressions name, also when a later step fails.
    void setReferencedIds(Ids* ids) { referencedIds_ = ids; }

    // After an error, `code` and `maxDepth` are as before.
    void compile(TextView source, Code& code, std::uint32_t& maxDepth) const;
    void compile(VyreAttributeExpr& expression) const;
    // False when the attribute holds no expression with a text.
    bool compile(const VyreAttribute& attribute) const;
    // False when it isn't an expression of a tree.
    bool compileTree(std::unique_ptr<VyreBinaryTreeNode> root, Code& code, std::uint32_t& maxDepth) const;

    static bool compile(TextView source, const KivULongList& permittedIds, Code& code, std::uint32_t& maxDepth,
                        ErrorInfo& error, Ids* referencedIds = nullptr);
    static bool compile(VyreAttributeExpr& expression, const KivULongList& permittedIds, ErrorInfo& error,
                        Ids* referencedIds = nullptr);
    // False without an error when the attribute holds none.
    static bool compile(const VyreAttribute& attribute, const KivULongList& permittedIds, ErrorInfo& error,
                        Ids* referencedIds = nullptr);

    // Appends a program that is written out, one instruction in a line: `ATTRID {Pipe length}`, `CONSTANT 2.5`, `JZ 4`.
    // Lines that begin with anything else are skipped. ARRREF and VARIABLE can't be written: they throw.
    static void assemble(TextView text, Code& code);

    static bool isFunction(std::uint32_t atom);
    // `opcode` stays when the atom names no function.
    static bool getOpcode(std::uint32_t atom, std::uint32_t& opcode);

private:
    Ids permittedIds_;
    Ids* referencedIds_ = nullptr;
    bool permitsAnyId_ = false;
};
