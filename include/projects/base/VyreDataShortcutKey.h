#pragma once

#include "machine/Times.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbDwgFiler;

// What other modules tell a published object by.
struct VyreShortcutIdentity {
    CString shortcutFile;  // its local path
    OxDbHandle handle;
};

// Names the object of another drawing that a data reference shows.
//
// Keys are ordered by type, then by the shortcut's local path; two that differ in neither are equal. A collection of
// shortcuts has an order of its own (VyreDataShortcuts.h).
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

    // The shortcut's file on this machine.
    CString getShortcutFilePath() const;
    // Writes that file as a document path. Only for what the document server knows.
    void convertToStovraPath();
    // The source drawing, where the user's settings find it.
    CString getSourceFileName() const;

    // Exact: "$" stays.
    bool matchesIdentity(const VyreShortcutIdentity& identity) const;
    bool isSameSource(const VyreDataShortcutKey& other) const;
    std::uint64_t getMemorySize() const;

    friend bool operator<(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b);
    friend bool operator==(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b);

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
};

// A reference that was never published has a drawing and a name in place of a shortcut: "C:\a.dwg:Road".
struct VyreShortcutPathParts {
    CString drawing;  // empty for the path of a shortcut's file
    CString name;     // of the object; of a file without ".xml"
};
VyreShortcutPathParts splitShortcutPath(const CString& path);
