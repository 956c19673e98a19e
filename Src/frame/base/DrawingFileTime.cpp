#include "frame/base/DrawingFileTime.h"

#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "machine/Files.h"

DrawingFileTime* DrawingFileTime::of(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? &data->parts.get<DrawingFileTime>() : nullptr;
}

void DrawingFileTime::note(const CString& file) {
    const auto info = fileInfo(file);
    lastWrite = info ? info->lastWrite : FILETIME();
}
