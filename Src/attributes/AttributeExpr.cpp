/*
 * Registers the runtime class of expressions and separates usable results from missing ones.
 */
#include "attributes/AttributeExpr.h"

using Expr = VyreAttribute::Expr;

static VyreRuntimeClass runtimeClass(u"VyreAttribute::Expr", u"VyreSerializableRxObject", typeid(Expr),
                                     typeid(VyreSerializableRxObject), Expr::rxInit, Expr::desc, VyreClassTraits{},
                                     &moduleInstanceHandle);

OxRxClass* Expr::rxInit() {
    return runtimeClass.make();
}
OxRxClass* Expr::desc() {
    return runtimeClass.find();
}
OxRxClass* Expr::isA() const {
    return desc();
}

bool Expr::getResult(double& value) const {
    // Also catches an evaluation that succeeds without setting a number. `value` is then left
    // unchanged.
    double given = noValue;
    if (!getValue(given) || given == noValue) return false;
    value = given;
    return true;
}

// Copies nothing, so assigning through this base leaves the target as it was.
Expr& Expr::operator=(const Expr&) {
    return *this;
}
