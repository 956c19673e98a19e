#pragma once

#include <cstdint>
#include <map>
#include <set>

class OxDbObject;

// Sums over what the properties of an object depend on, kept to see later which have changed.
//
// Entities keep theirs with their attributes. Other objects need a VyreFingerprintPE for their class. For null and for
// objects without one nothing happens, and there is nothing to be had.
using PropertyFingerprints = std::map<std::int32_t, std::uint64_t>;

PropertyFingerprints vyreGetFingerprints(const OxDbObject* object);
// False for a property without a stored one.
bool vyreIsFingerprintChanged(const OxDbObject* object, std::int32_t property);
// As the properties are now. One that has none loses what was stored.
void vyreRefreshFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
// `value` only goes to `prepareFingerprintUpdate`. Without `recompute` the stored one is dropped.
void vyreUpdateFingerprint(OxDbObject* object, std::int32_t property, std::uint64_t value, bool recompute);
// Replaces them all, or adds to them.
void vyreSetFingerprints(OxDbObject* object, const PropertyFingerprints& fingerprints, bool replace);
void vyreRemoveFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties);
void vyreClearFingerprints(OxDbObject* object);
