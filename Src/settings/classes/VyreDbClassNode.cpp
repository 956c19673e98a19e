/*
 * Keeps one node per entity class in a drawing's settings tree, holding the attributes and the
 * root folder for that class. A lookup maps a class to the class that serves it, tries a
 * per-drawing cache and then the tree, and creates a missing node with undo disabled unless the
 * drawing is being saved. Each node stores only the name of its class, so questions about built-in
 * attributes go to a temporary prototype object made from that name, while user-defined attributes
 * come from the node's own attribute bin. The folder id has its own undo record, which setFolderId
 * writes and applyPartialUndo reads back in the same order.
 */
#include "settings/classes/VyreDbClassNode.h"

#include "attributes/GeneralAttributes.h"
#include "attributes/fields/KivULongFilterList.h"
#include "database/OxDbDatabase.h"
#include "dbobject/base/PartialUndo.h"
#include "expressions/ExpressionAttribute.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"
#include "runtime/OxRxDictionary.h"
#include "runtime/ScopedValue.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/TypeInfoClasses.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

VYRE_DEFINE_CLASS(VyreDbClassNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbClassNode>,
                  .dxfName = u"VYRE_CLASS_NODE", .module = u"VyreLand130", .parent = u"VyreDbXTreeNode")

// --- finding and making class nodes ---

static VyreBaseProtocols* protocolsOf(const OxRxClass& oxClass) {
    return dynamic_cast<VyreBaseProtocols*>(oxClass.queryX(VyreBaseProtocols::desc()));
}

static VyreAtom keyOf(const OxRxClass& oxClass) {
    return VyreAtom::findOrCreate(oxClass.name(), {});
}

// Looks in the drawing's cache first and in the tree second. Returns a null id if neither has a
// node for the class, and never creates one.
static OxDbObjectId findClassNodeOf(OxDbDatabase* drawing, const OxRxClass& oxClass) {
    // A cached id can outlive its node, for example when the creation of the node is undone. So an
    // entry counts only while it is valid and not effectively erased; otherwise the tree is
    // searched and the entry is overwritten below.
    DrawingSettingsData* const kept = DrawingSettingsData::of(drawing);
    if (kept)
        if (const auto found = kept->classNodes.find(&oxClass); found != kept->classNodes.end())
            if (found->second.isValid() && !found->second.isEffectivelyErased()) return found->second;
    const OxDbObjectId container = findChildByKey(VyreDbTreeNode::getRootNode(drawing, false), kClassNodesKey);
    const OxDbObjectId node = findChildByKey(container, keyOf(oxClass));
    // Entities inherit attributes from their class node. In a damaged drawing, an entity may be stored in place of this
    // node. It would then inherit from itself, and looking up an attribute would never end.
    if (!node.isKindOf(VyreDbClassNode::desc())) return {};
    // Cache the id only after the kind check above, because the cached path returns it without
    // checking the kind again.
    if (kept) kept->classNodes[&oxClass] = node;
    return node;
}

// The container is itself a class node, but it is made with a key and no class name. Class nodes
// are its children, keyed by the name of their class.
OxDbObjectId VyreDbClassNode::getContainer(OxDbDatabase* drawing) {
    const VyreUndoDisabler undisturbed(drawing);
    return addNode(getRootNode(drawing, true), std::make_unique<VyreDbClassNode>(VyreAtom(kClassNodesKey)));
}

// The node found may belong to another class than `oxClass`: the protocols name the class whose
// node serves it, and that class supplies both the key and the class name. Returns a null id if
// the drawing or class is null, if the class has no protocols, or if they name no class.
OxDbObjectId VyreDbClassNode::getClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) {
    VyreBaseProtocols* const protocols = drawing && oxClass ? protocolsOf(*oxClass) : nullptr;
    const OxRxClass* const served = protocols ? protocols->getClassNodeClass(const_cast<OxRxClass*>(oxClass)) : nullptr;
    if (!served) return {};
    const OxDbObjectId present = findClassNodeOf(drawing, *served);
    VyreBaseServices* const services = getVyreBaseServices();
    // While the drawing is being saved, a missing node stays missing even if `create` is true, so
    // callers must be prepared for a null id.
    if (!present.isNull() || !create || (services && services->isSaving(drawing))) return present;

    // A look-up may create the node. That isn't a change made by the user, so it must not become an undo step.
    const VyreUndoDisabler undisturbed(drawing);
    addNode(getContainer(drawing), std::make_unique<VyreDbClassNode>(keyOf(*served), served->name()));
    // Search again instead of using the result of addNode: this applies the kind check to whatever
    // is now stored under the key, and fills the cache.
    const OxDbObjectId made = findClassNodeOf(drawing, *served);
    if (const SmartObject<VyreDbClassNode> node(made, OxDb::kForWrite); node) node->upgradeFromPreviousVersion();
    return made;
}

// The node gets a class name but an empty key, and it isn't added to any drawing. The caller owns
// it.
std::unique_ptr<VyreDbClassNode> VyreDbClassNode::createClassNode(const OxRxClass& oxClass) {
    return std::make_unique<VyreDbClassNode>(VyreAtom(), oxClass.name());
}

// Creates nodes only for classes whose protocols want one, but also upgrades nodes that already
// exist for other classes. A node made here is upgraded twice, once in getClassNode and once
// below, and a node that serves several classes is reached once for each. So
// upgradeFromPreviousVersion must tolerate repeated calls.
void VyreDbClassNode::createClassNodes(OxDbDatabase* drawing) {
    std::vector<OxRxClass*> classes;
    getDerivedClasses(OxRxObject::desc(), classes);
    for (const OxRxClass* const oxClass : classes) {
        VyreBaseProtocols* const protocols = protocolsOf(*oxClass);
        const OxDbObjectId id = getClassNode(drawing, oxClass, protocols && protocols->wantsClassNode());
        if (const SmartObject<VyreDbClassNode> node(id, OxDb::kForWrite); node) node->upgradeFromPreviousVersion();
    }
}

// Gives the protocols of each class a chance to adjust its node before the drawing is written.
// They are found through a prototype object, because the node knows its class only by name. Undo
// is off so that these adjustments don't become undo steps.
void VyreDbClassNode::prepareForSave(OxDbDatabase* drawing) {
    const VyreUndoDisabler undoOff(drawing);
    VyreDbTreeOidList ids;
    getChildrenByFilter(::findChildByKey(getRootNode(drawing, false), kClassNodesKey), ids);
    for (const OxDbObjectId id : ids) {
        const SmartObject<VyreDbClassNode> node(id, OxDb::kForWrite);
        if (!node) continue;
        const VyreDbClassNodePrototype prototype(node->className_);
        if (VyreBaseProtocols* const protocols = VyreBaseProtocols::of(prototype.object()))
            protocols->beforeClassNodeSave(prototype.object(), *node, classVersion());
    }
}

void VyreDbClassNode::setClassName(const CString& name) {
    // Return before beginChange, so that setting the same name again doesn't count as a change of
    // the node.
    if (name == className_) return;
    beginChange();
    className_ = name;
}

// Records only the former folder id for undo. The class descriptor is written first and the id
// second; applyPartialUndo relies on this order and on the id's type, so change both functions
// together.
void VyreDbClassNode::setFolderId(OxDbObjectId folder) {
    if (folder == folder_) return;
    beginChange(Change::allKinds, false);
    // Both the undo log and the undo record need the former id, so they must come before the
    // assignment at the end.
    if (database()) database()->undoLog().noteLostEntry(folder_);
    if (OxDbDwgFiler* const undo = getUndoFilerForPartialUndo(this)) {
        undo->writeAddress(VyreDbClassNode::desc());
        undo->writeHardOwnershipId(folder_);
    }
    folder_ = folder;
}

Quarn::ErrorStatus VyreDbClassNode::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    // Records of other classes, and records with nothing left to read, belong to the base class.
    if (recorder != VyreDbClassNode::desc() || !filer->remaining())
        return VyreDbTreeNode::applyPartialUndo(filer, recorder);
    OxDbHardOwnershipId folder;
    const auto status = filer->readHardOwnershipId(folder);
    // Going through setFolderId records the id being replaced in turn, if an undo filer is
    // present. That lets the step be reversed again.
    if (!status) setFolderId(folder);
    return status;
}

// Tells whether this node refers to the folder `owned`, relinking it if it has returned. If the
// node already names the folder, nothing changes; if it names another one and the folder hasn't
// returned, the answer is false and the entry stays as it is.
bool VyreDbClassNode::restoreEntryOf(OxDbObject& owned, bool hasReturned) {
    if (!oxrxCast<VyreDbClassFolderNode>(&owned)) return VyreDbTreeNode::restoreEntryOf(owned, hasReturned);
    if (owned.objectId() == folder_) return true;
    if (!hasReturned) return false;
    const accessOxDbObjectForWrite writing(this);
    setFolderId(owned.objectId());
    return true;
}

// --- the class ---

OxRxClass* VyreDbClassNode::getRxClass() const {
    // Null if the name is empty or the class isn't registered at the moment, for example because
    // its module isn't loaded. Callers must check for this.
    return className_.IsEmpty() ? nullptr : oxrxFindOxRxClass(className_);
}

// Creates a temporary object of the class that is never added to a drawing. Either both the object
// and its attribute bin are present or neither is: an object without a bin is dropped at once, so
// callers need only one test.
VyreDbClassNodePrototype::VyreDbClassNodePrototype(const CString& className) {
    const OxRxClass* const oxClass = className.IsEmpty() ? nullptr : oxrxFindOxRxClass(className);
    if (oxClass) object_.reset(oxClass->create());
    bin_ = vyreGetAttributeBin(dynamic_cast<OxDbObject*>(object_.get()));
    if (!bin_) object_.reset();
}

// --- reading and writing attributes ---

bool VyreDbClassNode::getAttribute(VyreAttribute& attribute, const Key& key) const {
    assertReadEnabled();
    // A value stored on the node takes precedence over a computed list. The list is copied only
    // into an attribute of the matching kind, but the answer is true in either case.
    const auto list = [&](auto&& collect) {
        if (getOwn(attribute, key)) return true;
        KivULongList ids;
        collect(ids);
        if (attribute.kind() == VyreAttribute::kULONGLIST) *attribute.value<KivULongList*>() = ids;
        return true;
    };
    // The display name comes from the class, not from storage. If the class can't supply one, the
    // lookup goes on like that for other attributes.
    if (CString name; isDisplayName(attribute) && getClassDisplayName(getRxClass(), name))
        return attribute.setString(name) == Quarn::eOk;
    switch (attribute.id()) {
        case kUnclassifiedPropertyFields:
            return list([&](KivULongList& ids) { getAttrIds(ids, key, false); });
        case kUnclassifiedSupportedAttributes:
            return list([&](KivULongList& ids) { getAttrIds(ids, key); });
        case kUnclassifiedSupportedCollectionAttributes:
            return list([&](KivULongList& ids) { getCollectionAttrIds(ids, key, false); });
        case kUnclassifiedSupportedNameTemplateAttributes:
            return list([&](KivULongList& ids) { getNameTemplateAttrIds(ids, key); });
        case kUnclassifiedUserDefinedAttrClassificationList:
            return list([&](KivULongList& ids) { getClassificationKeys(ids); });
        default:
            break;
    }
    if (!VyreAttribute::isUserDefined(attribute.id())) return getOwn(attribute, key);

    // Compare the key's number only if the key holds one. A request with the class value key is
    // answered with the value stored under the default key.
    const bool wantsClassValue =
        (key.kind() == Key::kInt || key.kind() == Key::kInt64) && key.asInt() == classValueKey.asInt();
    const bool isExpression = attribute.kind() == VyreAttribute::kEXPRESSION;
    const auto* const info = VyreAttribute::getTypeInfo(attribute.id(), database());
    // An id in the user-defined range may have type info that isn't a user attribute's. Such an
    // attribute is reported as absent, unless it is an expression or the class value was
    // requested.
    if (!isExpression && !wantsClassValue && info && !info->isUserAttribute()) return false;
    return ownAttributes() && ownAttributes()->getAttribute(attribute, wantsClassValue ? vyreDefaultAttributeKey : key);
}

bool VyreDbClassNode::setAttribute(const VyreAttribute& attribute, const Key& key) {
    if (isDisplayName(attribute)) return false;
    switch (attribute.id()) {
        case kUnclassifiedUserDefinedAttrClassificationList:
            return false;
        // Setting this attribute doesn't store a value; it adds a category to the class.
        // Surrounding blanks are removed first: " Walls " adds "Walls", and a name of blanks alone
        // is refused.
        case kUnclassifiedUserDefinedAttrClassification: {
            VyreAtom category = attribute.value<VyreAtom>();
            const CString name = category.name(true);
            CString trimmed = name;
            trimmed.Trim();
            if (trimmed.IsEmpty()) return false;
            if (trimmed != name) category = VyreAtom::findOrCreate(trimmed, {});
            return !addClassification(category).isNull();
        }
        default:
            return VyreDbTreeNode::setAttribute(attribute, key);
    }
}

void VyreDbClassNode::getAttrIds(KivULongList& ids, const Key& key) const {
    assertReadEnabled();
    ids.add_tail(kGeneralDisplayName);
    if (ownAttributes()) ownAttributes()->getAttrIds(ids);
    if (const VyreDbClassNodePrototype prototype(className_); prototype) prototype->getAttrIds(ids, key);
}

// Appends the ids of the attributes that users have added to the class. If `key` contains a number, this number stands
// for a kind of entity, and only the attributes for this kind are appended.
static void listUserDefined(const VyreDbClassNode& node, KivULongList& ids, const VyreAttributeTableKey& key = {}) {
    if (!node.ownAttributes()) return;
    VyreAttributeEntityFilter filter(6, node.database());
    if (key.kind() == VyreAttributeTableKey::kInt || key.kind() == VyreAttributeTableKey::kInt64)
        filter.setEntityKind(static_cast<std::uint32_t>(key.asInt()));
    KivULongFilterList userDefined(filter);
    node.ownAttributes()->getAttrIds(userDefined);
    ids.append(userDefined);
}

// Unlike the overload without `flag`, this one omits the display name and lists only user-defined
// attributes from the node's own bin, filtered by the entity kind if `key` holds a number.
void VyreDbClassNode::getAttrIds(KivULongList& ids, const Key& key, bool flag) const {
    assertReadEnabled();
    listUserDefined(*this, ids, key);
    if (const VyreDbClassNodePrototype prototype(className_); prototype) prototype->getAttrIds(ids, key, flag);
}

void VyreDbClassNode::getNameTemplateAttrIds(KivULongList& ids, const Key& key) const {
    assertReadEnabled();
    // No key is passed on, so user-defined attributes are listed here without restriction to one
    // entity kind.
    listUserDefined(*this, ids);
    if (const VyreDbClassNodePrototype prototype(className_); prototype) prototype->getNameTemplateAttrIds(ids, key);
}

std::uint32_t VyreDbClassNode::getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const {
    const VyreDbClassNodePrototype prototype(className_);
    return prototype ? prototype->getCollectionAttrIds(ids, key, flag) : 0;
}

bool VyreDbClassNode::reserved25() const {
    const VyreDbClassNodePrototype prototype(className_);
    return prototype && prototype->reserved25();
}

// The result tells only whether the base class removed a value. A user-defined attribute is passed
// to removeUserDefinedAttribute even if that result is false.
bool VyreDbClassNode::removeAttribute(std::uint32_t id) {
    const bool isRemoved = VyreDbTreeNode::removeAttribute(id);
    if (VyreAttribute::isUserDefined(id)) removeUserDefinedAttribute(id);
    return isRemoved;
}

// --- expressions ---

void VyreDbClassNode::refreshExpressionAttributes() {
    if (isRefreshing_) return;  // nodes in a damaged drawing may be each other's children
    const ScopedMark refreshing(isRefreshing_);
    if (ownAttributes()) {
        VyreAttributeAttrTypeFilter expressions;
        expressions.Add(VyreAttribute::kEXPRESSION);
        // Collect the ids before the loop, since the loop writes to the same attribute bin it
        // reads from.
        KivULongFilterList ids(expressions);
        ownAttributes()->getAttrIds(ids);
        for (const std::uint32_t id : ids) {
            VyreAttribute attribute(id);
            ownAttributes()->getAttribute(attribute);
            VyreAttributeExpr* const expression = VyreAttributeExpr::of(attribute);
            // Sets the expression again with the value just read. Expressions without a valid
            // source are left untouched.
            if (expression && expression->isValidSource()) getOrCreateAttributes().setAttribute(attribute);
        }
    }
    VyreDbTreeOidList children;
    getChildren(children, false, {});
    // Children that aren't class nodes, such as folders, are skipped, and so is everything below
    // them.
    for (const OxDbObjectId child : children)
        if (const SmartObject<VyreDbClassNode> node(child); node) node->refreshExpressionAttributes();
}
