#pragma once

class OxDbDatabase;
class OxDbObject;
class VyreDataShortcutValue;
class VyreDbEntity;
struct VyreDataShortcutKey;

// Return whether a published object has changed since a reference copied its data. They compare the fingerprints, and
// the second function also compares the name. If this isn't possible, they return true. They return false if the entity
// isn't a reference or if the source has another class. If `drawing` is null, they read the source drawing.
bool validateDataShortcutKey(const VyreDbEntity* reference, const VyreDataShortcutKey* key, OxDbDatabase* drawing);
bool validateDataShortcutValue(const VyreDbEntity* reference, const VyreDataShortcutValue* value,
                               OxDbDatabase* drawing);
// Does the same for the status of a reference, with three differences. The source may have a derived class, and a
// source of any other class counts as changed. The name of a source that was never published isn't compared. `drawing`
// must be null if the source drawing can't be read; the function then returns true.
bool hasPublishedObjectChanged(const VyreDbEntity& reference, const VyreDataShortcutValue& value,
                               const OxDbDatabase* drawing);

// Releases the source drawings that the functions above have read.
void releaseCheckedDrawings();

// Pipe networks have an attribute that marks changes. Returns whether it differs between source and reference. For any
// other reference, returns false.
bool hasNetworkAttributeChanged(const OxDbObject* source, const OxDbObject* reference);
// Depends on the system variable "PipeNetworkSyncMode": 0 never, 1 if the attribute has changed, 2 always.
bool shouldSynchronizePipeNetwork(const OxDbObject* source, const OxDbObject* network);
bool isPipeNetwork(const OxDbObject* object);
