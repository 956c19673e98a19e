#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbIdMapping;

// Functions that correct nodes and entities of the settings tree after the host has cloned them. The id maps must
// belong to copy operations that are still running, so the clones still contain ids of the source drawing.

// Returns whether the object is a child of the drawing's top-level node "parcels". The names of these objects are shown
// to users.
bool isParcel(OxDbObjectId object);

// Adds the copied parcels to the same parent as their sources, or to its counterpart in the target drawing. If a key is
// taken, the copy gets a new one.
void fixCopiedParcelKeys(OxDbIdMapping& map);
// To be called after a failed copy. Removes the entries of the deleted clones, so that their keys can be used again.
void freeKeysOfFailedCopies(const OxDbIdMapping& map);
// Gives parcels that were inserted with a drawing new names.
void renameInsertedParcels(const std::vector<OxDbObjectId>& parcels);

// Merges the settings tree of a bound drawing into that of the target. Whole branches are added if the target lacks
// them. If both have a node, the target keeps its values. `parcels` receives the clones of parcels.
void fixXrefTreeCloning(OxDbIdMapping& map, std::vector<OxDbObjectId>& parcels);
