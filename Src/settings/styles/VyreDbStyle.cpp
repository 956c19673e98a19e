/*
 * Implements a style: a tree node that also owns two tables of components, addressed by a key and
 * a set number. Getters hand out pointers into these tables, so callers can edit components in
 * place. `beforeAddNew` fills in the attributes and default components of a new style, and
 * `afterAddNew` then connects the components to a drawing; reading from a file makes this
 * connection for each component as it is read. Queries for attribute ids go to the node of the
 * class for which the style is made. The audit checks the references of the first table.
 */
#include "settings/styles/VyreDbStyle.h"

#include "Utils/HostEnvironment.h"
#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbStyleObjects.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivLookups.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Times.h"
#include "settings/ViewportScales.h"
#include "settings/base/DrawingSettings.h"
#include "settings/styles/StyleAttributes.h"
#include "settings/tree/AttributesById.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreDbStyle, VyreDbXTreeNode, .creator = oxrxCreate<VyreDbStyle>, .dxfName = u"VYRE_STYLE",
                  .module = vyreResourceModule)

// --- components ---

// Set the drawing to which a component belongs. (A component says how one part of an object is drawn.) A display
// component without a layer or linetype gets layer 0 or the continuous linetype.
static void enterDrawing(KivDisplayComponent& component, OxDbDatabase* drawing) {
    component.setDatabase(drawing);
    // Without a drawing there is no layer 0 or continuous linetype to refer to, so null ids stay
    // null until this is called again with a drawing.
    if (!drawing) return;
    if (component.layerId().isNull()) component.setLayerId(drawing->layerZero());
    if (component.linetypeId().isNull()) component.setLinetypeId(drawing->continuousLinetype());
}
static void enterDrawing(KivSecondaryComponent& component, OxDbDatabase* drawing) {
    component.setDatabase(drawing);
}

template <class Component>
static bool addTo(ComponentTable<Component>& table, std::int32_t key, std::uint32_t set, const VyreDbStyle& style) {
    // The component gets its owner and drawing before the table takes it over. If the style isn't
    // in a drawing yet, the component's drawing is null here, and `afterAddNew` sets it later.
    auto component = std::make_unique<Component>();
    component->setOwner(&style);
    enterDrawing(*component, style.OxDbObject::database());
    return table.add(key, set, std::move(component));
}

// The getters return pointers that aren't const, so a caller can change a component without
// calling the style again. The style must therefore be prepared for a change before the pointer is
// handed out. A style that is open only for reading skips this step, so the getters can be used
// then too.
void VyreDbStyle::recordBeforeChange() const {
    if (isWriteEnabled()) const_cast<VyreDbStyle*>(this)->assertWriteEnabled();
}
KivDisplayComponent* VyreDbStyle::getComponentA(std::int32_t key, std::uint32_t set) const {
    recordBeforeChange();
    return tableA_.find(key, set);
}
KivSecondaryComponent* VyreDbStyle::getComponentB(std::int32_t key, std::uint32_t set) const {
    recordBeforeChange();
    return tableB_.find(key, set);
}

bool VyreDbStyle::addComponentA(std::int32_t key, std::uint32_t set) {
    // Must come before the table is touched, here and in the methods below that add, remove, rekey
    // or clear components.
    beginChange();
    return addTo(tableA_, key, set, *this);
}
bool VyreDbStyle::addComponentB(std::int32_t key, std::uint32_t set) {
    beginChange();
    return addTo(tableB_, key, set, *this);
}
bool VyreDbStyle::removeComponentA(std::int32_t key, std::uint32_t set) {
    beginChange();
    // `take` hands over the component, which is destroyed at the end of this statement. Pointers
    // to it from `getComponentA` or `getDisplayComponents` are invalid afterwards.
    return tableA_.take(key, set) != nullptr;
}
bool VyreDbStyle::removeComponentB(std::int32_t key, std::uint32_t set) {
    beginChange();
    return tableB_.take(key, set) != nullptr;
}
// The caller owns the component that is returned, if there is one. Ignoring the result destroys
// it.
std::unique_ptr<KivDisplayComponent> VyreDbStyle::rekeyComponentA(std::int32_t oldKey, std::int32_t newKey,
                                                                  std::uint32_t set) {
    beginChange();
    return tableA_.rekey(oldKey, newKey, set);
}
std::unique_ptr<KivSecondaryComponent> VyreDbStyle::rekeyComponentB(std::int32_t oldKey, std::int32_t newKey,
                                                                    std::uint32_t set) {
    beginChange();
    return tableB_.rekey(oldKey, newKey, set);
}
void VyreDbStyle::clearComponents() {
    beginChange();
    tableA_.clear();
    tableB_.clear();
}

// Empties `components` but only appends to `names`. The indexes of the two lists match only if the
// caller passes an empty `names`.
void VyreDbStyle::getDisplayComponents(std::vector<CString>& names, OxArray<KivDisplayComponent*>& components,
                                       std::uint32_t set) const {
    recordBeforeChange();
    components.removeAll();
    for (const auto& entry : tableA_.set(set)) {
        CString name = componentNameA(entry.key, set);
        // Skips the component in both lists, so that names and components stay in step.
        if (name.IsEmpty()) continue;
        names.push_back(std::move(name));
        components.append(entry.component.get());
    }
}
void VyreDbStyle::getSecondaryComponents(std::vector<CString>& names, OxArray<KivSecondaryComponent*>& components,
                                         std::uint32_t set) const {
    recordBeforeChange();
    components.removeAll();
    for (const auto& entry : tableB_.set(set)) {
        // Unlike in the first table, a component with an empty name is listed too.
        names.push_back(componentNameB(entry.key, set));
        components.append(entry.component.get());
    }
}
// Counts only components with a name, because `getDisplayComponents` leaves out the others. A set
// with three nameless components gives false.
bool VyreDbStyle::hasDisplayComponents(std::uint32_t set) const {
    std::vector<CString> names;
    OxArray<KivDisplayComponent*> components;
    getDisplayComponents(names, components, set);
    return !components.isEmpty();
}
bool VyreDbStyle::hasAnyDisplayComponents() const {
    for (std::uint32_t set = 0; set < ComponentTable<KivDisplayComponent>::setCount; ++set)
        if (hasDisplayComponents(set)) return true;
    return false;
}

// --- new and changed styles ---

static VyreAttribute timeNow(std::uint32_t id) {
    VyreAttribute attribute(id);
    attribute.setValue<FILETIME>(nowFileTime());
    return attribute;
}

ErrorStatus VyreDbStyle::updateDateModified() {
    return setAttribute(timeNow(kGeneralDateModified)) ? eOk : Quarn::eInvalidInput;
}
ErrorStatus VyreDbStyle::updateLastEditedBy() {
    // The result of `setString` is a status that tests as true on failure, whereas `setAttribute`
    // returns true on success. That's why the two branches are the other way round than in
    // `updateDateModified`.
    return setString(kGeneralModifiedBy, getWindowsUserName()) ? Quarn::eInvalidInput : eOk;
}

void VyreDbStyle::beforeAddNew() {
    VyreDbXTreeNode::beforeAddNew();
    const CString user = getWindowsUserName();
    // The description, users and dates are overwritten even if they were set before. Components,
    // in contrast, are kept if there are any.
    setString(kGeneralDescription, {});
    setString(kGeneralCreatedBy, user);
    setString(kGeneralModifiedBy, user);
    setAttribute(timeNow(kGeneralDateCreated));
    setAttribute(timeNow(kGeneralDateModified));
    // Each table is checked on its own: a style that has components only in the first table still
    // gets the defaults for the second.
    if (tableA_.isEmpty()) {
        createDefaultComponentsA();
        initDefaultComponentsA();
    }
    if (tableB_.isEmpty()) {
        createDefaultComponentsB();
        initDefaultComponentsB();
    }
}

// Falls back to the working drawing if the object is null or isn't in a drawing. The audit
// functions below also allow for a null result.
static OxDbDatabase* drawingOf(const OxDbObject* object) {
    return object && object->database() ? object->database() : oxdbWorkingDatabase();
}

void VyreDbStyle::afterAddNew() {
    VyreDbXTreeNode::afterAddNew();
    // The drawing is determined once for both tables. Layers and linetypes that have already been
    // chosen are kept; only null ids are filled in.
    const auto enter = [drawing = drawingOf(this)](auto& component) { enterDrawing(component, drawing); };
    tableA_.forEach(enter);
    tableB_.forEach(enter);
}

ErrorStatus VyreDbStyle::getDrawingScale(double& scale, const OxRxObject* viewport) const {
    return getDrawingScaleFactor(scale, drawingOf(this), viewport);
}

// --- reading and writing attributes ---

// Finds the node that stores the attributes of the class for which this style is made. Calls `call` with the node's id
// and with the key of a group of attributes: the group in `key`, or else the style's own group. Returns false if there
// is no such node.
template <class Call>
bool VyreDbStyle::queryClassNode(const Key& key, Call&& call) const try {
    // An integer key wins over the style's own group: with key 3, `classification` is 3, whatever
    // the attribute says. For other kinds of key, the attribute decides.
    const bool isGiven = key.kind() == Key::kInt || key.kind() == Key::kInt64;
    const Key classification(isGiven ? key.asInt() : getInt(kGeneralClassificationNode));
    const OxRxClass* const oxClass = oxrxFindOxRxClass(getString(kGeneralFeatureRxClassName));
    const OxDbObjectId node = oxClass ? findClassNode(database(), oxClass, true) : OxDbObjectId();
    if (node.isNull()) return false;
    call(node, classification);
    return true;
} catch (...) {
    // Exceptions from `call` end here too, so a list may already contain some ids when the result
    // is false.
    return false;
}

void VyreDbStyle::getAttrIds(KivULongList& ids, const Key& key) const {
    VyreDbXTreeNode::getAttrIds(ids, key);
    // `getAttribute` answers this id itself, so it is added to those that the base class reports.
    ids.add_tail(kGeneralNewDefaultName);
}
void VyreDbStyle::getAttrIds(KivULongList& ids, const Key& key, bool flag) const {
    queryClassNode(key, [&](OxDbObjectId node, const Key& about) { getObjectAttributesEx(node, ids, about, flag); });
}
void VyreDbStyle::getNameTemplateAttrIds(KivULongList& ids, const Key& key) const {
    queryClassNode(key, [&](OxDbObjectId node, const Key& about) { getObjectNameTemplateAttrIds(node, ids, about); });
}
std::uint32_t VyreDbStyle::getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const {
    // Remains the result if no class node is found, which distinguishes this case from a count of
    // 0.
    std::uint32_t count = 0xFFFFFFFF;
    queryClassNode(
        key, [&](OxDbObjectId node, const Key& about) { count = getObjectCollectionAttrIds(node, ids, about, flag); });
    return count;
}

bool VyreDbStyle::getAttribute(VyreAttribute& attribute, const Key& key) const {
    assertReadEnabled();
    // Fills the caller's list if the attribute holds one. Otherwise `list` isn't called, but the
    // answer is still true.
    const auto answer = [&](auto&& list) {
        if (attribute.kind() == VyreAttribute::kULONGLIST) {
            KivULongList& ids = *attribute.value<KivULongList*>();
            // Emptied before the query, so the caller gets an empty list, not old ids, if there is
            // no class node.
            ids.rem_all();
            list(ids);
        }
        return true;
    };
    switch (attribute.id()) {
        case kGeneralNewDefaultName:
            attribute.setString(vyreText(20983));  // "New style"
            return true;
        case kUnclassifiedPropertyFields:
            return answer([&](KivULongList& ids) { getAttrIds(ids, key, false); });
        case kUnclassifiedSupportedAttributes:
            return answer([&](KivULongList& ids) { getAttrIds(ids, key); });
        case kUnclassifiedSupportedCollectionAttributes:
            return answer([&](KivULongList& ids) { getCollectionAttrIds(ids, key, false); });
        case kUnclassifiedSupportedNameTemplateAttributes:
            return answer([&](KivULongList& ids) { getNameTemplateAttrIds(ids, key); });
        default:
            return VyreDbXTreeNode::getAttribute(attribute, key);
    }
}

// --- audit ---

// Checks whether `id` refers to an object of the expected class. If it doesn't, reports an error. If the audit fixes
// errors, also sets `id` to `replacement`.
static ErrorStatus auditId(OxDbAuditInfo* given, const OxDbObject* owner, OxDbObjectId& id, const OxRxClass* expected,
                           OxDbObjectId replacement) {
    if (!given) return Quarn::eInvalidInput;
    const ErrorStatus status = kivValidateId(id, expected);
    if (!status) return eOk;
    OxDbAuditInfo& info = *given;
    kivReportAuditError(info, owner, expected->name(), quarnErrorStatusText(status));
    info.errorsFound(1);
    if (!info.fixErrors()) return status;
    id = replacement;
    info.errorsFixed(1);
    // This status isn't `eOk` although the error is fixed. It tells the caller that `id` has
    // changed and must be stored.
    return Quarn::eFixedAllErrors;
}

ErrorStatus auditLayerId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id) {
    const OxDbDatabase* const drawing = drawingOf(owner);
    return auditId(info, owner, id, OxDbLayerTableRecord::desc(), drawing ? drawing->layerZero() : OxDbObjectId());
}
ErrorStatus auditLinetypeId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id) {
    const OxDbDatabase* const drawing = drawingOf(owner);
    return auditId(info, owner, id, OxDbSymbolTableRecord::desc(),
                   drawing ? drawing->continuousLinetype() : OxDbObjectId());
}
ErrorStatus auditPlotStyleId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id) {
    // A component may have no plot style, so null is valid. An invalid id is replaced by null.
    return id.isNull() ? eOk : auditId(info, owner, id, OxDbPlotStylePlaceholder::desc(), {});
}

ErrorStatus VyreDbStyle::auditComponent(OxDbAuditInfo* info, OxDbObject* owner, KivDisplayComponent& component) {
    if (!info) return Quarn::eInvalidInput;
    OxDbObjectId layer = component.layerId(), linetype = component.linetypeId(), plotStyle = component.plotStyleId();
    // All three checks run before any status is returned, so one audit reports every bad reference
    // of the component.
    const ErrorStatus statuses[] = {
        auditLayerId(info, owner, layer),
        auditLinetypeId(info, owner, linetype),
        auditPlotStyleId(info, owner, plotStyle),
    };
    // The checks work on local copies of the ids. Only a repaired id is written back, so an audit
    // that doesn't fix errors leaves the component unchanged.
    if (statuses[0] == Quarn::eFixedAllErrors) component.setLayerId(layer);
    if (statuses[1] == Quarn::eFixedAllErrors) component.setLinetypeId(linetype);
    if (statuses[2] == Quarn::eFixedAllErrors) component.setPlotStyle(2, plotStyle);
    for (const ErrorStatus status : statuses)
        if (status) return status;
    return eOk;
}

ErrorStatus VyreDbStyle::audit(OxDbAuditInfo* info) {
    ErrorStatus status = VyreDbXTreeNode::audit(info);
    // Repairs go straight to the components, so the style must be ready for writing before the
    // loop starts.
    if (info && info->fixErrors()) assertWriteEnabled();
    tableA_.forEach([&](KivDisplayComponent& component) {
        const ErrorStatus answer = auditComponent(info, this, component);
        // Keeps the first status that isn't `eOk`, but continues with the remaining components.
        if (!status) status = answer;
    });
    return status;
}

// --- filing ---

ErrorStatus VyreDbStyle::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    // The order of base class, first table and second table must match `dwgInFieldsVersioned`. The
    // first failure ends the writing.
    if (const auto status = VyreDbXTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    if (const auto status = tableA_.dwgOut(filer, version)) return status;
    return tableB_.dwgOut(filer, version);
}

ErrorStatus VyreDbStyle::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    constexpr int withFileTimes = 149;
    auto status = VyreDbXTreeNode::dwgInFieldsVersioned(filer, version);
    // Done even if the base class failed to read, so that no components from before the reading
    // remain.
    tableA_.clear();
    tableB_.clear();
    // Sets the owner and drawing but, unlike `enterDrawing`, leaves null layers and linetypes as
    // they were read.
    const auto enter = [this](auto& component) {
        component.setOwner(this);
        component.setDatabase(OxDbObject::database());
    };
    if (!status) status = tableA_.dwgIn(filer, version, enter);
    if (!status) status = tableB_.dwgIn(filer, version, enter);
    // A style of version 148 loses the two deprecated dates and gets the time of reading as both
    // new dates; one of version 149 keeps what was read.
    if (version < withFileTimes) {
        removeOwn(kGeneralDateCreatedDeprecated);
        removeOwn(kGeneralDateModifiedDeprecated);
        setOwn(timeNow(kGeneralDateCreated));
        setOwn(timeNow(kGeneralDateModified));
    }
    return status;
}
