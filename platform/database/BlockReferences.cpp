/*
 * Keeps two maps in step, from block to sorted reference ids and from reference to block, by
 * passing changed objects and then new ones through `update`.
 */
#include "database/BlockReferences.h"

#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"
#include "runtime/MakeRoom.h"

const std::vector<OxDbObjectId>& BlockReferences::referencesTo(OxDbObjectId block) {
    ObjectStore& objects = drawing_.objects();
    if (!objects.changedSince(moment_, [&](OxDbObjectId id) { update(id); })) {
        // With `seen_` back at 0, the loop below indexes the whole drawing again.
        byBlock_.clear();
        blocks_.clear();
        seen_ = 0;
    }
    for (; seen_ < objects.size(); ++seen_) update(objects.idAt(seen_));
    return byBlock_[block];
}

void BlockReferences::update(OxDbObjectId id) {
    const auto* const reference = oxrxCast<OxDbBlockReference>(ObjectStore::objectOf(id));
    const auto known = blocks_.find(id);
    if (known != blocks_.end()) {
        if (reference && reference->blockTableRecord_ == known->second) return;
        std::vector<OxDbObjectId>& former = byBlock_[known->second];
        // The id is surely found, because `blocks_` names only a list that contains it.
        former.erase(std::ranges::lower_bound(former, id));
        blocks_.erase(known);
    }
    if (!reference) return;
    std::vector<OxDbObjectId>& references = byBlock_[reference->blockTableRecord_];
    // Reserved before `blocks_` changes, so that a lack of memory can't leave a reference recorded
    // but not listed.
    makeRoomFor(references);
    blocks_.emplace(id, reference->blockTableRecord_);
    references.insert(std::ranges::lower_bound(references, id), id);
}
