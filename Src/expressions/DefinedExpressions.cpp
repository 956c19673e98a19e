// Evaluates attributes whose value is the result of an expression. The expression is defined for a whole class of
// objects.

#include <map>
#include <utility>

#include "attributes/VyreAttributeBin.h"
#include "database/OxDbObject.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/VyreBaseProtocols.h"

namespace {

// One evaluation of an attribute that is defined by an expression. Expressions can use each other, so evaluations can
// be nested.
class Evaluation {
public:
    Evaluation(std::uint32_t id, const VyreAttributeBin& bin, const VyreAttributeTableKey& key)
        : id_(id),
          bin_(bin),
          key_(key),
          drawing_(bin.database()),
          outer_(innermost_),
          outermost_(outer_ ? outer_->outermost_ : this),
          chain_(outer_ ? outer_->chain_ + 1 : 1) {
        innermost_ = this;
    }
    ~Evaluation() { innermost_ = outer_; }
    Evaluation(const Evaluation&) = delete;
    Evaluation& operator=(const Evaluation&) = delete;

    // Returns whether this attribute is already being evaluated for any object of the drawing.
    bool isCircular() const {
        // Treat a chain of more than 100 expressions that use each other as circular. Only a damaged drawing contains
        // such a chain, and a long one would overflow the stack.
        if (chain_ > 100) return true;
        for (const Evaluation* other = outer_; other; other = other->outer_)
            if (other->id_ == id_ && other->drawing_ == drawing_) return true;
        return false;
    }

    // Returns the stored result if the attribute was already evaluated during the outermost evaluation. Attributes
    // don't change during that time. Without stored results, `IF({x} > 0, {x}, 0)` would evaluate `x` twice. In a chain
    // of such expressions, each one would take twice as long as the previous one.
    bool getResult(VyreAttribute& attribute) const {
        const auto result = outermost_->results_.find({&bin_, id_});
        if (result == outermost_->results_.end() || !(result->second.key == key_)) return false;
        attribute = result->second.attribute;
        return true;
    }
    void keepResult(const VyreAttribute& attribute) const {
        if (this != outermost_ && isLasting()) outermost_->results_[{&bin_, id_}] = {key_, attribute};
    }

private:
    struct Result {
        VyreAttributeTableKey key;
        VyreAttribute attribute;
    };

    // Returns whether the result may be stored. Results are found by the address of the object and of the text in the
    // key. If one of them is destroyed before the outermost evaluation ends, another object or text could get the same
    // address.
    bool isLasting() const {
        const OxDbObject* const object = bin_.asDbObject();
        return (&bin_ == &outermost_->bin_ || (object && !object->objectId().isNull())) &&
               (!key_.isTableKey() || key_ == outermost_->key_);
    }

    const std::uint32_t id_;
    const VyreAttributeBin& bin_;
    const VyreAttributeTableKey& key_;
    const OxDbDatabase* const drawing_;
    Evaluation* const outer_;
    Evaluation* const outermost_;
    const int chain_;
    // The stored results of all nested evaluations. Only the outermost evaluation has any.
    std::map<std::pair<const VyreAttributeBin*, std::uint32_t>, Result> results_;
    static inline Evaluation* innermost_ = nullptr;
};

}  // namespace

bool VyreAttributeBin::getDouble(VyreAttribute& attribute, const Key& key) const {
    OxRxClass* const oxClass = objectClass();
    if (attribute.kind() != VyreAttribute::kEXPRESSION || !oxClass) return false;
    auto* const protocols = dynamic_cast<VyreBaseProtocols*>(oxClass->queryX(VyreBaseProtocols::desc()));
    const OxDbObjectId definition = protocols ? protocols->getClassNodeId(database(), oxClass) : OxDbObjectId();
    return definition.isValid() && evaluateExpression(attribute, definition, key);
}

bool VyreAttributeBin::evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const {
    // Begin the evaluation before looking up the definition. The look-up may need the value of this same attribute, and
    // would then never end. Only an evaluation that has begun is recognized as circular.
    const Evaluation evaluation(attribute.id(), *this, key);
    if (evaluation.isCircular()) {
        attribute = VyreAttributeExpr::makeAttribute(attribute.id(), {});
        VyreAttribute::Expr::of(attribute)->invalidate();
        return true;
    }
    if (evaluation.getResult(attribute)) return true;

    if (!dynamic_cast<VyreAttributeTypeInfoExpression*>(VyreAttribute::getTypeInfo(attribute.id(), database())))
        return false;
    attribute = readObjectSetting(definition, attribute.id());
    auto* const expression = VyreAttribute::Expr::of(attribute);
    if (!expression) return false;
    const bool isDone = expression->evaluate(const_cast<VyreAttributeBin*>(this), key);
    if (isDone) evaluation.keepResult(attribute);
    return isDone;
}
