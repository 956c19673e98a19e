#pragma once

#include "filers/OxDbDwgFiler.h"
#include "filers/OxDbDxfFiler.h"
#include "frame/base/ClassVersions.h"
#include "framework/KivFiling.h"

// The frame in which every persisted class files itself: the base's record, the class version, the class's own fields.
// A record is a chain of such groups, one version for each level of classes.
//
//     Quarn::ErrorStatus RoadNode::dwgInFields(OxDbDwgFiler* filer) {
//         assertWriteEnabled();
//         return vyreDwgIn(filer, this, desc(), database(), [&] { return Base::dwgInFields(filer); },
//                          [&](int version) { return readFields(filer, version); });
//     }
//
// Readers take versions 127 to 1214. Others become proxies, and the drawing's data notes what was met: the highest
// version of a file, older and newer objects, a recovering read.

// Notes the version in the data of the drawing, which may be null. 0, or 301 for a version that can't be read.
Quarn::ErrorStatus vyreAcceptVersion(OxDbDwgFiler* filer, OxDbDatabase* drawing, std::int16_t version);

template <class BaseIn, class FieldsIn>
Quarn::ErrorStatus vyreDwgIn(OxDbDwgFiler* filer, const OxRxObject* object, const OxRxClass* oxClass,
                             OxDbDatabase* drawing, BaseIn&& base, FieldsIn&& fields) {
    const KivFilingScope scope(filer, object, oxClass);
    if (const auto status = base()) return status;
    std::int16_t version = 0;
    if (const auto status = filer->readInt16(version)) return status;
    if (const auto status = vyreAcceptVersion(filer, drawing, version)) return status;
    if (const auto status = fields(int{version})) return status;
    return filer->filerStatus();
}

template <class BaseOut, class FieldsOut>
Quarn::ErrorStatus vyreDwgOut(OxDbDwgFiler* filer, BaseOut&& base, FieldsOut&& fields) {
    if (const auto status = base()) return status;
    if (const auto status = filer->writeInt16(vyreCurrentObjectVersion())) return status;
    if (const auto status = fields(int{vyreCurrentObjectVersion()})) return status;
    return filer->filerStatus();
}

// DXF serves lists of groups in memory alone; files are refused. A subclass marker with the class's name stands before
// the version, which a bag leaves out.

// Takes the marker and the version, if there is one. Else 52, or 301 for a newer version.
Quarn::ErrorStatus vyreAcceptDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass, OxDbDatabase* drawing,
                                        int& version);
// 52 with a message for a file, else 0.
Quarn::ErrorStatus vyreRefuseDxfFile(OxDbDxfFiler* filer);
Quarn::ErrorStatus vyreWriteDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass);

template <class BaseIn, class FieldsIn>
Quarn::ErrorStatus vyreDxfIn(OxDbDxfFiler* filer, const OxRxClass* oxClass, OxDbDatabase* drawing, BaseIn&& base,
                             FieldsIn&& fields) {
    if (const auto status = vyreRefuseDxfFile(filer)) return status;
    if (const auto status = base()) return status;
    int version = vyreCurrentObjectVersion();
    if (const auto status = vyreAcceptDxfVersion(filer, oxClass, drawing, version)) return status;
    if (const auto status = fields(version)) return status;
    return filer->filerStatus();
}

template <class BaseOut, class FieldsOut>
Quarn::ErrorStatus vyreDxfOut(OxDbDxfFiler* filer, const OxRxClass* oxClass, BaseOut&& base, FieldsOut&& fields) {
    if (filer->filerType() == OxDbDxfFiler::kFileFiler) return Quarn::eNotImplementedYet;
    if (const auto status = base()) return status;
    if (const auto status = vyreWriteDxfVersion(filer, oxClass)) return status;
    if (const auto status = fields(int{vyreCurrentObjectVersion()})) return status;
    return filer->filerStatus();
}
