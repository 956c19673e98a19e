/*
 * Answers reads, changes and lists of attributes for an entity by choosing the source that holds
 * each value. A read first tries the formula, then the general attributes, then the entity's
 * stored values and last the class node, and stops at the first source that is responsible. A
 * change goes through two switches with the lock check between them, and what neither handles is
 * stored with the entity. A table key never reaches the stored values or the class node. The
 * methods for the property palette build on these reads and changes.
 */
#include "Utils/KivULongList.h"
#include "attributes/Categories.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBucket.h"
#include "dbobject/VyreDbEntity.h"
#include "settings/ViewportScales.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/ObjectIdTypeInfos.h"

// How the values of an entity are read and changed as attributes. A value comes from one of these sources:
//
//     - General attributes, such as the name and the layer, come from the fields of the entity and of the host.
//     - All other attributes are stored with the entity.
//     - If an attribute was defined by users and the entity has no value for it, the value comes from the class node,
//       which contains the settings of the entity's class.

namespace {

// Missing and NotGeneral must stay apart. Missing ends the search, because the attribute is a
// general one without a value, while NotGeneral lets getAttribute go on to the stored values.
enum class Answer { Found, Missing, NotGeneral };

// Reads the general attributes, whose values come from fields of the entity or from the host.
class GeneralAttributeReader {
public:
    // The reader keeps references to all its arguments, so it must not outlive them. getAttribute
    // uses it as a temporary.
    GeneralAttributeReader(const VyreDbEntity& entity, VyreAttribute& attribute, const VyreAttributeTableKey& key)
        : entity_(entity), data_(*entity.impForRead()), attribute_(attribute), key_(key) {}

    // Fills the attribute only if the answer is Found. An id added here is no longer looked up
    // among the stored values, even when its answer is Missing.
    Answer read() const {
        switch (attribute_.id()) {
            case kGeneralName:
                return data_.name().isNull() ? Answer::Missing : value(data_.name());
            case kGeneralParentName:
                return parentName();
            case kGeneralDescription:
                return text(data_.description());
            case kGeneralDisplayName:
                return displayName();

            case kGeneralIsProjectObject:
                return flag(VyreImpEnt::kIsProjectObject);
            case kGeneralIsLocked:
                return flag(VyreImpEnt::kIsLocked);
            case kSettingsShowTooltips:
                return flag(VyreImpEnt::kShowsTooltips);
            case kStyleIsHidden:
                return flag(VyreImpEnt::kSpecialFlag);
            case kGeneralProjectVersion:
                return value(data_.projectVersion());
            case kGeneralProjectObjectEditCount:
                return value(data_.projectObjectEditCount());
            case kGeneralProjectGUID:
                return value(data_.projectGuid());
            case kGeneralObjectGUID:
                return value(data_.objectGuid());
            case kProjectPropsIsCheckedOut:
                // This hides any stored value of the attribute, since the search ends here.
                return Answer::Missing;

            case kGeneralCanModifyLabelMarker:
                return truth(entity_.getLabelMarkerState() == 0);
            case kGeneralForceToEntityLayerId:
                return truth(false);
            case kGeneralSubEntGsMarker:
                return value(entity_.getSubEntGsMarker());
            case kSecondMarker:
                return value(entity_.getSecondMarker());

            case kGeneralLayerId:
                return value(entity_.layerId());
            case kGeneralLayerName:
                return text(entity_.layer());
            case kGeneralLineWeight:
                return value(entity_.lineWeight());
            case kGeneralColor:
                return text(entity_.color().colorNameForDisplay());
            case kGeneralLineType:
                return text(entity_.linetype());
            case kMaterialRenderMaterialId:
                return value(entity_.materialId());
            case kGeneralObjectType:
                return text(entity_.isA()->name());

            case kGeneralStyleId:
                return object(entity_.getStyleId());
            case kGeneralStyleName:
                return styleName();
            case kGeneralSiteId:
                return value(entity_.getSiteId());
            case kGeneralParentId:
                return object(entity_.getParentId());
            case kGeneralDescendents:
                return descendants();
            case kUnclassifiedUserDefinedExprDwgScaleValue:
                return drawingScale();
            default:
                return Answer::NotGeneral;
        }
    }

    static constexpr std::uint32_t kSecondMarker = 0x100101F;  // attribute without a registered name

private:
    template <class T>
    Answer value(const T& value) const {
        // T comes from the type that the getter returns, so changing a getter's type also changes
        // the type with which the attribute is set.
        attribute_.setValue<T>(value);
        return Answer::Found;
    }
    // `this->` is needed because the parameter hides the method of the same name.
    Answer truth(bool value) const { return this->value(value ? VyreAttribute::kTrue : VyreAttribute::kFalse); }
    Answer flag(VyreImpEnt::Flag flag) const { return truth(data_.hasFlag(flag)); }
    Answer text(const CString& text) const {
        attribute_.setString(text);
        return Answer::Found;
    }
    // A null id counts as no value. The layer, site and material ids go through `value` instead,
    // so they are Found even when null.
    Answer object(OxDbObjectId id) const { return id.isNull() ? Answer::Missing : value(id); }

    Answer parentName() const {
        const VyreAtom key = getTreeNodeKey(entity_.getParentId());
        return key.isNull() ? Answer::Missing : value(key);
    }
    // A name may begin with a prefix for sorting, which ends with "|". The prefix isn't displayed.
    Answer displayName() const {
        const VyreAtom name = entity_.getAtom(kGeneralName);
        if (name.isNull()) return Answer::Missing;
        const CString whole = name.name(true);
        // For "010|Wall", the bar is at 3 and the text from 4 on, "Wall", is displayed. A bar at
        // the very start has no prefix before it, so "|Wall" stays whole.
        const int bar = whole.Find(u'|');
        return text(bar > 0 ? whole.Mid(bar + 1) : whole);
    }
    Answer styleName() const {
        CString name;
        // The call returns a status, so a nonzero result means that there is no name to report.
        return entity_.getStyleName(name) ? Answer::Missing : text(name);
    }
    Answer descendants() const {
        std::vector<OxDbObjectId> ids;
        entity_.getAllDescendantIds(ids, false);
        // The list is filled in place and the pointer isn't checked, so the attribute must already
        // contain a list. Emptying it first prevents ids from an earlier read from remaining.
        KivULongPtrList& list = *attribute_.value<KivULongPtrList*>();
        list.rem_all();
        for (const OxDbObjectId id : ids) list.add_tail(id.value());
        return Answer::Found;
    }
    Answer drawingScale() const {
        double scale = 1;
        return entity_.getDrawingScale(scale, key_) ? Answer::Missing : value(scale);
    }

    const VyreDbEntity& entity_;
    const VyreImpEnt& data_;
    VyreAttribute& attribute_;
    const VyreAttributeTableKey& key_;
};

// Calls `call` with the attributes of the class node, which contains the settings of the entity's class. Returns false
// if there is no class node.
template <class Call>
bool withClassNode(const VyreDbEntity& entity, OxDbDatabase* drawing, Call&& call) {
    const OxDbObjectId node = findClassNode(drawing, entity.isA());
    if (node.isNull()) return false;
    // The node is open only while this function runs, so `call` must not keep the reference that
    // it gets.
    const SmartObject<OxDbObject> opened(node);
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(opened.get());
    // The result is also false if the node has no attributes or if `call` itself returns false.
    // Callers that only want to know whether there is a node therefore return true from `call`.
    return attributes && call(*attributes);
}

bool readFromClass(const VyreDbEntity& entity, VyreAttribute& attribute, const VyreAttributeTableKey& key) {
    // Reading uses databaseOrWorking(), whereas the lists of ids below use just the drawing that
    // contains the entity.
    return withClassNode(entity, entity.databaseOrWorking(),
                         [&](const IVyreAttributeBin& node) { return node.getAttribute(attribute, key); });
}

}  // namespace

bool VyreDbEntity::getAttribute(VyreAttribute& attribute, const Key& key) const {
    assertReadEnabled();
    // A formula must be handled before the general attributes, because it is recognized by the
    // kind of the attribute and not by its id.
    if (attribute.kind() == VyreAttribute::kEXPRESSION) {
        getDouble(attribute, key);
        // Return true even if the formula can't be computed, because the attribute then contains the reason.
        return attribute.value<VyreAttribute::Expr*>();
    }
    const Answer answer = GeneralAttributeReader(*this, attribute, key).read();
    if (answer != Answer::NotGeneral) return answer == Answer::Found;
    // The entity's own value wins over that of its class. The class is asked only about attributes
    // defined by users, so a missing built-in attribute is reported as missing even if the class
    // node has a value for it.
    return getStoredAttribute(attribute, key) ||
           (!key.isTableKey() && VyreAttribute::isUserDefined(attribute.id()) && readFromClass(*this, attribute, key));
}

// Where an attribute belongs in the two switches depends on the lock: the first is reached by
// locked entities too, the second isn't. An id in neither switch is stored with the entity if the
// entity isn't locked.
bool VyreDbEntity::setAttribute(const VyreAttribute& attribute, const Key& key) {
    VyreImpEnt& data = *impForWrite();
    // Any value other than kFalse counts as true.
    const auto truth = [&] { return attribute.value<VyreAttribute::Truth>() != VyreAttribute::kFalse; };
    const auto object = [&] { return attribute.value<OxDbObjectId>(); };
    switch (attribute.id()) {
        // These attributes can be changed even if the entity is locked.
        case kMaterialRenderMaterialId:
            // An unchanged value succeeds without calling the setter. The other ids and the layer
            // name below follow the same pattern.
            return object() == materialId() || setMaterial(object()) == Quarn::eOk;
        case kGeneralLayerId:
            return object() == layerId() || setLayer(object()) == Quarn::eOk;
        case kGeneralLayerName: {
            CString name;
            attribute.getString(name);
            return name == layer() || setLayer(name) == Quarn::eOk;
        }
        case kGeneralSiteId:
            return object() == getSiteId() || setSiteId(object()) == Quarn::eOk;
        case kGeneralProjectGUID:
            data.setProjectGuid(attribute.value<GUID>());
            return true;
        case kGeneralObjectGUID:
            assertWriteEnabled(false, true);
            data.setObjectGuid(attribute.value<GUID>());
            return true;
        case kGeneralProjectVersion:
            data.setProjectVersion(attribute.value<std::int32_t>());
            return true;
        case kGeneralProjectObjectEditCount:
            data.setProjectObjectEditCount(attribute.value<std::int32_t>());
            return true;
        case kSettingsShowTooltips:
            data.setFlag(VyreImpEnt::kShowsTooltips, truth());
            return true;
        case kStyleIsHidden:
            data.setFlag(VyreImpEnt::kSpecialFlag, truth());
            return true;
        // This has to come before the lock check, or else a locked entity could never be unlocked
        // through its attributes.
        case kGeneralIsLocked:
            data.setFlag(VyreImpEnt::kIsLocked, truth());
            return true;
        case kGeneralParentName:
            // The name is derived from the parent's tree node when it is read, so it can't be set
            // here.
            return false;
        case kGeneralDescription: {
            CString description;
            attribute.getString(description);
            if (!isLocked()) setDescription(description);
            return true;
        }
        default:
            break;
    }
    // From here on, a locked entity refuses the change, including a change of its name or style
    // and of stored values.
    if (isLocked()) return false;
    switch (attribute.id()) {
        case kGeneralName:
            return setKey(attribute.value<VyreAtom>());
        case kGeneralStyleId:
            return object() == getStyleId() || setStyleId(object()) == Quarn::eOk;
        case kGeneralIsProjectObject:
            data.setFlag(VyreImpEnt::kIsProjectObject, truth());
            return true;
        default:
            return setStoredAttribute(attribute, key);
    }
}

bool VyreDbEntity::getStoredAttribute(VyreAttribute& attribute, const Key& key) const {
    // The bucket can be null, which means that the entity has no stored values.
    const VyreAttributeBucket* const attributes = impForRead()->attributes();
    return !key.isTableKey() && attributes && attributes->getAttribute(attribute);
}

bool VyreDbEntity::setStoredAttribute(const VyreAttribute& attribute, const Key& key) {
    // Stored values have no table key, so such a key is refused before the data is touched.
    return !key.isTableKey() && impForWrite()->setAttribute(attribute);
}

bool VyreDbEntity::hasAttribute(std::uint32_t id) const {
    VyreAttribute attribute(id);
    // The value is actually read, so general attributes count as well as stored ones, and a
    // general attribute whose answer is Missing doesn't.
    return getAttribute(attribute);
}

bool VyreDbEntity::removeAttribute(std::uint32_t id) {
    // This affects the stored values only. General attributes are fields of the entity and have
    // nothing to remove here.
    return !isLocked() && impForWrite()->removeAttribute(id);
}

// --- lists of the attributes that an entity has ---

void VyreDbEntity::getDefaultAttributeIds(KivULongList& ids) {
    for (const std::uint32_t id :
         {kGeneralName, kGeneralParentName, kGeneralDescription, kGeneralLayerId, kGeneralLayerName, kGeneralStyleId,
          kGeneralStyleName, kGeneralSubEntGsMarker, kGeneralCanModifyLabelMarker, kGeneralForceToEntityLayerId,
          kMaterialRenderMaterialId})
        ids.add_tail(id);
}

// If the entity is in no drawing, appends only the attributes that its class supports, without those that users have
// added for the class in a drawing. The class node, which contains the settings of a class, relies on that: it creates
// such an entity to find out which attributes the class supports.
void VyreDbEntity::getAttrIds(KivULongList& ids, const Key& key) const try {
    // The ids are appended to what the list already contains. The lambda returns true so that
    // `hasNode` tells whether a node with attributes was found, not whether it had any ids.
    const bool hasNode = withClassNode(*this, objectId().database(), [&](const IVyreAttributeBin& node) {
        node.getAttrIds(ids, key);
        return true;
    });
    // The defaults replace the ids of the node and aren't added to them. The ids of the entity's
    // own stored values follow in both cases.
    if (!hasNode) getDefaultAttributeIds(ids);
    const VyreAttributeBucket* const attributes = impForRead()->attributes();
    if (!key.isTableKey() && attributes) attributes->getAttrIds(ids);
} catch (...) {
    // The caller can use the ids that were found before the failure.
}

// Differs from the overload above in three ways: the entity's own stored values aren't listed, the
// fallback list is shorter, and an exception reaches the caller.
void VyreDbEntity::getAttrIds(KivULongList& ids, const Key& key, bool flag) const {
    const bool hasNode = withClassNode(*this, objectId().database(), [&](const IVyreAttributeBin& node) {
        node.getAttrIds(ids, key, flag);
        return true;
    });
    // Without a class node, an entity of exactly the base class gets no ids, while one of a
    // derived class gets the four below.
    if (hasNode || isA() == VyreDbEntity::desc()) return;
    for (const std::uint32_t id : {kGeneralName, kGeneralParentName, kGeneralDescription, kGeneralLayerName})
        ids.add_tail(id);
}

// The ids for creation and modification have no case in GeneralAttributeReader, so their values
// are looked up among the stored ones.
void VyreDbEntity::enumerateGeneralAttributeIds(KivULongList& ids) const {
    for (const std::uint32_t id : {kGeneralName, kGeneralDescription, kGeneralDateCreated, kGeneralCreatedBy,
                                   kGeneralDateModified, kGeneralModifiedBy, kGeneralLayerName, kGeneralColor,
                                   kGeneralLineType, kGeneralLineWeight, kGeneralObjectType})
        ids.add_tail(id);
}

void VyreDbEntity::collectAttributeValues(KivULongList& ids, std::vector<Key>& keys) const {
    KivULongList general;
    enumerateGeneralAttributeIds(general);
    ids.append(general);
    // Ids and keys are parallel lists, so one key is added per new id: 11 ids need 11 keys. The
    // count comes from `general` because `ids` may already contain ids of the caller.
    keys.insert(keys.end(), general.get_count(), vyreDefaultAttributeKey);
}

// --- questions of the property palette ---

bool VyreDbEntity::isLocked(std::uint32_t, const Key&) const {
    // The lock applies to the whole entity, so the attribute and the key don't matter.
    return getBool(kGeneralIsLocked);
}

bool VyreDbEntity::isAttributeReadOnly(std::uint32_t id, const Key& key) const {
    // This doesn't consider the lock, which isLocked reports separately. With a table key, the
    // answer is always false.
    return !key.isTableKey() && !hasAttribute(id);
}

bool VyreDbEntity::removeAttribute(std::uint32_t id, const Key& key) {
    if (key.isTableKey() || isLocked()) return false;
    // The result is dropped on purpose of the return value: true tells that removal was allowed,
    // not that there was a value.
    removeAttribute(id);
    return true;
}

bool VyreDbEntity::hasAttribute(std::uint32_t id, const Key& key) const {
    VyreAttribute attribute(id);
    // An attribute without a value still counts if it has a text for the null id, which
    // isAttributeValueSet finds out.
    return getAttribute(attribute, key) || isAttributeValueSet(id, key);
}

bool VyreDbEntity::isAttributeValueSet(std::uint32_t id, const Key& key) const {
    if (key.isTableKey()) return false;
    // The type information is a copy that belongs to this method, so it must be deleted here.
    const std::unique_ptr<VyreAttributeTypeInfo> info(getTypeInfoCopy(id));
    const auto* const reference = dynamic_cast<const VyreAttributeTypeInfoObjectId*>(info.get());
    // Just references to objects can have a text for the null id. For other types the cast gives
    // null and the answer is false.
    return reference && reference->getNullIdTextCode() != 0;
}

CString VyreDbEntity::getAttributeValueText(std::uint32_t id, const Key& key) const {
    const std::unique_ptr<VyreAttributeTypeInfo> info(key.isTableKey() ? nullptr : getTypeInfoCopy(id));
    // The attribute that is formatted contains only its id, so the text doesn't depend on the
    // value that this entity has. Without type information, or with a table key, the text is
    // empty.
    return info ? info->formatValueForObject(VyreAttribute(id), {}) : CString();
}

bool VyreDbEntity::getAttributeResourceId(std::uint32_t id, std::uint32_t& weight) const {
    // For other attributes `weight` isn't changed, so the caller must check the result first. The
    // same holds for `category` below.
    if (id != kGeneralIsLocked) return false;
    weight = 784;
    return true;
}

bool VyreDbEntity::getAttributeResourceId2(std::uint32_t id, std::uint32_t& category) const {
    if (id != kGeneralIsLocked) return false;
    category = VyreCategory::Information;
    return true;
}

void VyreDbEntity::getAttributeUnitInfo(const VyreFeatureParameter&, std::int32_t& unit, CString& text) const {
    unit = -1;
    text.Empty();
}

void VyreDbEntity::getDefaultAttributeKey(const OxDbFullSubentPath&, Key& key) const {
    impForRead()->getDefaultAttributeKey(key);
}

// --- the drawing's settings ---

Quarn::ErrorStatus VyreDbEntity::getDrawingScale(double& scale, const Key&) const {
    // The key isn't used: the scale is that of the drawing, whichever table row is asked about.
    // GeneralAttributeReader calls this for the attribute with the drawing scale.
    return getDrawingScaleFactor(scale, databaseOrWorking());
}

OxDbObjectId VyreDbEntity::getDrawingSettings() const {
    return getAmbientSettingsNodeId(databaseOrWorking());
}

// --- notification of the objects that watch an attribute ---

void VyreDbEntity::notifyAttributeChanged(const VyreAttribute& oldValue, const VyreAttribute& newValue) {
    watchers_.tell(*this, objectId(), oldValue, newValue, OxDb::kForRead);
}

Quarn::ErrorStatus VyreDbEntity::prepareForWrite(const KivULongList&) {
    assertWriteEnabled(false, false);
    return Quarn::eOk;
}

void VyreDbEntity::attributeChanged(const VyreAttributeChange& change) {
    // The id is taken from the old value, so a change must carry it there even if there was no
    // value before.
    switch (change.oldValue.id()) {
        case kSettingsDrawingScale:
        case kSettingsScaleOnInsert:
        case kSettingsDrawingUnit:
            // A change of scale or unit has to mark the graphics as modified, although no field of
            // the entity itself has changed.
            recordGraphicsModified();
            break;
        default:
            break;
    }
}
