#pragma once

#include <cstdint>
#include <map>
#include <set>

class OxDbObject;

// Fingerprints of an object's properties, by the number of the property. A fingerprint is a hash of the values that the
// property depends on. It is stored with the object, to find out later whether the property has changed.
//
// Entities store them with their attributes. For other objects, a VyreFingerprintPE must be attached to their class; if
// there is none, or if the object is null, these functions do nothing, and return false or an empty list.
using PropertyFingerprints = std::map<std::int32_t, std::uint64_t>;

PropertyFingerprints vyreGetFingerprints(const OxDbObject* object);
// Returns false if no fingerprint is stored for the property.
bool vyreIsFingerprintChanged(const OxDbObject* object, std::int32_t property);
// Computes and stores the fingerprints of these properties. If a property has none now, the stored one is removed.
void vyreRefreshFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
// Computes the fingerprint again, or removes it if `recompute` is false. `value` is only passed on to
// `prepareFingerprintUpdate`.
void vyreUpdateFingerprint(OxDbObject* object, std::int32_t property, std::uint64_t value, bool recompute);
// If `replace` is set, removes all other fingerprints.
void vyreSetFingerprints(OxDbObject* object, const PropertyFingerprints& fingerprints, bool replace);
void vyreRemoveFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
void vyreClearFingerprints(OxDbObject* object);
