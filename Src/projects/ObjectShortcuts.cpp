#include "Utils/ModuleText.h"
#include "Utils/messages/DrawingFileNames.h"
#include "Utils/messages/VyreEventLog.h"
#include "attributes/GeneralAttributes.h"
#include "dbobject/VyreDbEntity.h"
#include "editor/CommandLine.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/VyreProjectData.h"
#include "projects/base/ObjectTypes.h"

// Finds the shortcut of an object, and the reference that shows a shortcut.

bool VyreDataShortcuts::findShortcutOfObject(const VyreDbEntity* entity, const VyreDataShortcutKey*& key,
                                             VyreDataShortcutValue*& value, bool acceptReference) {
    key = nullptr;
    value = nullptr;
    VyreDataShortcuts* const shortcuts =
        entity && !entity->objectId().isNull() ? getDataShortcuts(entity->database()) : nullptr;
    if (!shortcuts) return false;

    // Check `isDataReference` first, because an entity that used to be a reference still has its key.
    if (const VyreDataShortcutKey* const shown = entity->isDataReference() ? entity->dataShortcutKey() : nullptr) {
        if (!acceptReference) return false;
        key = shown;
        value = shortcuts->findValue(*shown, false);
        return value;
    }

    const CString type = entity->getBaseClassName();
    if (type.IsEmpty()) return false;
    // A new drawing has no file name. It matches no shortcut, not even one whose source drawing isn't known.
    const VyreFilename file(getDatabaseSourceFileName(entity->database()));
    const CString name = entity->getAtom(kGeneralName).name(true);
    for (auto& [entryKey, entryValue] : *shortcuts) {
        const bool isSameObject = entryValue.handle() == entity->handle();
        if (!isSameObject && (name.IsEmpty() || entryValue.objectName() != name)) continue;
        if (entryKey.objectType.Left(type.GetLength()).CompareNoCase(type) != 0) continue;
        if (!file.isSamePath(VyreFilename(entryValue.getSourceFileName()))) continue;
        key = &entryKey;
        value = &entryValue;
        if (isSameObject) break;
    }
    return value;
}

bool VyreDataShortcuts::findShortcutOfObjectId(OxDbObjectId id, const VyreDataShortcutKey*& key,
                                               VyreDataShortcutValue*& value, bool acceptReference) {
    const SmartObject<VyreDbEntity> entity(id);
    return entity && findShortcutOfObject(entity.get(), key, value, acceptReference);
}

bool VyreDataShortcuts::findShortcutOfObjectInDatabase(OxDbObjectId id, OxDbDatabase* drawing,
                                                       const VyreDataShortcutKey*& key, VyreDataShortcutValue*& value) {
    const SmartObject<VyreDbEntity> entity(id);
    if (!entity || entity->isDataReference() || !drawing) return false;
    VyreDataShortcuts* const shortcuts = getDataShortcuts(drawing);
    if (!shortcuts) return false;

    const CString type = entity->getBaseClassName();
    const VyreFilename file(getDatabaseSourceFileName(entity->database()));
    for (auto& [entryKey, entryValue] : *shortcuts) {
        if (entryValue.handle() != entity->handle() || entryKey.objectType.CompareNoCase(type) != 0) continue;
        if (!file.isSamePath(VyreFilename(entryValue.getSourceFileName()))) continue;
        key = &entryKey;
        value = &entryValue;
        return true;
    }
    return false;
}

bool VyreDataShortcuts::findReferenceOfShortcut(const VyreDataShortcutKey& key, OxDbObjectId& reference,
                                                OxDbDatabase* drawing, bool& hasParent, bool report) {
    hasParent = false;
    const bool isAlignment = key.objectType.Find(alignmentType) >= 0;
    const OxRxClass* const objectClass =
        oxrxFindOxRxClass(isAlignment ? alignmentType.data() : key.objectType.GetString());
    const DrawingReferences* const references = objectClass && drawing ? DrawingReferences::of(drawing) : nullptr;
    if (!references) return false;

    const CString path = key.getShortcutFilePath();
    auto at = references->bySource.lower_bound({key.handle, {}});
    for (; at != references->bySource.end() && at->first == key.handle; ++at) {
        const OxDbObjectId id = at->second;
        const SmartObject<VyreDbEntity> entity(id);
        const VyreDataShortcutKey* const shown = entity ? entity->dataShortcutKey() : nullptr;
        if (!shown || shown->handle != key.handle || shown->objectType != key.objectType) continue;
        if (!entity->isKindOf(objectClass) || !entity->isDataReference() || id.isEffectivelyErased()) continue;
        if (shown->getShortcutFilePath() != path) continue;

        reference = id;
        hasParent = entity->hasParentEntity() && !entity->parentEntityId().isNull();
        if (report) {
            const CString warning = vyreText(20708);  // "The data shortcut found may not be the right one."
            oxutPrint(u"\n" + warning);
            VyreEventLog::logObjectEvent(VyreEventLogEntry::warning, vyreText(21031), warning);  // "Data shortcuts"
        }
        return true;
    }
    return false;
}
