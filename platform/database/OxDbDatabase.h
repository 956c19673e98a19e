#pragma once

#include <memory>

#include "database/BlockReferences.h"
#include "database/DrawingHeader.h"
#include "database/ObjectStore.h"
#include "database/OpenMode.h"
#include "database/OxDbDatabaseReactor.h"
#include "database/UndoLog.h"
#include "runtime/ReactorList.h"

class OxDbDictionary;
class OxDbIdMapping;
class OxGeMatrix3d;
class OxTransactionManager;

namespace OxDb {

// What happens to a record or dictionary entry whose name the target has: the source counts as the present one, or its
// clone takes over id and handle of the present one, so that references hold. A present block that shows an attached
// drawing always stays.
enum DuplicateRecordCloning { kKeepPresent = 1, kReplacePresent = 2 };

}  // namespace OxDb

// A drawing: the store of its objects, with undo, transactions and listeners.
//
// The caller frees it unless a document owns it. Files are read whole at once. Any number of drawings may exist; their
// objects never refer to each other.
class OxDbDatabase : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbDatabase);

    // (true, …): a usable empty drawing. (false, …): waits for `readDwgFile`.
    explicit OxDbDatabase(bool buildDefaultContents = true, bool noDocument = false);
    ~OxDbDatabase() override;

    // --- objects ---
    ObjectStore& objects() { return objects_; }
    const ObjectStore& objects() const { return objects_; }
    // Adds without an owner; the object stays open for write. It belongs to the caller still when a listener throws.
    [[nodiscard]] Quarn::ErrorStatus addOxDbObject(OxDbObjectId& id, OxDbObject* object);
    // An object whose adding came to nothing goes back to the caller. `NewObject` does it for new ones.
    void takeBack(OxDbObject& object) noexcept;
    Quarn::ErrorStatus getOxDbObjectId(OxDbObjectId& id, bool create, const OxDbHandle& handle) const;
    // Opened; the caller closes it.
    [[nodiscard]] Quarn::ErrorStatus getNamedObjectsDictionary(OxDbDictionary*& dictionary,
                                                               OxDb::OpenMode mode = OxDb::kForRead);
    [[nodiscard]] Quarn::ErrorStatus getMaterialDictionary(OxDbDictionary*& dictionary,
                                                           OxDb::OpenMode mode = OxDb::kForRead);
    // Adds a linetype of the host's list, whose file is "quarn.lin": `eKeyNotFound` for an unknown one, `eDuplicateKey`
    // when it is there.
    Quarn::ErrorStatus loadLineTypeFile(const char16_t* name, const char16_t* file);

    // --- variables and well-known objects, by the tables of DrawingHeader.h ---
    // A setter sends the header-variable notices and can be undone.
    OXDB_DECLARE_HEADER_ACCESS;
    // The code of the drawing's coordinate system; empty for none.
    const CString& getMapCoordinateSystem() const { return header_.mapCoordinateSystem; }
    Quarn::ErrorStatus setMapCoordinateSystem(const CString& code);
    // All of it, without notices and undo: for default contents, reading, and undo itself.
    DrawingHeader& header() { return header_; }
    const DrawingHeader& header() const { return header_; }
    // Keeps a copy of the header for undo while that is on; every setter calls it before its change.
    void recordHeaderForUndo();

    // Takes out of the list what is in use: every object that another one points to hard, or owns hard without being
    // its owner. `without`: as it will be when that is erased.
    void purge(OxArray<OxDbObjectId>& ids, OxDbObjectId without = {});

    // --- files --- (both with their events: see host/DrawingLife.h)
    // Mode 3 stops at the first damaged object, mode 4 recovers what is whole. `convertCodepage` and `password` only
    // stand in the host's signature.
    [[nodiscard]] Quarn::ErrorStatus readDwgFile(const char16_t* path, int mode = 3, bool convertCodepage = false,
                                                 const char16_t* password = nullptr);
    Quarn::ErrorStatus closeInput(bool) { return Quarn::eOk; }
    // Beside the target, flushed, renamed over it: after any failure the old file is whole.
    [[nodiscard]] Quarn::ErrorStatus saveAs(const char16_t* path, bool automatic = false);
    // `eInvalidInput` for a new drawing, which has no name.
    Quarn::ErrorStatus getFilename(CString& name) const;
    // The file it was read from; empty for a new drawing.
    const CString& originalFileName() const { return originalFileName_; }
    // For the host, when the drawing has been saved under a name, or is about to be read from there.
    void takeFileName(const CString& path, bool isOriginal = false) {
        fileName_ = path;
        if (isOriginal) originalFileName_ = path;
    }

    // --- copies --- (with their events: see host/DrawingCopies.cpp)
    // Clones the objects with all that they own hard, gives them to the owner and points references among them to the
    // clones. After a failure nothing is left of the copy. A deferred call leaves the clones with the ids of their
    // sources; the next call with the same map goes on and translates all.
    //
    // `eDuplicateKey` when a name is taken, or when two sources would go to one name. A dictionary can't be copied into
    // itself or what is below it: `eInvalidInput`. What has no name gets a free one in a dictionary.
    Quarn::ErrorStatus deepCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                        bool deferred = false);
    // Into the drawing of the owner, with what the objects point to hard.
    Quarn::ErrorStatus wblockCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                          OxDb::DuplicateRecordCloning duplicates, bool deferred = false);
    // A new side drawing, which the caller frees: of the whole drawing, or of objects, whose entities move so that the
    // base point comes to the origin.
    [[nodiscard]] Quarn::ErrorStatus wblock(OxDbDatabase*& made);
    [[nodiscard]] Quarn::ErrorStatus wblock(OxDbDatabase*& made, const OxArray<OxDbObjectId>& ids,
                                            const OxGePoint3d& basePoint);
    // Brings in model space and the named objects of another drawing, which stays whole either way. The entities go to
    // the current space, transformed.
    Quarn::ErrorStatus insert(const OxGeMatrix3d& transform, OxDbDatabase* source, bool preserveSource = true,
                              OxDb::DuplicateRecordCloning duplicates = OxDb::kKeepPresent);
    // The entities become a block. `eDuplicateKey` when its name is taken.
    Quarn::ErrorStatus insert(OxDbObjectId& block, const char16_t* name, OxDbDatabase* source,
                              bool preserveSource = true);

    // --- attached drawings ---
    // Reads the file as a side drawing, which this one owns from now on, and makes the block that shows it. The block
    // keeps the path. The tables here also list the linetypes, text styles, layers and blocks there, as "name|record".
    [[nodiscard]] Quarn::ErrorStatus attachXref(const char16_t* path, const char16_t* name, OxDbObjectId& block);
    // Loads all that are attached and not loaded yet. The host does it for documents; side drawings go without until
    // somebody asks. A file that can't be read leaves its block as it is.
    void loadXrefs();
    // The block is erased, the attached drawing is gone.
    Quarn::ErrorStatus detachXref(OxDbObjectId block);
    // The block gets the entities of the attached drawing, this drawing its named objects whose names are free; then
    // the attached drawing is gone. After a failure it is still attached. `asInsert` is what listeners are told.
    Quarn::ErrorStatus bindXref(OxDbObjectId block, bool asInsert = false);
    // Of an attached drawing: the block that shows it, which belongs to another drawing.
    OxDbObjectId xrefBlockId() const { return xrefBlockId_; }
    void setXrefBlockId(OxDbObjectId block) { xrefBlockId_ = block; }

    // --- changes ---
    OxTransactionManager* transactionManager() const { return transactions_.get(); }
    OxTransactionManager& transactions() { return *transactions_; }
    void disableUndoRecording(bool disable) { undoLog_.disable(disable); }
    bool isUndoRecordingDisabled() const { return undoLog_.isDisabled(); }
    UndoLog& undoLog() { return undoLog_; }
    void addReactor(OxDbDatabaseReactor* reactor) { reactors_.add(reactor); }
    void removeReactor(OxDbDatabaseReactor* reactor) { reactors_.remove(reactor); }
    ReactorList<OxDbDatabaseReactor>& reactors() { return reactors_; }
    BlockReferences& blockReferences() { return blockReferences_; }

private:
    friend const char16_t* oxdbOriginalXrefFullPathFor(const OxDbDatabase* database);
    void release(OxDbObject& object) noexcept;
    Quarn::ErrorStatus readXref(const char16_t* path, std::unique_ptr<OxDbDatabase>& drawing);

    bool isAttached_ = false;
    OxDbObjectId xrefBlockId_;
    std::vector<std::unique_ptr<OxDbDatabase>> attached_;
    CString fileName_, originalFileName_;
    DrawingHeader header_;
    ReactorList<OxDbDatabaseReactor> reactors_;
    std::unique_ptr<OxTransactionManager> transactions_;
    BlockReferences blockReferences_{*this};
    UndoLog undoLog_{*this};
    ObjectStore objects_{this};  // destroyed first
};

// The file of an attached drawing; null for others.
const char16_t* oxdbOriginalXrefFullPathFor(const OxDbDatabase* database);

// Commands and tests: `undoMark` ends a step; `undo` and `redo` answer whether there was one.
void undoMark(OxDbDatabase* database);
bool undo(OxDbDatabase* database);
bool redo(OxDbDatabase* database);

// How many objects of the drawing are open. 0 after each test.
int openObjectCount(const OxDbDatabase* database);
