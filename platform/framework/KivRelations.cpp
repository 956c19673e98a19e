#include "framework/KivRelations.h"

#include <algorithm>
#include <set>

#include "database/OxDbObject.h"
#include "filers/DwgIdCollector.h"
#include "framework/KivDrawingState.h"
#include "framework/KivObjectLists.h"

namespace {

class PointerCollector final : public DwgIdCollector {
public:
    explicit PointerCollector(std::vector<OxDbObjectId>& ids) : ids_(ids), known_(ids.begin(), ids.end()) {}
    Quarn::ErrorStatus writeSoftPointerId(const OxDbObjectId& id) override { return keep(id); }
    Quarn::ErrorStatus writeHardPointerId(const OxDbObjectId& id) override { return keep(id); }

private:
    Quarn::ErrorStatus keep(const OxDbObjectId& id) {
        if (!id.isNull() && known_.insert(id).second) ids_.push_back(id);
        return Quarn::eOk;
    }

    std::vector<OxDbObjectId>& ids_;
    std::set<OxDbObjectId> known_;
};

}  // namespace

Quarn::ErrorStatus KivReferenceCollector::fill() {
    if (!object_) return Quarn::eNullObjectPointer;
    PointerCollector filer(ids);
    return object_->dwgOutFields(&filer);
}

void KivRelations::setReferences(const OxDbObject& object, const KivReferenceCollector& references) {
    const OxDbObjectId source = object.objectId();
    if (const auto known = relations_.find(source); known != relations_.end())
        for (const auto& [number, relation] : Relations(known->second))
            if (relation.kind == DisplayReferenceFor) remove(source, number, relation.target);
    for (const OxDbObjectId target : references.ids) addRelation(source, target, DisplayReferenceFor);
}

void KivRelations::addRelation(OxDbObjectId source, OxDbObjectId target, Kind kind) {
    if (source.isNull() || target.isNull()) return;
    relations_[source][nextNumber_] = {target, kind};
    relations_[target][nextNumber_ + 1] = {source, opposite(kind)};
    nextNumber_ += 2;
}

void KivRelations::remove(OxDbObjectId source, std::uint64_t number, OxDbObjectId target) {
    for (const auto& [id, gone] : {std::pair(source, number), {target, number ^ 1}}) {
        const auto known = relations_.find(id);
        if (known == relations_.end()) continue;
        known->second.erase(gone);
        if (known->second.empty()) relations_.erase(known);
    }
}

void KivRelations::removeRelations(OxDbObjectId id) {
    const auto known = relations_.find(id);
    if (known == relations_.end()) return;
    for (const auto& [number, relation] : Relations(known->second)) remove(id, number, relation.target);
}

void KivRelations::related(OxDbObjectId id, bool incoming, std::vector<OxDbObjectId>& ids,
                           std::vector<int>& kinds) const {
    ids.clear();
    kinds.clear();
    const auto enter = [&](OxDbObjectId target, Kind kind) {
        ids.push_back(target);
        kinds.push_back(incoming ? opposite(kind) : kind);
    };
    if (const auto known = relations_.find(id); known != relations_.end())
        for (const auto& [number, relation] : known->second) enter(relation.target, relation.kind);

    const SmartObject<OxDbObject> object(id);
    if (!object) return;
    if (!object->ownerId().isNull()) enter(object->ownerId(), OwnedBy);
    DwgIdCollector owned;
    object->dwgOutFields(&owned);
    for (const auto* const some : {&owned.hardOwnershipIds, &owned.softOwnershipIds})
        for (const OxDbObjectId part : *some) enter(part, OwnerOf);
}

void KivRelations::objectsOfKind(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids) const {
    ids = kivObjectsOfClass(drawing_, oxClass);
}

bool KivRelationManager::isOff = false;

KivRelationManager* KivRelationManager::instance() {
    static KivRelationManager only;
    return isOff ? nullptr : &only;
}

KivRelations* KivRelationManager::of(OxDbDatabase* drawing) const {
    KivDrawingState* const state = hasNoRelations ? nullptr : KivDrawingState::of(drawing);
    return state ? &state->relations() : nullptr;
}
