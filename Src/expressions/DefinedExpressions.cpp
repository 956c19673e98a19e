// Attributes that a class of objects defines by an expression, worked out for one of them.

#include <map>
#include <utility>

#include "attributes/VyreAttributeBin.h"
#include "database/OxDbObject.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/VyreBaseProtocols.h"

// An attribute that is being worked out for an object. Expressions may name others, so there may be several.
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

    // Whether it came back to itself, for whatever object.
    bool isCircular() const {
        // Nobody needs chains of this length, but a damaged drawing may have one that the machine's stack can't take.
        if (chain_ > 100) return true;
        for (const Evaluation* other = outer_; other; other = other->outer_)
            if (other->id_ == id_ && other->drawing_ == drawing_) return true;
        return false;
    }

    // Within the outermost evaluation nothing changes, and each attribute is worked out once. Otherwise those that name
    // others twice would take twice the time with each step: `IF({x} > 0, {x}, 0)`.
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

    // Nothing else may take the place of the object, or of a text that the key points to, before the outermost
    // evaluation ends.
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
    std::map<std::pair<const VyreAttributeBin*, std::uint32_t>, Result> results_;  // of the outermost one
    static inline Evaluation* innermost_ = nullptr;
};

bool VyreAttributeBin::getDouble(VyreAttribute& attribute, const Key& key) const {
    OxRxClass* const oxClass = objectClass();
    if (attribute.kind() != VyreAttribute::kEXPRESSION || !oxClass) return false;
    auto* const protocols = dynamic_cast<VyreBaseProtocols*>(oxClass->queryX(VyreBaseProtocols::desc()));
    const OxDbObjectId definition = protocols ? protocols->getClassNodeId(database(), oxClass) : OxDbObjectId();
    return definition.isValid() && evaluateExpression(attribute, definition, key);
}

bool VyreAttributeBin::evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const {
    // The object with the definition may itself have the attribute by a definition, so looking it up counts.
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
