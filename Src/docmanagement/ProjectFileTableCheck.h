#pragma once

#include "docmanagement/VyreStovraManager.h"

// A project's list of files, held against a drawing and the server.
//
// Records of the drawing's own objects take the status and the object's name; those whose object is gone belong to no
// drawing any more. All others name the drawing that holds their object now. Then the caller's records come in.
void checkProjectFiles(std::vector<VyreProjectFileProperties>& files, VyreStovraManager& manager, OxDbDatabase* drawing,
                       std::int64_t drawingFileId, std::int32_t status,
                       const std::vector<VyreProjectFileProperties>& records);
