#include "dbobject/VyreDbFilename.h"

#include "Utils/ContentFolders.h"
#include "Utils/messages/DrawingFileNames.h"
#include "filers/OxDbDwgFiler.h"
#include "frame/base/DrawingFileTime.h"
#include "framework/KivFiling.h"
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

// Looks for a file that was moved together with the drawing. For "C:\Job\Lib\a.xml", looks for "Job\Lib\a.xml" and
// "Lib\a.xml", each in the drawing's folder and in the folder above, and then for "a.xml" in the drawing's folder. If
// the full path is below the drawing's folder, neither was moved: the file is just missing.
static std::optional<VyreFilename> findNear(const VyreFilename& folder, const VyreFilename& path) {
    if (path.isBelow(folder)) return {};
    for (VyreFilename end = path.withoutFirst(); !end.isEmpty(); end = end.withoutFirst())
        for (VyreFilename file : {folder, end.folder().isEmpty() ? folder : folder.folder()})
            if (file.append(end).exists()) return file;
    return {};
}

void VyreDbFilename::updatePath() {
    if (std::exchange(resolved_, true) || storagePath_.IsEmpty()) return;
    CString found = expandDataFolderToken(storagePath_);
    if (found.IsEmpty()) found = expandContentFolderToken(storagePath_);
    if (!found.IsEmpty()) {
        path_ = found;
        return;
    }
    const VyreFilename path(path_);
    if (hasToken(storagePath_) || path.isKeptAsGiven()) return;
    const auto joined = VyreFilename::absolute(VyreFilename(storagePath_), VyreFilename(baseFolder_));
    if (joined && joined->exists())
        path_ = joined->text();
    else
        resolved_ = !joined || path.exists();
}

CString VyreDbFilename::getFullPath() {
    updatePath();
    if (resolved_) return path_;
    const VyreFilename folder(baseFolder_);
    if (const auto near = findNear(folder, VyreFilename(path_))) return near->text();
    return VyreFilename::absolute(VyreFilename(storagePath_), folder)->text();
}

CString VyreDbFilename::getStoragePath() {
    updatePath();
    const bool isThere = VyreFilename(path_).exists();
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
        // Undo and copying also use this function. Then the portable path may be relative to another folder.
        const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
        if (!isFile && !hasToken(storagePath_) && VyreFilename(path_).exists()) storagePath_.Empty();
        setBaseFolderFromDatabase(drawing);
    }
    return filer->filerStatus();
}

// Writes the portable path relative to the folder in which the drawing is being saved. Copies of the object get an
// absolute path, because they may be in another drawing.
//
// A file that was only found near the drawing may not be near the new folder or the copy. So it becomes the attached
// file, unless the drawing is saved in the same folder again.
Quarn::ErrorStatus VyreDbFilename::dwgOutFields(OxDbDwgFiler* filer) {
    std::optional<ScopedValue<VyreDbFilename>> unchanged;
    const DrawingFileTime* const file = DrawingFileTime::of(filer->database());
    const VyreFilename folder = file ? VyreFilename(file->saveTarget).folder() : VyreFilename();
    const bool isForUndo = filer->filerType() == OxDbDwgFiler::kUndoFiler;
    if (isRelativeToDrawing_ && !isForUndo && !folder.isSamePath(VyreFilename(baseFolder_)) &&
        !hasToken(storagePath_)) {
        const CString found = getFullPath();
        unchanged.emplace(*this, *this);
        setPathAndBaseFolder(VyreFilename(found).exists() ? found : path_, folder.text());
    }
    const CString stored = getStoragePath();
    filer->writeText(path_);
    return filer->writeText(stored);
}

Quarn::ErrorStatus VyreDbFilename::serialize(OxDbDwgFiler* filer, bool writing) {
    if (!writing) resolved_ = false;
    for (CString* const text : {&path_, &storagePath_, &baseFolder_})
        if (const auto status = writing ? filer->writeText(*text) : filer->readText(*text)) return status;
    return filer->filerStatus();
}
