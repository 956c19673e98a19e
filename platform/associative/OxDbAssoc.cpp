/*
 * Keeps actions in step with the objects that they read and write. An action owns a body and a
 * list of dependencies, and both of these find their action through their owner id. A change of
 * status climbs from a dependency to its action and on to the networks above, which are actions
 * themselves. Evaluation goes the other way: the body brings changed dependencies up to date, then
 * marks its action. An index shared by the whole process leads from an object back to its
 * dependencies, and must change together with the place that each dependency stores.
 */
#include "associative/OxDbAssoc.h"

#include <algorithm>
#include <map>

#include "associative/AssocNotices.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "filers/FieldFiler.h"
#include "runtime/FirstException.h"
#include "runtime/HostRuntime.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

OXRX_DEFINE_MEMBERS(OxDbAssocAction)
OXRX_DEFINE_MEMBERS(OxDbAssocActionBody)
OXRX_DEFINE_MEMBERS(OxDbAssocDependency)
OXRX_DEFINE_MEMBERS(OxDbAssocDependencyBody)
OXRX_DEFINE_MEMBERS(OxDbAssocNetwork)
OXRX_DEFINE_MEMBERS(OxDbAssocManager)

static const HostClasses classes{
    {u"OxDbAssocAction", u"OxDbObject", oxrxCreate<OxDbAssocAction>},
    {u"OxDbAssocActionBody", u"OxDbObject", oxrxCreate<OxDbAssocActionBody>},
    {u"OxDbAssocDependency", u"OxDbObject", oxrxCreate<OxDbAssocDependency>},
    {u"OxDbAssocDependencyBody", u"OxDbObject", oxrxCreate<OxDbAssocDependencyBody>},
    {u"OxDbAssocNetwork", u"OxDbAssocAction", oxrxCreate<OxDbAssocNetwork>},
    {u"OxDbAssocManager", u"OxRxObject"},
};

// Files an id as a certain type of reference, such as a hard pointer.
template <class Reference, class Fields>
static void fileId(Fields& record, OxDbObjectId& id) {
    // The same code serves reading and writing, so the id goes into the typed reference first and
    // comes back afterwards. With a reader, the second step delivers the result.
    Reference reference(id);
    record.value(reference);
    id = reference;
}

// When reading, leaves out null ids, whose objects weren't copied.
template <class Reference, class Fields>
static void fileIds(Fields& record, UniqueIds& ids) {
    auto count = static_cast<std::uint32_t>(ids.size());
    record.value(count);
    if constexpr (Fields::reading) {
        ids.clear();
        // Also ends at the first filer error, so a damaged count can't keep the loop running after
        // the data has ended.
        for (OxDbObjectId id; count && !record.status(); --count) {
            fileId<Reference>(record, id);
            ids.add(id);
        }
    } else {
        for (OxDbObjectId id : ids) fileId<Reference>(record, id);
    }
}

// Decides which statuses climb to the next level. An erased object also requires its action to run
// again, so it counts like a change.
static bool marksOwner(std::int32_t status) {
    return isAssocChanged(status) || status == kAssocErased;
}

static OxDbObjectIdArray arrayOf(const UniqueIds& ids) {
    OxDbObjectIdArray array;
    for (const OxDbObjectId id : ids) array.append(id);
    return array;
}

// Calls `use` for each selected dependency, which is open for read. For `read` and `write`, see `OxDbAssocAction`.
template <class Use>
static void forEachSelected(const OxDbObjectIdArray& dependencies, bool read, bool write, Use&& use) {
    // A dependency that both reads and writes counts as writing: it is selected by `write` alone,
    // but not by `read` alone. One with neither flag counts as reading. Ids that can't be opened
    // are skipped.
    for (const OxDbObjectId id : dependencies)
        if (const SmartObject<OxDbAssocDependency> dependency(id); dependency)
            if (dependency->isWrite() ? write : read) use(*dependency);
}

// --- actions ---

template <class Fields>
void OxDbAssocAction::fileFields(Fields record) {
    // The order of these calls is the record's format, for reading and writing alike. Moving a
    // line would make existing records unreadable.
    record.value(status_);
    fileId<OxDbHardOwnershipId>(record, body_);
    fileIds<OxDbHardOwnershipId>(record, dependencies_);
}

ErrorStatus OxDbAssocAction::dwgInFields(OxDbDwgFiler* filer) {
    if (const ErrorStatus status = OxDbObject::dwgInFields(filer)) return status;
    fileFields(FieldReader(filer));
    return filer->filerStatus();
}

ErrorStatus OxDbAssocAction::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const ErrorStatus status = OxDbObject::dwgOutFields(filer)) return status;
    // The shared template isn't const because it also reads. With a writer, the fields only get
    // their own values back.
    const_cast<OxDbAssocAction*>(this)->fileFields(FieldWriter(filer));
    return filer->filerStatus();
}

OxDbAssocStatus OxDbAssocAction::status() const {
    assertReadEnabled();
    return static_cast<OxDbAssocStatus>(status_);
}

OxDbObjectId OxDbAssocAction::networkAbove() const {
    // An action may belong to something other than a network, such as a dictionary. Then the
    // top-level network counts as the one above it. The top-level network itself gets null, which
    // ends the climb in `setStatus`. Nothing is created here, so a mere change of status adds no
    // network to the drawing.
    if (const SmartObject<OxDbAssocNetwork> owner(ownerId()); owner) return ownerId();
    const OxDbObjectId top = OxDbAssocNetwork::topLevelNetwork(database(), false);
    return top == objectId() ? OxDbObjectId() : top;
}

// Changes the status even if a listener throws, because the object must be evaluated again. But if the change can't be
// recorded for undo, the status remains unchanged.
static void changeStatus(OxDbObject& object, std::int32_t& present, std::int32_t status, FirstException& thrown) {
    // The first pass tells listeners. If one of them throws, the assignment is skipped and the
    // second pass repeats it without listeners. If the first pass succeeds, `present` equals
    // `status` and the second does nothing. If recording for undo throws, it does so in both
    // passes, and the old status stays.
    for (const bool tellsListeners : {true, false})
        if (present != status)
            thrown.during([&] {
                object.assertWriteEnabled(true, tellsListeners);
                present = status;
            });
}

ErrorStatus OxDbAssocAction::setStatus(std::int32_t status, bool notifyNetwork, bool notifyOwnedActions) {
    FirstException thrown;
    changeStatus(*this, status_, status, thrown);
    // The actions below get `false, false`, so they neither climb back to this network nor descend
    // further. The levels reached are therefore exactly those that `actionsBelow` returns.
    if (notifyOwnedActions)
        for (const OxDbObjectId id : OxDbAssocNetwork::actionsBelow(objectId()))
            if (const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite); action)
                thrown.during([&] { action->setStatus(status, false, false); });
    ErrorStatus told = eOk;
    // An action that becomes up to date doesn't touch its network, because other actions in that
    // network may still be waiting.
    if (notifyNetwork && marksOwner(status)) {
        const SmartObject<OxDbAssocNetwork> network(networkAbove(), OxDb::kForWrite);
        // If the network is already marked as changed, so are the networks above it.
        if (network && network->status() != kAssocChanged)
            thrown.during([&] { told = network->setStatus(kAssocChanged); });
    }
    // An exception leaves only now, after the own status, the actions below and the network have
    // been handled.
    thrown.leave();
    return told;
}

OxDbObjectId OxDbAssocAction::actionBody() const {
    assertReadEnabled();
    return body_;
}

ErrorStatus OxDbAssocAction::setActionBody(OxDbObjectId id) {
    assertWriteEnabled();
    const SmartObject<OxDbAssocActionBody> body(id, OxDb::kForWrite);
    if (!body) return body.status();
    // The body keeps no other link to its action. Without this owner, its status and dependency
    // calls would not find the action.
    body->setOwnerId(objectId());
    body_ = id;
    return eOk;
}

ErrorStatus OxDbAssocAction::dependencies(bool read, bool write, OxDbObjectIdArray& ids) const {
    assertReadEnabled();
    const OxDbObjectIdArray all = arrayOf(dependencies_);
    ids.removeAll();
    // `removeInvalidDependencies` needs this branch: the other one opens each dependency, so it
    // would miss exactly those that are to be removed.
    if (read && write)
        ids = all;  // including erased ones
    else
        forEachSelected(all, read, write, [&](const OxDbAssocDependency& d) { ids.append(d.objectId()); });
    return eOk;
}

ErrorStatus OxDbAssocAction::dependentObjects(bool read, bool write, OxDbObjectIdArray& ids) const {
    OxDbObjectIdArray selected;
    dependencies(read, write, selected);
    // Two dependencies on the same object yield one id. Detached dependencies yield none, because
    // null ids aren't kept.
    UniqueIds objects;
    forEachSelected(selected, true, true, [&](const OxDbAssocDependency& d) { objects.add(d.dependsOn()); });
    ids = arrayOf(objects);
    return eOk;
}

ErrorStatus OxDbAssocAction::evaluateDependency(OxDbAssocDependency* dependency) {
    const SmartObject<OxDbAssocActionBody> body(actionBody(), OxDb::kForWrite);
    return body ? body->evaluateHostDependency(dependency) : body.status();
}

ErrorStatus OxDbAssocAction::actionsOnObject(OxDbObjectId object, bool read, bool write, OxDbObjectIdArray& ids) {
    OxDbObjectIdArray selected;
    OxDbAssocDependency::dependenciesOnObject(object, read, write, selected);
    // An action that reads the object through one dependency and writes it through another is
    // listed once.
    UniqueIds actions;
    forEachSelected(selected, true, true, [&](const OxDbAssocDependency& d) { actions.add(d.ownerId()); });
    ids = arrayOf(actions);
    return eOk;
}

// --- action bodies ---

void OxDbAssocActionBody::evaluate() {
    // Dependencies come first, so that the action isn't marked as up to date before they have been
    // handled.
    evaluateDependencies();
    setStatus(kAssocUpToDate);
}

// The default for a dependency without its own body: the change is simply accepted, so
// `evaluateDependencies` passes over it next time.
ErrorStatus OxDbAssocActionBody::evaluateHostDependency(OxDbAssocDependency* dependency) {
    return dependency->setStatus(kAssocUpToDate);
}

ErrorStatus OxDbAssocActionBody::collectOwnerForCopy(void*, OxDbObjectIdArray& ids) {
    // Copying a body requires its action to be copied too, so the copy listener asks for this id
    // and clones it.
    ids.append(ownerId());
    return eOk;
}

ErrorStatus OxDbAssocActionBody::removeInvalidDependencies() {
    OxDbObjectIdArray ids;
    // Both flags must be set, because only then does the list include erased dependencies. It is
    // also a copy, so removing entries during the loop is harmless to the iteration.
    dependencies(true, true, ids);
    for (const OxDbObjectId id : ids)
        if (!id.isValid() || id.isErased()) removeDependency(id, true);
    return eOk;
}

OxDbAssocStatus OxDbAssocActionBody::status() const {
    const SmartObject<OxDbAssocAction> action(ownerId());
    // The status is stored in the action. A body without an action has nothing to evaluate and
    // counts as up to date.
    return action ? action->status() : kAssocUpToDate;
}

ErrorStatus OxDbAssocActionBody::setStatus(std::int32_t status, bool notifyNetwork, bool notifyOwnedActions) {
    const SmartObject<OxDbAssocAction> action(ownerId(), OxDb::kForWrite);
    return action ? action->setStatus(status, notifyNetwork, notifyOwnedActions) : action.status();
}

ErrorStatus OxDbAssocActionBody::dependencies(bool read, bool write, OxDbObjectIdArray& ids) const {
    ids.removeAll();
    const SmartObject<OxDbAssocAction> action(ownerId());
    return action ? action->dependencies(read, write, ids) : action.status();
}

ErrorStatus OxDbAssocActionBody::addDependency(OxDbObjectId id, bool setOwner) {
    const SmartObject<OxDbAssocAction> action(ownerId(), OxDb::kForWrite);
    if (!action) return action.status();
    const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite);
    if (!dependency) return dependency.status();
    // Adding a dependency twice succeeds without a change, and without recording the action for
    // undo.
    if (action->dependencies_.contains(id)) return eOk;
    action->assertWriteEnabled();
    // The owner is set before the list changes, so a failure here leaves the list as it was.
    if (setOwner)
        if (const ErrorStatus status = dependency->setOwnerId(action->objectId())) return status;
    action->dependencies_.add(id);
    return eOk;
}

ErrorStatus OxDbAssocActionBody::removeDependency(OxDbObjectId id, bool erase) {
    const SmartObject<OxDbAssocAction> action(ownerId(), OxDb::kForWrite);
    if (!action) return action.status();
    // A dependency of another action is refused before anything is detached or erased.
    if (!action->dependencies_.contains(id)) return Quarn::eInvalidInput;
    action->assertWriteEnabled();
    ErrorStatus status = eOk;
    if (const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite);
        dependency) {  // otherwise, it no longer exists
        // Detaching takes the dependency out of the index, so later changes of the object no
        // longer reach it. This also matters if it isn't erased but kept by the caller.
        dependency->detach();
        if (erase) status = dependency->erase();
    }
    // Happens even if the dependency couldn't be opened or erased. Otherwise,
    // `removeInvalidDependencies` could never get rid of ids whose objects are gone.
    action->dependencies_.remove(id);
    return status;
}

ErrorStatus OxDbAssocActionBody::removeAllDependencies(bool erase) {
    OxDbObjectIdArray ids;
    ErrorStatus status = dependencies(true, true, ids);
    // Continues after a failure, so one bad dependency doesn't keep the others. The last failure
    // is returned.
    for (const OxDbObjectId id : ids)
        if (const ErrorStatus removed = removeDependency(id, erase)) status = removed;
    return status;
}

ErrorStatus OxDbAssocActionBody::evaluateDependencies() {
    OxDbObjectIdArray ids;
    if (const ErrorStatus status = dependencies(true, true, ids)) return status;
    for (const OxDbObjectId id : ids) {
        const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite);
        // Dependencies that haven't changed are left alone, so their bodies don't run needlessly.
        if (!dependency || !isAssocChanged(dependency->status())) continue;
        // A dependency's own body takes precedence. Without one, the action's body handles the
        // dependency.
        if (const SmartObject<OxDbAssocDependencyBody> body(dependency->dependencyBody(), OxDb::kForWrite); body)
            body->evaluate();
        else
            evaluateHostDependency(dependency.get());
    }
    return eOk;
}

// --- dependencies ---

// The dependencies on each object, sorted by number. No list is empty. The index contains pointers instead of ids, so
// it remains valid without any update if a dependency swaps its id, or is removed and restored by undo.
struct DependencyIndex {
    using Place = OxDbAssocDependency::Place;
    struct Entry {
        std::uint64_t number;
        const OxDbAssocDependency* dependency;
    };
    using Entries = std::vector<Entry>;

    // Contains all drawings, because ids are unique in the process. Never deleted, because dependencies may be
    // destroyed very late.
    static std::unordered_map<OxDbObjectId, Entries>& byObject() {
        static auto& index = *new std::unordered_map<OxDbObjectId, Entries>;
        return index;
    }
    // Keeps the list sorted by number, and puts equal numbers behind those already there. In a
    // list with 1, 2, 2, 5, a new 2 goes between the second 2 and the 5. For an object without a
    // list, `try_emplace` makes one that already contains the entry.
    static void enter(const Place& place, const OxDbAssocDependency* dependency) {
        const Entry entry{place.number, dependency};
        const auto [found, isNew] = byObject().try_emplace(place.object, 1, entry);
        Entries& entries = found->second;
        if (!isNew) entries.insert(std::ranges::upper_bound(entries, place.number, {}, &Entry::number), entry);
    }
    static void leave(const Place& place, const OxDbAssocDependency* dependency) {
        const auto found = byObject().find(place.object);
        if (found == byObject().end()) return;
        Entries& entries = found->second;
        // Copies can have equal numbers, so the number only narrows the search and the pointer
        // decides. A missing entry is ignored.
        const auto [first, last] = std::ranges::equal_range(entries, place.number, {}, &Entry::number);
        if (const auto at = std::ranges::find(first, last, dependency, &Entry::dependency); at != last)
            entries.erase(at);
        // An empty list must go: `hasAssocDependencies` only tests whether the key exists, and
        // `lastNumber` takes the last entry without a check.
        if (entries.empty()) byObject().erase(found);
    }
    // Returns 0 if nothing depends on the object, so `attach` starts counting at 1.
    static std::uint64_t lastNumber(OxDbObjectId object) {
        const auto found = byObject().find(object);
        return found == byObject().end() ? 0 : found->second.back().number;
    }
};

bool hasAssocDependencies(OxDbObjectId object) {
    // May be true although `dependenciesOnObject` finds nothing, because erased dependencies stay
    // in the index until they are detached or destroyed. False means that there is nothing to
    // notify.
    return DependencyIndex::byObject().contains(object);
}

// Keeps `place_` and the index in agreement, so changes of place must go through here. The new
// entry is made before the old one is removed: if making it throws, the dependency is still listed
// at its old place. When moving from number 3 to 4 on the same object, the list briefly holds
// both, and the old one is found by its number.
void OxDbAssocDependency::moveTo(const Place& place) {
    if (place == place_) return;
    if (!place.object.isNull()) DependencyIndex::enter(place, this);
    if (!place_.object.isNull()) DependencyIndex::leave(place_, this);
    place_ = place;
}

OxDbAssocDependency::~OxDbAssocDependency() {
    // The index holds plain pointers, so an entry that outlived its dependency would dangle.
    if (!place_.object.isNull()) DependencyIndex::leave(place_, this);
}

ErrorStatus OxDbAssocDependency::dependenciesOnObject(OxDbObjectId object, bool read, bool write,
                                                      OxDbObjectIdArray& ids) {
    ids.removeAll();
    const auto found = DependencyIndex::byObject().find(object);
    if (found == DependencyIndex::byObject().end()) return eOk;
    // Only include dependencies that are in the drawing: undo may have removed some of them, and clones with
    // untranslated ids still refer to the object of their source. Sort again, because copies may have equal numbers.
    std::vector<std::pair<std::uint64_t, OxDbObjectId>> places;
    for (const auto& [number, dependency] : found->second)
        if (const OxDbObjectId id = dependency->objectId();
            !id.isNull() && !id.isEffectivelyErased() && !dependency->isObjectIdsInFlux())
            places.emplace_back(number, id);
    // Sorts by number, then by id, so equal numbers still give a repeatable order.
    std::ranges::sort(places);
    // Callers get ids instead of a view of the index, so they may attach or detach dependencies
    // while they go through the result.
    OxDbObjectIdArray present;
    for (const auto& place : places) present.append(place.second);
    forEachSelected(present, read, write, [&](const OxDbAssocDependency& d) { ids.append(d.objectId()); });
    return eOk;
}

template <class Fields>
void OxDbAssocDependency::fileFields(Fields record, Place& place) {
    // `place` is a parameter because reading straight into `place_` would bypass the index. Its
    // two parts are filed separately, the object as a soft pointer, since a dependency doesn't own
    // what it follows.
    record.value(isRead_);
    record.value(isWrite_);
    record.value(delegates_);
    record.value(order_);
    record.value(status_);
    fileId<OxDbSoftPointerId>(record, place.object);
    record.value(place.number);
    fileId<OxDbHardOwnershipId>(record, body_);
}

ErrorStatus OxDbAssocDependency::dwgInFields(OxDbDwgFiler* filer) {
    if (const ErrorStatus status = OxDbObject::dwgInFields(filer)) return status;
    // Reads into a copy, so that `moveTo` still knows the old place. If `place_` were overwritten
    // first, the old entry could no longer be found and would stay in the index.
    Place place = place_;
    fileFields(FieldReader(filer), place);
    moveTo(place);
    return filer->filerStatus();
}

ErrorStatus OxDbAssocDependency::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const ErrorStatus status = OxDbObject::dwgOutFields(filer)) return status;
    Place place = place_;
    const_cast<OxDbAssocDependency*>(this)->fileFields(FieldWriter(filer), place);
    return filer->filerStatus();
}

bool OxDbAssocDependency::isRead() const {
    assertReadEnabled();
    return isRead_;
}
bool OxDbAssocDependency::isWrite() const {
    assertReadEnabled();
    return isWrite_;
}
std::int32_t OxDbAssocDependency::order() const {
    assertReadEnabled();
    return order_;
}
bool OxDbAssocDependency::delegates() const {
    assertReadEnabled();
    return delegates_;
}
OxDbAssocStatus OxDbAssocDependency::status() const {
    assertReadEnabled();
    return static_cast<OxDbAssocStatus>(status_);
}
OxDbObjectId OxDbAssocDependency::dependsOn() const {
    assertReadEnabled();
    return place_.object;
}
bool OxDbAssocDependency::isObjectMissing() const {
    // The number tells a lost object from a detached dependency. If a dependency with number 3
    // gets a null object when it is read, the number stays 3 and the object is missing. `detach`
    // resets both, so nothing is missing then. An object known to be erased isn't counted either.
    return dependsOn().isNull() && place_.number && status_ != kAssocErased;
}
OxDbObjectId OxDbAssocDependency::dependencyBody() const {
    assertReadEnabled();
    return body_;
}

void OxDbAssocDependency::setRead(bool read) {
    assertWriteEnabled();
    isRead_ = read;
}
void OxDbAssocDependency::setWrite(bool write) {
    assertWriteEnabled();
    isWrite_ = write;
}
void OxDbAssocDependency::setOrder(std::int32_t order) {
    assertWriteEnabled();
    order_ = order;
}

ErrorStatus OxDbAssocDependency::setStatus(std::int32_t status, bool notifyAction) {
    FirstException thrown;
    changeStatus(*this, status_, status, thrown);
    ErrorStatus told = eOk;
    // The action is told even if the dependency had this status before, because the action's own
    // status may differ. It is marked as changed in either case, also when the dependency becomes
    // erased.
    if (notifyAction && marksOwner(status))
        if (const SmartObject<OxDbAssocAction> action(ownerId(), OxDb::kForWrite); action)
            thrown.during([&] { told = action->setStatus(kAssocChanged); });
    thrown.leave();
    return told;
}

ErrorStatus OxDbAssocDependency::attach(OxDbObjectId object) {
    // Null is how a detached dependency is stored, so it can't be a target. Use `detach` for that.
    if (object.isNull()) return Quarn::eNullObjectId;
    assertWriteEnabled();
    // The status "erased" applies only to the former object.
    if (object != place_.object && status_ == kAssocErased) status_ = kAssocChanged;
    // Puts the dependency behind the others on this object: after numbers 1, 2 and 4 it gets 5.
    // Attaching it again to the same object moves it to the end.
    moveTo({object, DependencyIndex::lastNumber(object) + 1});
    return eOk;
}

ErrorStatus OxDbAssocDependency::detach() {
    assertWriteEnabled();
    // Clears the object and the number together, but leaves the status and the owning action
    // alone.
    moveTo({});
    return eOk;
}

ErrorStatus OxDbAssocDependency::setDependencyBody(OxDbObjectId id) {
    assertWriteEnabled();
    const SmartObject<OxDbAssocDependencyBody> body(id, OxDb::kForWrite);
    if (!body) return body.status();
    // `parentAction` and `setStatus` of the body start from this owner.
    body->setOwnerId(objectId());
    body_ = id;
    return eOk;
}

void OxDbAssocDependency::erased(const OxDbObject*, bool erasing) {
    // Also called when the erasure is taken back. The object exists again then, but the action
    // must still run, so the status becomes changed instead of up to date. Both statuses mark the
    // action.
    setStatus(erasing ? kAssocErased : kAssocChanged);
}

void OxDbAssocDependencyBody::evaluate() {
    setStatus(kAssocUpToDate);
}

OxDbObjectId OxDbAssocDependencyBody::parentAction() const {
    // Goes up two levels, from the body to its dependency and from there to the action. Returns
    // null if the dependency can't be opened.
    const SmartObject<OxDbAssocDependency> dependency(ownerId());
    return dependency ? dependency->ownerId() : OxDbObjectId();
}

ErrorStatus OxDbAssocDependencyBody::setStatus(std::int32_t status, bool notifyAction) {
    const SmartObject<OxDbAssocDependency> dependency(ownerId(), OxDb::kForWrite);
    return dependency ? dependency->setStatus(status, notifyAction) : dependency.status();
}

// --- networks ---

// Reads owned actions, and also actions that belong to another object and are only referred to.
ErrorStatus OxDbAssocNetwork::dwgInFields(OxDbDwgFiler* filer) {
    if (const ErrorStatus status = OxDbAssocAction::dwgInFields(filer)) return status;
    FieldReader record(filer);
    // Reading also happens on an existing network, for example during undo, so the former list
    // must not remain.
    actions_.clear();
    std::uint32_t count = 0;
    for (record.value(count); count && !record.status(); --count) {
        OxDbSoftPointerId id;
        record.value(id);
        actions_.add(id);
    }
    return filer->filerStatus();
}

ErrorStatus OxDbAssocNetwork::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const ErrorStatus status = OxDbAssocAction::dwgOutFields(filer)) return status;
    // Files don't contain erased actions.
    const OxDbObjectIdArray filed = filer->filerType() == OxDbDwgFiler::kFileFiler ? actions() : arrayOf(actions_);
    // The count comes from the filtered list. The size of `actions_` would be too large for a file
    // if some actions are erased, and the reader would then run into the data that follows.
    filer->writeUInt32(static_cast<std::uint32_t>(filed.length()));
    for (const OxDbObjectId id : filed) {
        // Ownership decides the type of reference. A network in an object's extension dictionary
        // is listed here but owned by the dictionary, so it must not be filed as owned a second
        // time.
        const OxDbObject* const action = ObjectStore::objectOf(id);
        if (action && action->ownerId() == objectId())
            filer->writeHardOwnershipId(id);
        else
            filer->writeSoftPointerId(id);
    }
    return filer->filerStatus();
}

OxDbObjectIdArray OxDbAssocNetwork::actions() const {
    assertReadEnabled();
    OxDbObjectIdArray ids;
    // Erased actions stay in `actions_`, so they reappear here if their erasure is undone.
    for (const OxDbObjectId id : actions_)
        if (!id.isErased()) ids.append(id);
    return ids;
}

ErrorStatus OxDbAssocNetwork::addAction(OxDbObjectId id, bool setOwner) {
    const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite);
    if (!action) return action.status();
    assertWriteEnabled();
    // `setOwner` is false for actions that already have their proper owner, such as copies and
    // networks in extension dictionaries.
    if (setOwner) action->setOwnerId(objectId());
    // A waiting action makes the network wait too, or an evaluation from the top could pass over
    // it. This comes before the entry in the list, so an exception here leaves the action
    // unlisted, whereas a returned error doesn't prevent the entry.
    const ErrorStatus status = marksOwner(action->status()) ? setStatus(kAssocChanged) : eOk;
    actions_.add(id);
    return status;
}

// Serves for the top-level network in the drawing's named objects dictionary and, by default, for
// the networks in extension dictionaries.
static constexpr char16_t usualKey[] = u"OX_ASSOC_NETWORK";

// Returns the network that the dictionary contains under the key. If there is none, creates it if `create` is set, and
// otherwise returns null. `finish` is called with a new network.
template <class Finish>
static OxDbObjectId networkIn(OxDbObjectId dictionary, const char16_t* key, bool create, Finish&& finish) {
    OxDbObjectId id;
    const auto status =
        create ? findOrMakeEntry<OxDbAssocNetwork>(dictionary, key, id, finish) : findEntry(dictionary, key, id);
    // Failures and a missing entry look the same to callers: both give null.
    return status ? OxDbObjectId() : id;
}

OxDbObjectId OxDbAssocNetwork::topLevelNetwork(OxDbDatabase* drawing, bool create) {
    // An action that isn't in a drawing has no network above it, so `networkAbove` may pass null.
    if (!drawing) return {};
    return networkIn(drawing->namedObjectsDictionaryId(), usualKey, create, [](const OxDbAssocNetwork&) {});
}

OxDbObjectId OxDbAssocNetwork::getInstanceFromObject(OxDbObjectId id, bool create, bool addToTopLevelNetwork,
                                                     const char16_t* key) {
    OxDbObjectId dictionary;
    {
        // The block closes the object again before it may be opened for write below.
        const SmartObject<OxDbObject> object(id);
        if (!object) return {};
        dictionary = object->extensionDictionary();
    }
    // An erased extension dictionary counts as missing and is replaced, but only if the caller
    // wants to create something.
    if (create && (dictionary.isNull() || dictionary.isErased())) {
        const SmartObject<OxDbObject> object(id, OxDb::kForWrite);
        if (!object || object->createExtensionDictionary()) return {};
        dictionary = object->extensionDictionary();
    }
    const auto enterAbove = [&](OxDbObjectId network) {
        // A mere lookup must not change the drawing, so nothing is entered without `create`.
        if (!create || !addToTopLevelNetwork || network.isNull()) return;
        const SmartObject<OxDbAssocNetwork> top(topLevelNetwork(id.database(), true), OxDb::kForWrite);
        // The test allows repeated calls for the same network. The owner stays the dictionary, so
        // the top-level network only refers to it.
        if (top && !top->actions_.contains(network)) top->addAction(network, false);
    };
    // If a new network can't be added to the top-level network, it isn't created at all, because its actions would
    // never run.
    const OxDbObjectId network = networkIn(dictionary, key && *key ? key : usualKey, create,
                                           [&](const OxDbAssocNetwork& made) { enterAbove(made.objectId()); });
    // For a new network this repeats the call made during its creation and has no effect. It is
    // needed for a network that existed before but isn't in the top-level list yet.
    enterAbove(network);
    return network;
}
