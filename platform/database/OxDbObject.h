#pragma once

#include "database/OpenMode.h"
#include "filers/OxDbDwgFiler.h"
#include "geometry/OxArray.h"
#include "graphics/OxGiDrawable.h"
#include "runtime/OxHeap.h"

class OxDbAuditInfo;
class OxDbChangeInformation;
class OxDbDxfFiler;
class OxDbIdMapping;
struct resbuf;

// Thrown by the access assertions alone: the object isn't open as it must be.
class OxDbAccessError : public std::exception {
public:
    explicit OxDbAccessError(Quarn::ErrorStatus status) : status(status) {}
    const char* what() const noexcept override { return "the object is not open for this"; }

    Quarn::ErrorStatus status;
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

    // A new object in no drawing: the class's creator, then `copyFrom`.
    OxRxObject* clone() const override;
    // The fields, through a copy filer; owner and extension dictionary stay behind.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    // --- open state ---
    // From any mode. Runs `subClose`, sends the notices of a modified object, and hands back what `subClose` answered.
    Quarn::ErrorStatus close();
    [[nodiscard]] Quarn::ErrorStatus upgradeOpen();
    Quarn::ErrorStatus downgradeOpen();
    [[nodiscard]] Quarn::ErrorStatus upgradeFromNotify();
    Quarn::ErrorStatus downgradeToNotify();
    void assertReadEnabled() const;
    // `autoUndo` records the whole object for undo; `recordModified` makes closing send the modified notices.
    void assertWriteEnabled(bool autoUndo = true, bool recordModified = true);

    bool isReadEnabled() const;
    bool isWriteEnabled() const;
    bool isNotifyEnabled() const;
    bool isModified() const;
    bool isUndoing() const;
    bool isErased() const;
    bool isReallyClosing() const;
    bool isNewObject() const;
    bool isTransactionResident() const;

    // --- life in the drawing ---
    // What `subErase` answers other than 0 cancels the change and is returned.
    Quarn::ErrorStatus erase(bool erasing = true);
    // 36 = done: the new object stands in this one's place, and this one belongs to the caller.
    Quarn::ErrorStatus handOverTo(OxDbObject* newObject, bool keepXData = true, bool keepExtensionDictionary = true);
    Quarn::ErrorStatus swapIdWith(OxDbObjectId other, bool swapXData = false, bool swapExtensionDictionary = false);

    // The filer for a single-field undo record; null while recording is off or the object is in no drawing.
    OxDbDwgFiler* undoFiler();
    void disableUndoRecording(bool disable);
    // Its ids still await translation after a copy.
    bool isObjectIdsInFlux() const;
    void setObjectIdsInFlux(bool inFlux);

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
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDwgFiler*, int& version) const;
    virtual Quarn::ErrorStatus getObjectSaveVersion(const OxDbDxfFiler*, int& version) const;
    virtual Quarn::ErrorStatus decomposeForSave(int /*version*/, OxDbObject*&, OxDbObjectId&, bool&);
    virtual OxGiDrawable* drawable() { return this; }
    virtual Quarn::ErrorStatus subDeepClone(OxDbObject* owner, OxDbObject*& clone, OxDbIdMapping& map, bool primary);
    virtual Quarn::ErrorStatus subWblockClone(OxRxObject* owner, OxDbObject*& clone, OxDbIdMapping& map, bool primary);

private:
    OxDbObjectId id_;
    OxDbObjectId owner_;
    OxDbObjectId extensionDictionary_;
};
