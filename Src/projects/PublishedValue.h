#pragma once

#include "projects/VyreDataShortcuts.h"

// What is published of the object that an entity shows: an application may know it, else the shortcuts do. Null when
// nobody does.
VyreDataShortcutValue* findPublishedValue(const VyreDataShortcutKey& key, const CString& entityName,
                                          VyreDataShortcuts* shortcuts, bool create);
