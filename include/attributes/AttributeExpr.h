#pragma once

#include "attributes/VyreAttribute.h"
#include "dbobject/base/VyreSerializableRxObject.h"

class IVyreAttributeBin;
class VyreAttributeTableKey;

// The content of an attribute of kind EXPRESSION or EXPRESSIONDEF: a formula that can be evaluated for an object.
class VyreAttribute::Expr : public VyreSerializableRxObject {
    VYRE_DECLARE_CLASS(Expr);

    struct Error {
        std::uint32_t code = 0;
        std::uint32_t atom = 0;
        std::uint32_t position = 0;
    };

    Expr* clone() const override = 0;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler*, const int&) override { return Quarn::eOk; }
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler*, const int&) const override { return Quarn::eOk; }
    virtual Expr& operator=(const Expr& other) = 0;
    // Evaluates the expression with values from the bin. Returns false if that fails; `getError` gets the reason.
    virtual bool evaluate(IVyreAttributeBin* bin, const VyreAttributeTableKey& key) = 0;
    // Gets the result of the last evaluation. Returns false if the evaluation failed with an error code. Before the
    // first evaluation, and after a failure without an error code, `value` is set to `noValue`.
    virtual bool getValue(double& value) const = 0;
    static constexpr double noValue = -1e20;
    // Gets the result in order to show it or to calculate with it. Returns false and leaves `value` unchanged if there
    // is no result, for whatever reason.
    bool getResult(double& value) const;
    // Called if the expression depends on itself. It then counts as failed.
    virtual void invalidate() = 0;
    virtual void getError(Error& error) const = 0;

    // Returns the expression that an attribute holds, or null if it has none or is of another kind.
    static Expr* of(const VyreAttribute& attribute) {
        const Kind kind = attribute.kind();
        return kind == kEXPRESSION || kind == kEXPRESSIONDEF ? attribute.value<Expr*>() : nullptr;
    }
    static Expr* cast(OxRxObject* object) { return oxrxCast<Expr>(object); }

protected:
    Expr() = default;
    Expr(const Expr&) = default;
};
