#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGeMatrix3d.h"
#include "runtime/ErrorStatus.h"

class KivDbEntity;
class OxDbDatabase;

// Tells whether the entities of a drawing can be exploded. If `of` returns null, they can't, and exploding them must
// fail with `eCannotExplodeEntity`.
class KivExplodeContext {
public:
    static KivExplodeContext* of(const OxDbDatabase* drawing);
    // For tests.
    static bool isOff;
};

// Breaks an entity up into host entities and appends them to a list. The caller owns them. After a failure, the list is
// unchanged.
//
//     KivExplodeRequest request(entities);
//     request.setSource(this);
//     request.run();
class KivExplodeRequest {
public:
    explicit KivExplodeRequest(OxArray<void*>& entities) : entities_(entities) {}

    // These flags are only stored, for the code that makes the request.
    bool withRepresentations = false, withTarget = false;
    void setSource(const KivDbEntity* entity) { source_ = entity; }
    void setTarget(const KivDbEntity*) { withTarget = true; }
    void setTransform(const OxGeMatrix3d& matrix) { transform_ = matrix; }
    Quarn::ErrorStatus run();
    void finish() { source_ = nullptr; }

private:
    OxArray<void*>& entities_;
    const KivDbEntity* source_ = nullptr;
    OxGeMatrix3d transform_;
};
