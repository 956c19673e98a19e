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

// Thrown by the access assertions alone: the object isn't open as it must be.
class OxDbAccessError : public std::exception {
public:
    explicit OxDbAccessError(Quarn::ErrorStatus status) : status(status) {}
    const char* what() const noexcept override { return "the object is not open for this"; }

    Quarn::ErrorStatus status;
};

// Who holds an object, and what has happened to it since it was opened.
//
// Several openers may hold it at once; each `close` ends the newest. Forced write access sets `writer` above readers.
struct ObjectOpening {
    std::uint32_t readers = 0;
    std::uint32_t order = 0;      // a bit for each opening, the newest lowest; 1: for notify
    std::uint16_t notifiers = 0;  // open for notify
    bool writer = false;
    bool beingRead = false;  // from a file, or by a copy
    bool notifying = false;  // its change notices are going out
    bool undoing = false;    // an undo record of it is being applied
    bool closing = false;    // `subClose` runs
    bool reallyClosing = false;
    bool inTransaction = false;

    bool isNew = false;
    bool modified = false;
    bool graphicsModified = false;
    std::uint32_t heldAt = 0;        // its place among what the transaction holds
    std::uint32_t savedInPiece = 0;  // the piece of the undo log that holds the object whole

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

// An object that a drawing keeps.
//
// It lives in no drawing until it is added to one, which then owns it. In a drawing it is reached by its id and opened
// for read, write or notify. Operations that change it assert write access first, which also records it for undo.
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

    // The fields, through a copy filer; owner and extension dictionary stay behind. `clone` makes a new object in no
    // drawing so.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    // --- open state ---
    // From any mode. Runs `subClose`, sends the notices of a modified object, and hands back what `subClose` answered.
    Quarn::ErrorStatus close();
    [[nodiscard]] Quarn::ErrorStatus upgradeOpen();
    Quarn::ErrorStatus downgradeOpen();
    [[nodiscard]] Quarn::ErrorStatus upgradeFromNotify();
    Quarn::ErrorStatus downgradeToNotify();
    void assertReadEnabled() const {
        if (!state_.readers && !isReadEnabled()) refuseReading();
    }
    // `autoUndo` records the whole object for undo; `recordModified` makes closing send the modified notices.
    void assertWriteEnabled(bool autoUndo = true, bool recordModified = true);

    bool isReadEnabled() const;
    bool isWriteEnabled() const;
    bool isModified() const { return state_.modified; }
    bool isUndoing() const { return state_.undoing; }
    bool isErased() const { return state_.erased; }
    // Asked by `subClose`: false when the object stays open afterwards.
    bool isReallyClosing() const { return state_.reallyClosing; }
    // Added during the present opening.
    bool isNewObject() const { return state_.isNew; }
    bool isTransactionResident() const { return state_.inTransaction; }

    // --- life in the drawing ---
    // What `subErase` answers other than 0 cancels the change and is returned. `eDuplicateKey`: another object has
    // taken the name of the one that is to come back.
    Quarn::ErrorStatus erase(bool erasing = true);
    // 36 = done: the new object stands in this one's place, and this one belongs to the caller.
    Quarn::ErrorStatus handOverTo(OxDbObject* newObject, bool keepXData = true, bool keepExtensionDictionary = true);
    // `eInvalidInput` for blocks, whose entities belong to a place, and where one object lies below the other.
    Quarn::ErrorStatus swapIdWith(OxDbObjectId other, bool swapXData = false, bool swapExtensionDictionary = false);

    // The filer for a single-field undo record; null while recording is off or the object is in no drawing.
    OxDbDwgFiler* undoFiler();
    void disableUndoRecording(bool disable) { state_.undoOff = disable; }
    // Its ids still await translation after a copy.
    bool isObjectIdsInFlux() const { return state_.idsInFlux; }
    void setObjectIdsInFlux(bool inFlux) { state_.idsInFlux = inFlux; }

    OxDbObjectId extensionDictionary() const { return extensionDictionary_; }
    Quarn::ErrorStatus createExtensionDictionary();
    Quarn::ErrorStatus setBinaryData(const char16_t* name, const void* bytes, std::size_t length);
    // A copy that the caller frees with `oxHeapFree`; null bytes with status 0 mean an empty entry.
    Quarn::ErrorStatus getBinaryData(const char16_t* name, void*& bytes, std::size_t& length) const;

    // --- what classes override, in the host's order ---
    virtual Quarn::ErrorStatus setOwnerId(OxDbObjectId owner);
    virtual Quarn::ErrorStatus subOpen(OxDb::OpenMode) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subCancel() { return Quarn::eOk; }
    // On every close, also from read. The object is still open as it was and may change itself or open others.
    virtual Quarn::ErrorStatus subClose() { return Quarn::eOk; }
    // It may erase others or bring them back. During undo and redo that does nothing: the others have records of their
    // own. What was made while undo was off has none, and stays unless the object owns it. Leave others alone while
    // `isObjectIdsInFlux`: a clone whose copying came to nothing still names what its source does.
    virtual Quarn::ErrorStatus subErase(bool /*erasing*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subHandOverTo(OxDbObject* /*newObject*/) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subSwapIdWith(OxDbObjectId /*other*/, bool, bool) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus swapReferences(OxDbIdMapping&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo*) { return Quarn::eOk; }
    // 0 = read; 301 = keep the record as a proxy; anything else = damaged.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    virtual Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer);
    virtual Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const;
    virtual int mergeStyle() const { return 1; }
    // The groups of one application or, for null, all: a chain that the caller frees, or null.
    virtual resbuf* xData(const char16_t* application = nullptr) const;
    // Replaces the groups of each application named in the chain.
    virtual Quarn::ErrorStatus setXData(const resbuf* groups);
    virtual Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler*, OxRxClass*) { return Quarn::eOk; }
    // Notices of objects that this one listens to; the associative framework calls them.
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
    // Drawings are only written in the present version, so these keep what they are given.
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDwgFiler*, int&) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDxfFiler*, int&) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus decomposeForSave(int, OxDbObject*&, OxDbObjectId&, bool&) { return Quarn::eOk; }
    virtual OxGiDrawable* drawable() { return this; }
    // A clone of this object for a copy operation, open for write, with its fields as they are here; null when the
    // object is left out, which 2 asks for. The operation goes on with what the fields refer to. `isPrimary`: the clone
    // goes to `owner`; else its owner is found when ids are translated.
    virtual Quarn::ErrorStatus subDeepClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map, bool isPrimary);
    virtual Quarn::ErrorStatus subWblockClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                              bool isPrimary);
    // Null for what isn't drawn. Asked all the time, and much faster than a cast.
    virtual OxDbEntity* asEntity() { return nullptr; }
    const OxDbEntity* asEntity() const { return const_cast<OxDbObject*>(this)->asEntity(); }
    // An undo, redo or abort brings back an object that this one owns, or has given the entry of a living one to
    // another and is nearly done. Owners with entries see to it that each living object has one: what returns takes its
    // place again. False: another one has it by now, so the object is to be erased.
    virtual bool settle(OxDbObject& /*owned*/, bool /*hasReturned*/) { return true; }

protected:
    // The entity's graphics mark: set with `recordModified`, cleared at the end of closing.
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

    // Null while nothing is recorded.
    UndoLog* undoRecording() const;
    void recordUndo(bool whole);
    void endUndoFiler();
    // Replaces a member that the base keeps.
    template <class T>
    void change(T& (*member)(OxDbObject&), T value);

    ObjectState state_;  // first, next to the virtual table: opening and closing touch nothing else
    OxDbObjectId id_;
    OxDbObjectId owner_;
    OxDbObjectId extensionDictionary_;
    std::unique_ptr<resbuf, ResbufFree> xData_;
    std::unique_ptr<OpenRecord> opened_;  // what belongs to the present opening; mostly none
};
