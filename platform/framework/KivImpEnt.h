#pragma once

#include <utility>
#include <vector>

#include "framework/KivImpObj.h"
#include "geometry/OxGeMatrix3d.h"

class KivPropertyWriter;
struct KivScaling;
class OxDbLine;

// Objects that something refers to, each with a number of the referrer's own.
using KivReferencePairs = std::vector<std::pair<OxDbObjectId, std::int32_t>>;

// What happened to an object that an entity follows.
struct KivReferenceNotice {
    OxDbObjectId object;
    bool erased = false;  // false: it has come back
};

// The half of an entity that owns its data. Entity classes override what concerns them.
class KivImpEnt : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivImpEnt);

    virtual OxGeMatrix3d transform() const { return {}; }
    virtual Quarn::ErrorStatus statusQuery() const { return Quarn::eOk; }
    // Writes the entity's properties for people to read.
    virtual void list(KivPropertyWriter&) const {}
    // Takes the objects that an anchor, just attached, refers to.
    virtual Quarn::ErrorStatus collectReferences(const KivReferencePairs&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus referencesChanged(const KivReferenceNotice&) { return Quarn::eOk; }
    // Scales the entity as a whole; its placement has been dealt with.
    virtual Quarn::ErrorStatus applyScaling(const KivScaling&) { return Quarn::eOk; }
    // Called once after a recovering read. Counts in `repaired` what it has mended; `strict` also looks at what only
    // seems whole.
    virtual Quarn::ErrorStatus repair(int& /*repaired*/, bool /*strict*/) { return Quarn::eOk; }
    // From the entity's place along its normal; the caller deletes it. Null for an entity without a place.
    virtual OxDbLine* makeNormalLine() const { return nullptr; }
};
