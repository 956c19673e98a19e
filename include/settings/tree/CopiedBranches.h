#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbIdMapping;

// Functions that correct the settings tree after the host has cloned objects in it. If a function has a parameter
// `map`, it must be called while the copy operation is still running. At that time, the clones still contain ids of the
// source drawing.

// Returns whether the object is a parcel: a child of the drawing's top-level node "parcels".
bool isParcel(OxDbObjectId object);

// Adds copied parcels to the settings tree. A copy gets the same parent as the original parcel. In another drawing, it
// gets the corresponding parent there. If the parent already has a child with the parcel's key, the copy gets a
// numbered key.
void fixCopiedParcelKeys(OxDbIdMapping& map);
// Must be called after a copy has failed. Removes the erased clones from their parents, so that other objects can use
// their keys.
void freeKeysOfFailedCopies(const OxDbIdMapping& map);
// Gives new names to parcels that were inserted together with another drawing.
void renameInsertedParcels(const std::vector<OxDbObjectId>& parcels);

// Must be called when a referenced drawing is bound, that is, when its objects become part of the target drawing.
// Merges the settings trees of both drawings. If both have a node with the same path, the target's node keeps its
// values. The clones of parcels are added to `parcels`.
void fixXrefTreeCloning(OxDbIdMapping& map, std::vector<OxDbObjectId>& parcels);
