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

// What happens if the target drawing already has a record or dictionary entry with the same name. `kKeepPresent` uses
// the present object instead of a clone. `kReplacePresent` replaces the present object by the clone, which gets its id
// and handle, so that references remain valid. Inserting a drawing only replaces objects that copied objects refer to.
// Blocks that show attached drawings are never replaced. Layer "0" is only replaced if it is copied itself, not if
// copied objects are on it.
enum DuplicateRecordCloning { kKeepPresent = 1, kReplacePresent = 2 };

}  // namespace OxDb

// A drawing: its objects, with undo, transactions and listeners.
//
// The caller deletes the drawing unless a document owns it. A file is always read completely. Several drawings can
// exist at the same time, but their objects never refer to each other.
class OxDbDatabase : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbDatabase);

    // With default contents, the drawing is empty, but can be used immediately. Otherwise, `readDwgFile` must fill it.
    // `noDocument` is ignored.
    explicit OxDbDatabase(bool buildDefaultContents = true, bool noDocument = false);
    ~OxDbDatabase() override;

    // --- objects ---
    ObjectStore& objects() { return objects_; }
    const ObjectStore& objects() const { return objects_; }
    // Adds an object without setting its owner. The object remains open for write. If a listener throws, the object
    // still belongs to the caller.
    [[nodiscard]] Quarn::ErrorStatus addOxDbObject(OxDbObjectId& id, OxDbObject* object);
    // Removes an object from the drawing after a failure, and gives it back to the caller. `NewObject` does this
    // automatically.
    void removeNewObject(OxDbObject& object) noexcept;
    Quarn::ErrorStatus getOxDbObjectId(OxDbObjectId& id, bool create, const OxDbHandle& handle) const;
    // Open one of the dictionaries. The caller closes it.
    [[nodiscard]] Quarn::ErrorStatus getNamedObjectsDictionary(OxDbDictionary*& dictionary,
                                                               OxDb::OpenMode mode = OxDb::kForRead);
    [[nodiscard]] Quarn::ErrorStatus getMaterialDictionary(OxDbDictionary*& dictionary,
                                                           OxDb::OpenMode mode = OxDb::kForRead);
    // Adds a linetype from the host's list, whose file name is "quarn.lin". Fails with `eKeyNotFound` if the list
    // doesn't contain the linetype, and with `eDuplicateKey` if the drawing already has it.
    Quarn::ErrorStatus loadLineTypeFile(const char16_t* name, const char16_t* file);

    // --- variables and well-known objects: see the tables in DrawingHeader.h ---
    // Setters notify the reactors of the drawing and can be undone.
    OXDB_DECLARE_HEADER_ACCESS;
    // Returns the code of the drawing's coordinate system, or an empty string.
    const CString& getMapCoordinateSystem() const { return header_.mapCoordinateSystem; }
    Quarn::ErrorStatus setMapCoordinateSystem(const CString& code);
    // The whole header, for default contents, for reading files, and for undo. Changes aren't reported to listeners and
    // aren't recorded for undo.
    DrawingHeader& header() { return header_; }
    const DrawingHeader& header() const { return header_; }
    // Saves a copy of the header for undo if recording is on. Every setter calls this before its change.
    void recordHeaderForUndo();

    // Removes all objects from the list that are in use. An object is in use if another object refers to it by a hard
    // pointer, or by hard ownership without being its owner. `without` is treated as if it were already erased.
    void purge(OxArray<OxDbObjectId>& ids, OxDbObjectId without = {});

    // --- files --- (for the notifications, see host/DrawingLife.h)
    // Mode 3 stops at the first damaged object; mode 4 recovers all intact objects. `convertCodepage` and `password`
    // are ignored. They are only part of the host's signature.
    [[nodiscard]] Quarn::ErrorStatus readDwgFile(const char16_t* path, int mode = 3, bool convertCodepage = false,
                                                 const char16_t* password = nullptr);
    Quarn::ErrorStatus closeInput(bool) { return Quarn::eOk; }
    // Writes a new file next to the target and then renames it, so that the old file remains intact after any failure.
    [[nodiscard]] Quarn::ErrorStatus saveAs(const char16_t* path, bool automatic = false);
    // Fails with `eInvalidInput` for a new drawing, which has no name.
    Quarn::ErrorStatus getFilename(CString& name) const;
    // Returns the file that the drawing was read from, or an empty string for a new drawing.
    const CString& originalFileName() const { return originalFileName_; }
    // Sets the file name. For the host, after it has saved the drawing under a new name and before it reads a file.
    void setFileName(const CString& path, bool isOriginal = false) {
        fileName_ = path;
        if (isOriginal) originalFileName_ = path;
    }

    // --- copies --- (for the notifications, see host/DrawingCopies.cpp)
    // Clones the objects with everything that they own by hard ownership, and makes `owner` the owner of the clones.
    // References between the objects become references between the clones. After a failure, no clones remain.
    //
    // If `deferred` is set, the references in the clones still lead to the source objects. The next call with the same
    // map then translates the references of all clones.
    //
    // Fails with `eDuplicateKey` if a name is already in use, or if two sources would get the same name. Fails with
    // `eInvalidInput` if a dictionary would be copied into itself or into an object that belongs to it. If an object
    // without a name is copied to a dictionary, it gets a new name.
    Quarn::ErrorStatus deepCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                        bool deferred = false);
    // Clones the objects into the drawing of `owner`, with everything that they refer to by hard pointers.
    Quarn::ErrorStatus wblockCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                          OxDb::DuplicateRecordCloning duplicates, bool deferred = false);
    // Create a new drawing without a document, which the caller deletes. The first function copies the whole drawing.
    // The second copies only the given objects, and moves the entities so that the base point becomes the origin.
    [[nodiscard]] Quarn::ErrorStatus wblock(OxDbDatabase*& made);
    [[nodiscard]] Quarn::ErrorStatus wblock(OxDbDatabase*& made, const OxArray<OxDbObjectId>& ids,
                                            const OxGePoint3d& basePoint);
    // Copies the named objects and model space of another drawing into this one. The entities are transformed and added
    // to the current space. The other drawing is never changed, whatever `preserveSource` says.
    Quarn::ErrorStatus insert(const OxGeMatrix3d& transform, OxDbDatabase* source, bool preserveSource = true,
                              OxDb::DuplicateRecordCloning duplicates = OxDb::kKeepPresent);
    // Does the same, but the entities become a new block. Fails with `eDuplicateKey` if the name of the block is
    // already in use, or if copied objects refer to a block of this name in the source.
    Quarn::ErrorStatus insert(OxDbObjectId& block, const char16_t* name, OxDbDatabase* source,
                              bool preserveSource = true);

    // --- attached drawings ---
    // Reads a file as an attached drawing, which then belongs to this drawing, and creates the block that shows it. The
    // block stores the path of the file. Linetypes, text styles, layers and blocks of the attached drawing are also
    // listed in the tables of this drawing. There, their names begin with the name of the block, as in "block|layer".
    [[nodiscard]] Quarn::ErrorStatus attachXref(const char16_t* path, const char16_t* name, OxDbObjectId& block);
    // Loads all attached drawings that aren't loaded yet. The host does this for documents. For other drawings, the
    // caller does it if necessary. If a file can't be read, its block remains unchanged.
    void loadXrefs();
    // Erases the block and deletes the attached drawing.
    Quarn::ErrorStatus detachXref(OxDbObjectId block);
    // Copies the entities of the attached drawing into the block, and its named objects into this drawing if their
    // names aren't in use. Then deletes the attached drawing. After a failure, the drawing is still attached.
    // `asInsert` only selects the kind of copy that listeners see in the id map.
    Quarn::ErrorStatus bindXref(OxDbObjectId block, bool asInsert = false);
    // For an attached drawing: returns the block that shows it. This block is in another drawing.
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

// Returns the file of an attached drawing, or null for other drawings.
const char16_t* oxdbOriginalXrefFullPathFor(const OxDbDatabase* database);

// For commands and tests. `undoMark` ends an undo step. `undo` and `redo` return false if there is nothing to undo or
// redo.
void undoMark(OxDbDatabase* database);
bool undo(OxDbDatabase* database);
bool redo(OxDbDatabase* database);

// Returns the number of objects that are open. Tests expect 0 when they end.
int openObjectCount(const OxDbDatabase* database);
