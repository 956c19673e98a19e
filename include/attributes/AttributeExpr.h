#pragma once

#include "attributes/VyreAttribute.h"
#include "dbobject/base/VyreSerializableRxObject.h"

class IVyreAttributeBin;
class VyreAttributeTableKey;

// What the expression kinds hold: something that can be worked out for an object.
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
    // Reads what it needs from the bin. False when it fails; `getError` says why.
    virtual bool evaluate(IVyreAttributeBin* bin, const VyreAttributeTableKey& key) = 0;
    // What the last evaluation gave; false when it failed with an error code. Before the first one, and after a failure
    // without a code, it's `noValue`.
    virtual bool getValue(double& value) const = 0;
    static constexpr double noValue = -1e20;
    // The same for whoever shows it or calculates with it: false wherever there is none, and `value` stays.
    bool getResult(double& value) const;
    // After it was asked for while being evaluated.
    virtual void invalidate() = 0;
    virtual void getError(Error& error) const = 0;

    // What an attribute of the two expression kinds holds; null for any other.
    static Expr* of(const VyreAttribute& attribute) {
        const Kind kind = attribute.kind();
        return kind == kEXPRESSION || kind == kEXPRESSIONDEF ? attribute.value<Expr*>() : nullptr;
    }
    static Expr* cast(OxRxObject* object) { return oxrxCast<Expr>(object); }

protected:
    Expr() = default;
    Expr(const Expr&) = default;
};
