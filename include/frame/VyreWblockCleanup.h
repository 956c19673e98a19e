#pragma once

#include <functional>

#include "frame/VyreOverruleBlockCloning.h"
#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxEvent.h"
#include "settings/tree/TreeCopy.h"

// Keeps the product's part of drawings whole while these are read, saved and attached to others, and while objects are
// copied from one to the other: the target goes on with one settings tree, and the copies find their styles and
// settings there.
//
// While a drawing is read, `VyreBaseServices::getProcessingDatabase` answers it; afterwards its objects are upgraded.
// Drawings may be read inside one another.
class VyreWblockCleanup final : public OxRxEventReactor {
    VYRE_DECLARE_CLASS(VyreWblockCleanup);

    VyreWblockCleanup();
    ~VyreWblockCleanup() override;
    VyreWblockCleanup(const VyreWblockCleanup&) = delete;
    VyreWblockCleanup& operator=(const VyreWblockCleanup&) = delete;

    // The only one, made when it is missing.
    static VyreWblockCleanup& instance();
    // Null while no drawing is being read.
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

    // Says what becomes of nodes that an inserted drawing and the target both have. Null: the target's own stay.
    static void setCloneContext(VyreNameConflictRecord* conflicts) { TreeCopyConflicts::current = conflicts; }
    static VyreNameConflictRecord* getCloneContext() { return TreeCopyConflicts::current; }
    // For other modules; nothing here reads it.
    void setObjectId(OxDbObjectId id) { objectId_ = id; }
    OxDbObjectId getObjectId() const { return objectId_; }

    // 1: objects that are copied into another drawing are treated like those of a bound one.
    std::int32_t objectCloneMode = 0;
    // While the host's NCOPY runs.
    std::unique_ptr<VyreOverruleBlockCloning> blockCloningOverrule;

private:
    // Whether the drawing has an object whose module is missing, of those that count.
    static bool hasMissing(const OxDbDatabase& drawing, const std::function<bool(OxDbObjectId)>& counts);
    static void bringNumbersOfMissing(const OxDbIdMapping& map);

    std::vector<OxDbObjectId> collectedClones_;  // what may be parcels
    bool insertsWithTransform_ = false;
    OxDbObjectId objectId_;
};

// There is one at most. True when there is one afterwards.
bool createWblockCleanup();
bool hasWblockCleanup();
void destroyWblockCleanup();

// Keeps the name that the drawing is saved under and that of its source. 0 when there is no drawing with data; 1 when
// there was a source to record, which templates are not; else whether it is an automatic save.
int recordSaveNames(OxDbDatabase* drawing, const CString& fileName);
