#pragma once

class OxDbDatabase;
class OxDbObject;
class VyreDataShortcutValue;
class VyreDbEntity;
struct VyreDataShortcutKey;

// Whether a published object has changed since a reference took its data: by their fingerprints and, with the value,
// by its name. True as well when that can't be found out; false for what is no reference, and for a source of another
// class than the reference. Null for the drawing: the source drawing is read.
bool validateDataShortcutKey(const VyreDbEntity* reference, const VyreDataShortcutKey* key, OxDbDatabase* drawing);
bool validateDataShortcutValue(const VyreDbEntity* reference, const VyreDataShortcutValue* value,
                               OxDbDatabase* drawing);
// The same for the reference's own status: there, a source may be of a derived class, and one that can't be taken over
// has changed. Null for a source drawing that can't be had.
bool hasPublishedObjectChanged(const VyreDbEntity& reference, const VyreDataShortcutValue& value,
                               const OxDbDatabase* drawing);

// Lets go of the drawings that were read for this.
void releaseCheckedDrawings();

// Pipe networks have a mark of their own for changes. False for all other references.
bool hasNetworkAttributeChanged(const OxDbObject* source, const OxDbObject* reference);
// By the user's choice in "PipeNetworkSyncMode": never, when it has changed, always.
bool shouldSynchronizePipeNetwork(const OxDbObject* source, const OxDbObject* network);
bool isPipeNetwork(const OxDbObject* object);
