/*
 * Keeps the pairs in a vector for ordered visits, with a hash map from each source to its index
 * for lookups.
 */
#include "database/OxDbIdMapping.h"

#include "runtime/MakeRoom.h"

bool OxDbIdMapping::compute(OxDbIdPair& pair) const {
    const auto place = places_.find(pair.source);
    if (place == places_.end()) return false;
    pair = pairs_[place->second];
    return true;
}

void OxDbIdMapping::assign(const OxDbIdPair& pair) {
    // Room is made before the source is entered, because a failing push_back would leave places_
    // with an index that has no pair.
    makeRoomFor(pairs_);
    const auto [place, isNew] = places_.try_emplace(pair.source, pairs_.size());
    if (isNew)
        pairs_.push_back(pair);
    else
        pairs_[place->second] = pair;
}

Quarn::ErrorStatus OxDbIdMapping::destination(OxDbDatabase*& drawing) const {
    drawing = destination_;
    return drawing ? Quarn::eOk : Quarn::eNoDatabase;
}

void OxDbIdMapping::begin(std::shared_ptr<CloneOperation> operation, int deepCloneContext, OxDbDatabase* destination) {
    operation_ = std::move(operation);
    deepCloneContext_ = deepCloneContext;
    destination_ = destination;
}
