#pragma once

#include "projects/VyreDataShortcuts.h"

class VyreDbEntity;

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

// The reference is in step with the published file as it was at the key's time: until that file changes, its status
// needn't be worked out.
void watchPublishedFile(const VyreDbEntity& reference, const VyreDataShortcutValue& published);
