#pragma once

#include "machine/Times.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbDwgFiler;

// Names the object of another drawing that a data reference shows.
struct VyreDataShortcutKey {
    CString shortcutFile;  // may begin with "$", the document store's folder
    CString objectType;    // the name of its runtime class
    FILETIME timeStamp;
    std::int64_t masterFileId = -1;  // -1: none
    std::int32_t version = -1;       // -1: none
    OxDbHandle handle;

    // The record of the object that has the key leaves these out.
    CString sourceDrawing;
    bool flag = false;
    bool isSynchronized = false;
    CString project;
    CString relativeDrawing;

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
};
