#pragma once

#include <cstdint>

#include "runtime/OxDbObjectId.h"

class OxRxObject;
class VyreDbEntity;

// What a reference's source was like when the reference last took over its data. Another fingerprint now: the source
// has changed.
//
// An entity keeps a list of them; the first, with index 0, stands for the whole object. This is not the store of
// `VyreImpEnt::fingerprints`, which has those of single properties.

// `eNotApplicable` for an entity without any, `eKeyNotFound` behind the last, `eInvalidInput` for no entity or a
// negative index.
Quarn::ErrorStatus getReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index, std::uint64_t& fingerprint);
// The list grows with zeros where needed.
Quarn::ErrorStatus setReferenceFingerprintEntry(VyreDbEntity* entity, std::int32_t index, std::uint64_t fingerprint);
// The first one, of references only; `eInvalidInput` for others.
Quarn::ErrorStatus getDataReferenceFingerprint(const VyreDbEntity* reference, std::uint64_t& fingerprint);
Quarn::ErrorStatus setReferenceFingerprint(VyreDbEntity* reference, std::uint64_t fingerprint);

// What a reference keeps of its source: the first that this has stored, else its present one. Surfaces are too large to
// have theirs computed: only what is stored counts.
Quarn::ErrorStatus getSourceFingerprint(const VyreDbEntity& source, std::uint64_t& fingerprint);
// 0 when equal, `eSetFailed` when not; other statuses say why there is nothing to compare.
Quarn::ErrorStatus compareReferenceFingerprints(const VyreDbEntity* reference, const VyreDbEntity* source);
// The same of the entity's own present state and what it has stored.
Quarn::ErrorStatus checkReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index);

bool isSurfaceObject(const OxRxObject* object);
