#include "framework/KivReferences.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgRecord.h"
#include "filers/FieldFiler.h"
#include "machine/VyreFilename.h"

KivCrossReference::KivCrossReference(OxDbObjectId id, const OxDbDatabase* holder)
    : id_(id.value()), handle_(id.handle().value()) {
    const OxDbDatabase* const drawing = id.database();
    if (!drawing || drawing == holder) return;
    const OxDbObjectId block = drawing->xrefBlockId();
    if (!block.isNull() && (!holder || block.database() == holder)) setAttachmentBlock(block);
}

OxDbObjectId KivCrossReference::objectInAttachedDrawing() const {
    const SmartObject<OxDbBlockTableRecord> shown(block());
    OxDbObjectId found;
    if (shown && shown->xrefDatabase())
        shown->xrefDatabase()->getOxDbObjectId(found, false, handle());
    else if (shown)
        found = shown->boundObject(handle());
    return found;
}

void KivCrossReference::handles(std::vector<OxDbHandle>& list) const {
    if (attachment_) list.push_back(OxDbHandle(attachment_));
    list.push_back(handle());
}

// --- filing ---
//
// The record has the object's id, its handle, and a third word. For an object of the drawing itself, this word is 0.
// For an object of an attached drawing, id and word depend on the filer:
//
// |                 | id        | word                              |
// | in files        | null      | handle of the attachment's block  |
// | everywhere else | the block | id that the block had when filed  |
//
// While the ids in a clone are changed, the record starts with a further id: that of the object in the attached
// drawing. If this object has been cloned too, for example because the drawing is being bound, the id is replaced by
// that of the object's clone, and the reference then leads to the clone.

// Files the id as the type of pointer that `kind` stands for: see `KivCrossReference::dwgOut`.
template <class Fields>
static void fileId(Fields& record, int kind, OxDbObjectId& id) {
    const auto fileAs = [&]<class Id>(Id meant) {
        record.value(meant);
        id = meant;
    };
    switch (kind) {
        case 1:
            return fileAs(OxDbHardPointerId(id));
        case 2:
            return fileAs(OxDbSoftOwnershipId(id));
        case 3:
            return fileAs(OxDbHardOwnershipId(id));
        default:
            return fileAs(OxDbSoftPointerId(id));
    }
}

Quarn::ErrorStatus KivCrossReference::dwgOut(OxDbDwgFiler* filer, int kind) const {
    const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
    OxDbObjectId id = objectId();
    std::uint64_t word = 0;
    // Without `holder`, the constructor assumes that the object is in an attached drawing. If the reference is stored
    // in the object's own drawing after all, file it as a reference within that drawing. Do the same if the attached
    // drawing was bound. But undo records keep the block, because undo may attach the drawing again.
    const bool isForUndo = filer->filerType() == OxDbDwgFiler::kUndoFiler;
    const bool isBehindBlock = attachment_ && (isForUndo || id.isNull() || id.database() != filer->database());
    if (isBehindBlock && isFile) {
        // The handle of the block is only valid in the drawing that contains the block. If the reference is stored in
        // another drawing, it can't be restored from a file.
        const bool isElsewhere = !block().isNull() && block().database() != filer->database();
        word = isElsewhere ? 0 : attachment_;
        id.setNull();
    } else if (isBehindBlock) {
        id = block();
        word = id.isNull() ? attachment_ : id.value();
        kind = 0;  // a soft pointer neither owns the block nor copies it along
    }
    FieldWriter record(filer);
    if (filer->filerType() == OxDbDwgFiler::kIdXlateFiler)
        record.value(OxDbSoftPointerId(isBehindBlock ? objectId() : OxDbObjectId()));
    fileId(record, kind, id);
    record.value(handle_);
    return record.value(word);
}

// Returns whether two blocks show the same drawing file. When objects are copied into a drawing that already has a
// block of the same name, that block is used, but it may show another file.
static bool showSameFile(OxDbObjectId a, OxDbObjectId b) {
    if (a == b) return true;
    const SmartObject<OxDbBlockTableRecord> one(a), other(b);
    return one && other && VyreFilename(one->xrefPath()).isSamePath(VyreFilename(other->xrefPath()));
}

Quarn::ErrorStatus KivCrossReference::dwgIn(OxDbDwgFiler* filer, int kind) {
    OxDbObjectId id;
    OxDbSoftPointerId clone;
    std::uint64_t handle = 0, word = 0;
    FieldReader record(filer);
    if (filer->filerType() == OxDbDwgFiler::kIdXlateFiler) record.value(clone);
    fileId(record, kind, id);
    record.value(handle);
    if (const auto status = record.value(word)) return status;

    // In a clone, `id` is the cloned target. Its handle differs from the one in the record, so use the id alone.
    *this = KivCrossReference(word ? clone : id, filer->database());
    if (id_) return Quarn::eOk;
    handle_ = handle;
    const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
    if (isFile) id = dwgIdOfHandle(filer->database(), word);
    if (!id.isNull() && (isFile || showSameFile(id, OxDbObjectId(word))))
        setAttachmentBlock(id);  // attached drawings are loaded later, so the object can't be looked up yet
    else if (filer->filerType() != OxDbDwgFiler::kIdXlateFiler)
        attachment_ = word;
    return Quarn::eOk;
}
