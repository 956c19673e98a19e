// Attributes that a class of objects defines by an expression, worked out for one of them.

#include "attributes/AttributeExpr.h"
#include "attributes/VyreAttributeBin.h"
#include "dbobject/VyreBaseProtocols.h"
#include "expressions/ExpressionTypeInfo.h"
#include "settings/base/DrawingSettings.h"

// Expressions may name others. Nobody needs chains of this length, but a damaged drawing may have one that the
// machine's stack can't take.
static constexpr int longestChain = 100;

bool VyreAttributeBin::getDouble(VyreAttribute& attribute, const Key& key) const {
    OxRxClass* const oxClass = objectClass();
    if (attribute.kind() != VyreAttribute::kEXPRESSION || !oxClass) return false;
    auto* const protocols = dynamic_cast<VyreBaseProtocols*>(oxClass->queryX(VyreBaseProtocols::desc()));
    const OxDbObjectId definition = protocols ? protocols->getClassNodeId(database(), oxClass) : OxDbObjectId();
    return definition.isValid() && evaluateExpression(attribute, definition, key);
}

bool VyreAttributeBin::evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const {
    auto* const info =
        dynamic_cast<VyreAttributeTypeInfoExpression*>(VyreAttribute::getTypeInfo(attribute.id(), database()));
    if (!info) return false;
    attribute = readObjectSetting(definition, attribute.id());
    auto* const expression =
        attribute.kind() == VyreAttribute::kEXPRESSION ? attribute.value<VyreAttribute::Expr*>() : nullptr;
    if (!expression) return false;

    using Evaluation = VyreAttributeTypeInfoExpression::Evaluation;
    if (info->isBeingEvaluated() || Evaluation::running() == longestChain) {
        expression->invalidate();
        return true;
    }
    const Evaluation evaluation(*info);
    return expression->evaluate(const_cast<VyreAttributeBin*>(this), key);
}
