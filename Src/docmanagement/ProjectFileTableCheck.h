#pragma once

#include "docmanagement/VyreStovraManager.h"

// Updates a project's list of files from a drawing and from the server.
//
// Each record belongs to an object in some drawing. If the object is in `drawing`, its record gets `status` and the
// object's current name. If it is in another drawing, its record gets the current path of that drawing. If the object
// or its drawing no longer exists, the record's `masterFileId` is set to -1. At the end, `records` are added to the
// list and replace the records of the same objects.
void checkProjectFiles(std::vector<VyreProjectFileProperties>& files, VyreStovraManager& manager, OxDbDatabase* drawing,
                       std::int64_t drawingFileId, std::int32_t status,
                       const std::vector<VyreProjectFileProperties>& records);
