#pragma once

#include "database/OxDbDictionary.h"
#include "framework/KivPurge.h"
#include "geometry/OxArray.h"

class OxDbBlockTableRecord;

// Removes all that the product has in a drawing: its entities, its actions, and the named objects with everything that
// they own. The host's own objects stay.
//
// Entities and actions are the product's when the name of their class begins with "VyreDb"; named objects by their own
// names, which in modules begin with "VYRE_". `verbose` writes a report to the command line.
class VyreDataPurger final : public KivDataPurger {
public:
    // Faces and grids block nothing, as they can be shown without the product.
    int findBlockingContent(OxDbDatabase* drawing, int value, bool verbose) override;
    // 506 for a drawing without relations, where nobody can tell what is left.
    Quarn::ErrorStatus purgeDrawing(OxDbDatabase* drawing, int value, bool verbose) override;
    bool confirmPurge(OxDbDatabase* drawing, int content) override;
    bool collectFaceEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids) override;
};

// --- its steps, for other modules that purge ---

bool textEquals(const CString& a, const CString& b);
bool textStartsWithNoCase(const CString& text, const CString& prefix);
bool isProductClassName(const OxDbObjectId& id);
bool isFaceClassName(const OxDbObjectId& id);
bool isBlockingProductEntity(const OxDbObjectId& id);

// These append. Entities come in the order of the blocks.
Quarn::ErrorStatus collectEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids,
                                   bool (*accept)(const OxDbObjectId&) = isProductClassName);
// The object behind all that it owns, each once, also where owners form a ring.
Quarn::ErrorStatus collectOwnedObjects(OxDbObjectId id, OxArray<OxDbObjectId>& ids);
Quarn::ErrorStatus collectOwnedObjectsOfAll(const OxArray<OxDbObjectId>& owners, OxArray<OxDbObjectId>& ids);
// The product's objects that are in a drawing after a purge.
Quarn::ErrorStatus findLeftoverObjects(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids, bool verbose);
// `stopAtFirst`: one is enough.
Quarn::ErrorStatus collectProductObjectsInBlock(OxDbDatabase* drawing, OxDbBlockTableRecord* block,
                                                OxArray<OxDbObjectId>& ids, bool stopAtFirst, bool verbose);
Quarn::ErrorStatus collectProductObjectsInDictionary(OxDbDatabase* drawing, OxDbDictionary* dictionary,
                                                     OxArray<OxDbObjectId>& ids, bool stopAtFirst, bool verbose);

// Also on a locked layer. 0 for an object that is erased already.
Quarn::ErrorStatus eraseProductObject(OxDbObjectId id, bool verbose);
Quarn::ErrorStatus purgeGraphicalObjects(OxDbDatabase* drawing, bool verbose);
Quarn::ErrorStatus purgeNamedObjects(OxDbDatabase* drawing, bool verbose);

bool layoutsHoldProductEntities(OxDbDatabase* drawing, bool verbose);
// 1 when a block that is in use has some.
int blockDefinitionsHoldProductObjects(OxDbDatabase* drawing, bool verbose);
