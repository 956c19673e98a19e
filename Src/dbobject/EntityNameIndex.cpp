#include "dbobject/EntityNameIndex.h"

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

namespace {

enum class Answer { Found, PassOver, Forget };

std::size_t hashOf(const CString& name) {
    const std::size_t hash = std::hash<CString>()(name);
    return hash ? hash : 1;
}

}  // namespace

EntityNameIndex::OfClass::Slot& EntityNameIndex::OfClass::slotOf(std::size_t hash) {
    const std::size_t mask = slots_.size() - 1;
    std::size_t at = hash & mask;
    while (slots_[at].hash && slots_[at].hash != hash) at = (at + 1) & mask;
    return slots_[at];
}

void EntityNameIndex::OfClass::grow() {
    std::vector<Slot> former(4 * slots_.size());
    former.swap(slots_);
    for (const Slot& slot : former)
        if (slot.hash) slotOf(slot.hash) = slot;
}

void EntityNameIndex::OfClass::add(const CString& name, OxDbObjectId id) {
    if (2 * used_ >= slots_.size()) grow();
    const std::size_t hash = hashOf(name);
    Slot& slot = slotOf(hash);
    if (slot.id == id) return;
    if (!slot.hash) ++used_;
    const auto several = slot.hash && slot.id.isNull() ? several_.find(hash) : several_.end();
    if (several != several_.end()) {
        several->second.insert(id);
    } else if (slot.id.isNull()) {
        slot = {hash, id};
    } else {
        several_[hash] = {slot.id, id};
        slot.id.setNull();
    }
}

template <class Test>
OxDbObjectId EntityNameIndex::OfClass::find(const CString& name, Test&& test) {
    const std::size_t hash = hashOf(name);
    Slot& slot = slotOf(hash);
    if (!slot.hash) return {};
    if (!slot.id.isNull()) {
        const Answer result = test(slot.id);
        if (result == Answer::Found) return slot.id;
        if (result == Answer::Forget) slot.id.setNull();
        return {};
    }
    const auto several = several_.find(hash);
    if (several == several_.end()) return {};
    for (auto at = several->second.begin(); at != several->second.end();) {
        const Answer result = test(*at);
        if (result == Answer::Found) return *at;
        at = result == Answer::Forget ? several->second.erase(at) : std::next(at);
    }
    return {};
}

EntityNameIndex::EntityNameIndex(VyreDatabaseDataVyreBase& data) : drawing_(*data.database()) {}

OxDbObjectId EntityNameIndex::find(const OxRxClass* oxClass, const CString& name, OxDbObjectId except) {
    const auto lookAgain = [&](OxDbObjectId id) {
        if (const auto known = classes_.find(id.objectClass()); known != classes_.end()) look(id, known->second);
    };
    if (!drawing_.objects().changedSince(moment_, lookAgain)) classes_.clear();
    OfClass& entities = classes_[oxClass];
    if (entities.areWorkedOut) entities = {};
    lookAtNewObjects(oxClass, entities);

    return entities.find(name, [&](OxDbObjectId id) {
        if (id.isErased()) return Answer::PassOver;  // it may come back with this name
        // It tells of its next name itself.
        if (VyreDbEntity::getAtomAttribute(id, kGeneralName).name(true) != name) return Answer::Forget;
        return id == except ? Answer::PassOver : Answer::Found;
    });
}

void EntityNameIndex::lookAtNewObjects(const OxRxClass* oxClass, OfClass& entities) {
    const ObjectStore& objects = drawing_.objects();
    for (; entities.seen < objects.size(); ++entities.seen) {
        const OxDbObjectId id = objects.idAt(entities.seen);
        if (id.objectClass() == oxClass) look(id, entities);
    }
}

void EntityNameIndex::look(OxDbObjectId id, OfClass& entities) {
    const SmartObject<VyreDbEntity> entity(ObjectStore::objectOf(id));
    const VyreAtom name = entity ? entity->getAtom(kGeneralName) : VyreAtom();
    if (name.isNull()) return;
    entities.add(name.name(true), id);
    if (name != entity->impForRead()->name()) entities.areWorkedOut = true;
}

void EntityNameIndex::tell(const VyreImpEnt& entity, VyreAtom name) {
    const OxDbObject* const object = entity.dbObject();
    if (name.isNull() || !object || object->objectId().isNull()) return;
    const auto* const data = VyreDatabaseDataVyreBase::of(object->database());
    auto* const index = data ? data->parts.find<EntityNameIndex>() : nullptr;
    if (!index) return;
    if (const auto known = index->classes_.find(object->isA()); known != index->classes_.end())
        known->second.add(name.name(true), object->objectId());
}
