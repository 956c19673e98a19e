// Attributes that a class of objects defines by an expression, worked out for one of them.

#include "attributes/AttributeExpr.h"
#include "attributes/VyreAttributeBin.h"
#include "dbobject/VyreBaseProtocols.h"
#include "expressions/ExpressionTypeInfo.h"
#include "settings/base/DrawingSettings.h"

// An attribute that is being worked out for an object. Expressions may name others, so there may be several.
class Evaluation {
public:
    Evaluation(std::uint32_t id, const OxDbDatabase* drawing)
        : id_(id), drawing_(drawing), outer_(innermost_), chain_(outer_ ? outer_->chain_ + 1 : 1) {
        innermost_ = this;
    }
    ~Evaluation() { innermost_ = outer_; }
    Evaluation(const Evaluation&) = delete;
    Evaluation& operator=(const Evaluation&) = delete;

    // Whether it came back to itself, for whatever object.
    bool isCircular() const {
        // Nobody needs chains of this length, but a damaged drawing may have one that the machine's stack can't take.
        if (chain_ > 100) return true;
        for (const Evaluation* other = outer_; other; other = other->outer_)
            if (other->id_ == id_ && other->drawing_ == drawing_) return true;
        return false;
    }

private:
    const std::uint32_t id_;
    const OxDbDatabase* const drawing_;
    const Evaluation* const outer_;
    const int chain_;
    static inline const Evaluation* innermost_ = nullptr;
};

bool VyreAttributeBin::getDouble(VyreAttribute& attribute, const Key& key) const {
    OxRxClass* const oxClass = objectClass();
    if (attribute.kind() != VyreAttribute::kEXPRESSION || !oxClass) return false;
    auto* const protocols = dynamic_cast<VyreBaseProtocols*>(oxClass->queryX(VyreBaseProtocols::desc()));
    const OxDbObjectId definition = protocols ? protocols->getClassNodeId(database(), oxClass) : OxDbObjectId();
    return definition.isValid() && evaluateExpression(attribute, definition, key);
}

bool VyreAttributeBin::evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const {
    if (!dynamic_cast<VyreAttributeTypeInfoExpression*>(VyreAttribute::getTypeInfo(attribute.id(), database())))
        return false;
    attribute = readObjectSetting(definition, attribute.id());
    auto* const expression = VyreAttribute::Expr::of(attribute);
    if (!expression) return false;

    const Evaluation evaluation(attribute.id(), database());
    if (evaluation.isCircular()) {
        expression->invalidate();
        return true;
    }
    return expression->evaluate(const_cast<VyreAttributeBin*>(this), key);
}
