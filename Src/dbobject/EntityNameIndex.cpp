#include "dbobject/EntityNameIndex.h"

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "runtime/ScopedValue.h"

EntityNameIndex::EntityNameIndex(VyreDatabaseDataVyreBase& data) : drawing_(*data.database()) {
    drawing_.addReactor(this);
}

OxDbObjectId EntityNameIndex::find(const OxRxClass* oxClass, const CString& name, OxDbObjectId except) {
    // Don't read any names yet. Computing a name may look up other names, and would then begin with the same object.
    const auto checkLater = [&](OxDbObjectId id) {
        const auto known = classes_.find(id.objectClass());
        if (known != classes_.end()) known->second.replaced.insert(id);
    };
    if (!drawing_.objects().changedSince(moment_, checkLater)) classes_.clear();
    OfClass& entities = classes_[oxClass];
    // To compute the name of an entity, its class may look up another name of the same class. If that look-up computed
    // names too, it might never end. So it uses the names that were computed last.
    const bool isNested = entities.isInUse;
    entities.dependOnEachOther |= isNested;
    const ScopedMark inUse(entities.isInUse);
    if (!isNested) refresh(oxClass, entities);
    const auto nameOf = [&](OxDbObjectId id) {
        if (!isNested) return VyreDbEntity::getAtomAttribute(id, kGeneralName);
        const auto computed = entities.computedNames.find(id);
        if (computed != entities.computedNames.end()) return computed->second;
        const SmartObject<VyreDbEntity> entity(id);
        return entity ? entity->impForRead()->name() : VyreAtom();
    };

    const std::size_t hash = std::hash<CString>()(name);
    auto& byName = entities.byName;
    for (auto at = byName.lower_bound({hash, {}}); at != byName.end() && at->first == hash;) {
        const OxDbObjectId id = at->second;
        if (id.isErased() || id == except)
            ++at;  // an erased entity may be restored
        else if (id.objectClass() == oxClass && nameOf(id).name(true) == name)
            return id;
        else if (isNested)
            ++at;  // the outer look-up may use this entry
        else
            at = byName.erase(at);  // if the entity has a new name, this is already in the index
    }
    return {};
}

void EntityNameIndex::refresh(const OxRxClass* oxClass, OfClass& entities) {
    addNewObjects(oxClass, entities);
    entities.check(entities.replaced);
    // Some classes compute the names of their entities, and such a name may depend on other objects. So all these names
    // must be checked again. To keep look-ups fast while many objects change, this is done only once in each undo step.
    if (const std::uint32_t step = drawing_.undoLog().piece(); entities.step != step) {
        for (const auto& [id, name] : entities.computedNames) entities.changed.insert(entities.changed.end(), id);
        entities.step = step;
    }
    // If names depend on each other, repeat the check until no name changes. But some names never settle.
    const std::set<OxDbObjectId> changed = entities.changed;
    for (int round = 0; entities.check(entities.changed) && entities.dependOnEachOther && round < 10; ++round)
        entities.changed.insert(changed.begin(), changed.end());
}

bool EntityNameIndex::OfClass::check(std::set<OxDbObjectId>& ids) {
    bool hasChanged = false;
    auto unchecked = std::exchange(ids, {});
    try {
        for (; !unchecked.empty(); unchecked.erase(unchecked.begin()))
            hasChanged |= updateEntry(*unchecked.begin(), *this);
        return hasChanged;
    } catch (const std::bad_alloc&) {
        ids.merge(unchecked);  // the next look-up tries again
        throw;
    } catch (...) {
        // A name that can't be computed must not make all look-ups fail. But `replaced` lists each id only once.
        if (&ids == &replaced) ids.merge(unchecked);
        throw;
    }
}

void EntityNameIndex::addNewObjects(const OxRxClass* oxClass, OfClass& entities) {
    const ObjectStore& objects = drawing_.objects();
    for (; entities.seen < objects.size(); ++entities.seen) {
        const OxDbObjectId id = objects.idAt(entities.seen);
        // Check such names again: they may depend on entities that follow.
        if (id.objectClass() == oxClass && updateEntry(id, entities) && entities.dependOnEachOther)
            entities.changed.insert(id);
    }
}

bool EntityNameIndex::updateEntry(OxDbObjectId id, OfClass& entities) {
    const SmartObject<VyreDbEntity> entity(ObjectStore::objectOf(id));
    if (!entity) return false;
    const VyreAtom name = entity->getAtom(kGeneralName);
    if (!name.isNull()) entities.add(name.name(true), id);
    if (name == entity->impForRead()->name() && !entities.computedNames.contains(id)) return false;
    // Until the entity is closed and its transaction ends, it can change again without a notification.
    if (entity->isModified()) entities.changed.insert(id);
    return std::exchange(entities.computedNames[id], name) != name;
}

void EntityNameIndex::noteChange(const OxDbObject& object) {
    const auto known = classes_.find(object.isA());
    if (known != classes_.end() && known->second.computedNames.contains(object.objectId()))
        known->second.changed.insert(object.objectId());
}

void EntityNameIndex::noteName(const VyreImpEnt& entity, VyreAtom name) {
    const OxDbObject* const object = entity.dbObject();
    if (name.isNull() || !object || object->objectId().isNull()) return;
    const auto* const data = VyreDatabaseDataVyreBase::of(object->database());
    auto* const index = data ? data->parts.find<EntityNameIndex>() : nullptr;
    if (!index) return;
    if (const auto known = index->classes_.find(object->isA()); known != index->classes_.end())
        known->second.add(name.name(true), object->objectId());
}
