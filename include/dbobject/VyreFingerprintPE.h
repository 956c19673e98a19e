#pragma once

#include "frame/base/ClassRegistration.h"

// Computes the fingerprints of objects that aren't entities of the product. A fingerprint is a hash of the values that
// a property depends on (VyreFingerprintBuilder.h). Modules derive their own classes from this one and attach them to
// the classes of such objects. Entities override functions with the same names instead.
class VyreFingerprintPE : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreFingerprintPE);

    // Computes the fingerprint of a property, which is a hash of the values that it depends on. Returns false if the
    // class computes none for this property.
    virtual bool computeFingerprint(const OxRxObject* object, std::int32_t property, std::uint64_t& fingerprint) = 0;
    // Called before the stored fingerprint of a property is updated. `value` is the value that was passed to
    // `vyreUpdateFingerprint`.
    virtual void prepareFingerprintUpdate(OxRxObject* object, std::int32_t property, std::uint64_t value) = 0;
};
