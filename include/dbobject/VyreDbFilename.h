#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDatabase;
class OxDbDwgFiler;

// An outside file that an object of a drawing refers to. It is found again after the drawing, or the product's folders,
// have moved to another place or machine.
//
// Beside the path stands its portable form: "<DATADIR>\a.xml" for a file in the framework's data folder,
// "<VYRECONTENT_DIR>\a.xml" for one in the product's content, else the way from the drawing's folder. That form counts
// after reading, unless it leads nowhere and the path is right. Objects hold file names by value.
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

    // --- in the interface's order ---
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int, const OxDbDatabase* drawing, bool withStoragePath);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer);
    // Path, portable form and base folder as they are.
    virtual Quarn::ErrorStatus serialize(OxDbDwgFiler* filer, bool writing);
    virtual CString findFile(const CString& baseFolder);
    // After a change it looks for the file until that is found.
    virtual CString getFullPath();
    virtual CString getPath() const { return path_; }
    // The portable form of the path, made anew unless it has a token or the file isn't there.
    virtual CString getStoragePath();
    virtual CString getBaseFolder() const { return baseFolder_; }
    virtual void setPath(const CString& path, const OxDbDatabase* drawing);
    virtual void setPathAndBaseFolder(const CString& path, const CString& folder);
    virtual void setPathOnly(const CString& path);
    // The folder of the drawing's file; none for a new drawing.
    virtual void setBaseFolderFromDatabase(const OxDbDatabase* drawing);
    virtual void setBaseFolder(const CString& folder);

private:
    CString path_, storagePath_, baseFolder_;
    bool resolved_ = false;
};

// The path with its folder replaced by the token, else in lower case. No folder, or a bare drive, has no token.
CString replaceDataFolderByToken(const CString& path);
CString replaceContentFolderByToken(const CString& path);
// Empty unless the path begins with the token and such a file exists.
CString expandDataFolderToken(const CString& path);
CString expandContentFolderToken(const CString& path);
