#include "attributes/AttributeFiling.h"
#include "attributes/AttributeTypeInfos.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/fields/KivULongFilterList.h"
#include "database/CloneOperation.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "machine/Guid.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/TreeCopy.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Functions of class nodes for the attributes that users have added to a class. A class node stores what all objects of
// a class share. Each user's attribute has a definition, which is a node. The definitions are grouped by
// classifications, which are children of the class node.

using Definition = VyreDbUserDefinedAttribute;
using Classification = VyreDbUserDefinedAttributeClassification;

static VyreDbTreeOidList childrenOf(const VyreDbTreeNode& node, const VyreTreeoidFilter& filter) {
    VyreDbTreeOidList ids;
    node.getChildren(ids, false, filter);
    return ids;
}

// --- classifications ---

OxDbObjectId VyreDbClassNode::addClassification(VyreAtom key) {
    freeKeyOfErased(*this, key);
    return addNewChild(std::make_unique<Classification>(key));
}

OxDbObjectId VyreDbClassNode::getClassification(VyreAtom key) {
    const OxDbObjectId present = ::findChildByKey(objectId(), key);
    return present.isNull() ? addClassification(key) : present;
}

void VyreDbClassNode::getClassificationKeys(KivULongList& keys) const {
    for (const OxDbObjectId id : childrenOf(*this, UserAttrClassificationFilter()))
        if (const VyreAtom key = getTreeNodeKey(id); !key.isNull()) keys.add_tail(key.id());
}

// --- definitions ---

void VyreDbClassNode::getDefinitions(VyreDbTreeOidList& ids) const {
    const UserAttrFilter definitions;
    getChildren(ids, false, definitions);
    for (const OxDbObjectId id : childrenOf(*this, UserAttrClassificationFilter()))
        if (const SmartObject<Classification> node(id); node) node->getChildren(ids, false, definitions);
}

OxDbObjectId VyreDbClassNode::findDefinition(std::uint32_t id) const {
    const UserAttrFilter definitions;
    OxDbObjectId found;
    if (findChildByKey(id, found, false) && definitions.accept(found)) return found;
    for (const OxDbObjectId classification : childrenOf(*this, UserAttrClassificationFilter()))
        if (found = ::findChildByKey(classification, id); definitions.accept(found)) return found;
    return {};
}

OxDbObjectId VyreDbClassNode::addDefinition(std::unique_ptr<Definition> definition, VyreAtom category) {
    return addNode(getClassification(category.isNull() ? Classification::unclassified : category),
                   std::move(definition));
}

std::uint32_t VyreDbClassNode::addUserAttributeEntry(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info) {
    if (!id || !info) return 0;
    info->setOwnerData(reinterpret_cast<std::uintptr_t>(getRxClass()));
    if (!info->getCategory()) info->setCategory(Classification::unclassified);
    const VyreAtom category = info->getCategory();
    const OxDbObjectId present = findDefinition(id);
    info->setDefinitionNodeId(present);
    const VyreAttributeTypeInfo* const former = VyreAttribute::lookupTypeInfo(id, database());
    const OxDbObjectId known = former ? former->getDefinitionNodeId() : OxDbObjectId();
    // `registerAttributeTypeInfo` replaces the attribute's type info. Undo must be able to restore it, so first record
    // one of the attribute's definitions: its undo record contains the type info.
    if (const SmartObject<Definition> definition(known, OxDb::kForWrite); definition) definition->assertWriteEnabled();
    registerAttributeTypeInfo(id, std::move(info), database());
    if (present.isNull()) {
        addDefinition(std::make_unique<Definition>(id), category);
        return id;
    }
    const SmartObject<VyreDbTreeNode> place(getTreeParentId(present), OxDb::kForWrite);
    const SmartObject<VyreDbTreeNode> classification(getClassification(category), OxDb::kForWrite);
    if (place && classification) moveUserDefinedAttribute(id, place.get(), classification.get(), this);
    return id;
}

std::uint32_t VyreDbClassNode::createUserDefinedAttribute(VyreAtom kindTemplate, const CString& name, const GUID& given,
                                                          const VyreAttributeTypeInfo* info) {
    if (name.IsEmpty()) return 0;
    const GUID guid = given == GUID() ? newGuid().value_or(GUID()) : given;
    CString globalName;
    if (!VyreAttribute::guidToString(guid, globalName)) return 0;
    const std::uint32_t id = VyreAtom::findOrCreate(globalName + name, kindTemplate).id();
    if (!info) return id;
    addUserAttributeEntry(id, info->duplicate());
    // Store a value for the attribute in the class node, even if it is empty. Otherwise, objects of the class wouldn't
    // list the attribute.
    if (!hasAttribute(id)) setAttribute(VyreAttribute(id));
    return id;
}

std::uint32_t VyreDbClassNode::createUserDefinedAttributeFromClass(VyreAtom kindTemplate, const CString& name,
                                                                   const GUID& guid, const OxRxClass* typeInfoClass) {
    if (name.IsEmpty()) return 0;
    if (!typeInfoClass) return createUserDefinedAttribute(kindTemplate, name, guid, nullptr);
    if (!typeInfoClass->isDerivedFrom(VyreAttributeTypeInfo::desc())) return 0;
    const std::unique_ptr<OxRxObject> made(typeInfoClass->create());
    const auto* const info = dynamic_cast<const VyreAttributeTypeInfo*>(made.get());
    return info ? createUserDefinedAttribute(kindTemplate, name, guid, info) : 0;
}

// Removes an attribute that users have added to the class, by erasing its definition. If no other class has the
// attribute, this also removes its type info.
bool VyreDbClassNode::removeUserDefinedAttribute(std::uint32_t id) {
    if (const SmartObject<Definition> definition(findDefinition(id), OxDb::kForWrite); definition) {
        const OxDbObjectId parent = definition->getParentId();
        // Remove the definition from its parent's list of children only after it has been erased. If it can't be
        // erased, it must remain in the list.
        if (!definition->erase()) ::removeChildByKey(parent, id);
    }
    return true;
}

// --- moving and copying ---

bool VyreDbClassNode::moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* source, VyreDbTreeNode* target,
                                               VyreDbClassNode* targetClass) {
    if (!targetClass) targetClass = dynamic_cast<VyreDbClassNode*>(target);
    if (!source || !target || !targetClass || !VyreAttribute::isUserDefined(id)) return false;
    OxDbObjectId definition;
    if (!source->findChildByKey(id, definition, false) || target->hasChildWithKey(id, false)) return false;
    if (targetClass != this && !targetClass->findDefinition(id).isNull()) return false;
    assertWriteEnabled();
    freeKeyOfErased(*target, id);
    if (!source->moveChildTo(id, target)) return false;
    if (const SmartObject<Definition> moved(definition, OxDb::kForWrite); moved && target != targetClass)
        moved->setCategory(target->getAtom(kGeneralName));
    if (targetClass != this) copyValueTo(id, definition, *targetClass);
    return true;
}

void VyreDbClassNode::copyValueTo(std::uint32_t id, OxDbObjectId definition, VyreDbClassNode& target) {
    target.addWatcher(id, definition);
    if (VyreAttribute value(id); ownAttributes() && ownAttributes()->getAttribute(value)) target.setAttribute(value);
}

bool VyreDbClassNode::moveClassificationTo(VyreAtom key, VyreDbClassNode& target) {
    const SmartObject<Classification> source(::findChildByKey(objectId(), key), OxDb::kForWrite);
    if (!source) return false;
    KivULongList ids;
    source->getChildKeys(ids, false, UserAttrFilter());
    const bool isKnown = std::ranges::any_of(ids, [&](auto id) { return !target.findDefinition(id).isNull(); });
    if (!isKnown && ::findChildByKey(target.objectId(), key).isNull()) {
        freeKeyOfErased(target, key);
        if (!moveChildTo(key, &target)) return false;
        for (const std::uint32_t id : ids) copyValueTo(id, ::findChildByKey(source->objectId(), id), target);
        return true;
    }
    const SmartObject<Classification> present(target.getClassification(key), OxDb::kForWrite);
    bool hasMoved = false;
    for (const std::uint32_t id : ids) hasMoved |= moveUserDefinedAttribute(id, source.get(), present.get(), &target);
    return hasMoved;
}

std::uint32_t VyreDbClassNode::mergeUserAttributesInto(VyreDbClassNode& target) {
    std::uint32_t moves = 0;
    for (const OxDbObjectId child : childrenOf(*this, UserAttrFilter())) {
        const VyreAtom id = getTreeNodeKey(child);
        const SmartObject<Definition> definition(child);
        VyreAtom category = definition ? definition->record().category : VyreAtom();
        if (category.isNull() || VyreAttribute::kindOf(id.id()) == VyreAttribute::kEXPRESSION)
            category = Classification::unclassified;
        const SmartObject<Classification> classification(getClassification(category), OxDb::kForWrite);
        moves += moveUserDefinedAttribute(id.id(), this, classification.get(), this);
    }
    KivULongList keys;
    getClassificationKeys(keys);
    for (const std::uint32_t key : keys) moves += moveClassificationTo(key, target);

    if (!ownAttributes()) return moves;
    const VyreAttributeUDPFilter userDefined;
    KivULongFilterList ids(userDefined);
    ownAttributes()->getAttrIds(ids);
    for (const std::uint32_t id : ids) {
        VyreAttribute value(id);
        if (ownAttributes()->getAttribute(value)) target.setAttribute(value);
    }
    return moves;
}

// Changes a value from another drawing so that it means the same in this one: units, field codes, choices and object
// ids differ between drawings.
static void translateValue(VyreAttribute& value, OxDbDatabase* from, OxDbDatabase* to, OxDbIdMapping* map) {
    if (CString text; VyreAttribute::isText(value.id()) && !value.getString(text))
        value.setString(fieldTextForDrawing(value.id(), text, from, to));
    if (value.kind() == VyreAttribute::kENUM)
        value.setValue<std::int32_t>(AttributeTypeInfos::choiceInDrawing(value, from, to));
    if (value.kind() == VyreAttribute::kDOUBLE)
        value.setValue<double>(AttributeTypeInfos::numberInDrawing(value, from, to));
    if (value.isObjectId()) {
        OxDbIdPair pair{value.value<OxDbObjectId>(), {}};
        if (map && !map->compute(pair)) {
            // Copied objects may not use this style or layer themselves, so it may not have been copied yet.
            TreeCopy copy(*to, *map);
            CloneOperation* const operation = map->operation();
            const bool isRecord = pair.source.isKindOf(OxDbSymbolTableRecord::desc());  // a text style, for example
            if (copy.isLiveNode(pair.source)) {
                pair.target = copy.copyToTarget(pair.source, false);
            } else if (operation && isRecord && value.kind() == VyreAttribute::kHARDPOINTER) {
                // A block that has the name of the inserted drawing can't be copied, so the value becomes null.
                const auto status = operation->follow(pair.source);
                if (status && status != Quarn::eDuplicateKey) operation->failWith(status);
                map->compute(pair);
            }
        }
        value.setValue<OxDbObjectId>(pair.target);
    }
}

void VyreDbClassNode::OnCopyUserAttributes(const VyreDbClassNode* source, OxDbIdMapping* map) {
    if (!source || source->getAtom(kGeneralName) != getAtom(kGeneralName)) return;
    VyreDbTreeOidList definitions;
    source->getDefinitions(definitions);
    for (const OxDbObjectId each : definitions) {
        const SmartObject<Definition> definition(each);
        if (!definition) continue;
        const std::uint32_t id = definition->attributeId();
        if (findDefinition(id).isNull()) {
            // If another class of this drawing already has the attribute, use the type info of that class: all classes
            // share one type info for each attribute.
            const auto* const present = VyreAttribute::lookupTypeInfo(id, database());
            const auto* const info = VyreAttribute::lookupTypeInfo(id, source->database());
            if (present)
                addDefinition(std::make_unique<Definition>(id), present->getCategory());
            else if (info) {
                auto copy = info->duplicate();
                AttributeTypeInfos::convertRange(*copy, source->database(), database());
                addUserAttributeEntry(id, std::move(copy));
            } else
                addDefinition(std::make_unique<Definition>(definition->record()), definition->record().category);
        }
        // Copy the value that the source's class node stores for the attribute, even if objects don't inherit it.
        // Without a stored value, objects of the class wouldn't list the attribute.
        VyreAttribute value(id);
        if (hasAttribute(id) || !source->ownAttributes() || !source->ownAttributes()->getAttribute(value)) continue;
        translateValue(value, source->database(), database(), map);
        setAttribute(value);
    }
}
