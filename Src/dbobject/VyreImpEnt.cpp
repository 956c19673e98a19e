/*
 * Holds the data that an entity's implementation keeps beside its geometry: attributes, pointers,
 * offsets and fingerprints, each in a container that is created when it is first needed or filled
 * from an attribute. Changes to attributes go through setAttribute and removeAttribute, which
 * record undo, and the fingerprints are filed by the same path. The rest answers questions about
 * the surroundings of the entity: which viewport it is drawn in, and which of its parts are being
 * edited.
 */
#include "dbobject/VyreImpEnt.h"

#include "Utils/ModuleText.h"
#include "attributes/AttributeMemoryUsage.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/SubEntServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivStreams.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/base/VyreDataShortcutKey.h"

VYRE_DEFINE_CLASS(VyreImpEnt, KivImpEnt, .creator = oxrxCreate<VyreImpEnt>, .module = vyreResourceModule)
template class VyreVersionedFrame<VyreImpEnt, KivImpEnt>;

VyreImpEnt::VyreImpEnt() = default;
VyreImpEnt::~VyreImpEnt() = default;

Quarn::ErrorStatus VyreImpEnt::copyProjectDataFrom(VyreImpEnt& other) {
    setObjectGuid(other.objectGuid_);
    setFlag(kIsProjectObject, other.hasFlag(kIsProjectObject));
    setProjectVersion(other.projectVersion_);
    OxDbEntity* const from = other.dbObject() ? other.dbObject()->asEntity() : nullptr;
    const OxDbEntity* const to = dbObject() ? dbObject()->asEntity() : nullptr;
    // Without an entity on both sides there is no layer to pass on, and the project data set above
    // is all that is needed.
    if (!from || !to) return Quarn::eOk;
    const OxDbObjectId layer = to->layerId();
    // A layer id is valid only in its own drawing. If the two entities are in different drawings,
    // the layer is therefore passed by name instead of by id.
    const bool isElsewhere = from->database() && layer.isValid() && layer.database() != from->database();
    isElsewhere ? from->setLayer(to->layer()) : from->setLayer(layer);
    return Quarn::eOk;
}

std::uint64_t VyreImpEnt::getMemorySize() const {
    // An estimate with fixed sizes for the object, the maps and their entries. Two offsets, for
    // example, add 72 + 2 * 40 = 152 bytes, and a container that doesn't exist adds nothing.
    std::uint64_t size = 424 + memoryUsage(description_, false);
    if (attributes_) size += memoryUsage(*attributes_, true);
    if (pointers_) size += 72 + 24 * pointers_->size();
    if (offsets_) size += 72 + 40 * offsets_->size();
    if (shortcutKey_) size += shortcutKey_->getMemorySize();
    return size;
}

void VyreImpEnt::recordGraphicsModified() {
    if (OxDbEntity* const entity = dbObject() ? dbObject()->asEntity() : nullptr) entity->recordGraphicsModified();
}

// --- attributes ---

VyreAttributeBucket& VyreImpEnt::getOrCreateAttributes() {
    if (!attributes_) attributes_.emplace(database());
    return *attributes_;
}

bool VyreImpEnt::setAttribute(const VyreAttribute& attribute) {
    // Reads the present value under the same id and compares it, so that setting an equal value
    // records no undo and changes nothing.
    VyreAttribute present(attribute.id());
    if (attributes_ && attributes_->getAttribute(present) && present == attribute) return true;
    // Undo is recorded while the bucket still has the former value, so this must stay ahead of the
    // change.
    recordPartialUndo(Field::Attribute, attribute.id());
    return getOrCreateAttributes().setAttribute(attribute);
}

bool VyreImpEnt::removeAttribute(std::uint32_t id) {
    // An absent attribute returns false before undo is recorded, so callers may remove an id
    // without checking for it first.
    if (!attributes_ || !attributes_->hasAttribute(id)) return false;
    recordPartialUndo(Field::Attribute, id);
    return attributes_->removeAttribute(id);
}

void VyreImpEnt::dropAttribute(std::uint32_t id) {
    // Unlike removeAttribute, the drop methods record no undo. Use them where the change must not
    // become a step of its own, as loadFingerprints does while it cleans up.
    if (attributes_) attributes_->removeAttribute(id);
}

void VyreImpEnt::dropAttributes(const KivULongList& ids) {
    if (attributes_) attributes_->removeAttributes(ids);
}

void VyreImpEnt::dropAllAttributes() {
    if (attributes_) attributes_->removeAll();
}

// --- pointers and offsets ---

Quarn::ErrorStatus VyreImpEnt::addPointer(std::uint32_t id, void* pointer) {
    if (!pointers_) pointers_ = std::make_unique<std::map<std::uint32_t, void*>>();
    // An id that is present keeps its pointer, and the caller gets eDuplicateKey. The map holds
    // plain pointers and never deletes what they point to.
    return pointers_->emplace(id, pointer).second ? Quarn::eOk : Quarn::eDuplicateKey;
}

Quarn::ErrorStatus VyreImpEnt::getPointer(std::uint32_t id, void*& pointer) const {
    // If the id is unknown, the caller's pointer is left as it was, so check the status before
    // using it.
    if (!pointers_ || !pointers_->contains(id)) return Quarn::eKeyNotFound;
    pointer = pointers_->at(id);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpEnt::getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const {
    if (!id || !offsets_ || !offsets_->contains(id)) return Quarn::eKeyNotFound;
    const Offset& found = offsets_->at(id);
    offset = found.offset;
    flag = found.flag;
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpEnt::setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag) {
    Offset present;
    // getOffset returns eOk, which is zero, when it finds the id. An equal offset returns here,
    // before the assertion, so the entity needs to be open for writing only for a real change.
    if (!getOffset(id, present.offset, present.flag) && present.offset == offset && present.flag == flag)
        return Quarn::eOk;
    assertWriteEnabled();
    if (!offsets_) offsets_ = std::make_unique<std::map<std::uint32_t, Offset>>();
    const auto [entry, isNew] = offsets_->try_emplace(id, Offset{offset, flag});
    // try_emplace leaves an entry that exists as it is, so the new values have to be assigned
    // here.
    if (!isNew && id) entry->second = {offset, flag};
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpEnt::removeOffset(std::uint32_t id) {
    if (!offsets_ || !offsets_->contains(id)) return Quarn::eOk;
    assertWriteEnabled();
    offsets_->erase(id);
    // An empty map is released, so that its 72 bytes no longer count in getMemorySize.
    if (offsets_->empty()) offsets_.reset();
    return Quarn::eOk;
}

// --- fingerprints ---

// Fingerprints are stored in an attribute, each as three numbers: the property, and the low and the high half of the
// value.
void VyreImpEnt::loadFingerprints() {
    fingerprints_.clear();
    if (!attributes_ || !attributes_->hasAttribute(fingerprintsId)) return;
    const KivULongList filed = attributes_->getULongList(fingerprintsId);
    const std::vector<std::uint32_t> words(filed.begin(), filed.end());
    // The words 5, 1, 2 give property 5 the value 0x200000001. The condition i + 3 <= size skips
    // an incomplete group at the end, so seven words give two fingerprints.
    for (std::size_t i = 0; i + 3 <= words.size(); i += 3)
        fingerprints_[static_cast<std::int32_t>(words[i])] = std::uint64_t{words[i + 2]} << 32 | words[i + 1];
    // The attribute had no complete group, so it is dropped, without undo because this is only
    // loading.
    if (fingerprints_.empty()) dropAttribute(fingerprintsId);
}

void VyreImpEnt::storeFingerprints() {
    // An empty map is stored as no attribute at all, which loadFingerprints reads back as an empty
    // map.
    if (fingerprints_.empty()) {
        removeAttribute(fingerprintsId);
        return;
    }
    VyreAttribute attribute(fingerprintsId);
    KivULongList& list = *attribute.value<KivULongList*>();
    for (const auto& [property, fingerprint] : fingerprints_) {
        // The order of the three words must match loadFingerprints: property, low half, high half.
        list.add_tail(static_cast<std::uint32_t>(property));
        list.add_tail(static_cast<std::uint32_t>(fingerprint));
        list.add_tail(static_cast<std::uint32_t>(fingerprint >> 32));
    }
    // setAttribute returns early if the list equals the stored one, so storing unchanged
    // fingerprints records no undo.
    setAttribute(attribute);
}

void VyreImpEnt::setFingerprints(const Fingerprints& fingerprints, bool replace) {
    // Without replace, the given fingerprints are merged: they overwrite those of the same
    // properties, and the others stay.
    if (replace) fingerprints_.clear();
    for (const auto& [property, fingerprint] : fingerprints) fingerprints_[property] = fingerprint;
    storeFingerprints();
}

void VyreImpEnt::refreshFingerprints(const std::set<std::int32_t>& properties) {
    for (const std::int32_t property : properties) {
        // A property whose fingerprint can't be computed loses its stored one, so that no outdated
        // value is left behind. The map is stored once, after the loop.
        if (std::uint64_t present = 0; computeFingerprint(property, present))
            fingerprints_[property] = present;
        else
            fingerprints_.erase(property);
    }
    storeFingerprints();
}

void VyreImpEnt::updateFingerprint(std::int32_t property, std::uint64_t value, bool recompute) {
    // The value goes only to this preparation and is never stored here. The fingerprint is then
    // either computed again from the present state or removed, after which isFingerprintChanged
    // returns false for the property.
    prepareFingerprintUpdate(property, value, recompute);
    recompute ? refreshFingerprints({property}) : removeFingerprints({property});
}

void VyreImpEnt::removeFingerprints(const std::set<std::int32_t>& properties) {
    for (const std::int32_t property : properties) fingerprints_.erase(property);
    storeFingerprints();
}

bool VyreImpEnt::isFingerprintChanged(std::int32_t property) const {
    const auto stored = fingerprints_.find(property);
    // A property without a stored fingerprint counts as unchanged, since there is nothing to
    // compare with. One that is stored but can no longer be computed counts as changed.
    if (stored == fingerprints_.end()) return false;
    std::uint64_t present = 0;
    return !computeFingerprint(property, present) || present != stored->second;
}

// --- viewports ---

OxDbDatabase* VyreImpEnt::databaseOrWorking() const {
    OxDbDatabase* const own = database();
    // An entity that isn't in a drawing yet is treated as if it were in the working drawing.
    return own ? own : oxdbWorkingDatabase();
}

// Returns whether the drawing is displayed in model space, where a viewport has a window but no viewport object.
// Returns false for an external reference, because it is displayed in the viewports of another drawing.
static bool showsModelSpace(const OxDbDatabase* drawing) {
    return drawing && drawing->tilemode() && !oxdbOriginalXrefFullPathFor(drawing);
}

std::int64_t VyreImpEnt::viewportKeyOf(const OxGiViewportDraw& draw) const {
    // In model space the id is left null on purpose, so that the key is the window id. In a layout
    // the key is the value of the viewport's object id, unless that id is null.
    const OxDbObjectId viewport = showsModelSpace(databaseOrWorking()) ? OxDbObjectId() : draw.viewportObjectId();
    return viewport.isNull() ? draw.viewport().windowId() : static_cast<std::int64_t>(viewport.value());
}

std::int64_t VyreImpEnt::viewportKey(const KivStreamQuarn* stream) const {
    const OxGiViewportDraw* const draw = stream ? stream->viewportDraw() : nullptr;
    // A missing stream and a stream that isn't drawing in a viewport both give noViewport.
    return draw ? viewportKeyOf(*draw) : noViewport;
}

std::int64_t VyreImpEnt::currentViewportKey() const {
    const auto* const data = VyreDatabaseDataVyreBase::of(databaseOrWorking());
    if (!data) return noViewport;
    const OxDbObjectId viewport = data->getViewportId();
    // Prefers the object id and falls back on a number, in the same way as viewportKeyOf.
    return viewport.isNull() ? data->getViewportNumber() : static_cast<std::int64_t>(viewport.value());
}

bool VyreImpEnt::isModelSpaceKey(std::int64_t viewportKey, bool flag) const {
    // Uses database() and not databaseOrWorking(), so an entity that is in no drawing gives false.
    const OxDbDatabase* const drawing = database();
    return showsModelSpace(drawing) && drawing == oxdbWorkingDatabase() && viewportKey != noViewport && !flag;
}

// --- parts that are being edited ---

static SubEntRecord* subentRecord(const VyreImpEnt& implementation, bool create = false) {
    VyreSubEntServices* const services = getSubEntServices();
    const OxDbObject* const object = implementation.dbObject();
    // Returns null if there is no service or no database object. Unless create is set, the service
    // is asked only for a record that exists, so plain queries don't add one.
    return services && object ? services->findRecord(object->objectId(), create) : nullptr;
}

bool VyreImpEnt::subentRecordExists() const {
    return subentRecord(*this);
}

bool VyreImpEnt::isSubentRecordMarked() const {
    const SubEntRecord* const record = subentRecord(*this);
    // An entity without a record counts as marked, so a false result means that a record exists
    // and has no mark.
    return !record || record->flags & SubEntRecord::marked;
}

bool VyreImpEnt::markSubentRecord() const {
    // Only a record that is created here gets the mark. If the entity has a record already, its
    // flags stay as they are and the result is false.
    SubEntRecord* const record = subentRecordExists() ? nullptr : subentRecord(*this, true);
    if (record) record->flags |= SubEntRecord::marked;
    return record;
}

// The service for editing parts (VyreSubEntServices) has a record for each entity whose parts are being edited. An
// entity that is in no drawing has no record, so the record of the entity that it was copied from is used.
std::set<std::uint64_t> VyreImpEnt::getSubEntityIds() const {
    VyreSubEntServices* const services = getSubEntServices();
    const OxDbObjectId own = dbObject() ? dbObject()->objectId() : OxDbObjectId();
    const SubEntRecord* const record =
        services ? services->findRecord(own.isNull() ? copiedFrom_ : own, false) : nullptr;
    std::set<std::uint64_t> ids = record ? record->indices : std::set<std::uint64_t>();
    // Index 0 is never reported. It is erased from the copy, so the record itself keeps it.
    ids.erase(0);
    return ids;
}

std::set<std::uint64_t> VyreImpEnt::collectNewSubEntityIds() const {
    std::set<std::uint64_t> added;
    if (SubEntRecord* const record = subentRecord(*this))
        for (const std::uint64_t id : record->indices)
            if (record->collectedIds.insert(id).second) added.insert(id);
    return added;
}
