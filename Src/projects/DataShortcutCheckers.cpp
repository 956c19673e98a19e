#include "projects/DataShortcutCheckers.h"

#include <optional>
#include <set>

#include "Utils/HostEnvironment.h"
#include "Utils/SystemVariables.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "machine/Files.h"
#include "projects/ForeignClass.h"
#include "projects/ReferenceFingerprints.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"
#include "references/GlobalCaches.h"

namespace {

struct PublishedObject {
    CString drawing;
    OxDbHandle handle;
    std::optional<CString> name;  // if set, the name is compared too
};

enum class SourceClass { Same, SameOrDerived };

std::set<CString> checkedDrawings;

std::shared_ptr<OxDbDatabase> openCheckedDrawing(const CString& path) {
    std::shared_ptr<OxDbDatabase> drawing;
    if (!exists(path) || VyreDwgCacheReader::getInstance().readDatabase(drawing, path)) return nullptr;
    checkedDrawings.insert(path);
    return drawing;
}

bool hasChanged(const PublishedObject& published, const VyreDbEntity& reference, std::uint64_t taken,
                const OxDbDatabase& drawing, SourceClass accepted) {
    OxDbObjectId id;
    if (drawing.getOxDbObjectId(id, false, published.handle)) return true;
    const SmartObject<VyreDbEntity> source(id);
    if (!source) return true;
    if (accepted == SourceClass::Same && source->isA() != reference.isA()) return false;
    if (!source->isKindOf(reference.isA())) return true;
    if (published.name && source->getAtom(kGeneralName).name(true) != *published.name) return true;

    std::uint64_t present = 0;
    return getSourceFingerprint(*source, present) || present != taken ||
           hasNetworkAttributeChanged(source.get(), &reference);
}

bool hasChanged(const PublishedObject& published, const VyreDbEntity* reference, const OxDbDatabase* drawing,
                SourceClass accepted = SourceClass::Same) {
    if (!reference) return false;
    // These host programs can't check sources. The first one never reports a change, and the second one always does.
    const CString program = getHostExecutablePath().stem();
    if (program.CompareNoCase(u"AddInProcess") == 0) return false;
    if (program.CompareNoCase(u"oxcoreconsole") == 0) return true;
    if (!reference->isDataReference()) return false;
    std::uint64_t taken = 0;
    if (getReferenceFingerprint(reference, 0, taken)) return true;
    if (drawing) return hasChanged(published, *reference, taken, *drawing, accepted);
    const std::shared_ptr<OxDbDatabase> read = openCheckedDrawing(published.drawing);
    return !read || hasChanged(published, *reference, taken, *read, accepted);
}

PublishedObject publishedObject(const VyreDataShortcutValue& value) {
    return {value.getSourceFileName(), value.handle(), value.objectName()};
}

}  // namespace

bool validateDataShortcutKey(const VyreDbEntity* reference, const VyreDataShortcutKey* key, OxDbDatabase* drawing) {
    return key && hasChanged({key->getSourceFileName(), key->handle, {}}, reference, drawing);
}

bool validateDataShortcutValue(const VyreDbEntity* reference, const VyreDataShortcutValue* value,
                               OxDbDatabase* drawing) {
    return value && hasChanged(publishedObject(*value), reference, drawing);
}

bool hasPublishedObjectChanged(const VyreDbEntity& reference, const VyreDataShortcutValue& value,
                               const OxDbDatabase* drawing) {
    PublishedObject published = publishedObject(value);
    // An object that was never published may have been renamed since the reference was created.
    if (value.uses(VyreDataShortcutValue::kMadeFromKey)) published.name.reset();
    return !drawing || hasChanged(published, &reference, drawing, SourceClass::SameOrDerived);
}

void releaseCheckedDrawings() {
    for (const CString& path : std::exchange(checkedDrawings, {}))
        VyreDwgCacheReader::getInstance().releaseDatabase(path);
}

// --- pipe networks ---

bool isPipeNetwork(const OxDbObject* object) {
    return isOfForeignClass(object, u"VyreDbNetworkBase");
}

static std::int64_t changeMarkOf(const OxDbObject* object) {
    VyreAttribute mark(0x1305C191);
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(object);
    return attributes && attributes->getAttribute(mark) ? mark.value<std::int64_t>() : -1;
}

bool hasNetworkAttributeChanged(const OxDbObject* source, const OxDbObject* reference) {
    return isPipeNetwork(reference) && changeMarkOf(source) != changeMarkOf(reference);
}

bool shouldSynchronizePipeNetwork(const OxDbObject* source, const OxDbObject* network) {
    std::int16_t mode = 1;
    getSysVarInt16(u"PipeNetworkSyncMode", mode);
    return mode == 2 || (mode == 1 && hasNetworkAttributeChanged(source, network));
}
