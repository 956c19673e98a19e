#pragma once

#include <cstdint>

#include "runtime/OxDbObjectId.h"

class OxRxObject;
class VyreDbEntity;

// Fingerprints of data references. When a reference copies the data of its source, it also stores the source's
// fingerprint. If the source has another fingerprint later, it has changed.
//
// Each entity has a list of fingerprints. The one with index 0 stands for the whole object. This list is separate from
// `VyreImpEnt::fingerprints`, which contains the fingerprints of single properties.

// Fails with `eInvalidInput` if the entity is null or the index is negative, with `eNotApplicable` if the entity has no
// fingerprints, and with `eKeyNotFound` if the index is too high.
Quarn::ErrorStatus getReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index, std::uint64_t& fingerprint);
// If the list is too short, the missing fingerprints are set to 0.
Quarn::ErrorStatus setReferenceFingerprintEntry(VyreDbEntity* entity, std::int32_t index, std::uint64_t fingerprint);
// Get and set the fingerprint with index 0. Fail with `eInvalidInput` if the entity has no shortcut key.
Quarn::ErrorStatus getDataReferenceFingerprint(const VyreDbEntity* reference, std::uint64_t& fingerprint);
Quarn::ErrorStatus setReferenceFingerprint(VyreDbEntity* reference, std::uint64_t fingerprint);

// Returns the fingerprint that a reference to this source must store: the source's own stored fingerprint with index 0,
// or else its current one. Surfaces are too large for computing the current one, so only the stored one is used.
Quarn::ErrorStatus getSourceFingerprint(const VyreDbEntity& source, std::uint64_t& fingerprint);
// Returns `eOk` if the fingerprints are equal and `eSetFailed` if they differ. Any other status tells why they can't be
// compared.
Quarn::ErrorStatus compareReferenceFingerprints(const VyreDbEntity* reference, const VyreDbEntity* source);
// Compares the entity's stored fingerprint with its current one in the same way.
Quarn::ErrorStatus checkReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index);

bool isSurfaceObject(const OxRxObject* object);
