#include "projects/base/VyreDataShortcutKey.h"

#include "Utils/MemoryUsage.h"
#include "filers/FieldFiler.h"
#include "frame/base/ClassVersions.h"
#include "machine/VyreFilename.h"

// Class versions in which the record got new fields.
static constexpr int withMasterFile = 470;
static constexpr int withHandle = 480;

template <class Record, class Key>
static Quarn::ErrorStatus fileKey(Record record, Key& key, int version) {
    record.value(key.shortcutFile);
    record.value(key.objectType);
    record.value(key.timeStamp.high);
    record.value(key.timeStamp.low);
    if (version >= withMasterFile) {
        record.bytes(key.masterFileId);
        record.bytes(key.version);
    }
    if (version >= withHandle) {
        std::uint32_t high = key.handle.high(), low = key.handle.low();
        record.value(high);
        record.value(low);
        if constexpr (Record::reading) key.handle = OxDbHandle(low, high);
    }
    return record.status();
}

Quarn::ErrorStatus VyreDataShortcutKey::dwgOut(OxDbDwgFiler* filer) const {
    return fileKey(FieldWriter(filer), *this, vyreCurrentObjectVersion());
}

Quarn::ErrorStatus VyreDataShortcutKey::dwgIn(OxDbDwgFiler* filer, int version) {
    return fileKey(FieldReader(filer), *this, version);
}

bool VyreDataShortcutKey::matchesIdentity(const VyreShortcutIdentity& identity) const {
    return handle == identity.handle && shortcutFile == identity.shortcutFile;
}

bool VyreDataShortcutKey::isSameSource(const VyreDataShortcutKey& other) const {
    return handle == other.handle && getSourceFileName() == other.getSourceFileName();
}

std::uint64_t VyreDataShortcutKey::getMemorySize() const {
    std::uint64_t size = sizeof *this;
    for (const CString* text : {&shortcutFile, &objectType, &sourceDrawing, &project, &relativeDrawing})
        size += memoryUsage(*text, false);
    return size;
}

bool operator<(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b) {
    if (const int order = a.objectType.Compare(b.objectType)) return order < 0;
    return a.getShortcutFilePath() < b.getShortcutFilePath();
}

bool operator==(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b) {
    return a.objectType == b.objectType && a.getShortcutFilePath() == b.getShortcutFilePath();
}

VyreShortcutPathParts splitShortcutPath(const CString& path) {
    // The first colon after the drive's colon separates the drawing from the object's name. The name may contain colons
    // too, as in "Section 1:500".
    int colon = path.Find(u':', 2);
    while (colon >= 0 && path.Mid(colon + 1, 2) == u"//") colon = path.Find(u':', colon + 1);  // as in "https://"
    if (colon >= 0) return {path.Left(colon), path.Mid(colon + 1)};
    // Remove only the extension ".xml". Most files have no extension, and a name such as "km 4.5" is complete.
    const VyreFilename file(path);
    const CString name = file.fileName();
    return {{}, name.Right(4).CompareNoCase(u".xml") == 0 ? file.stem() : name};
}
