#include "attributes/GeneralAttributes.h"
#include "attributes/fields/KivULongFilterList.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

using Quarn::ErrorStatus;
using Definition = VyreDbUserDefinedAttribute;
using Classification = VyreDbUserDefinedAttributeClassification;

// Finds and fixes errors in a class node: the node that stores the attributes that all objects of a class share. Each
// attribute that users have added has a definition, which is a node below the class node. The host calls `audit` in
// several passes. The first pass moves misplaced definitions, and later passes check the content of all definitions.
class VyreDbClassNode::Audit {
public:
    Audit(VyreDbClassNode& node, const OxDbAuditInfo& info) : node_(node), isFixing_(info.fixErrors()) {}

    void checkPlaces() {
        if (node_.getAtom(kGeneralName) == VyreAtom::findOrCreate(u"VyreDbCogoPoint", {}) &&
            node_.className_ == u"VyreDbPointGroup")
            check([&] {
                node_.setClassName(u"VyreDbCogoPoint");
                return true;
            });
        VyreDbTreeOidList misplaced;
        node_.getChildren(misplaced, false, UserAttrFilter());
        for (const OxDbObjectId id : misplaced)
            if (const SmartObject<Definition> definition(id, OxDb::kForWrite); definition) checkPlace(*definition);
    }

    void checkDefinitions() {
        VyreDbTreeOidList definitions;
        node_.getDefinitions(definitions);
        for (const OxDbObjectId id : definitions)
            if (const SmartObject<Definition> definition(id); definition) checkTypeInfo(*definition);
        if (!node_.ownAttributes()) return;
        const VyreAttributeUDPFilter userDefined;
        KivULongFilterList ids(userDefined);
        node_.ownAttributes()->getAttrIds(ids);
        for (const std::uint32_t id : ids) checkValue(id);
    }

    ErrorStatus report(OxDbAuditInfo& info, ErrorStatus status) const {
        if (!found_) return status;
        info.errorsFound(found_);
        if (isFixing_) info.errorsFixed(fixed_);
        return found_ == fixed_ ? Quarn::eFixedAllErrors
               : isFixing_      ? Quarn::eUnrecoverableErrors
                                : Quarn::eLeftErrorsUnfixed;
    }

private:
    // Counts an error. If the audit fixes errors, also calls `fix`, which returns whether it has fixed the error.
    template <class Fix>
    void check(Fix&& fix) {
        ++found_;
        if (isFixing_) fixed_ += fix();
    }

    VyreAttributeTypeInfo* typeInfoOf(std::uint32_t id) const {
        return VyreAttribute::lookupTypeInfo(id, node_.database());
    }

    // Moves a definition that is directly below the class node to a classification. Classifications are children of the
    // class node that group the definitions of attributes.
    void checkPlace(Definition& definition) {
        const VyreAtom id = definition.attributeId();
        check([&] { return node_.removeChildByKey(id); });
        if (!isFixing_ || !node_.findDefinition(id.id()).isNull()) return;
        check([&] {
            const VyreAtom category = definition.record().category;
            const bool isPlain = category.isNull() || VyreAttribute::kindOf(id.id()) == VyreAttribute::kEXPRESSION;
            const OxDbObjectId classification =
                node_.getClassification(isPlain ? VyreAtom(Classification::unclassified) : category);
            definition.setOwnerId({});
            return ::addChildReferenceEx(classification, definition.objectId(), id, true) != 0;
        });
    }

    void checkTypeInfo(const Definition& definition) {
        const std::uint32_t id = definition.attributeId();
        const VyreAttributeTypeInfo* const info = typeInfoOf(id);
        if (!info) {
            if (isUnloaded(definition.record())) return;
            return check([&] { return restoreTypeInfo(definition) || node_.VyreDbTreeNode::removeAttribute(id); });
        }
        if (info->getDefinitionNodeId() != definition.objectId() && !definition.isDefinedElsewhere())
            check([&] {
                typeInfoOf(id)->setDefinitionNodeId(definition.objectId());
                return true;
            });
        VyreAttribute value(id);
        const bool hasValue = node_.ownAttributes() && node_.ownAttributes()->getAttribute(value);
        if (!hasValue || (info->isUserAttribute() && !(value == definition.defaultValue())))
            check([&] { return node_.setAttribute(definition.defaultValue()); });
    }

    // Returns whether an attribute's type info can't be created because its class isn't loaded. In this case, the audit
    // leaves the attribute's definition unchanged: the class may be loaded when the drawing is opened again.
    static bool isUnloaded(const UserAttributeRecord& record) {
        return !record.typeInfoClass.IsEmpty() && !oxrxFindOxRxClass(record.typeInfoClass);
    }

    // Creates an attribute's missing type info from the attribute's definition. If the definition doesn't describe a
    // type info, uses the default one for attributes of this kind, such as text or numbers.
    bool restoreTypeInfo(const Definition& definition) {
        const std::uint32_t id = definition.attributeId();
        UserAttributeRecord record = definition.record();
        if (record.typeInfoClass.IsEmpty()) record = UserAttributeRecord::plainOf(id);
        record.definition = definition.objectId();
        return registerAttributeTypeInfo(id, record.makeTypeInfo(), node_.database());
    }

    // Checks a user's attribute for which the class node stores a value. Removes the value if the attribute has no
    // definition. Also corrects the category in the type info if no class has the attribute in this category.
    void checkValue(std::uint32_t id) {
        VyreAttributeTypeInfo* const info = typeInfoOf(id);
        const SmartObject<Definition> definition(info ? info->getDefinitionNodeId() : node_.findDefinition(id));
        if (!definition || definition->getParentId().isNull())
            return check([&] { return node_.VyreDbTreeNode::removeAttribute(id); });
        const OxDbObjectId parent = definition->getParentId();
        if (info && UserAttrClassificationFilter().accept(parent) && !definition->isCategoryInUse())
            check([&] {
                info->setCategory(getTreeNodeKey(parent).id());
                return true;
            });
    }

    VyreDbClassNode& node_;
    const bool isFixing_;
    int found_ = 0, fixed_ = 0;
};

ErrorStatus VyreDbClassNode::audit(OxDbAuditInfo* info) {
    const auto status = VyreDbTreeNode::audit(info);
    if (!info || status == Quarn::eUnrecoverableErrors || !database()) return status;
    Audit audit(*this, *info);
    info->pass() == 1 ? audit.checkPlaces() : audit.checkDefinitions();
    return audit.report(*info, status);
}
