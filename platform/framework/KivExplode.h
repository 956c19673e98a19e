#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGeMatrix3d.h"
#include "runtime/ErrorStatus.h"

class KivDbEntity;
class OxDbDatabase;

// Whether entities of a drawing can be exploded. Null where they can't: the entity then answers `eCannotExplodeEntity`.
class KivExplodeContext {
public:
    static KivExplodeContext* of(const OxDbDatabase* drawing);
    // For tests.
    static bool isOff;
};

// Takes an entity apart into host entities, which come behind what the list holds already. The caller owns them.
// After a failure none has come.
//
//     KivExplodeRequest request(entities);
//     request.setSource(this);
//     request.run();
class KivExplodeRequest {
public:
    explicit KivExplodeRequest(OxArray<void*>& entities) : entities_(entities) {}

    // Marks for whoever draws; the drawing of the framework's own entities needs neither.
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
