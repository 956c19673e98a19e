#pragma once

#include "frame/base/ClassRegistration.h"

// A protocol extension that computes fingerprints (VyreFingerprintBuilder.h) for objects that aren't product entities.
// Modules attach it to their classes. Entities have functions of the same names instead.
class VyreFingerprintPE : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreFingerprintPE);

    // Returns false if the property has no fingerprint.
    virtual bool computeFingerprint(const OxRxObject* object, std::int32_t property, std::uint64_t& fingerprint) = 0;
    // Called before the stored fingerprint of a property is updated. `value` is what the caller of
    // `vyreUpdateFingerprint` passed.
    virtual void prepareFingerprintUpdate(OxRxObject* object, std::int32_t property, std::uint64_t value) = 0;
};
