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
    if (!block.isNull() && (!holder || block.database() == holder)) goBehind(block);
}

OxDbObjectId KivCrossReference::objectBehindBlock() const {
    const SmartObject<OxDbBlockTableRecord> shown(block());
    OxDbObjectId found;
    if (shown && shown->xrefDatabase()) shown->xrefDatabase()->getOxDbObjectId(found, false, handle());
    return found;
}

void KivCrossReference::handles(std::vector<OxDbHandle>& list) const {
    if (attachment_) list.push_back(OxDbHandle(attachment_));
    list.push_back(handle());
}

// --- filing ---
//
// An id, the object's handle, and a word that is 0 for an object of the drawing itself. For one of an attached drawing:
//
// |                 | id        | word                       |
// | in files        | null      | the handle of its block    |
// | everywhere else | the block | the id that the block had  |

// `kind` says what the id means to its holder.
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
    // An attached drawing may hold references to objects of its own that were made without saying so.
    const bool isBehindBlock = attachment_ && (id.isNull() || id.database() != filer->database());
    if (isBehindBlock && isFile) {
        // Only the drawing that has the block knows it by this handle, and that may be an attached one.
        const bool isElsewhere = !block().isNull() && block().database() != filer->database();
        word = isElsewhere ? 0 : attachment_;
        id.setNull();
    } else if (isBehindBlock) {
        id = block();
        word = id.isNull() ? attachment_ : id.value();
        kind = 0;  // an attachment neither belongs to its references nor comes along with them
    }
    FieldWriter record(filer);
    fileId(record, kind, id);
    record.value(handle_);
    return record.value(word);
}

// Copies go by names: the block that stands for another one may show another drawing.
static bool showSameFile(OxDbObjectId a, OxDbObjectId b) {
    if (a == b) return true;
    const SmartObject<OxDbBlockTableRecord> one(a), other(b);
    return one && other && VyreFilename(one->xrefPath()).isSamePath(VyreFilename(other->xrefPath()));
}

Quarn::ErrorStatus KivCrossReference::dwgIn(OxDbDwgFiler* filer, int kind) {
    OxDbObjectId id;
    std::uint64_t handle = 0, word = 0;
    FieldReader record(filer);
    fileId(record, kind, id);
    record.value(handle);
    if (const auto status = record.value(word)) return status;

    // In a clone the id is that of the cloned target, whose handle is another one.
    *this = KivCrossReference(word ? OxDbObjectId() : id, filer->database());
    if (id_) return Quarn::eOk;
    handle_ = handle;
    const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
    if (isFile) id = dwgIdOfHandle(filer->database(), word);
    if (!id.isNull() && (isFile || showSameFile(id, OxDbObjectId(word))))
        goBehind(id);  // attached drawings are loaded after the one that holds them
    else if (filer->filerType() != OxDbDwgFiler::kIdXlateFiler)
        attachment_ = word;
    return Quarn::eOk;
}
