#include "dbobject/VyreDbFilename.h"

#include "Utils/ContentFolders.h"
#include "Utils/messages/DrawingFileNames.h"
#include "filers/OxDbDwgFiler.h"
#include "frame/base/DrawingFileTime.h"
#include "framework/KivFiling.h"
#include "machine/Files.h"
#include "runtime/ScopedValue.h"

// --- paths in which "<DATADIR>" or "<VYRECONTENT_DIR>" stands for a folder ---

static const CString dataToken = u"<DATADIR>", contentToken = u"<VYRECONTENT_DIR>";

static CString replaceFolder(const CString& given, const CString& token, const CString& whole) {
    const CString path = VyreFilename(given).slashesToBackslashes().text();
    const CString folder = VyreFilename(whole).slashesToBackslashes().removeTrailingBackslash().text();
    const int end = folder.GetLength();
    const bool isBareDrive = end == 2 && folder[1] == u':';
    const bool endsThere = path.GetLength() == end || (path.GetLength() > end && path[end] == u'\\');
    if (end > 0 && !isBareDrive && endsThere && path.Left(end).CompareNoCase(folder) == 0) return token + path.Mid(end);
    return CString(given).MakeLower();
}

static bool hasToken(const CString& path) {
    return path.Find(dataToken) == 0 || path.Find(contentToken) == 0;
}

static CString expandToken(const CString& path, const CString& token, const CString& folder) {
    if (path.Find(token) != 0) return {};
    const CString rest = path.Mid(token.GetLength());
    const bool hasSeparator = rest.Left(1) == u"\\";
    const VyreFilename expanded((hasSeparator ? VyreFilename(folder).removeTrailingBackslash().text() : folder) + rest);
    return expanded.exists() ? expanded.text() : CString();
}

CString replaceDataFolderByToken(const CString& path) {
    return replaceFolder(path, dataToken, getKivDataDirectory());
}
CString replaceContentFolderByToken(const CString& path) {
    return replaceFolder(path, contentToken, getContentRootDirectory());
}
CString expandDataFolderToken(const CString& path) {
    return expandToken(path, dataToken, getKivDataDirectory());
}
CString expandContentFolderToken(const CString& path) {
    return expandToken(path, contentToken, getContentRootDirectory());
}

// --- full path and portable path ---

CString VyreDbFilename::getFullPath() {
    if (std::exchange(resolved_, true) || storagePath_.IsEmpty()) return path_;
    CString found = expandDataFolderToken(storagePath_);
    if (found.IsEmpty()) found = expandContentFolderToken(storagePath_);
    if (!found.IsEmpty()) return path_ = found;
    if (hasToken(storagePath_)) return path_;
    const auto joined = VyreFilename::absolute(VyreFilename(storagePath_), VyreFilename(baseFolder_));
    if (joined && joined->exists()) return path_ = joined->text();
    if (!joined || VyreFilename(path_).exists()) return path_;
    resolved_ = false;  // look again at the next call, because the file may reappear
    return joined->text();
}

CString VyreDbFilename::getStoragePath() {
    // Update the full path first, because the file may have been moved together with the drawing.
    const bool isThere = VyreFilename(getFullPath()).exists();
    // Keep a stored path that begins with "<DATADIR>" or "<VYRECONTENT_DIR>", because it remains valid when that folder
    // is moved. Also keep the stored path if the file is missing, because the file may reappear.
    if (hasToken(storagePath_) || (!isThere && !storagePath_.IsEmpty())) return storagePath_;
    for (const auto replace : {replaceDataFolderByToken, replaceContentFolderByToken}) {
        storagePath_ = replace(path_);
        if (storagePath_.CollateNoCase(path_)) return storagePath_;
    }
    VyreFilename relative(storagePath_);
    relative.makeRelativeTo(VyreFilename(baseFolder_).normalised());
    return storagePath_ = relative.text();
}

// --- changes; a new full path makes the stored portable path invalid ---

VyreDbFilename::VyreDbFilename(const CString& path, const CString& storagePath, const OxDbDatabase* drawing)
    : VyreDbFilename(path, drawing) {
    storagePath_ = storagePath;
}

CString VyreDbFilename::findFile(const CString& baseFolder) {
    setBaseFolder(baseFolder);
    return getFullPath();
}

void VyreDbFilename::setPath(const CString& path, const OxDbDatabase* drawing) {
    setPathOnly(path);
    setBaseFolderFromDatabase(drawing);
}

void VyreDbFilename::setPathAndBaseFolder(const CString& path, const CString& folder) {
    setPathOnly(path);
    setBaseFolder(folder);
}

void VyreDbFilename::setPathOnly(const CString& path) {
    resolved_ = false;
    path_ = path;
    storagePath_.Empty();
}

void VyreDbFilename::setBaseFolderFromDatabase(const OxDbDatabase* drawing) {
    setBaseFolder(VyreFilename(getDatabaseFileName(drawing)).folder().text());
    isRelativeToDrawing_ = true;
}

void VyreDbFilename::setBaseFolder(const CString& folder) {
    resolved_ = isRelativeToDrawing_ = false;
    baseFolder_ = folder;
}

// --- filing ---

Quarn::ErrorStatus VyreDbFilename::dwgInFields(OxDbDwgFiler* filer, int, const OxDbDatabase* drawing,
                                               bool withStoragePath) {
    setPathOnly({});
    if (const auto status = filer->readText(path_)) return status;
    if (withStoragePath) {
        if (const auto status = filer->readText(storagePath_)) return status;
        // Undo and copying also use this function. Then the portable path may be relative to a former folder of the
        // drawing, or to the folder of another drawing.
        const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
        if (!isFile && !hasToken(storagePath_) && VyreFilename(path_).exists()) storagePath_.Empty();
        setBaseFolderFromDatabase(drawing);
    }
    return filer->filerStatus();
}

// Returns the portable path for the file that the drawing is being saved in. The folder of that file may not be the
// base folder yet: the drawing may be new, or be saved under a new name.
//
// The path remains relative to the base folder if it leads to no file from the new folder. Users may copy the file to
// the new folder too, or move an automatic backup to the drawing's folder. It also remains if they have copied the file
// already: then both files have the same size. Otherwise, the path is absolute or would lead to another file, so it is
// made relative to the new folder.
static CString storagePathForSaving(VyreDbFilename& name, OxDbDatabase* drawing) {
    const CString stored = name.getStoragePath();
    const DrawingFileTime* const file = DrawingFileTime::of(drawing);
    const CString folder = file ? VyreFilename(file->saveTarget).folder().text() : CString();
    if (hasToken(stored) || folder.IsEmpty() || folder == name.getBaseFolder()) return stored;
    const auto found = VyreFilename::absolute(VyreFilename(stored), VyreFilename(folder));
    const auto present = found ? fileInfo(found->text()) : std::nullopt, original = fileInfo(name.getPath());
    if (!present || !original) return stored;
    if (present->size == original->size && !found->isSamePath(VyreFilename(name.getPath()))) return stored;
    const ScopedValue<VyreDbFilename> unchanged(name, name);
    name.setPathAndBaseFolder(name.getPath(), folder);
    return name.getStoragePath();
}

Quarn::ErrorStatus VyreDbFilename::dwgOutFields(OxDbDwgFiler* filer) {
    // First, because this call may change the full path.
    const CString stored = isRelativeToDrawing_ ? storagePathForSaving(*this, filer->database()) : getStoragePath();
    filer->writeText(path_);
    return filer->writeText(stored);
}

Quarn::ErrorStatus VyreDbFilename::serialize(OxDbDwgFiler* filer, bool writing) {
    if (!writing) resolved_ = false;
    for (CString* const text : {&path_, &storagePath_, &baseFolder_})
        if (const auto status = writing ? filer->writeText(*text) : filer->readText(*text)) return status;
    return filer->filerStatus();
}
