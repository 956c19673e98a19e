#include "Utils/ObjectIdFiling.h"

#include "filers/OxDbDwgFiler.h"

using Quarn::ErrorStatus;
using Ids = std::vector<OxDbObjectId>;

static ErrorStatus write(const Ids& ids, OxDbDwgFiler* filer,
                         ErrorStatus (OxDbDwgFiler::*writeId)(const OxDbObjectId&)) {
    filer->writeUInt32(static_cast<std::uint32_t>(ids.size()));
    for (const OxDbObjectId id : ids)
        if ((filer->*writeId)(id)) break;
    return filer->filerStatus();
}

static ErrorStatus read(Ids& ids, OxDbDwgFiler* filer, ErrorStatus (OxDbDwgFiler::*readId)(OxDbObjectId&)) {
    std::uint32_t count = 0;
    filer->readUInt32(count);
    ids.clear();
    for (; count && !filer->filerStatus(); --count)
        if (OxDbObjectId id; !(filer->*readId)(id)) ids.push_back(id);
    return filer->filerStatus();
}

ErrorStatus dwgOutSoftPointerIds(const Ids& ids, OxDbDwgFiler* filer) {
    return write(ids, filer, &OxDbDwgFiler::writeSoftPointerId);
}

ErrorStatus dwgInSoftPointerIds(Ids& ids, OxDbDwgFiler* filer) {
    return read(ids, filer, &OxDbDwgFiler::readSoftPointerId);
}

ErrorStatus dwgOutHardPointerIds(const Ids& ids, OxDbDwgFiler* filer) {
    return write(ids, filer, &OxDbDwgFiler::writeHardPointerId);
}

ErrorStatus dwgInHardPointerIds(Ids& ids, OxDbDwgFiler* filer) {
    return read(ids, filer, &OxDbDwgFiler::readHardPointerId);
}
