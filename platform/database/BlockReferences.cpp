#include "database/BlockReferences.h"

#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"

const std::vector<OxDbObjectId>& BlockReferences::of(OxDbObjectId block) {
    const ObjectStore& objects = drawing_.objects();
    for (; seen_ < objects.size(); ++seen_) {
        const OxDbObjectId id = objects.idAt(seen_);
        if (const auto* reference = dynamic_cast<const OxDbBlockReference*>(ObjectStore::objectOf(id)))
            byBlock_[reference->blockTableRecord_].push_back(id);
    }
    return byBlock_[block];
}
