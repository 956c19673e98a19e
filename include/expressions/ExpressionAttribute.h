#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "atoms/VyreAtom.h"
#include "attributes/AttributeExpr.h"
#include "text/CString.h"

class ExpressionSteps;

// An expression as the value of an attribute: its text, the program compiled from it, and the result of the last
// evaluation.
//
//     VyreAttributeExpr area(u"Width * Height");
//     if (area.isValidSource() && area.evaluate(bin, key)) area.getValue(value);
//
// Drawings store built-in names in the text as atoms (VyreAtom.h), so that users see the names in their own language.
// If an atom is unknown when the drawing is read, the text contains a placeholder instead of the name. Such a text
// can't be compiled, but the next save writes it unchanged.
class VyreAttributeExpr final : public VyreAttribute::Expr {
    VYRE_DECLARE_CLASS(VyreAttributeExpr);

    using Code = std::vector<std::uint32_t>;

    VyreAttributeExpr() = default;
    VyreAttributeExpr(const VyreAttributeExpr&) = default;
    VyreAttributeExpr& operator=(const VyreAttributeExpr&) = default;
    explicit VyreAttributeExpr(const CString& source) : source_(source) {}

    // Returns the expression in an attribute, or null if the attribute contains none or an expression of another class.
    static VyreAttributeExpr* of(const VyreAttribute& attribute);
    // Returns an attribute that contains the compiled expression. If `source` can't be compiled, the attribute still
    // contains the text, but has no program. To find out whether a text can be compiled, call `isValidSource`.
    static VyreAttribute makeAttribute(std::uint32_t id, const CString& source);

    const CString& source() const { return source_; }
    // Until the new text is compiled (`isValidSource`), the program of the previous text is used.
    void setSource(const CString& source) {
        source_ = source;
        filed_.reset();
    }
    // Compiles the text, and returns whether this succeeded. The text may use any attribute. After a failure, the
    // previous program is kept.
    bool isValidSource();

    const Code& code() const { return code_; }
    std::uint32_t maxDepth() const { return maxDepth_; }
    void setProgram(Code code, std::uint32_t maxDepth);

    VyreAttributeExpr* clone() const override { return new VyreAttributeExpr(*this); }
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    // Does nothing if `other` isn't a VyreAttributeExpr.
    Expr& operator=(const Expr& other) override;

    // Evaluates the expression with the attributes in `bin`. Returns false and does nothing if `bin` is null or there
    // is no program. If the evaluation fails without an error code, the value is `noValue`.
    bool evaluate(IVyreAttributeBin* bin, const VyreAttributeTableKey& key) override;
    bool getValue(double& value) const override {
        if (!error_.code) value = value_;
        return !error_.code;
    }
    void invalidate() override;
    void getError(Error& error) const override { error = error_; }

    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;

    // Returns the atom with the name that users see for an operation or function. Returns 0 for other instructions.
    static std::uint32_t getOperationAtom(std::uint32_t opcode);

private:
    bool run(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    bool compileAsRead() const;
    bool runWithAnyBin(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    Quarn::ErrorStatus dwgInSource(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutSource(OxDbDwgFiler* filer, int version) const;

    // The text as drawings store it. It contains placeholders instead of built-in names, whose atoms are in `atoms`.
    struct FiledSource {
        std::vector<VyreAtom> atoms;
        CString text;
    };

    CString source_;
    // The text as it was read from the drawing. Only set if one of its names is unknown or now belongs to another
    // attribute, for example because a module isn't loaded or because the product runs in another language.
    std::shared_ptr<const FiledSource> filed_;
    Code code_;
    std::uint32_t maxDepth_ = 0;
    // The program in the form in which it runs, or null if there is none. Copies of the expression share it. A damaged
    // program has no steps and never runs, but `code_` is kept.
    std::shared_ptr<ExpressionSteps> steps_;
    double value_ = noValue;
    Error error_;
};
