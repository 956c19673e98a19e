#pragma once

#include "database/OxDbChangeInformation.h"
#include "frame/base/ClassRegistration.h"

class OxDbEntity;

// Describes how an object was changed. `code` is a bit mask, which is chosen by the code that makes the change.
// Associative actions compare the changes of an object with a mask to decide whether they need to run.
class VyreDbChangeInformation : public OxDbChangeInformation {
    VYRE_DECLARE_CLASS(VyreDbChangeInformation);

    // The codes that this module uses.
    enum Kind : std::uint32_t {
        kNothing = 0,  // the change doesn't matter to actions
        kData = 2,
        kName = 4,
        kFolder = 8,  // the object is moved to another folder
        kNewChild = 16,
        kMergedChildren = 32,
        kLostChild = 64,
        allKinds = 0x7FFFFFFF,
    };

    explicit VyreDbChangeInformation(std::uint32_t code = allKinds) : code(code) {}

    // Asserts write access and records the change. Nothing is recorded if the object isn't open for write or isn't in a
    // drawing.
    static void recordChange(OxDbObject* object, const std::uint32_t& code, bool autoUndo, bool recordModified);

    const std::uint32_t code;
};

// Does the same with a change object of the caller. Deletes this object if it can't be recorded.
void recordChangeInformation(OxDbObject* object, OxDbChangeInformation* change, bool autoUndo, bool recordModified);

// Do the same for an entity whose data was changed, but not its appearance: the host doesn't redraw it because of this
// change.
void recordDataChange(OxDbEntity* entity, const std::uint32_t& code, bool autoUndo, bool recordModified);
void recordDataChangeInformation(OxDbEntity* entity, OxDbChangeInformation* change, bool autoUndo, bool recordModified);

// --- tests of an object's list of changes, which may be null ---
using VyreDbChanges = OxArray<OxDbChangeInformation*>;
// Returns whether at least one change has a bit of the mask.
bool hasChangeOfKind(const VyreDbChanges* changes, std::uint32_t mask);
// Returns whether there are changes with a code, and all of these only have bits of the mask.
bool hasOnlyChangesOfKind(const VyreDbChanges* changes, std::uint32_t mask);
// Sets `relevant` to whether an action must take the changes into account. That is the case if the list is empty, if a
// change has no code, or if a code has a bit of the mask. With a mask of 0, any code except 0 is relevant. If there is
// no list, `relevant` is set to false, or left unchanged if `keep` is set. Always returns 0. The first three arguments
// are ignored.
Quarn::ErrorStatus isChangeRelevant(std::int64_t, std::int64_t, std::int64_t, const VyreDbChanges* changes, bool keep,
                                    std::uint32_t mask, bool& relevant);
