#include "database/OxDbIdMapping.h"

bool OxDbIdMapping::compute(OxDbIdPair& pair) const {
    const auto found = places_.find(pair.source);
    if (found == places_.end()) return false;
    pair = pairs_[found->second];
    return true;
}

void OxDbIdMapping::assign(const OxDbIdPair& pair) {
    if (pairs_.size() == pairs_.capacity()) pairs_.reserve(2 * pairs_.size() + 1);
    const auto [found, isNew] = places_.try_emplace(pair.source, pairs_.size());
    if (isNew)
        pairs_.push_back(pair);
    else
        pairs_[found->second] = pair;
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
