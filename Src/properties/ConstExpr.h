#pragma once

#include "attributes/AttributeExpr.h"
#include "filers/OxDbDwgFiler.h"

// An expression that is just a constant number. It stores a number in an attribute whose value must be an expression.
class ConstExpr final : public VyreAttribute::Expr {
public:
    explicit ConstExpr(double value = 0) : value_(value) {}
    ConstExpr(const ConstExpr&) = default;

    ConstExpr* clone() const override { return new ConstExpr(*this); }
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int&) override { return filer->readDouble(value_); }
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int&) const override { return filer->writeDouble(value_); }
    // Does nothing if the other expression isn't a constant.
    Expr& operator=(const Expr& other) override {
        if (const auto* const constant = dynamic_cast<const ConstExpr*>(&other)) value_ = constant->value_;
        return *this;
    }
    bool evaluate(IVyreAttributeBin*, const VyreAttributeTableKey&) override { return true; }
    bool getValue(double& value) const override {
        value = value_;
        return true;
    }
    void invalidate() override {}
    void getError(Error&) const override {}

private:
    double value_;
};
