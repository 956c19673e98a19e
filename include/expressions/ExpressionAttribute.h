#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "atoms/VyreAtom.h"
#include "attributes/AttributeExpr.h"
#include "text/CString.h"

class ExpressionSteps;

// An expression as attributes hold it: its text, the program made of it, and what the last evaluation gave.
//
//     VyreAttributeExpr area(u"Width * Height");
//     if (area.isValidSource() && area.evaluate(bin, key)) area.getValue(value);
//
// A drawing keeps the text in a form that survives other languages: names of built-in attributes come back as they are
// called where the drawing is read. Those that nobody knows there keep their place in the text, which doesn't compile
// then, and is filed as it was read.
class VyreAttributeExpr final : public VyreAttribute::Expr {
    VYRE_DECLARE_CLASS(VyreAttributeExpr);

    using Code = std::vector<std::uint32_t>;

    VyreAttributeExpr() = default;
    VyreAttributeExpr(const VyreAttributeExpr&) = default;
    VyreAttributeExpr& operator=(const VyreAttributeExpr&) = default;
    explicit VyreAttributeExpr(const CString& source) : source_(source) {}

    // Null when the attribute holds none, or one of another class.
    static VyreAttributeExpr* of(const VyreAttribute& attribute);
    // An attribute of either kind with the compiled text. One that doesn't compile is kept as text and never has a
    // value: ask `isValidSource` before.
    static VyreAttribute makeAttribute(std::uint32_t id, const CString& source);

    const CString& source() const { return source_; }
    // The program stays that of the old text until the new one is compiled.
    void setSource(const CString& source) {
        source_ = source;
        filed_.reset();
    }
    // Compiles the text, whatever attributes it names. When that fails, the old program stays.
    bool isValidSource();

    const Code& code() const { return code_; }
    std::uint32_t maxDepth() const { return maxDepth_; }
    void setProgram(Code code, std::uint32_t maxDepth);

    VyreAttributeExpr* clone() const override { return new VyreAttributeExpr(*this); }
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    // Expressions of other classes change nothing.
    Expr& operator=(const Expr& other) override;

    // Without a program or a bin nothing happens. A failure without an error code leaves `noValue`.
    bool evaluate(IVyreAttributeBin* bin, const VyreAttributeTableKey& key) override;
    bool getValue(double& value) const override {
        if (!error_.code) value = value_;
        return !error_.code;
    }
    void invalidate() override;
    void getError(Error& error) const override { error = error_; }

    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;

    // The atom that names an operation or function to users; 0 for other instructions.
    static std::uint32_t getOperationAtom(std::uint32_t opcode);

private:
    bool run(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    bool runAnywhere(const IVyreAttributeBin& bin, const VyreAttributeTableKey& key);
    Quarn::ErrorStatus dwgInSource(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutSource(OxDbDwgFiler* filer, int version) const;

    // A text with a number in the place of each of these names.
    struct FiledSource {
        std::vector<VyreAtom> atoms;
        CString text;
    };

    CString source_;
    // As it was read, where a name of it leads nowhere or to another attribute: its module or language is missing.
    std::shared_ptr<const FiledSource> filed_;
    Code code_;
    std::uint32_t maxDepth_ = 0;
    // In the form in which it runs; copies share it. A program that isn't sound has no steps: it's kept, but never run.
    // Null without a program.
    std::shared_ptr<const ExpressionSteps> steps_;
    // Users' attributes have other numbers in each process: a program that was read and names some is made anew.
    bool wasRead_ = false;
    double value_ = noValue;
    Error error_;
};
