#include "dbobject/PropertyFingerprints.h"

#include <cstring>
#include <vector>

#include "dbobject/VyreDbEntity.h"
#include "dbobject/VyreFingerprintPE.h"

namespace {

// Objects that aren't entities store their fingerprints as binary data with this name.
constexpr char16_t recordName[] = u"Q7R_VYRE_FINGERPRINTS_EXTENSION_DATA";
struct StoredFingerprint {
    std::int64_t property;
    std::uint64_t value;
};

VyreFingerprintPE* extensionOf(const OxDbObject* object) {
    return object ? dynamic_cast<VyreFingerprintPE*>(object->queryX(VyreFingerprintPE::desc())) : nullptr;
}

PropertyFingerprints read(const OxDbObject& object) {
    PropertyFingerprints fingerprints;
    void* bytes = nullptr;
    std::size_t length = 0;
    if (object.getBinaryData(recordName, bytes, length)) return fingerprints;
    for (std::size_t at = 0; at + sizeof(StoredFingerprint) <= length; at += sizeof(StoredFingerprint)) {
        StoredFingerprint stored;
        std::memcpy(&stored, static_cast<const char*>(bytes) + at, sizeof stored);
        fingerprints[static_cast<std::int32_t>(stored.property)] = stored.value;
    }
    oxHeapFree(bytes);
    return fingerprints;
}

void write(OxDbObject& object, const PropertyFingerprints& fingerprints) {
    std::vector<StoredFingerprint> stored;
    for (const auto& [property, value] : fingerprints) stored.push_back({property, value});
    if (object.extensionDictionary().isNull() && object.createExtensionDictionary()) return;
    object.setBinaryData(recordName, stored.data(), stored.size() * sizeof(StoredFingerprint));
}

void refresh(VyreFingerprintPE& extension, const OxDbObject& object, std::int32_t property,
             PropertyFingerprints& fingerprints) {
    if (std::uint64_t value = 0; extension.computeFingerprint(&object, property, value))
        fingerprints[property] = value;
    else
        fingerprints.erase(property);
}

// Calls `change` with the stored fingerprints of an object that isn't an entity, and stores the result.
template <class Change>
void change(OxDbObject* object, Change&& change) {
    VyreFingerprintPE* const extension = extensionOf(object);
    if (!extension) return;
    PropertyFingerprints fingerprints = read(*object);
    change(*extension, fingerprints);
    write(*object, fingerprints);
}

VyreDbEntity* entityOf(OxDbObject* object) {
    return dynamic_cast<VyreDbEntity*>(object);
}

}  // namespace

PropertyFingerprints vyreGetFingerprints(const OxDbObject* object) {
    PropertyFingerprints fingerprints;
    if (const auto* const entity = dynamic_cast<const VyreDbEntity*>(object))
        entity->getFingerprints(fingerprints);
    else if (extensionOf(object))
        fingerprints = read(*object);
    return fingerprints;
}

bool vyreIsFingerprintChanged(const OxDbObject* object, std::int32_t property) {
    if (const auto* const entity = dynamic_cast<const VyreDbEntity*>(object))
        return entity->isFingerprintChanged(property);
    VyreFingerprintPE* const extension = extensionOf(object);
    if (!extension) return false;
    const PropertyFingerprints fingerprints = read(*object);
    const auto stored = fingerprints.find(property);
    if (stored == fingerprints.end()) return false;
    std::uint64_t present = 0;
    return !extension->computeFingerprint(object, property, present) || present != stored->second;
}

void vyreRefreshFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties) {
    if (VyreDbEntity* const entity = entityOf(object)) return entity->refreshFingerprints(properties);
    change(object, [&](VyreFingerprintPE& extension, PropertyFingerprints& fingerprints) {
        for (const std::int32_t property : properties) refresh(extension, *object, property, fingerprints);
    });
}

void vyreUpdateFingerprint(OxDbObject* object, std::int32_t property, std::uint64_t value, bool recompute) {
    if (VyreDbEntity* const entity = entityOf(object)) return entity->updateFingerprint(property, value, recompute);
    // Call `prepareFingerprintUpdate` before the stored fingerprints are read, because this function may store
    // fingerprints itself.
    if (VyreFingerprintPE* const extension = extensionOf(object))
        extension->prepareFingerprintUpdate(object, property, value);
    change(object, [&](VyreFingerprintPE& extension, PropertyFingerprints& fingerprints) {
        if (recompute)
            refresh(extension, *object, property, fingerprints);
        else
            fingerprints.erase(property);
    });
}

void vyreSetFingerprints(OxDbObject* object, const PropertyFingerprints& added, bool replace) {
    if (VyreDbEntity* const entity = entityOf(object)) return entity->setFingerprints(added, replace);
    change(object, [&](VyreFingerprintPE&, PropertyFingerprints& fingerprints) {
        if (replace) fingerprints.clear();
        for (const auto& [property, value] : added) fingerprints[property] = value;
    });
}

void vyreRemoveFingerprints(OxDbObject* object, const std::set<std::int32_t>& properties) {
    if (VyreDbEntity* const entity = entityOf(object)) return entity->removeFingerprints(properties);
    change(object, [&](VyreFingerprintPE&, PropertyFingerprints& fingerprints) {
        for (const std::int32_t property : properties) fingerprints.erase(property);
    });
}

void vyreClearFingerprints(OxDbObject* object) {
    vyreSetFingerprints(object, {}, true);
}
