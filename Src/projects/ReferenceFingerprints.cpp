#include "projects/ReferenceFingerprints.h"

#include "Utils/KivULongList.h"
#include "attributes/GeneralAttributes.h"
#include "dbobject/VyreDbEntity.h"
#include "projects/ForeignClass.h"

// Returns the entity's list of fingerprints, or null. Each fingerprint consists of two numbers, the low half first.
static const KivULongList* storedWords(const VyreDbEntity& entity) {
    const VyreImpEnt* const data = entity.impForRead();
    const VyreAttribute* const stored =
        data && data->attributes() ? data->attributes()->find(kReferenceFingerprints) : nullptr;
    return stored ? stored->value<KivULongList*>() : nullptr;
}

Quarn::ErrorStatus getReferenceFingerprint(const VyreDbEntity* entity, std::int32_t index, std::uint64_t& fingerprint) {
    if (!entity || index < 0) return Quarn::eInvalidInput;
    const KivULongList* const words = storedWords(*entity);
    if (!words) return Quarn::eNotApplicable;
    if (words->size() / 2 <= static_cast<std::size_t>(index)) return Quarn::eKeyNotFound;
    const auto low = std::next(words->begin(), 2 * std::ptrdiff_t{index});
    fingerprint = std::uint64_t{*std::next(low)} << 32 | *low;
    return Quarn::eOk;
}

Quarn::ErrorStatus setReferenceFingerprintEntry(VyreDbEntity* entity, std::int32_t index, std::uint64_t fingerprint) {
    std::uint64_t stored = 0;
    const auto status = getReferenceFingerprint(entity, index, stored);
    if (status == Quarn::eInvalidInput || (!status && stored == fingerprint)) return status;

    VyreAttribute attribute(kReferenceFingerprints);
    KivULongList& words = *attribute.value<KivULongList*>();
    if (const KivULongList* const present = storedWords(*entity)) words = *present;
    const std::size_t position = 2 * static_cast<std::size_t>(index);
    if (words.size() < position + 2) words.resize(position + 2);
    const auto low = std::next(words.begin(), static_cast<std::ptrdiff_t>(position));
    *low = static_cast<std::uint32_t>(fingerprint);
    *std::next(low) = static_cast<std::uint32_t>(fingerprint >> 32);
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

// --- comparison ---

static Quarn::ErrorStatus presentFingerprint(const VyreDbEntity& entity, std::int32_t index,
                                             std::uint64_t& fingerprint) {
    return entity.computeFingerprint(index, fingerprint) ? Quarn::eOk : Quarn::eNotApplicable;
}

// Returns whether the entity used to be a reference. The fingerprint of its former source must then be ignored.
static bool wasReference(const VyreDbEntity& entity) {
    const VyreAttributeBucket* const attributes = entity.impForRead()->attributes();
    return attributes && attributes->hasAttribute(kReferenceMark) && !entity.isDataReference();
}

Quarn::ErrorStatus getSourceFingerprint(const VyreDbEntity& source, std::uint64_t& fingerprint) {
    const auto status = getReferenceFingerprint(&source, 0, fingerprint);
    if (isSurfaceObject(&source) || (!status && fingerprint && !wasReference(source))) return status;
    return presentFingerprint(source, 0, fingerprint);
}

Quarn::ErrorStatus compareReferenceFingerprints(const VyreDbEntity* reference, const VyreDbEntity* source) {
    if (!reference || !source || !reference->isDataReference()) return Quarn::eInvalidInput;
    std::uint64_t taken = 0, present = 0;
    if (const auto status = getReferenceFingerprint(reference, 0, taken)) return status;
    if (const auto status = getSourceFingerprint(*source, present)) return status;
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
    return isOfForeignClass(object, u"VyreDbSurface");
}
