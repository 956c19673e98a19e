#include "framework/KivReferences.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "filers/OxDbDwgFiler.h"

// The record in `holder` that shows the other drawing; null when that isn't attached.
static OxDbObjectId attachmentOf(OxDbDatabase* other, OxDbDatabase* holder) {
    const SmartObject<OxDbSymbolTable> blocks(holder->blockTableId());
    if (blocks)
        for (const auto& entry : blocks->records())
            if (const SmartObject<OxDbBlockTableRecord> block(entry.id); block && block->xrefDatabase() == other)
                return entry.id;
    return {};
}

OxDbObjectId KivCrossReference::objectBehindBlock() const {
    const SmartObject<OxDbBlockTableRecord> block(OxDbObjectId(id_ & ~behindBlock));
    OxDbObjectId found;
    if (block && block->xrefDatabase()) block->xrefDatabase()->getOxDbObjectId(found, false, handle());
    return found;
}

KivCrossReference::KivCrossReference(OxDbObjectId id) : id_(id.value()), handle_(id.handle().value()) {}

KivCrossReference::KivCrossReference(OxDbObjectId id, OxDbDatabase* holder) : KivCrossReference(id) {
    OxDbDatabase* const other = id.database();
    if (holder && other && other != holder) attachment_ = attachmentOf(other, holder).handle().value();
}

void KivCrossReference::handles(std::vector<OxDbHandle>& list) const {
    if (attachment_) list.push_back(OxDbHandle(attachment_));
    list.push_back(handle());
}

Quarn::ErrorStatus KivCrossReference::dwgOut(OxDbDwgFiler* filer, int kind) const {
    const OxDbObjectId own = attachment_ ? OxDbObjectId() : objectId();
    switch (kind) {
        case 1:
            filer->writeHardPointerId(own);
            break;
        case 2:
            filer->writeSoftOwnershipId(own);
            break;
        case 3:
            filer->writeHardOwnershipId(own);
            break;
        default:
            filer->writeSoftPointerId(own);
    }
    filer->writeUInt64(handle_);
    return filer->writeUInt64(attachment_);
}

Quarn::ErrorStatus KivCrossReference::dwgIn(OxDbDwgFiler* filer, int kind) {
    OxDbObjectId own;
    switch (kind) {
        case 1:
            filer->readHardPointerId(own);
            break;
        case 2:
            filer->readSoftOwnershipId(own);
            break;
        case 3:
            filer->readHardOwnershipId(own);
            break;
        default:
            filer->readSoftPointerId(own);
    }
    std::uint64_t handle = 0, attachment = 0;
    filer->readUInt64(handle);
    filer->readUInt64(attachment);
    // In a clone the filer's id is that of the cloned target, whose handle is another one.
    if (!own.isNull())
        *this = KivCrossReference(own);
    else {
        // Attached drawings are loaded after the one that holds them.
        OxDbObjectId block;
        if (attachment && filer->database()) filer->database()->getOxDbObjectId(block, false, OxDbHandle(attachment));
        id_ = block.isNull() ? 0 : block.value() | behindBlock;
        handle_ = handle;
        attachment_ = attachment;
    }
    return filer->filerStatus();
}
