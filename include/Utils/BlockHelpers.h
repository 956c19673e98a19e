#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class KivObjectReference;
class OxDbPolyline;
class OxGeMatrix3d;

// Sets `transform` to the transformation from the object's coordinates, through all block references that contain it,
// to those of the drawing. Returns false if that is the identity.
bool getNestedBlockTransform(const KivObjectReference& object, OxGeMatrix3d& transform);

// Appends the drawings that are attached to `drawing` as external references. `references` gets the ids of all their
// block references, and `attached` the drawing of each, at the same index. So a drawing that is shown three times is in
// the list three times.
void collectXrefDatabases(OxDbDatabase* drawing, OxArray<OxDbDatabase*>& attached, OxArray<OxDbObjectId>& references);

// Returns the drawing whose viewports show `drawing`. For an attached drawing, this is the drawing to which it is
// attached, directly or through other attached drawings. Any other drawing is shown in its own viewports.
OxDbDatabase* getShowingDrawing(OxDbDatabase* drawing);

// Returns whether the block contains an entity whose class belongs to the framework.
bool blockHasFrameworkEntity(OxDbObjectId block);

// Removes all entities that are in a block definition rather than in a layout. Ids that can't be opened as entities are
// removed too, unless `keepUnopenable` is set.
void keepLayoutEntities(OxArray<OxDbObjectId>& ids, bool keepUnopenable = false);

// Reverses the direction of the polyline. A closed polyline keeps its first vertex. Fails with `eInvalidInput` if there
// are fewer than two vertices.
Quarn::ErrorStatus reversePolyline(OxDbPolyline* polyline);
