#include "projects/base/VyreDataShortcutKey.h"

#include "filers/FieldFiler.h"
#include "frame/base/ClassVersions.h"

// The class versions since which a key has more fields.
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
