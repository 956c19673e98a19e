#include "settings/tree/VyreDbSettingsNode.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/ScopedValue.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/RootSettingsSources.h"
#include "settings/tree/TreeById.h"
#include "typeinfo/EnumTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"

VYRE_DEFINE_CLASS(VyreDbSettingsNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbSettingsNode>,
                  .dxfName = u"VYRE_SETTINGS_NODE", .module = vyreResourceModule, .displayNameId = 21230)

// --- pairs of settings ---

static constexpr VyreSettingsGroup angularGroups[] = {kAngleSettings, kDirectionSettings, kLatLongSettings};

// If one setting of a pair is removed from a node, so is the other. If one is locked, so that the nodes below can't
// change it, the other is locked too.
static constexpr struct {
    std::uint32_t first, second;
} pairs[] = {
    {kAngleSettings | VyreFormatPart::Unit, kAngleSettings | VyreFormatPart::Format},
    {kDirectionSettings | VyreFormatPart::Unit, kDirectionSettings | VyreFormatPart::Format},
    {kLatLongSettings | VyreFormatPart::Unit, kLatLongSettings | VyreFormatPart::Format},
    {kSettingsLandXMLExportCode, kSettingsLandXMLExportDesc},
};
static std::uint32_t partnerOf(std::uint32_t id) {
    for (const auto& [first, second] : pairs) {
        if (id == first) return second;
        if (id == second) return first;
    }
    return 0;
}

// A setting of another module. It is also removed if one of the two settings in `isObjectSwitch` is removed.
static constexpr std::uint32_t switchedObject = 0x1000D634;
static bool isObjectSwitch(std::uint32_t id) {
    return id == 0x0300D62A || id == 0x0300D633;
}

// Exists while a setting is being changed. This change may cause changes of other settings in the same node.
// `changedIds_` lists all of them, so that each setting is changed only once.
class VyreDbSettingsNode::Change {
public:
    Change(VyreDbSettingsNode& node, std::uint32_t id) : node_(node) {
        if (!node_.changeDepth_++) node_.changedIds_.rem_all();
        node_.changedIds_.add_tail(id);
    }
    ~Change() { --node_.changeDepth_; }
    Change(const Change&) = delete;
    Change& operator=(const Change&) = delete;

private:
    VyreDbSettingsNode& node_;
};

bool VyreDbSettingsNode::isFirstChange(std::uint32_t id) {
    if (!id || changedIds_.found(id)) return false;
    changedIds_.add_tail(id);
    return true;
}

void VyreDbSettingsNode::updatePairedSetting(const VyreAttribute& changed) {
    const std::uint32_t id = changed.id();
    if (isObjectSwitch(id)) isFirstChange(switchedObject);
    const std::uint32_t partner = partnerOf(id);
    if (!isFirstChange(partner)) return;
    const auto value = changed.value<std::int32_t>();
    for (const VyreSettingsGroup group : angularGroups) {
        // Only degrees can be shown in a format other than decimal, such as minutes and seconds. If such a format is
        // chosen, store degrees as the unit. Do this even if the node already inherits degrees: the parent's unit may
        // change later.
        VyreAttribute unit(partner);
        const bool storesDegrees = getOwn(unit) && unit.value<std::int32_t>() == kDegree;
        if (id == (group | VyreFormatPart::Unit) && value != kDegree) setInt(partner, kDecimalForm);
        if (id == (group | VyreFormatPart::Format) && value != kDecimalForm && !storesDegrees) setInt(partner, kDegree);
    }
    // These two settings say to which fields a point's code and description are exported. The fields must differ,
    // unless they are 0, which means that nothing is exported.
    const bool isExportField = id == kSettingsLandXMLExportCode || id == kSettingsLandXMLExportDesc;
    if (isExportField && value && value == getInt(partner)) setInt(partner, value == 2 ? 1 : 2);
}

// --- reading and writing attributes ---

bool VyreDbSettingsNode::getFromParent(VyreAttribute& attribute, const Key& key) const {
    if (isReadingParent_) return false;
    const ScopedMark asking(isReadingParent_);
    const SmartObject<OxDbObject> parent(getParentId());
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(parent.get());
    if (!bin || !bin->getAttribute(attribute, key)) return false;
    if (!key.isTableKey()) cacheAttribute(attribute);
    return true;
}

bool VyreDbSettingsNode::isCacheableAttribute(std::uint32_t id) const {
    return !findOutsideSetting(id);
}

// Returns whether the setting can be set to "no object". If it can, its type info has a string for this choice.
static bool allowsNoObject(std::uint32_t id, OxDbDatabase* drawing) {
    const auto* const info = dynamic_cast<VyreAttributeTypeInfoObjectId*>(VyreAttribute::getTypeInfo(id, drawing));
    const std::uint32_t code = info ? info->getNullIdTextCode() : 0;
    return code >= 1 && code <= 3;
}

bool VyreDbSettingsNode::getAttribute(VyreAttribute& attribute, const Key& key) const {
    assertReadEnabled();
    if (!key.isTableKey()) {
        // Most calls read a format, which is a number. To save time, look for a stored number first.
        const bool isPlain = attribute.kind() == VyreAttribute::kINT || attribute.kind() == VyreAttribute::kENUM;
        if (isPlain && ownAttributes() && ownAttributes()->getAttribute(attribute)) return true;
        if (getCachedAttribute(attribute)) return true;
        if (isDisplayName(attribute) && !displayName_.IsEmpty()) {
            attribute.setString(displayName_);
            return true;
        }
    }
    if (!getOwn(attribute, key)) return getFromParent(attribute, key);
    if (!attribute.isObjectId()) return true;

    // If the stored object has been erased, use the parent node's value instead.
    const auto object = attribute.value<OxDbObjectId>();
    const bool isThere = object.isNull() ? allowsNoObject(attribute.id(), database()) : !object.isEffectivelyErased();
    if (!isThere && !getFromParent(attribute, key)) attribute.setValue<OxDbObjectId>({});
    return true;
}

bool VyreDbSettingsNode::setAttribute(const VyreAttribute& attribute, const Key& key) {
    const std::uint32_t id = attribute.id();
    // Nothing to do if the node already stores this value. If the node only inherits the same value, store it
    // nevertheless.
    VyreAttribute former(id);
    if (!key.isTableKey() && VyreDbTreeNode::hasAttribute(id) && getOwn(former) && former == attribute) return true;
    const bool hadValue = getAttribute(former, key);
    assertWriteEnabled();
    const Change change(*this, id);
    if (isDisplayName(attribute)) {
        beginChange();
        attribute.getString(displayName_);
    } else if (!setOwn(attribute, key)) {
        return false;
    }
    if (!hadValue || !(former == attribute)) notifyWatchers(former, attribute);
    updatePairedSetting(attribute);
    return true;
}

void VyreDbSettingsNode::getAttrIds(KivULongList& ids, const Key& key) const {
    assertReadEnabled();
    if (isReadingParent_) return;
    const ScopedMark asking(isReadingParent_);
    const SmartObject<OxDbObject> parent(getParentId());
    if (const IVyreAttributeBin* const bin = vyreGetAttributeBin(parent.get())) bin->getAttrIds(ids, key);
    VyreDbTreeNode::getAttrIds(ids, key);
}

VyreAttributeTypeInfo* VyreDbSettingsNode::getTypeInfoCopy(std::uint32_t id) const {
    VyreAttributeTypeInfo* const copy = VyreDbTreeNode::getTypeInfoCopy(id);
    if (!copy) return nullptr;
    for (const VyreSettingsGroup group : angularGroups)
        if (id == (group | VyreFormatPart::Format))
            if (auto* const formats = dynamic_cast<VyreAttributeTypeInfoEnumAngularFormat*>(copy))
                formats->setCode(static_cast<std::uint32_t>(getInt(group | VyreFormatPart::Unit)));
    if (id == kSettingsLandXMLExportUnits)
        if (VyreUnitConverter::isMetricUnit(static_cast<std::uint32_t>(getInt(kSettingsDrawingUnit))))
            copy->setReadOnly(true);
    return copy;
}

bool VyreDbSettingsNode::supportsParentLookup(std::uint32_t) const {
    assertReadEnabled();
    return true;
}

bool VyreDbSettingsNode::removeAttribute(std::uint32_t id) {
    assertWriteEnabled();
    const Change change(*this, id);
    const bool removed = VyreDbTreeNode::removeAttribute(id);
    const std::uint32_t partner = isObjectSwitch(id) ? switchedObject : partnerOf(id);
    if (isFirstChange(partner)) removeAttribute(partner);
    return removed;
}

void VyreDbSettingsNode::setEntryFlag(std::uint32_t id, bool flag) {
    assertWriteEnabled();
    const Change change(*this, id);
    VyreDbTreeNode::setEntryFlag(id, flag);
    if (const std::uint32_t partner = partnerOf(id); isFirstChange(partner)) setEntryFlag(partner, flag);
}

// --- functions for other modules ---

bool checkExportRondalDrawingSetting(OxDbDatabase* drawing) {
    const SmartObject<VyreDbSettingsNode> node(
        VyreDbSettingsNode::findSettingsNodeByPath(drawing, u"VyreMultipurposeStyles\\VyreExportRondalDrawing"));
    return !node || !node->getBool(0x030A5001);
}

std::uint64_t settingsNodesMemoryUsage() {
    std::vector<OxDbObjectId> ids;
    getAllDescendantIdsById(VyreDbSettingsNode::getRootSettingsNode(oxdbWorkingDatabase(), false), ids, true);
    std::uint64_t sum = 0;
    for (const OxDbObjectId id : ids)
        if (const SmartObject<VyreDbSettingsNode> node(id, OxDb::kForRead, true); node) sum += memoryUsage(*node, true);
    return sum;
}
