#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbIdMapping;

// What is left to do for nodes and entities of the settings tree that the host has copied itself. The maps belong to
// copies under way, whose ids aren't translated yet.

// Whether the object hangs in the drawing's branch "parcels". Its members have keys that users see.
bool isParcel(OxDbObjectId object);

// Copies hang where their sources do, or at the counterpart of that place, under keys of their own.
void fixCopiedParcelKeys(OxDbIdMapping& map);
// After a copy that failed: the clones are gone, and the places that they were to have are free again.
void freeKeysOfFailedCopies(const OxDbIdMapping& map);
// Inserted ones get new names.
void renameInsertedParcels(const std::vector<OxDbObjectId>& parcels);

// A bound drawing brings its whole tree, which joins that of the target: branches that the target lacks come whole, and
// its own values stay. `parcels` gets the clones of parcels.
void fixXrefTreeCloning(OxDbIdMapping& map, std::vector<OxDbObjectId>& parcels);
