#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "dbobject/VyreDbEntity.h"
#include "projects/base/VyreDataShortcutKey.h"

// Entities that show an object of another drawing. Either a flag says so, or an attribute; with the attribute, drawings
// can be read by versions that don't know the flag.

bool VyreDbEntity::isDataReference() const {
    const VyreImpEnt* const data = impForRead();
    if (!data) return false;
    return data->hasFlag(VyreImpEnt::kIsDataReference) ||
           (data->attributes() && data->attributes()->getBool(kReferenceMark));
}

void VyreDbEntity::setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending) {
    impForWrite()->setDataShortcutKey(key, markPending);
}

void VyreImpEnt::setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending) {
    recordPartialUndo(Field::DataShortcutKey);
    shortcutKey_ = std::make_unique<VyreDataShortcutKey>(key);
    if (markPending) updatePending_ = true;
}

void VyreDbEntity::clearDataReference() {
    if (!isDataReference()) return;
    VyreImpEnt& data = *impForWrite();
    data.setFlag(VyreImpEnt::kIsDataReference, false);
    data.setAttribute(VyreAttribute(kReferenceMark));
    data.setDataReferenceUpdatePending(false);
}

// --- what needs the source drawing ---

bool VyreImpEnt::updateFromDataReferenceSource(OxDbObject*) {
    return false;
}
Quarn::ErrorStatus VyreImpEnt::onErase(bool) {
    return Quarn::eOk;
}
void VyreDbEntity::notifyDataReferenceChanged(bool) {}
bool VyreDbEntity::getDependentFiles(std::vector<VyreDependentFile>&, bool) const {
    return false;
}
bool VyreDbEntity::retargetByHandleList(const VyreDependentFile&) {
    return false;
}
bool VyreDbEntity::retargetByReferenceId(const VyreDependentFile&) {
    return false;
}
bool VyreDbEntity::warnIfDocumentManagedSource() {
    return false;
}
