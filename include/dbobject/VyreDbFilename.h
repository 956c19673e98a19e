#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDatabase;
class OxDbDwgFiler;

// An external file that an object in a drawing refers to. The file is still found after the drawing or the product's
// folders have been moved, also to another computer. Objects have file names as members.
//
// The file is stored in two forms: its full path, and its portable path. The portable path begins with "<DATADIR>\" if
// the file is in the framework's data folder, and with "<VYRECONTENT_DIR>\" if it belongs to the product's content.
// Otherwise, it is relative to the drawing's folder. When the drawing is read, the portable path is used first. The
// full path is only used if the portable one leads to no file.
class VyreDbFilename {
public:
    VyreDbFilename() = default;
    explicit VyreDbFilename(const CString& path) : path_(path) {}
    VyreDbFilename(const CString& path, const CString& baseFolder) : path_(path), baseFolder_(baseFolder) {}
    VyreDbFilename(const CString& path, const OxDbDatabase* drawing) { setPath(path, drawing); }
    VyreDbFilename(const CString& path, const CString& storagePath, const OxDbDatabase* drawing);
    virtual ~VyreDbFilename() = default;
    VyreDbFilename(const VyreDbFilename&) = default;
    VyreDbFilename& operator=(const VyreDbFilename&) = default;

    // --- virtual functions; other modules rely on their order ---
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int, const OxDbDatabase* drawing, bool withStoragePath);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer);
    // Files the full path, the portable path and the base folder as they are.
    virtual Quarn::ErrorStatus serialize(OxDbDwgFiler* filer, bool writing);
    virtual CString findFile(const CString& baseFolder);
    // Returns the full path. After a change, each call looks for the file again until it is found.
    virtual CString getFullPath();
    virtual CString getPath() const { return path_; }
    // Returns the portable path. Each call computes it again from the full path, except in two cases: the path begins
    // with "<DATADIR>" or "<VYRECONTENT_DIR>", or the file doesn't exist.
    virtual CString getStoragePath();
    virtual CString getBaseFolder() const { return baseFolder_; }
    virtual void setPath(const CString& path, const OxDbDatabase* drawing);
    virtual void setPathAndBaseFolder(const CString& path, const CString& folder);
    virtual void setPathOnly(const CString& path);
    // Sets the folder of the drawing's file, or an empty string if the drawing has no file yet.
    virtual void setBaseFolderFromDatabase(const OxDbDatabase* drawing);
    virtual void setBaseFolder(const CString& folder);

private:
    CString path_, storagePath_, baseFolder_;
    bool resolved_ = false;
};

// Return the path with the folder replaced by its token, such as "<DATADIR>". If the file isn't in the folder, or the
// folder is empty or a whole drive, they return the path in lower case.
CString replaceDataFolderByToken(const CString& path);
CString replaceContentFolderByToken(const CString& path);
// Return the full path, or an empty string if the path doesn't begin with the token or the file doesn't exist.
CString expandDataFolderToken(const CString& path);
CString expandContentFolderToken(const CString& path);
