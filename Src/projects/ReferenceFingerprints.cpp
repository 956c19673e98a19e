#include "projects/ReferenceFingerprints.h"

#include <vector>

#include "Utils/KivULongList.h"
#include "dbobject/VyreDbEntity.h"

static constexpr std::uint32_t fingerprintsId = 0x0B001081;

// Each fingerprint takes two words, the low half first.
static std::vector<std::uint32_t> storedWords(const VyreDbEntity& entity) {
    const VyreImpEnt* const data = entity.impForRead();
    if (!data || !data->attributes() || !data->attributes()->hasAttribute(fingerprintsId)) return {};
    const KivULongList list = data->attributes()->getULongList(fingerprintsId);
    return {list.begin(), list.end()};
}

Quarn::ErrorStatus getReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index, std::uint64_t& fingerprint) {
    if (!entity || index < 0) return Quarn::eInvalidInput;
    const VyreImpEnt* const data = entity->impForRead();
    if (!data || !data->attributes() || !data->attributes()->hasAttribute(fingerprintsId)) return Quarn::eNotApplicable;
    const std::vector<std::uint32_t> words = storedWords(*entity);
    const std::size_t low = 2 * static_cast<std::size_t>(index);
    if (words.size() < low + 2) return Quarn::eKeyNotFound;
    fingerprint = std::uint64_t{words[low + 1]} << 32 | words[low];
    return Quarn::eOk;
}

Quarn::ErrorStatus setReferenceFingerprintEntry(VyreDbEntity* entity, std::int32_t index, std::uint64_t fingerprint) {
    if (!entity || index < 0) return Quarn::eInvalidInput;
    std::vector<std::uint32_t> words = storedWords(*entity);
    const std::size_t low = 2 * static_cast<std::size_t>(index);
    if (words.size() < low + 2) words.resize(low + 2);
    words[low] = static_cast<std::uint32_t>(fingerprint);
    words[low + 1] = static_cast<std::uint32_t>(fingerprint >> 32);

    VyreAttribute attribute(fingerprintsId);
    for (const std::uint32_t word : words) attribute.value<KivULongList*>()->add_tail(word);
    return entity->impForWrite()->setAttribute(attribute) ? Quarn::eOk : Quarn::eNotApplicable;
}

Quarn::ErrorStatus getDataReferenceFingerprint(const VyreDbEntity* reference, std::uint64_t& fingerprint) {
    if (!reference || !reference->dataShortcutKey()) return Quarn::eInvalidInput;
    return getReferenceFingerprint(reference, 0, fingerprint);
}

Quarn::ErrorStatus setReferenceFingerprint(VyreDbEntity* reference, std::uint64_t fingerprint) {
    if (!reference || !reference->dataShortcutKey()) return Quarn::eInvalidInput;
    return setReferenceFingerprintEntry(reference, 0, fingerprint);
}

// --- comparing ---

static Quarn::ErrorStatus presentFingerprint(const VyreDbEntity& entity, std::int32_t index,
                                             std::uint64_t& fingerprint) {
    return entity.computeFingerprint(index, fingerprint) ? Quarn::eOk : Quarn::eNotApplicable;
}

Quarn::ErrorStatus compareReferenceFingerprints(const VyreDbEntity* reference, const VyreDbEntity* source) {
    if (!reference || !source || !reference->isDataReference()) return Quarn::eInvalidInput;
    std::uint64_t taken = 0, present = 0;
    if (const auto status = getReferenceFingerprint(reference, 0, taken)) return status;
    auto status = getReferenceFingerprint(source, 0, present);
    if (!isSurfaceObject(reference) && (status || !present)) status = presentFingerprint(*source, 0, present);
    if (status) return status;
    return present == taken ? Quarn::eOk : Quarn::eSetFailed;
}

Quarn::ErrorStatus checkReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index) {
    if (!entity) return Quarn::eInvalidInput;
    std::uint64_t taken = 0, present = 0;
    if (const auto status = presentFingerprint(*entity, index, present)) return status;
    if (const auto status = getReferenceFingerprint(entity, index, taken)) return status;
    return present == taken ? Quarn::eOk : Quarn::eSetFailed;
}

bool isSurfaceObject(const OxRxObject* object) {
    const OxRxClass* const surface = oxrxFindOxRxClass(u"VyreDbSurface");  // another module's
    return object && surface && object->isKindOf(surface);
}
