#pragma once

#include "database/OxDbChangeInformation.h"
#include "frame/base/ClassRegistration.h"

// Says what kind of change an object goes through: a bit mask chosen by the code that makes the change. Action bodies
// test an object's list of changes against a mask.
class VyreDbChangeInformation : public OxDbChangeInformation {
    VYRE_DECLARE_CLASS(VyreDbChangeInformation);

    static constexpr std::uint32_t allKinds = 0x7FFFFFFF;

    explicit VyreDbChangeInformation(std::uint32_t code = allKinds) : code(code) {}

    // Asserts write access and notes the change. An object that isn't writable or in no drawing keeps none.
    static void recordChange(OxDbObject* object, const std::uint32_t& code, bool autoUndo, bool recordModified);

    const std::uint32_t code;
};

// The same with a change object of the caller's, which is deleted where it can't be kept.
void recordChangeInformation(OxDbObject* object, OxDbChangeInformation* change, bool autoUndo, bool recordModified);
