#pragma once

#include "dbobject/VyreDbEntity.h"
#include "projects/VyreDataShortcuts.h"

// Returns the published data of the object that an entity shows, or null. First calls the application's function
// (`DatabaseHooks::setDatabaseResolverHook`), and then searches `shortcuts`.
VyreDataShortcutValue* findPublishedValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity,
                                          VyreDataShortcuts* shortcuts, bool create);
// Calls only the application's function.
VyreDataShortcutValue* callResolverForValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity);

// Returns whether the shortcut now publishes another object than the one in the key. This can happen without a change
// of the source drawing.
inline bool isReplaced(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published) {
    return !published.handle().isNull() && published.handle() != key.handle;
}

// Returns whether the reference's data were copied from a known state of its source. If not, the reference's
// fingerprint is meaningless: undo restores the fingerprint, but not data that were updated automatically.
inline bool hasSourceData(const VyreDbEntity& reference) {
    return reference.dataShortcutKey() && reference.dataShortcutKey()->timeStamp != FILETIME();
}

// Stores the time of the published file in FileTimeCache, by the reference's id. Other modules use it to find out
// whether the file has changed since the data were copied.
void watchPublishedFile(const VyreDbEntity& reference, const VyreDataShortcutValue& published);
