#pragma once

#include <algorithm>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

namespace OxDb {

// The kinds of parts that an entity has.
enum SubentType : std::int32_t {
    kNullSubentType = 0,
    kEdgeSubentType = 2,
    kVertexSubentType = 3,
    kClassSubentType = 5
};

}  // namespace OxDb

struct OxDbSubentId {
    std::int32_t type = OxDb::kNullSubentType;
    std::int64_t index = 0;
    OxRxClass* subentClass = nullptr;

    friend bool operator==(const OxDbSubentId&, const OxDbSubentId&) = default;
};

// Identifies a part of an entity. `objectIds` contains the containers, from the outermost one to the entity itself.
struct OxDbFullSubentPath {
    OxArray<OxDbObjectId> objectIds;
    OxDbSubentId subentId;

    OxDbFullSubentPath() = default;
    OxDbFullSubentPath(OxDbObjectId entity, const OxDbSubentId& part) : subentId(part) { objectIds.append(entity); }

    friend bool operator==(const OxDbFullSubentPath& a, const OxDbFullSubentPath& b) {
        return a.subentId == b.subentId && std::ranges::equal(a.objectIds, b.objectIds);
    }
};
