#pragma once

#include "frame/base/ClassRegistration.h"

// Gives objects that are no product entities fingerprints: sums over what their properties depend on
// (VyreFingerprintBuilder.h). Modules attach it to their classes. Entities have operations of the same names.
class VyreFingerprintPE : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreFingerprintPE);

    // False when the property has none.
    virtual bool computeFingerprint(const OxRxObject* object, std::int32_t property, std::uint64_t& fingerprint) = 0;
    // Called before the object's stored fingerprint changes.
    virtual void prepareFingerprintUpdate(OxRxObject* object, std::int32_t property, std::uint64_t value) = 0;
};
