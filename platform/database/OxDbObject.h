#pragma once

#include <memory>

#include "database/OpenMode.h"
#include "filers/OxDbDwgFiler.h"
#include "geometry/OxArray.h"
#include "graphics/OxGiDrawable.h"
#include "runtime/OxHeap.h"
#include "runtime/resbuf.h"

class ObjectAccess;
class OxDbAuditInfo;
class OxDbChangeInformation;
class OxDbDxfFiler;
class OxDbEntity;
class OxDbIdMapping;
class UndoLog;
struct OpenRecord;

// Thrown only by `assertReadEnabled` and `assertWriteEnabled`, if the object isn't open in the required mode.
class OxDbAccessError : public std::exception {
public:
    explicit OxDbAccessError(Quarn::ErrorStatus status) : status(status) {}
    const char* what() const noexcept override { return "the object is not open for this"; }

    Quarn::ErrorStatus status;
};

// How an object is open, and what has happened to it since it was opened.
//
// An object can be open several times; each `close` ends the newest opening. Forced write access sets `writer` even if
// the object is also open for read.
struct ObjectOpening {
    std::uint32_t readers = 0;
    std::uint32_t order = 0;      // a bit for each opening, the newest one lowest: 1 for notify, 0 for read or write
    std::uint16_t notifiers = 0;  // number of openings for notify
    bool writer = false;
    bool beingRead = false;  // its fields are being read from a file or a copy
    bool notifying = false;  // listeners are being notified of its changes
    bool undoing = false;    // an undo record is being applied to it
    bool closing = false;    // `subClose` is running
    bool reallyClosing = false;
    bool inTransaction = false;

    bool isNew = false;
    bool modified = false;
    bool graphicsModified = false;
    std::uint32_t heldAt = 0;        // index in the transaction manager's list
    std::uint32_t savedInPiece = 0;  // the piece of the undo log that contains a copy of the whole object

    int openers() const { return readers + notifiers + writer; }
    bool isOpen() const { return openers() || beingRead || notifying || undoing; }
    void open(OxDb::OpenMode mode) {
        if (mode == OxDb::kForRead) ++readers;
        if (mode == OxDb::kForWrite) writer = true;
        if (mode == OxDb::kForNotify) ++notifiers;
        order = order << 1 | (mode == OxDb::kForNotify);
    }
    void endNewestOpening() {
        const bool forNotify = order & 1;
        order >>= 1;
        if (notifiers && (forNotify || !(readers || writer)))
            --notifiers;
        else if (readers && (!writer || notifying))
            --readers;
        else
            writer = false;
    }
};

struct ObjectState : ObjectOpening {
    bool erased = false;
    bool undoOff = false;
    bool idsInFlux = false;
};

// An object that can be stored in a drawing.
//
// A new object is in no drawing until it is added to one, which then owns it. An object in a drawing is found by its
// id, and opened for read, write or notify. Functions that change an object call `assertWriteEnabled` first, which also
// records the object for undo.
class OxDbObject : public OxGiDrawable {
    OX_HEAP_OPERATORS(oxHeapAlloc, oxHeapFree)
    OXRX_DECLARE_MEMBERS(OxDbObject);

    OxDbObject();
    ~OxDbObject() override;

    // --- identity ---
    OxDbObjectId objectId() const { return id_; }
    OxDbHandle handle() const { return id_.handle(); }
    OxDbObjectId ownerId() const { return owner_; }
    OxDbDatabase* database() const { return id_.database(); }
    bool isPersistent() const override { return true; }
    OxDbObjectId id() const override { return id_; }

    // Copies all fields of another object, except its owner and its extension dictionary. `clone` uses this to create a
    // copy that is in no drawing.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    // --- open state ---
    // Ends the newest opening, whatever its mode. Calls `subClose` and returns its status. If the object was modified,
    // also notifies listeners.
    Quarn::ErrorStatus close();
    [[nodiscard]] Quarn::ErrorStatus upgradeOpen();
    Quarn::ErrorStatus downgradeOpen();
    [[nodiscard]] Quarn::ErrorStatus upgradeFromNotify();
    Quarn::ErrorStatus downgradeToNotify();
    void assertReadEnabled() const {
        if (!state_.readers && !isReadEnabled()) refuseReading();
    }
    // Throws `OxDbAccessError` if the object isn't open for write. `autoUndo` records the whole object for undo.
    // `recordModified` makes `close` notify listeners that the object was modified.
    void assertWriteEnabled(bool autoUndo = true, bool recordModified = true);

    bool isReadEnabled() const;
    bool isWriteEnabled() const;
    bool isModified() const { return state_.modified; }
    bool isUndoing() const { return state_.undoing; }
    bool isErased() const { return state_.erased; }
    // For `subClose`: returns false if the object remains open afterwards.
    bool isReallyClosing() const { return state_.reallyClosing; }
    // Returns whether the object was added to the drawing while it has been open.
    bool isNewObject() const { return state_.isNew; }
    bool isTransactionResident() const { return state_.inTransaction; }

    // --- life in the drawing ---
    // Erases the object, or restores it if `erasing` is false. If `subErase` returns a failure, nothing changes and
    // this function returns the same status. Fails with `eDuplicateKey` if another object has taken the name of an
    // object that is to be restored.
    Quarn::ErrorStatus erase(bool erasing = true);
    // Replaces this object in the drawing by a new one, which gets the same id. On success, returns
    // `eObjectToBeDeleted`, and this object belongs to the caller.
    Quarn::ErrorStatus handOverTo(OxDbObject* newObject, bool keepXData = true, bool keepExtensionDictionary = true);
    // Swaps the ids of two objects, and so their places in the drawing. Fails with `eInvalidInput` for blocks, because
    // their entities refer to the block's id, and if one of the objects owns the other directly or indirectly.
    Quarn::ErrorStatus swapIdWith(OxDbObjectId other, bool swapXData = false, bool swapExtensionDictionary = false);

    // Returns the filer that records single fields for undo. Returns null if recording is off or the object is in no
    // drawing.
    OxDbDwgFiler* undoFiler();
    void disableUndoRecording(bool disable) { state_.undoOff = disable; }
    // Returns whether this is a clone whose ids haven't been translated yet. They still refer to objects of the source.
    bool isObjectIdsInFlux() const { return state_.idsInFlux; }
    void setObjectIdsInFlux(bool inFlux) { state_.idsInFlux = inFlux; }

    OxDbObjectId extensionDictionary() const { return extensionDictionary_; }
    Quarn::ErrorStatus createExtensionDictionary();
    Quarn::ErrorStatus setBinaryData(const char16_t* name, const void* bytes, std::size_t length);
    // Returns a copy, which the caller frees with `oxHeapFree`. If the entry exists but is empty, `bytes` is null and
    // the status is `eOk`.
    Quarn::ErrorStatus getBinaryData(const char16_t* name, void*& bytes, std::size_t& length) const;

    // --- functions that classes override, in the host's order ---
    virtual Quarn::ErrorStatus setOwnerId(OxDbObjectId owner);
    virtual Quarn::ErrorStatus subOpen(OxDb::OpenMode) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subCancel() { return Quarn::eOk; }
    // Called by every `close`, even if the object was open for read. The object is still open in the same mode, and may
    // change itself or open other objects.
    virtual Quarn::ErrorStatus subClose() { return Quarn::eOk; }
    // May erase or restore other objects. During undo and redo, such calls do nothing, because the other objects have
    // undo records of their own. But an object that was created while recording was off has no such record. Undo erases
    // it only if this object owns it. Don't change other objects while `isObjectIdsInFlux` returns true: if a copy
    // fails, its clones are erased while their ids still refer to objects of the source.
    virtual Quarn::ErrorStatus subErase(bool /*erasing*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subHandOverTo(OxDbObject* /*newObject*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subSwapIdWith(OxDbObjectId /*other*/, bool, bool) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus swapReferences(OxDbIdMapping&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo*) { return Quarn::eOk; }
    // Returns `eOk` after a success, and `eMakeMeProxy` to keep the record as a proxy. Any other status means that the
    // record is damaged.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    virtual Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer);
    virtual Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const;
    virtual int mergeStyle() const { return 1; }
    // Returns the extended data of an application, or of all applications if `application` is null. The caller frees
    // the chain. Returns null if there is no data.
    virtual resbuf* xData(const char16_t* application = nullptr) const;
    // Replaces the data of every application that the chain contains.
    virtual Quarn::ErrorStatus setXData(const resbuf* groups);
    virtual Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler*, OxRxClass*) { return Quarn::eOk; }
    // Notifications about other objects. The associative framework calls them for objects that this one depends on.
    virtual void cancelled(const OxDbObject*) {}
    virtual void copied(const OxDbObject*, const OxDbObject* /*newObject*/) {}
    virtual void erased(const OxDbObject*, bool /*erasing*/) {}
    virtual void goodbye(const OxDbObject*) {}
    virtual void openedForModify(const OxDbObject*) {}
    virtual void modified(const OxDbObject*) {}
    virtual void subObjModified(const OxDbObject*, const OxDbObject* /*part*/) {}
    virtual void modifyUndone(const OxDbObject*) {}
    virtual void modifiedXData(const OxDbObject*) {}
    virtual void unappended(const OxDbObject*) {}
    virtual void reappended(const OxDbObject*) {}
    virtual void objectClosed(OxDbObjectId) {}
    virtual void modifiedGraphics(const OxDbObject*) {}
    // Drawings are always written in the current version, so these functions leave their arguments unchanged.
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDwgFiler*, int&) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDxfFiler*, int&) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus decomposeForSave(int, OxDbObject*&, OxDbObjectId&, bool&) { return Quarn::eOk; }
    virtual OxGiDrawable* drawable() { return this; }
    // Creates a clone of this object for a copy operation. The clone is open for write, and its fields are the same as
    // here. The operation then also clones objects that the fields refer to. To leave the object out, return
    // `eNotApplicable` and a null clone. If `isPrimary` is set, `owner` becomes the owner of the clone; otherwise, its
    // owner is found when ids are translated.
    virtual Quarn::ErrorStatus subDeepClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map, bool isPrimary);
    virtual Quarn::ErrorStatus subWblockClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                              bool isPrimary);
    // Returns null if the object isn't an entity. This is much faster than a cast, because it is needed very often.
    virtual OxDbEntity* asEntity() { return nullptr; }
    const OxDbEntity* asEntity() const { return const_cast<OxDbObject*>(this)->asEntity(); }
    // Called during undo, redo and aborts for an object that this one owns, if another object may have taken its name
    // (LostEntries.h). An owner that finds its objects by name overrides this function to add the missing entry again.
    //
    // If `hasReturned` is true, the owned object is just being restored, and gets its name back in any case. If it is
    // false, this is a check at the end of the replay. The function then returns false if the name belongs to another
    // object, and `owned` is erased.
    virtual bool restoreEntryOf(OxDbObject& /*owned*/, bool /*hasReturned*/) { return true; }

protected:
    // Whether the graphics may have changed. Set by `assertWriteEnabled` with `recordModified`, and cleared when the
    // object has been closed.
    bool graphicsModified() const { return state_.graphicsModified; }
    void setGraphicsModified(bool modified) { state_.graphicsModified = modified; }

private:
    friend class ObjectAccess;
    class Closing;

    [[noreturn]] static void refuseReading();
    void beginChange(bool recordModified);
    Quarn::ErrorStatus runSubClose();
    void sendModified();
    void sendErased();
    void cancel();

    // Returns null if changes aren't recorded.
    UndoLog* undoRecording() const;
    void recordUndo(bool whole);
    void endUndoFiler();
    // Replaces a member of this class, and records the former value for undo.
    template <class T>
    void change(T& (*member)(OxDbObject&), T value);

    ObjectState state_;  // first member, because opening and closing then access only the start of the object
    OxDbObjectId id_;
    OxDbObjectId owner_;
    OxDbObjectId extensionDictionary_;
    std::unique_ptr<resbuf, ResbufFree> xData_;
    std::unique_ptr<OpenRecord> opened_;  // data of the current opening; usually null
};
