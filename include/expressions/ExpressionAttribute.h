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
// In a drawing, the text doesn't contain the names of built-in attributes but their atoms, so that the names appear in
// the language in which the drawing is read. An atom that is unknown there is left as a placeholder. Such a text can't
// be compiled, and is written back as it was read.
class VyreAttributeExpr final : public VyreAttribute::Expr {
    VYRE_DECLARE_CLASS(VyreAttributeExpr);

    using Code = std::vector<std::uint32_t>;

    VyreAttributeExpr() = default;
    VyreAttributeExpr(const VyreAttributeExpr&) = default;
    VyreAttributeExpr& operator=(const VyreAttributeExpr&) = default;
    explicit VyreAttributeExpr(const CString& source) : source_(source) {}

    // Returns null if the attribute holds no expression, or one of another class.
    static VyreAttributeExpr* of(const VyreAttribute& attribute);
    // Returns an expression attribute with the compiled text. A text that can't be compiled is kept, but never has a
    // value. To find out whether it can be compiled, call `isValidSource` first.
    static VyreAttribute makeAttribute(std::uint32_t id, const CString& source);

    const CString& source() const { return source_; }
    // The old program is kept until the new text is compiled.
    void setSource(const CString& source) {
        source_ = source;
        filed_.reset();
    }
    // Compiles the text, which may use any attribute. If this fails, the old program is kept.
    bool isValidSource();

    const Code& code() const { return code_; }
    std::uint32_t maxDepth() const { return maxDepth_; }
    void setProgram(Code code, std::uint32_t maxDepth);

    VyreAttributeExpr* clone() const override { return new VyreAttributeExpr(*this); }
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    // Does nothing if the other expression is of another class.
    Expr& operator=(const Expr& other) override;

    // Returns false and does nothing if there is no program or no bin. If the evaluation fails without an error code,
    // the value is `noValue`.
    bool evaluate(IVyreAttributeBin* bin, const VyreAttributeTableKey& key) override;
    bool getValue(double& value) const override {
        if (!error_.code) value = value_;
        return !error_.code;
    }
    void invalidate() override;
    void getError(Error& error) const override { error = error_; }

    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;

    // Returns the atom with the name by which users know an operation or function, or 0 for other instructions.
    static std::uint32_t getOperationAtom(std::uint32_t opcode);

private:
    bool run(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    bool compileAsRead() const;
    bool runWithAnyBin(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    Quarn::ErrorStatus dwgInSource(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutSource(OxDbDwgFiler* filer, int version) const;

    // The text as it is filed, with a placeholder for each of the atoms.
    struct FiledSource {
        std::vector<VyreAtom> atoms;
        CString text;
    };

    CString source_;
    // The text as it was read. Only set if a name in it is unknown here or means another attribute, for example because
    // a module isn't loaded or because the product runs in another language.
    std::shared_ptr<const FiledSource> filed_;
    Code code_;
    std::uint32_t maxDepth_ = 0;
    // The program in the form in which it runs. Copies of the expression share it. A damaged program is kept, but has
    // no steps and never runs. Null if there is no program.
    std::shared_ptr<ExpressionSteps> steps_;
    double value_ = noValue;
    Error error_;
};
