#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class KivObjectReference;
class OxDbPolyline;
class OxGeMatrix3d;

// From the object's coordinates, through all blocks around it, to the drawing's. False for the identity.
bool getNestedBlockTransform(const KivObjectReference& object, OxGeMatrix3d& transform);

// The drawings that are attached to this one: each once for every reference that shows it, side by side with that
// reference.
void collectXrefDatabases(OxDbDatabase* drawing, OxArray<OxDbDatabase*>& attached, OxArray<OxDbObjectId>& references);

// Whether an entity of the block is one of the framework's.
bool blockHasFrameworkEntity(OxDbObjectId block);

// Leaves only entities that stand in a layout, not in a block definition. Objects that can't be opened as entities go,
// unless they are to be kept.
void keepLayoutEntities(OxArray<OxDbObjectId>& ids, bool keepUnopenable = false);

// Lets it run the other way; a closed one keeps its first vertex. `eInvalidInput` for fewer than two vertices.
Quarn::ErrorStatus reversePolyline(OxDbPolyline* polyline);
