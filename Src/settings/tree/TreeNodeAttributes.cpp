/*
 * Handles the attributes that a tree node holds itself: reading, setting, removing and auditing
 * them, and telling watchers about changes. A read first asks the node's own fields and only then
 * the stored list, which is created by the first write that needs it. The setting and removing
 * functions whose names end in `Own` tell no watchers. The functions built on them copy the former
 * value first, make the change, and then pass both values on. Inherited values lie in a separate
 * cache that is valid only for a certain age.
 */
#include "attributes/GeneralAttributes.h"
#include "framework/KivRelations.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"

// Functions of tree nodes for reading and writing attributes. Some attributes, such as the name, are fields of the
// node. All others are stored in a list.

bool VyreDbTreeNode::isDisplayName(const VyreAttribute& attribute) {
    // The kind is part of the id, so it is masked out on both sides. The display name is then
    // recognised in whichever text kind the caller asks for.
    constexpr std::uint32_t number = kGeneralDisplayName & ~VyreAttribute::kKindMask;
    return (attribute.id() & ~VyreAttribute::kKindMask) == number && attribute.isText();
}

// Reads an attribute that is a field of the node, such as its name. Returns false if the attribute isn't a field.
// Otherwise, sets `found` to whether the field has a value. The value itself is returned only if `attribute` has the
// same kind as the field.
bool VyreDbTreeNode::readField(VyreAttribute& attribute, bool& found) const {
    const auto answer = [&](bool isThere, bool isOfKind, auto&& fill) {
        found = isThere;
        if (isThere && isOfKind) fill();
        return true;
    };
    switch (attribute.id() & ~VyreAttribute::kKindMask) {
        case kGeneralName & ~VyreAttribute::kKindMask:
            return answer(!key_.isNull(), attribute.id() == kGeneralName, [&] { attribute.setValue<VyreAtom>(key_); });
        case kGeneralParentName & ~VyreAttribute::kKindMask: {
            const VyreAtom name = getTreeNodeKey(getParentId());
            return answer(!name.isNull(), attribute.id() == kGeneralParentName,
                          [&] { attribute.setValue<VyreAtom>(name); });
        }
        case kGeneralDescription & ~VyreAttribute::kKindMask:
            return answer(true, attribute.id() == kGeneralDescription, [&] { attribute.setString(name_); });
        case kGeneralDisplayName & ~VyreAttribute::kKindMask:
            return answer(!key_.isNull(), attribute.isText(), [&] {
                // Only the part before the first bar is shown: "Door|2" gives "Door". In "|2" the
                // bar is at position 0, so the whole text is kept rather than an empty name.
                const CString whole = key_.name(true);
                const int bar = whole.Find(u'|');
                attribute.setString(bar > 0 ? whole.Left(bar) : whole);
            });
        case kGeneralParentId & ~VyreAttribute::kKindMask:
            return answer(!getParentId().isNull(), attribute.isObjectId(),
                          [&] { attribute.setValue<OxDbObjectId>(getParentId()); });
        case kGeneralDescendents & ~VyreAttribute::kKindMask:
            return answer(true, attribute.id() == kGeneralDescendents, [&] {
                std::vector<OxDbObjectId> ids;
                getAllDescendantIds(ids, false);
                // The attribute holds only a pointer, so the caller must supply an existing list.
                // Its former contents are dropped.
                KivULongPtrList& list = *attribute.value<KivULongPtrList*>();
                list.rem_all();
                for (const OxDbObjectId id : ids) list.add_tail(id.value());
            });
        default:
            return false;
    }
}

bool VyreDbTreeNode::getOwn(VyreAttribute& attribute, const Key& key) const {
    assertReadEnabled();
    // For a field, the answer is final even if it has no value. The stored list isn't searched
    // then.
    if (bool found = false; readField(attribute, found)) return found;
    if (attribute.kind() == VyreAttribute::kEXPRESSION && getDouble(attribute, key)) return true;
    return attributes_ && attributes_->getAttribute(attribute, key);
}

bool VyreDbTreeNode::setOwn(const VyreAttribute& attribute, const Key& key) {
    switch (attribute.id()) {
        case kGeneralName:
            return setKey(attribute.value<VyreAtom>());
        case kGeneralParentName:
            // The parent's name is read from the parent's key, so it can't be set through the
            // child.
            return false;
        case kGeneralDescription: {
            CString description;
            attribute.getString(description);
            setName(description);
            return true;
        }
        default:
            break;
    }
    // Nothing to do if the node already stores this value. Don't compare entries in a table of values (`key` is a table
    // key): if the attribute has no table yet, the node would return its single value instead.
    VyreAttribute present(attribute.id());
    // This test must come before `beginChange`, so that setting an equal value begins no change.
    if (!key.isTableKey() && attributes_ && attributes_->getAttribute(present) && present == attribute) return true;

    const bool isStamp = attribute.id() == kGeneralModifiedBy || attribute.id() == kGeneralDateModified;
    beginChange(isStamp ? Change::kData : Change::allKinds);
    if (!getOrCreateAttributes().setAttribute(attribute, key)) return false;
    // A new object id changes what the node refers to, and the pending update takes care of the
    // references.
    if (attribute.isObjectId()) setPendingUpdate();
    return true;
}

bool VyreDbTreeNode::setAttribute(const VyreAttribute& attribute, const Key& key) {
    VyreAttribute former(attribute.id());
    // The former value must be read before `setOwn` overwrites it. If there was none, watchers are
    // told in any case, and `former` is then an attribute with just the id.
    const bool hadValue = getOwn(former, key);
    if (!setOwn(attribute, key)) return false;
    if (!hadValue || !(former == attribute)) notifyWatchers(former, attribute);
    return true;
}

void VyreDbTreeNode::getAttrIds(KivULongList& ids, const Key& key) const {
    assertReadEnabled();
    // These ids are listed even if the field is empty, such as the parent name of a node without a
    // parent. So `getOwn` can still return false for a listed id.
    for (const std::uint32_t id : {kGeneralName, kGeneralParentName, kGeneralDescription}) ids.add_tail(id);
    if (attributes_) attributes_->getAttrIds(ids, key);
}

// --- stored attributes ---

VyreAttributeBucket& VyreDbTreeNode::getOrCreateAttributes() {
    if (!attributes_) attributes_ = std::make_unique<VyreAttributeBucket>(database());
    return *attributes_;
}

bool VyreDbTreeNode::hasAttribute(std::uint32_t id) const {
    return attributes_ && attributes_->hasAttribute(id);
}

// Begins no change itself, so callers that need one must do so first, as `removeAttribute` does.
bool VyreDbTreeNode::removeOwn(std::uint32_t id) {
    if (!hasAttribute(id)) return false;
    attributes_->removeAttribute(id);
    // From here on `attributes_` may be null, so callers must test it again before using it.
    if (attributes_->isEmpty()) attributes_.reset();
    if (VyreAttribute::isObjectId(id)) setPendingUpdate();
    return true;
}

bool VyreDbTreeNode::removeAttribute(std::uint32_t id) {
    beginChange();
    VyreAttribute former(id);
    // The order matters: `getAttribute` fills `former` for the watchers before `removeOwn` deletes
    // the value. If nothing is stored under the id, no one is notified.
    if (!attributes_ || !attributes_->getAttribute(former) || !removeOwn(id)) return false;
    notifyWatchers(former, {});
    return true;
}

void VyreDbTreeNode::removeValues(void (VyreAttributeBucket::*remove)()) {
    beginChange();
    setPendingUpdate();
    if (!attributes_) return;
    KivULongList ids;
    if (database()) attributes_->getAttrIds(ids);  // a node that isn't in a drawing yet notifies no one
    // The values are copied because `remove` deletes them from the list. Watchers are told only
    // after everything is removed, so none of them sees a half-emptied node.
    std::vector<VyreAttribute> former;
    for (const std::uint32_t id : ids)
        if (VyreAttribute value(id); attributes_->getAttribute(value)) former.push_back(value);
    (*attributes_.*remove)();
    for (const VyreAttribute& value : former) notifyWatchers(value, {});
}

void VyreDbTreeNode::clearValuesKeepFlags() {
    removeValues(&VyreAttributeBucket::clearValuesKeepFlags);
}

void VyreDbTreeNode::removeAll() {
    removeValues(&VyreAttributeBucket::removeAll);
}

bool VyreDbTreeNode::getEntryFlag(std::uint32_t id) const {
    assertReadEnabled();
    return attributes_ && attributes_->getEntryFlag(id);
}

void VyreDbTreeNode::setEntryFlag(std::uint32_t id, bool flag) {
    // A node without a list counts as having no flags. Clearing a flag there returns here and
    // creates no list.
    if (getEntryFlag(id) == flag) return;
    beginChange();
    getOrCreateAttributes().setEntryFlag(id, flag);
}

void VyreDbTreeNode::clearEntryFlags() {
    if (!attributes_) return;
    beginChange();
    attributes_->clearEntryFlags();
}

// The list of ids is ignored: the change is recorded with all kinds, whichever attributes the
// caller is about to write.
Quarn::ErrorStatus VyreDbTreeNode::prepareForWrite(const KivULongList&) {
    assertWriteEnabled(false, false);
    Change::recordChange(this, Change::allKinds, false, false);
    return Quarn::eOk;
}

// --- cache of inherited values ---

bool VyreDbTreeNode::m_bCanUseCache = false;
// All nodes share this number. Changing it makes the caches of all nodes outdated at once, without
// visiting them.
std::uint64_t VyreDbTreeNode::cacheAge_ = 1;

bool VyreDbTreeNode::cacheAttribute(const VyreAttribute& attribute) const {
    if (!m_bCanUseCache || !isCacheableAttribute(attribute.id())) return false;
    // An outdated cache must be replaced, not just added to. If it was filled at age 4 and the age
    // is now 5, the next line would otherwise make its old values count as current.
    if (!cache_ || cacheFilledAt_ != cacheAge_) cache_ = std::make_unique<VyreAttributeBucket>(database());
    cacheFilledAt_ = cacheAge_;
    return cache_->setAttribute(attribute);
}

bool VyreDbTreeNode::getCachedAttribute(VyreAttribute& attribute) const {
    // An outdated cache is only ignored here. It stays in memory until `cacheAttribute` replaces
    // it.
    return m_bCanUseCache && cacheFilledAt_ == cacheAge_ && cache_ && cache_->getAttribute(attribute);
}

// --- watchers ---

void VyreDbTreeNode::notifyWatchers(const VyreAttribute& oldValue, const VyreAttribute& newValue) const {
    watchers_.tell(*this, objectId(), oldValue, newValue, OxDb::kForWrite);
}

// --- references ---

void VyreDbTreeNode::getAttributeObjectIds(KivReferenceCollector& references) const {
    struct ObjectIds {
        static bool accept(std::uint32_t id) { return VyreAttribute::isObjectId(id); }
    };
    if (!attributes_) return;
    // Selects by the kind in the id, so only attributes that hold object ids are looked up.
    // Invalid ids are left out.
    for (const std::uint32_t id : attributes_->idsBy(ObjectIds()))
        if (const VyreAttribute* const attribute = attributes_->find(id))
            if (const auto object = attribute->value<OxDbObjectId>(); object.isValid()) references.addObject(object);
}

// --- audit ---

Quarn::ErrorStatus VyreDbTreeNode::audit(OxDbAuditInfo* info) {
    Quarn::ErrorStatus status = OxDbObject::audit(info);
    // The ids are collected first, and the list is tested again for each of them. So the loop
    // stays valid even if auditing one attribute removes another or the whole list.
    KivULongList ids;
    if (attributes_) attributes_->getAttrIds(ids);
    for (const std::uint32_t id : ids) {
        VyreAttribute attribute(id);
        if (!attributes_ || !attributes_->getAttribute(attribute)) continue;
        const auto answer = auditAttribute(attribute, info);
        // Keeps the first error but goes on auditing. If the second and fourth attributes fail,
        // the second one's error is returned, unless the base class had already reported one.
        if (!status) status = answer;
    }
    return status;
}
