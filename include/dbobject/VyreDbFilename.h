#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDatabase;
class OxDbDwgFiler;

// The name of an external file that an object in a drawing refers to. The file is still found after the drawing or the
// product's folders have been moved, even to another computer.
//
// The name is stored in two forms: as a full path and as a portable path. The portable path begins with "<DATADIR>\" if
// the file is in the framework's data folder, and with "<VYRECONTENT_DIR>\" if it belongs to the product's content.
// Otherwise, it is relative to the folder in which the drawing is saved.
//
// When the drawing is read, the portable path is used first, and the full path if the portable path leads to no file.
// While both lead to no file, a file with the same name near the drawing is used instead.
class VyreDbFilename {
public:
    VyreDbFilename() = default;
    explicit VyreDbFilename(const CString& path) : path_(path) {}
    VyreDbFilename(const CString& path, const CString& baseFolder)
        : path_(path), baseFolder_(baseFolder), isRelativeToDrawing_(false) {}
    VyreDbFilename(const CString& path, const OxDbDatabase* drawing) { setPath(path, drawing); }
    VyreDbFilename(const CString& path, const CString& storagePath, const OxDbDatabase* drawing);
    virtual ~VyreDbFilename() = default;
    VyreDbFilename(const VyreDbFilename&) = default;
    VyreDbFilename& operator=(const VyreDbFilename&) = default;

    // --- virtual functions; keep their order, because compiled modules rely on it ---
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int, const OxDbDatabase* drawing, bool withStoragePath);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer);
    // Writes or reads the full path, the portable path and the folder to which the portable path is relative. Doesn't
    // look for the file.
    virtual Quarn::ErrorStatus serialize(OxDbDwgFiler* filer, bool writing);
    virtual CString findFile(const CString& baseFolder);
    // Returns the full path. The first call after a change looks for the file, because folders may have been moved.
    virtual CString getFullPath();
    virtual CString getPath() const { return path_; }
    // Returns the portable path, which remains valid when folders are moved. Usually, it is computed from the full path
    // at each call. But if the stored portable path begins with "<DATADIR>" or "<VYRECONTENT_DIR>", or if the file
    // doesn't exist, the stored path is returned.
    virtual CString getStoragePath();
    virtual CString getBaseFolder() const { return baseFolder_; }
    virtual void setPath(const CString& path, const OxDbDatabase* drawing);
    virtual void setPathAndBaseFolder(const CString& path, const CString& folder);
    virtual void setPathOnly(const CString& path);
    // The base folder is the folder to which the portable path is relative. Sets it to the folder of the drawing's
    // file, or to an empty string if the drawing has no file yet.
    virtual void setBaseFolderFromDatabase(const OxDbDatabase* drawing);
    virtual void setBaseFolder(const CString& folder);

private:
    // Updates the full path if the file was moved together with the drawing or the product's folders. This is faster
    // than `getFullPath`, which also looks for a missing file near the drawing.
    void updatePath();

    CString path_, storagePath_, baseFolder_;
    bool resolved_ = false;            // false after a change, and while the file is missing, because it may reappear
    bool isRelativeToDrawing_ = true;  // false if the caller has chosen the base folder
};

// Replace the folder at the beginning of a path: the framework's data folder by "<DATADIR>", or the product's content
// folder by "<VYRECONTENT_DIR>". If the file isn't in this folder, or if the folder is empty or a whole drive, the
// functions return the path in lower case.
CString replaceDataFolderByToken(const CString& path);
CString replaceContentFolderByToken(const CString& path);
// Replace "<DATADIR>" or "<VYRECONTENT_DIR>" at the beginning of a path by the folder that it stands for on this
// computer. Return an empty string if the path begins with something else, or if the file doesn't exist.
CString expandDataFolderToken(const CString& path);
CString expandContentFolderToken(const CString& path);
