#pragma once

#include "database/OxDbDictionary.h"
#include "framework/KivPurge.h"
#include "geometry/OxArray.h"

class OxDbBlockTableRecord;

// Removes all data of the product from a drawing: its entities, its actions, and its named objects with everything that
// they own. Objects of the host are kept.
//
// An entity or action belongs to the product if the name of its class begins with "VyreDb". A named object is
// recognised by its own name; the named objects of other modules must begin with "VYRE_". With `verbose`, a report is
// written to the command line.
class VyreDataPurger final : public KivDataPurger {
public:
    // Ignores faces and grids, because they can be displayed without the product.
    int findBlockingContent(OxDbDatabase* drawing, int value, bool verbose) override;
    // Fails with status 506 if the host has no information about the drawing's relations, because then remaining
    // objects can't be found.
    Quarn::ErrorStatus purgeDrawing(OxDbDatabase* drawing, int value, bool verbose) override;
    bool confirmPurge(OxDbDatabase* drawing, int content) override;
    bool collectFaceEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids) override;
};

// --- steps of a purge, for other modules ---

bool textEquals(const CString& a, const CString& b);
bool textStartsWithNoCase(const CString& text, const CString& prefix);
bool isProductClassName(const OxDbObjectId& id);
bool isFaceClassName(const OxDbObjectId& id);
bool isBlockingProductEntity(const OxDbObjectId& id);

// These append to `ids`. `collectEntities` returns the entities in the order of the blocks.
Quarn::ErrorStatus collectEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids,
                                   bool (*accept)(const OxDbObjectId&) = isProductClassName);
// Appends the object after all objects that it owns, directly or indirectly. Each object is appended only once, even if
// objects own each other.
Quarn::ErrorStatus collectOwnedObjects(OxDbObjectId id, OxArray<OxDbObjectId>& ids);
Quarn::ErrorStatus collectOwnedObjectsOfAll(const OxArray<OxDbObjectId>& owners, OxArray<OxDbObjectId>& ids);
// Finds objects of the product that are still in the drawing after a purge.
Quarn::ErrorStatus findLeftoverObjects(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids, bool verbose);
// With `stopAtFirst`, the search ends after the first object found.
Quarn::ErrorStatus collectProductObjectsInBlock(OxDbDatabase* drawing, OxDbBlockTableRecord* block,
                                                OxArray<OxDbObjectId>& ids, bool stopAtFirst, bool verbose);
Quarn::ErrorStatus collectProductObjectsInDictionary(OxDbDatabase* drawing, OxDbDictionary* dictionary,
                                                     OxArray<OxDbObjectId>& ids, bool stopAtFirst, bool verbose);

// Erases the object even if it is on a locked layer. Returns 0 if it is already erased.
Quarn::ErrorStatus eraseProductObject(OxDbObjectId id, bool verbose);
Quarn::ErrorStatus purgeGraphicalObjects(OxDbDatabase* drawing, bool verbose);
Quarn::ErrorStatus purgeNamedObjects(OxDbDatabase* drawing, bool verbose);

bool layoutsHoldProductEntities(OxDbDatabase* drawing, bool verbose);
// Returns 1 if there is a block that contains product objects and is in use, or else 0.
int blockDefinitionsHoldProductObjects(OxDbDatabase* drawing, bool verbose);
