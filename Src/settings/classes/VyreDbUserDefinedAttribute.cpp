#include "settings/classes/VyreDbUserDefinedAttribute.h"

#include <set>

#include "attributes/AttributeTypeInfos.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

using Quarn::ErrorStatus;
using Classification = VyreDbUserDefinedAttributeClassification;

VYRE_DEFINE_CLASS(VyreDbUserDefinedAttribute, VyreDbTreeNode, .creator = oxrxCreate<VyreDbUserDefinedAttribute>,
                  .dxfName = u"VYRE_USER_DEFINED_ATTRIBUTE", .module = u"VyreLand130")
VYRE_DEFINE_CLASS(VyreDbUserDefinedAttributeClassification, VyreDbTreeNode,
                  .creator = oxrxCreate<VyreDbUserDefinedAttributeClassification>,
                  .dxfName = u"VYRE_USER_DEFINED_ATTRIBUTE_CLASSIFICATION", .module = u"VyreLand130")

bool UserAttrFilter::accept(OxDbObjectId child) const {
    return child.isKindOf(VyreDbUserDefinedAttribute::desc());
}
bool UserAttrClassificationFilter::accept(OxDbObjectId child) const {
    return child.isKindOf(Classification::desc());
}

OxDbObjectId VyreDbUserDefinedAttribute::findClassNode() const {
    OxDbObjectId id = getParentId();
    std::set<OxDbObjectId> met;  // in a damaged drawing, nodes may be each other's parents
    while (!id.isKindOf(VyreDbClassNode::desc())) {
        const SmartObject<VyreDbTreeNode> node(met.insert(id).second ? id : OxDbObjectId());
        if (!node) return {};
        id = node->getParentId();
    }
    return id;
}

std::vector<OxDbObjectId> VyreDbUserDefinedAttribute::findOthers() const {
    std::vector<OxDbObjectId> found;
    VyreDbTreeOidList classNodes;
    getChildrenByFilter(::findChildByKey(getRootNode(database(), false), kClassNodesKey), classNodes);
    for (const OxDbObjectId id : classNodes) {
        const SmartObject<VyreDbClassNode> node(id);
        const OxDbObjectId definition = node ? node->findDefinition(attributeId()) : OxDbObjectId();
        if (!definition.isNull() && definition != objectId()) found.push_back(definition);
    }
    return found;
}

// --- the type info ---

// Returns the category that an attribute's type info names. The attribute's definition may be in another category: all
// classes that have the attribute share its type info, but each class has a separate definition.
static VyreAtom categoryOf(const VyreAttributeTypeInfo& info) {
    return info.getCategory() ? info.getCategory() : Classification::unclassified;
}
static bool isIn(VyreAtom category, OxDbObjectId definition) {
    return getTreeNodeKey(getTreeParentId(definition)) == category;
}

VyreAttributeTypeInfo* VyreDbUserDefinedAttribute::findTypeInfo() const {
    return database() ? VyreAttribute::lookupTypeInfo(attributeId(), database()) : nullptr;
}

UserAttributeRecord VyreDbUserDefinedAttribute::record() const {
    const VyreAttributeTypeInfo* const info = isErased() ? nullptr : findTypeInfo();
    return info ? recordOf(*info) : record_;
}

// Converts the attribute's type info to the record that is stored in the drawing. If the attribute is an expression,
// the record also names the class that formats its result. If this class isn't loaded, results are formatted as plain
// numbers, but the record keeps the name of the missing class.
UserAttributeRecord VyreDbUserDefinedAttribute::recordOf(const VyreAttributeTypeInfo& info) const {
    UserAttributeRecord record(attributeId(), info, database());
    record.definition = objectId();
    if (record.resultClass == VyreAttributeTypeInfoDouble::desc()->name() && !record_.resultClass.IsEmpty() &&
        !oxrxFindOxRxClass(record_.resultClass))
        record.resultClass = record_.resultClass;
    return record;
}

bool VyreDbUserDefinedAttribute::isDefinedElsewhere() const {
    const VyreAttributeTypeInfo* const info = findTypeInfo();
    const OxDbObjectId definition = info ? info->getDefinitionNodeId() : OxDbObjectId();
    return definition != objectId() && definition.isValid() && !definition.isEffectivelyErased();
}

bool VyreDbUserDefinedAttribute::isCategoryInUse() const {
    const VyreAttributeTypeInfo* const info = findTypeInfo();
    const VyreAtom category = info ? categoryOf(*info) : Classification::unclassified;
    return isIn(category, objectId()) ||
           std::ranges::any_of(findOthers(), [&](OxDbObjectId id) { return isIn(category, id); });
}

void VyreDbUserDefinedAttribute::registerTypeInfo() {
    if (!database()) return;
    record_.definition = objectId();
    VyreAttributeTypeInfo* info = findTypeInfo();
    if (!record_.typeInfoClass.IsEmpty() && !(info && recordOf(*info) == record_))
        if (auto made = record_.makeTypeInfo()) registerAttributeTypeInfo(attributeId(), std::move(made), database());
    info = findTypeInfo();
    if (!info) return;
    info->setDefinitionNodeId(objectId());
    record_ = recordOf(*info);
}

void VyreDbUserDefinedAttribute::setCategory(VyreAtom category) {
    assertWriteEnabled();
    record_.category = category;
    if (VyreAttributeTypeInfo* const info = findTypeInfo()) info->setCategory(category.id());
}

void VyreDbUserDefinedAttribute::afterAddNew() {
    if (!isDefinedElsewhere()) registerTypeInfo();
    const SmartObject<VyreDbClassNode> node(findClassNode());
    if (!node) return;
    node->addWatcher(attributeId(), objectId());
    // If the class node already stores a value for the attribute, copy it to the definition.
    if (node->ownAttributes()) node->ownAttributes()->getAttribute(defaultValue_);
}

// Erases the attribute's definition, or restores it if `erasing` is false. Undo and redo call this function too.
ErrorStatus VyreDbUserDefinedAttribute::subErase(bool erasing) {
    if (const auto status = VyreDbTreeNode::subErase(erasing)) return status;
    updateTypeInfoRegistration(!erasing);
    return Quarn::eOk;
}

void VyreDbUserDefinedAttribute::updateTypeInfoRegistration(bool comes) {
    if (comes) {
        if (!isDefinedElsewhere()) registerTypeInfo();
        return;
    }
    record_ = record();
    VyreAttributeTypeInfo* const info = findTypeInfo();
    // Other classes may have definitions of the same attribute. Find them before changing anything: if memory runs out
    // here, the attribute's type info is still complete.
    const std::vector<OxDbObjectId> others = findOthers();
    if (others.empty()) VyreAttribute::unregisterTypeInfo(attributeId(), database());
    if (others.empty() || !info) return;
    // The type info refers to the definition that is being erased. Let it refer to the definition in another class
    // instead, preferably to one in the same category.
    const auto found = std::ranges::find_if(others, [&](OxDbObjectId id) { return isIn(categoryOf(*info), id); });
    const OxDbObjectId next = found == others.end() ? others.front() : *found;
    info->setDefinitionNodeId(next);
    const SmartObject<VyreDbUserDefinedAttribute> heir(next, OxDb::kForWrite);
    if (heir) heir->setCategory(getTreeNodeKey(heir->getParentId()));
}

void VyreDbUserDefinedAttribute::attributeChanged(const VyreAttributeChange& change) {
    if (change.newValue.id() != attributeId() || change.newValue == defaultValue_) return;
    if (change.object != findClassNode()) return;  // the definition has been moved to another class
    assertWriteEnabled();
    defaultValue_ = change.newValue;
}

// Leaves the category of an attribute unchanged if it is that of another class. All classes that have the attribute
// share its type info, which names only one category.
int Classification::setKey(VyreAtom category) {
    const VyreAtom former = getAtom(kGeneralName);
    if (category == former) return 1;  // don't record a change of the attributes
    if (!VyreTypedOpen::setKey(category)) return 0;
    VyreDbTreeOidList definitions;
    getChildren(definitions, false, UserAttrFilter());
    for (const OxDbObjectId id : definitions) {
        const VyreAttributeTypeInfo* const info = VyreAttribute::lookupTypeInfo(getTreeNodeKey(id).id(), database());
        if (!info || categoryOf(*info) != former) continue;
        if (const SmartObject<VyreDbUserDefinedAttribute> definition(id, OxDb::kForWrite); definition)
            definition->setCategory(category);
    }
    return 1;
}

// --- filing ---

ErrorStatus VyreDbUserDefinedAttribute::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreDbTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    if (const auto status = defaultValue_.dwgOut(filer, version)) return status;
    return record().dwgOut(filer, version);
}

ErrorStatus VyreDbUserDefinedAttribute::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    if (const auto status = VyreDbTreeNode::dwgInFieldsVersioned(filer, version)) return status;
    if (const auto status = defaultValue_.dwgIn(filer, version)) return status;
    if (const auto status = record_.dwgIn(filer, version)) return status;
    if (record_.category.isNull() && defaultValue_.kind() != VyreAttribute::kEXPRESSION)
        record_.category = Classification::unclassified;
    const auto type = filer->filerType();
    if (type == OxDbDwgFiler::kFileFiler) dumpPath();
    // All classes that have this attribute share its type info. So when undo restores the definition in any of these
    // classes, it must also restore the type info.
    if (type == OxDbDwgFiler::kUndoFiler && !isErased()) registerTypeInfo();
    // If the definition is a copy, register its type info only after the host has replaced the ids in the copy. Before
    // that, the copy may still be deleted.
    const bool comes = type == OxDbDwgFiler::kFileFiler || type == OxDbDwgFiler::kIdXlateFiler;
    if (comes && !isDefinedElsewhere()) {
        const VyreAttributeTypeInfo* const former = findTypeInfo();
        registerTypeInfo();
        VyreAttributeTypeInfo* const info = findTypeInfo();
        // If the type info was already registered, its range has this drawing's unit.
        if (info && info != former && type == OxDbDwgFiler::kIdXlateFiler)
            AttributeTypeInfos::convertRange(*info, VyreDatabaseDataVyreBase::findSourceOfClones(database()),
                                             database());
    }
    return Quarn::eOk;
}

// --- audit ---

ErrorStatus VyreDbUserDefinedAttribute::audit(OxDbAuditInfo* info) {
    const auto status = VyreDbTreeNode::audit(info);
    if (!info || status == Quarn::eUnrecoverableErrors) return status;
    VyreAttributeTypeInfo* const typeInfo = VyreAttribute::lookupTypeInfo(attributeId(), database());
    if (!typeInfo || defaultValue_.kind() == VyreAttribute::kEXPRESSION) return status;

    auto answer = status;
    const auto isFixing = [&] {
        info->errorsFound(1);
        if (!info->fixErrors()) answer = Quarn::eLeftErrorsUnfixed;
        return info->fixErrors();
    };
    if (!typeInfo->getCategory() && isFixing()) {
        typeInfo->setCategory(Classification::unclassified);
        info->errorsFixed(1);
    }
    const OxDbObjectId parent = getParentId();
    const bool isInClassNode = parent.isKindOf(VyreDbClassNode::desc());
    const VyreAtom category = categoryOf(*typeInfo);
    if ((!isInClassNode && isCategoryInUse()) || !isFixing()) return answer;
    if (isInClassNode) typeInfo->setCategory(Classification::unclassified);
    return moveToClassification(parent, isInClassNode ? Classification::unclassified : category, *info);
}

ErrorStatus VyreDbUserDefinedAttribute::moveToClassification(OxDbObjectId parentId, VyreAtom category,
                                                             OxDbAuditInfo& info) {
    const SmartObject<VyreDbClassNode> classNode(findClassNode(), OxDb::kForWrite);
    const SmartObject<VyreDbTreeNode> target(classNode ? classNode->getClassification(category) : OxDbObjectId(),
                                             OxDb::kForWrite);
    const SmartObject<VyreDbTreeNode> parent(parentId, OxDb::kForWrite);
    if (!target || !parent) return Quarn::eUnrecoverableErrors;
    // If the target already contains a definition of this attribute, this node is a duplicate. Erase it.
    if (target->hasChildWithKey(attributeId(), false)) {
        parent->removeChildByKey(attributeId());
        erase();
        info.errorsFixed(1);
        return Quarn::eOk;
    }
    if (!parent->moveChildTo(attributeId(), target.get())) return Quarn::eUnrecoverableErrors;
    info.errorsFixed(1);
    return Quarn::eFixedAllErrors;
}
