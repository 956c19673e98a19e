#pragma once

#include "projects/VyreDataShortcuts.h"

class VyreDbEntity;

// What is published of the object that an entity shows: an application may know it by the entity's name, else the
// shortcuts do. Null when nobody does.
VyreDataShortcutValue* findPublishedValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity,
                                          VyreDataShortcuts* shortcuts, bool create);
