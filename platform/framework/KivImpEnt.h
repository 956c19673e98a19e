#pragma once

#include <utility>
#include <vector>

#include "framework/KivImpObj.h"
#include "geometry/OxGeMatrix3d.h"

class KivPropertyWriter;
struct KivScaling;
class OxDbLine;

// Objects that something refers to, each with a number whose meaning is up to the referring object.
using KivReferencePairs = std::vector<std::pair<OxDbObjectId, std::int32_t>>;

// What happened to an object that an entity follows.
struct KivReferenceNotice {
    OxDbObjectId object;
    bool erased = false;  // false: the object was restored
};

// Base class of the implementations of entities (KivImpObj.h). Each entity class overrides the functions that it needs.
class KivImpEnt : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivImpEnt);

    virtual OxGeMatrix3d transform() const { return {}; }
    virtual Quarn::ErrorStatus statusQuery() const { return Quarn::eOk; }
    // Writes the entity's properties in readable form.
    virtual void list(KivPropertyWriter&) const {}
    // Called with the references of an anchor that has just been attached.
    virtual Quarn::ErrorStatus collectReferences(const KivReferencePairs&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus referencesChanged(const KivReferenceNotice&) { return Quarn::eOk; }
    // Scales the dimensions of the entity. Its place has already been transformed.
    virtual Quarn::ErrorStatus applyScaling(const KivScaling&) { return Quarn::eOk; }
    // Called once after a damaged drawing was read. Adds the number of repairs to `repaired`. If `strict` is set, data
    // that only seems intact is checked, too.
    virtual Quarn::ErrorStatus repair(int& /*repaired*/, bool /*strict*/) { return Quarn::eOk; }
    // Returns a line from the entity's origin along its normal, or null if the entity has no place. The caller must
    // delete it.
    virtual OxDbLine* makeNormalLine() const { return nullptr; }
};
