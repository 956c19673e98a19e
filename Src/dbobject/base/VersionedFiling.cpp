/*
 * Decides which object versions are read, and marks the drawing when it has older or newer
 * objects. Versions outside the supported range become proxies, which keep their data without
 * interpreting it. DXF files are refused, while other DXF filers carry the version as an item
 * after the class name.
 */
#include "dbobject/base/VersionedFiling.h"

#include "frame/base/VyreDatabaseDataVyreBase.h"

Quarn::ErrorStatus vyreAcceptVersion(OxDbDwgFiler* filer, OxDbDatabase* drawing, std::int16_t version) {
    using Data = VyreDatabaseDataVyreBase;
    // Record the version for the drawing even if the object can't be read.
    if (filer->filerType() == OxDbDwgFiler::kFileFiler) Data::setHighestObjectVersion(drawing, version);
    if (version < vyreOldestObjectVersion()) return Quarn::eMakeMeProxy;
    if (version > vyreCurrentObjectVersion()) {
        Data::setHasNewerObjects(drawing);
        return Quarn::eMakeMeProxy;
    }
    // An older version that is still supported is read, and the drawing is marked.
    if (version < vyreCurrentObjectVersion()) Data::setHasOlderObjects(drawing);
    if (OxDbAuditInfo* audit = filer->getAuditInfo()) Data::setAuditedRead(audit, drawing);
    return Quarn::eOk;
}

Quarn::ErrorStatus vyreRefuseDxfFile(OxDbDxfFiler* filer) {
    if (filer->filerType() != OxDbDxfFiler::kFileFiler) return Quarn::eOk;
    filer->setError(Quarn::eBadDxfSequence, kivDxfRefusal());
    return Quarn::eBadDxfSequence;
}

Quarn::ErrorStatus vyreAcceptDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass, OxDbDatabase* drawing,
                                        int& version) {
    if (!filer->atSubclassData(oxClass->name())) return Quarn::eBadDxfSequence;
    resbuf item;
    if (const auto status = filer->readItem(item)) return status;
    // The version is optional. Without it, the item is pushed back for the next reader and version
    // keeps the caller's value.
    if (item.restype != 170) {
        filer->pushBackItem();
        return Quarn::eOk;
    }
    version = item.resval.rint;
    if (version <= vyreCurrentObjectVersion()) return Quarn::eOk;
    VyreDatabaseDataVyreBase::setHasNewerObjects(drawing);
    return Quarn::eMakeMeProxy;
}

Quarn::ErrorStatus vyreWriteDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass) {
    filer->writeItem(100, oxClass->name());
    // Bag filers get no version, which vyreAcceptDxfVersion allows for.
    if (filer->filerType() != OxDbDxfFiler::kBagFiler) filer->writeItem(170, vyreCurrentObjectVersion());
    return filer->filerStatus();
}
