#pragma once

#include <cstdint>
#include <map>
#include <set>

class OxDbObject;

// Maps the number of each property of an object to the property's stored fingerprint. A fingerprint is a hash of all
// values that a property depends on. If the present fingerprint differs from the stored one, the property has changed.
//
// The functions below work for entities, and for all other objects that have a VyreFingerprintPE attached to their
// class. For any other object and for null, they do nothing, and return false or an empty map.
using PropertyFingerprints = std::map<std::int32_t, std::uint64_t>;

PropertyFingerprints vyreGetFingerprints(const OxDbObject* object);
// Returns whether the property has changed since its fingerprint was stored. Returns false if no fingerprint is stored.
bool vyreIsFingerprintChanged(const OxDbObject* object, std::int32_t property);
// Computes and stores the present fingerprints of these properties: hashes of the values that they depend on. If the
// object's class computes none for a property, the stored fingerprint of this property is removed.
void vyreRefreshFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
// Replaces the stored fingerprint of the property by the present one, or removes it if `recompute` is false. Before
// that, passes `value` to the function `prepareFingerprintUpdate` of the object's class.
void vyreUpdateFingerprint(OxDbObject* object, std::int32_t property, std::uint64_t value, bool recompute);
// Stores these fingerprints, which are hashes of the values that the properties depend on. If `replace` is set, the
// fingerprints of all other properties are removed.
void vyreSetFingerprints(OxDbObject* object, const PropertyFingerprints& fingerprints, bool replace);
void vyreRemoveFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
void vyreClearFingerprints(OxDbObject* object);
