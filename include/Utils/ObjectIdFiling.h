#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbDwgFiler;

// Write and read lists of object ids in a drawing: the count, followed by the ids as soft or hard pointers. Return the
// status of the filer. Reading skips ids that can't be read and stops at the end of the record.
Quarn::ErrorStatus dwgOutSoftPointerIds(const std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgInSoftPointerIds(std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgOutHardPointerIds(const std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgInHardPointerIds(std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
