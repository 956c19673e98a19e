#pragma once

#include "database/OxDbChangeInformation.h"
#include "frame/base/ClassRegistration.h"

class OxDbEntity;

// Says what kind of change an object goes through: a bit mask chosen by the code that makes the change. Action bodies
// test an object's list of changes against a mask.
class VyreDbChangeInformation : public OxDbChangeInformation {
    VYRE_DECLARE_CLASS(VyreDbChangeInformation);

    // What this module records.
    enum Kind : std::uint32_t {
        kNothing = 0,  // that actions need to look at
        kData = 2,
        kName = 4,
        kFolder = 8,  // it moves to another one
        kNewChild = 16,
        kMergedChildren = 32,
        kLostChild = 64,
        allKinds = 0x7FFFFFFF,
    };

    explicit VyreDbChangeInformation(std::uint32_t code = allKinds) : code(code) {}

    // Asserts write access and notes the change. An object that isn't writable or in no drawing keeps none.
    static void recordChange(OxDbObject* object, const std::uint32_t& code, bool autoUndo, bool recordModified);

    const std::uint32_t code;
};

// The same with a change object of the caller's, which is deleted where it can't be kept.
void recordChangeInformation(OxDbObject* object, OxDbChangeInformation* change, bool autoUndo, bool recordModified);

// The same for an entity whose data change without its looks: its graphics stay marked as they were.
void recordDataChange(OxDbEntity* entity, const std::uint32_t& code, bool autoUndo, bool recordModified);
void recordDataChangeInformation(OxDbEntity* entity, OxDbChangeInformation* change, bool autoUndo, bool recordModified);

// --- questions about an object's list of changes, which may be null ---
using VyreDbChanges = OxArray<OxDbChangeInformation*>;
// Some change has a bit of the mask.
bool hasChangeOfKind(const VyreDbChanges* changes, std::uint32_t mask);
// There are changes with a code, and each has bits of the mask alone.
bool hasOnlyChangesOfKind(const VyreDbChanges* changes, std::uint32_t mask);
// Whether an action must look at the changes. One without a code always counts; so does an empty list. A mask of 0
// takes any code but 0. Without a list, `keep` leaves `relevant` as it is. Always 0; the first three arguments don't
// matter.
Quarn::ErrorStatus isChangeRelevant(std::int64_t, std::int64_t, std::int64_t, const VyreDbChanges* changes, bool keep,
                                    std::uint32_t mask, bool& relevant);
