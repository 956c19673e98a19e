#include "frame/base/VyreDbChangeInformation.h"

#include <algorithm>
#include <memory>

#include "Utils/GraphicsModifiedGuard.h"
#include "Utils/ModuleText.h"

VYRE_DEFINE_CLASS(VyreDbChangeInformation, OxDbChangeInformation, .creator = oxrxCreate<VyreDbChangeInformation>,
                  .module = vyreResourceModule)

void VyreDbChangeInformation::recordChange(OxDbObject* object, const std::uint32_t& code, bool autoUndo,
                                           bool recordModified) {
    if (!object || object->objectId().isNull()) return;
    recordChangeInformation(object, new VyreDbChangeInformation(code), autoUndo, recordModified);
}

void recordChangeInformation(OxDbObject* object, OxDbChangeInformation* change, bool autoUndo, bool recordModified) {
    std::unique_ptr<OxDbChangeInformation> owned(change);
    auto* changes = oxdbAssertWriteEnabledExtended(object, autoUndo, recordModified);
    if (!changes || !change) return;
    changes->append(change);
    owned.release();  // not before `append`, which may throw if memory runs out
}

void recordDataChange(OxDbEntity* entity, const std::uint32_t& code, bool autoUndo, bool recordModified) {
    const VyreGraphicsModifiedGuard guard(entity);
    VyreDbChangeInformation::recordChange(entity, code, autoUndo, recordModified);
}

void recordDataChangeInformation(OxDbEntity* entity, OxDbChangeInformation* change, bool autoUndo,
                                 bool recordModified) {
    const VyreGraphicsModifiedGuard guard(entity);
    recordChangeInformation(entity, change, autoUndo, recordModified);
}

// Returns null if the change has no code.
static const VyreDbChangeInformation* coded(const OxDbChangeInformation* change) {
    return oxrxCast<VyreDbChangeInformation>(change);
}

bool hasChangeOfKind(const VyreDbChanges* changes, std::uint32_t mask) {
    return changes && std::any_of(changes->begin(), changes->end(), [&](const OxDbChangeInformation* change) {
               const auto* const ours = coded(change);
               return ours && ours->code & mask;
           });
}

bool hasOnlyChangesOfKind(const VyreDbChanges* changes, std::uint32_t mask) {
    if (!changes) return false;
    bool seen = false;
    for (const OxDbChangeInformation* change : *changes)
        if (const auto* const ours = coded(change)) {
            if (!(ours->code & mask) || ours->code & ~mask) return false;
            seen = true;
        }
    return seen;
}

Quarn::ErrorStatus isChangeRelevant(std::int64_t, std::int64_t, std::int64_t, const VyreDbChanges* changes, bool keep,
                                    std::uint32_t mask, bool& relevant) {
    if (!changes) {
        if (!keep) relevant = false;
        return Quarn::eOk;
    }
    const std::uint32_t wanted = mask ? mask : ~0u;
    relevant =
        changes->isEmpty() || std::any_of(changes->begin(), changes->end(), [&](const OxDbChangeInformation* change) {
            const auto* const ours = coded(change);
            return !ours || ours->code & wanted;
        });
    return Quarn::eOk;
}
