#pragma once

#include "dbobject/VyreDbEntity.h"
#include "projects/VyreDataShortcuts.h"

// What is published of the object that an entity shows: an application may know it by the entity's name, else the
// shortcuts do. Null when nobody does.
VyreDataShortcutValue* findPublishedValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity,
                                          VyreDataShortcuts* shortcuts, bool create);
// The application's part alone.
VyreDataShortcutValue* askForPublishedValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity);

// Another object was published in place of the one that the key names. The drawing stays as it was.
inline bool isReplaced(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published) {
    return !published.handle().isNull() && published.handle() != key.handle;
}

// Whether it has data of a known state of its source. Else its fingerprint tells nothing: undo brings that back, but
// not data that came by themselves.
inline bool hasSourceData(const VyreDbEntity& reference) {
    return reference.dataShortcutKey() && reference.dataShortcutKey()->timeStamp != FILETIME();
}

// Other modules ask by the reference's id whether that file has changed since the data were taken (FileTimeCache.h).
void watchPublishedFile(const VyreDbEntity& reference, const VyreDataShortcutValue& published);
