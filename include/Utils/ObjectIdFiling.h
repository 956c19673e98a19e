#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbDwgFiler;

// Lists of object ids in a drawing: their number and the ids, filed as pointers of the one kind or the other. They
// answer the filer's status. Reading passes over an id that can't be read and stops where the record ends.
Quarn::ErrorStatus dwgOutSoftPointerIds(const std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgInSoftPointerIds(std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgOutHardPointerIds(const std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
Quarn::ErrorStatus dwgInHardPointerIds(std::vector<OxDbObjectId>& ids, OxDbDwgFiler* filer);
