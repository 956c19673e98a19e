#include "dbobject/EntityNameIndex.h"

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

EntityNameIndex::EntityNameIndex(VyreDatabaseDataVyreBase& data) : drawing_(*data.database()) {}

OxDbObjectId EntityNameIndex::find(const OxRxClass* oxClass, const CString& name, OxDbObjectId except) {
    const ObjectStore& objects = drawing_.objects();
    if (std::exchange(replacements_, objects.replacements()) != objects.replacements()) classes_.clear();
    OfClass& entities = classes_[oxClass];
    lookAtNewObjects(oxClass, entities);

    const auto named = entities.byName.find(name);
    if (named == entities.byName.end()) return {};
    std::set<OxDbObjectId>& ids = named->second;
    for (auto at = ids.begin(); at != ids.end();) {
        const OxDbObjectId id = *at;
        const bool isHere = !id.isErased();
        if (isHere && VyreDbEntity::getAtomAttribute(id, kGeneralName).name(true) == name) {
            if (id != except) return id;
            ++at;
        } else {
            // It tells of its next name itself. One that is erased may come back with this one.
            at = isHere ? ids.erase(at) : std::next(at);
        }
    }
    return {};
}

void EntityNameIndex::lookAtNewObjects(const OxRxClass* oxClass, OfClass& entities) {
    const ObjectStore& objects = drawing_.objects();
    for (; entities.seen < objects.size(); ++entities.seen) {
        const OxDbObjectId id = objects.idAt(entities.seen);
        if (id.objectClass() != oxClass) continue;
        const SmartObject<VyreDbEntity> entity(ObjectStore::objectOf(id));
        const VyreAtom name = entity ? entity->getAtom(kGeneralName) : VyreAtom();
        if (!name.isNull()) entities.byName[name.name(true)].insert(id);
    }
}

void EntityNameIndex::tell(const VyreImpEnt& entity, VyreAtom name) {
    const OxDbObject* const object = entity.dbObject();
    if (name.isNull() || !object || object->objectId().isNull()) return;
    const auto* const data = VyreDatabaseDataVyreBase::of(object->database());
    auto* const index = data ? data->parts.find<EntityNameIndex>() : nullptr;
    if (!index) return;
    if (const auto known = index->classes_.find(object->isA()); known != index->classes_.end())
        known->second.byName[name.name(true)].insert(object->objectId());
}
