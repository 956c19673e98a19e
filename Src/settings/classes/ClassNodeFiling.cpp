#include "attributes/Categories.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/fields/VyreAttributeFilter.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "filers/FieldFiler.h"
#include "framework/KivFiling.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Reads and writes class nodes, which store what all objects of a class share. Also upgrades class nodes from older
// releases.
//
// The record of an older class node also contains the definitions of the attributes that users have added to the class,
// and the classifications that group these attributes. Now, each definition and each classification is a separate node.

using Quarn::ErrorStatus;
using Definition = VyreDbUserDefinedAttribute;
using Classification = VyreDbUserDefinedAttributeClassification;

namespace {

// Versions in which the record of class nodes changed.
constexpr int withAttributeNames = 243;  // older records don't contain the names of users' attributes
constexpr int withTypeInfoClasses = 307;
constexpr int withDefinitions = 315;
constexpr int withKeysAtEnd = 319;  // only this version has the names of attribute groups at the end of the record
constexpr int withKeys = 320;
constexpr int withDefinitionsAtStart = 461;
constexpr int withDefinitionNodes = 469;
constexpr int withClassificationNodes = 500;
constexpr int withFolder = 1100;

// Tells the host that the default layers for new objects of the class are in use, so that users can't purge them. Layer
// 0 can be left out, because the host never purges it.
void writeDefaultLayers(OxDbDwgFiler* filer, const VyreDbClassNode& node) {
    const SmartObject<OxDbSymbolTable> layers(node.database()->layerTableId());
    for (const std::uint32_t setting : {kFeatureLayerNameDefault, kFeatureLabelingLayerNameDefault}) {
        const CString name = node.getString(setting);
        OxDbObjectId layer;
        if (layers && !name.IsEmpty() && name != u"0" && !layers->getAt(name, layer)) filer->writeHardPointerId(layer);
    }
}

}  // namespace

ErrorStatus VyreDbClassNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreDbTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    if (const auto status = filer->writeText(className_)) return status;
    if (filer->filerType() == OxDbDwgFiler::kPurgeFiler && database()) writeDefaultLayers(filer, *this);
    return filer->writeHardOwnershipId(folder_);
}

ErrorStatus VyreDbClassNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    former_ = version < withDefinitionNodes ? std::make_unique<Former>() : nullptr;
    version_ = static_cast<std::int16_t>(version);
    if (version >= withDefinitionsAtStart && version < withDefinitionNodes) {
        readClassificationKeys(filer, version);
        readDefinitions(filer, version, true);
    }
    if (const auto status = VyreDbTreeNode::dwgInFieldsVersioned(filer, version)) return status;
    readClassName(filer);
    if (version >= withKeys && version < withDefinitionsAtStart) readClassificationKeys(filer, version);
    if (version >= withDefinitions && version < withDefinitionsAtStart)
        readDefinitions(filer, version, version >= withKeys);
    else if (version >= withTypeInfoClasses && version < withDefinitions)
        readTypeInfoClasses(filer, version);
    else if (version >= withAttributeNames && version < withTypeInfoClasses)
        defineUndescribedAttributes();
    if (version == withKeysAtEnd) readClassificationKeys(filer, version);
    OxDbHardOwnershipId folder;
    if (version >= withFolder) filer->readHardOwnershipId(folder);
    // Treat the folder like the children: it may also have been created on demand, and has separate undo records.
    if (!keepsChildren(filer)) folder_ = folder;

    // Register the node for an upgrade, which runs when the whole drawing has been read. Before that, nodes can't be
    // created, and attributes can't be found by name.
    const bool isContainer = getAtom(kGeneralName) == kClassNodesKey;
    if (filer->filerType() == OxDbDwgFiler::kFileFiler && (isContainer || version < classVersion()))
        registerNodeId(*this);
    return filer->filerStatus();
}

// Reads the name of the class to which this node belongs. If the record doesn't contain the name, uses the node's own
// name, provided that a loaded class has this name.
void VyreDbClassNode::readClassName(OxDbDwgFiler* filer) {
    className_.Empty();
    filer->readText(className_);
    const VyreAtom key = getAtom(kGeneralName);
    if (!className_.IsEmpty() || key == kClassNodesKey) return;
    for (const bool localized : {false, true})
        if (const char16_t* const name = key.name(localized); className_.IsEmpty() && oxrxFindOxRxClass(name))
            className_ = name;
}

// --- content that older releases stored in this record ---

void VyreDbClassNode::readClassificationKeys(OxDbDwgFiler* filer, int version) {
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        VyreAtom key;
        if (key.dwgIn(filer, version)) return;
        former_->classifications.push_back(key);
    }
}

// Reads the definitions of the attributes that users have added to the class. Also registers the type info of each
// attribute at once, because the objects that are read next need it.
void VyreDbClassNode::readDefinitions(OxDbDwgFiler* filer, int version, bool isClassified) {
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        UserAttributeRecord record;
        if (record.dwgIn(filer, version)) return;
        if (isClassified && !std::ranges::count(former_->classifications, record.category)) record.category = {};
        registerAttributeTypeInfo(record.id.id(), record.makeTypeInfo(), database());
        former_->definitions.push_back(std::move(record));
    }
}

void VyreDbClassNode::readTypeInfoClasses(OxDbDwgFiler* filer, int version) {
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        VyreAtom id;
        CString typeInfoClass;
        id.dwgIn(filer, version);
        if (filer->readText(typeInfoClass)) return;
        defineOldAttribute(id, typeInfoClass);
    }
}

// The record of an older class node may contain the value of a user's attribute without its definition. Creates
// definitions for these attributes, with the type info that the attribute has in another class. If there is none, uses
// the default one for the attribute's kind, such as text or numbers.
void VyreDbClassNode::defineUndescribedAttributes() {
    if (!ownAttributes()) return;
    for (const std::uint32_t id : ownAttributes()->idsBy(VyreAttributeUDPFilter())) {
        if (std::ranges::count(former_->definitions, VyreAtom(id), &UserAttributeRecord::id)) continue;
        if (const auto* const info = VyreAttribute::lookupTypeInfo(id, database()))
            former_->definitions.emplace_back(id, *info, database());
        else
            defineOldAttribute(id);
    }
}

void VyreDbClassNode::defineOldAttribute(VyreAtom id, const CString& typeInfoClass) {
    UserAttributeRecord record = UserAttributeRecord::plainOf(id);
    if (!typeInfoClass.IsEmpty()) record.typeInfoClass = typeInfoClass;
    record.category = VyreCategory::General;  // used because the record contains no category
    registerAttributeTypeInfo(id.id(), record.makeTypeInfo(), database());
    former_->definitions.push_back(std::move(record));
}

// --- upgrades ---

void VyreDbClassNode::upgradeAfterOpen() {
    if (getAtom(kGeneralName) == kClassNodesKey) refreshExpressionAttributes();
    renameChildrenToEntryKeys();
    if (version_ >= classVersion()) return;
    VyreDbTreeNode::upgradeAfterOpen();
    upgradeFromPreviousVersion();
    replaceNodeForPoints();
}

// A class node stores the attributes that all objects of a class share. Older releases had one class node for points
// and another for point groups. Merges the node for points into the other node, which then becomes the node for points.
void VyreDbClassNode::replaceNodeForPoints() {
    const VyreAtom groups = VyreAtom::findOrCreate(u"VyreDbPointGroup", {});
    const VyreAtom points = VyreAtom::findOrCreate(u"VyreDbCogoPoint", {});
    if (getAtom(kGeneralName) != groups || !oxrxFindOxRxClass(u"VyreDbCogoPoint")) return;
    if (const SmartObject<VyreDbClassNode> other(::findChildByKey(getParentId(), points), OxDb::kForWrite); other) {
        other->upgradeFromPreviousVersion();
        other->mergeUserAttributesInto(*this);
        if (const SmartObject<VyreDbTreeNode> parent(getParentId(), OxDb::kForWrite); parent)
            parent->removeChildByKey(points);
        other->erase();
    }
    setKey(points);
}

void VyreDbClassNode::upgradeFromPreviousVersion() {
    if (version_ >= classVersion()) return;
    beginChange();
    if (version_ < withClassificationNodes) makeClassificationNodes();
    if (const VyreDbClassNodePrototype prototype(className_); prototype)
        if (VyreBaseProtocols* const protocols = VyreBaseProtocols::of(prototype.object()))
            protocols->upgradeClassNode(prototype.object(), *this, version_);

    if (former_) {
        if (version_ >= withAttributeNames) defineUndescribedAttributes();
        for (const VyreAtom key : former_->classifications) getClassification(key);
        for (const UserAttributeRecord& record : former_->definitions) {
            if (!findDefinition(record.id.id()).isNull()) continue;
            auto definition = std::make_unique<Definition>(record);
            record.category.isNull() ? addNewChild(std::move(definition))
                                     : addDefinition(std::move(definition), record.category);
        }
    }
    getClassification(Classification::unclassified);
    former_.reset();
    version_ = classVersion();
}

// Classifications are children of a class node. They group the attributes that users have added to the class. Older
// releases used plain tree nodes for this purpose. Replaces them by nodes of the class Classification.
void VyreDbClassNode::makeClassificationNodes() {
    VyreDbTreeOidList children;
    getChildren(children, false, {});
    for (const OxDbObjectId id : children) {
        if (id.objectClass() != VyreDbTreeNode::desc()) continue;
        const SmartObject<VyreDbTreeNode> plain(id, OxDb::kForWrite);
        const VyreAtom key = getTreeNodeKey(id);
        if (!plain || key.isNull()) continue;
        removeChildByKey(key);
        const SmartObject<VyreDbTreeNode> classification(addClassification(key), OxDb::kForWrite);
        if (classification) plain->moveAllChildrenTo(classification.get());
        plain->erase();
    }
}
