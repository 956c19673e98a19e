#pragma once

#include <functional>

#include "frame/VyreOverruleBlockCloning.h"
#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxEvent.h"
#include "settings/tree/TreeCopy.h"

// Keeps the product's data consistent when drawings are read, saved or attached to other drawings, and when objects are
// copied between drawings. After a copy, the target drawing still has a single settings tree, and the copied objects
// find their styles and settings there.
//
// While a drawing is being read, `VyreBaseServices::getProcessingDatabase` returns it. After that, its objects are
// upgraded. Another drawing may be read before the first one is complete.
class VyreWblockCleanup final : public OxRxEventReactor {
    VYRE_DECLARE_CLASS(VyreWblockCleanup);

    VyreWblockCleanup();
    ~VyreWblockCleanup() override;
    VyreWblockCleanup(const VyreWblockCleanup&) = delete;
    VyreWblockCleanup& operator=(const VyreWblockCleanup&) = delete;

    // Returns the only instance, and creates it if it doesn't exist.
    static VyreWblockCleanup& instance();
    // Returns null if no drawing is being read.
    static OxDbDatabase* getProcessingDatabase();

    void dwgFileOpened(OxDbDatabase* drawing, const char16_t* fileName) override;
    void initialDwgFileOpenComplete(OxDbDatabase* drawing) override;
    void dwgFileOpenFailed(OxDbDatabase* drawing) override;
    void beginSave(OxDbDatabase* drawing, const char16_t* targetName) override;
    void saveComplete(OxDbDatabase* drawing, const char16_t* actualName) override;
    void abortSave(OxDbDatabase* drawing) override;
    void beginAttach(OxDbDatabase* to, const char16_t* path, OxDbDatabase* from) override;
    void drawingClosing(OxDbDatabase* drawing) override;
    void beginInsert(OxDbDatabase* to, const OxGeMatrix3d& transform, OxDbDatabase* from) override;
    void beginInsert(OxDbDatabase* to, const char16_t* blockName, OxDbDatabase* from) override;
    void otherInsert(OxDbDatabase* to, OxDbIdMapping& map, OxDbDatabase* from) override;
    void endInsert(OxDbDatabase* to) override;
    void otherWblock(OxDbDatabase* to, OxDbIdMapping& map, OxDbDatabase* from) override;
    void endWblock(OxDbDatabase* to) override;
    void beginWblockObjects(OxDbDatabase* from, OxDbIdMapping& map) override;
    void beginDeepCloneXlation(OxDbIdMapping& map, Quarn::ErrorStatus* status) override;
    void abortDeepClone(OxDbIdMapping& map) override;
    void endDeepClone(OxDbIdMapping& map) override;

    // Sets the conflict record, which determines what happens to nodes that an inserted drawing and the target both
    // have. If it is null, the target keeps its own nodes.
    static void setCloneContext(VyreNameConflictRecord* conflicts) { TreeCopyConflicts::current = conflicts; }
    static VyreNameConflictRecord* getCloneContext() { return TreeCopyConflicts::current; }
    // An id that other modules may store here. This module doesn't use it.
    void setObjectId(OxDbObjectId id) { objectId_ = id; }
    OxDbObjectId getObjectId() const { return objectId_; }

    // If this is 1, objects that are copied into another drawing are treated like those of a bound external reference.
    std::int32_t objectCloneMode = 0;
    // Exists only while the host's command NCOPY copies objects.
    std::unique_ptr<VyreOverruleBlockCloning> blockCloningOverrule;

private:
    // Returns whether the drawing contains an object whose module isn't loaded and for which `counts` returns true.
    static bool hasProxies(const OxDbDatabase& drawing, const std::function<bool(OxDbObjectId)>& counts);
    static void copyNumbersOfProxies(const OxDbIdMapping& map);

    std::vector<OxDbObjectId> collectedClones_;  // copied objects that may be parcels
    bool insertsWithTransform_ = false;
    OxDbObjectId objectId_;
};

// There is at most one instance. `createWblockCleanup` always returns true.
bool createWblockCleanup();
bool hasWblockCleanup();
void destroyWblockCleanup();

// Stores the name under which the drawing is being saved, and the name of the drawing's current file as its source.
// Returns 0 if the drawing has no product data, and 1 if the source was stored. A template or a new drawing isn't
// stored as a source; in that case, returns 1 if this is an automatic save, or else 0.
int recordSaveNames(OxDbDatabase* drawing, const CString& fileName);
