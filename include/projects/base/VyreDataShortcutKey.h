#pragma once

#include "machine/Times.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbDwgFiler;

// Identifies a published object for other modules.
struct VyreShortcutIdentity {
    CString shortcutFile;  // the local path
    OxDbHandle handle;
};

// Identifies the object of another drawing that a data reference shows.
//
// Keys are sorted by type, and then by the shortcut's local path. Two keys are equal if both are the same. Collections
// of shortcuts use another order (VyreDataShortcuts.h).
struct VyreDataShortcutKey {
    CString shortcutFile;  // may begin with "$" for the working folder
    CString objectType;    // the name of its runtime class
    FILETIME timeStamp;
    std::int64_t masterFileId = -1;  // -1 if there is none
    std::int32_t version = -1;       // -1 if there is none
    OxDbHandle handle;

    // The following members aren't part of the key's record in files.
    CString sourceDrawing;
    bool flag = false;
    bool isSynchronized = false;
    CString project;
    CString relativeDrawing;

    // Returns the local path of the shortcut's file.
    CString getShortcutFilePath() const;
    // Replaces the path of the shortcut's file by a document path, if the document server knows the file.
    void convertToStovraPath();
    // Returns the path of the source drawing, which may be in one of the user's search folders.
    CString getSourceFileName() const;

    // Compares the paths exactly, without replacing "$".
    bool matchesIdentity(const VyreShortcutIdentity& identity) const;
    bool isSameSource(const VyreDataShortcutKey& other) const;
    std::uint64_t getMemorySize() const;

    friend bool operator<(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b);
    friend bool operator==(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b);

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
};

// A reference to an object that was never published has no shortcut file. Its path consists of the drawing and the
// object's name: "C:\a.dwg:Road".
struct VyreShortcutPathParts {
    CString drawing;  // empty if the path is that of a shortcut file
    CString name;     // name of the object, or of the shortcut file without ".xml"
};
VyreShortcutPathParts splitShortcutPath(const CString& path);
