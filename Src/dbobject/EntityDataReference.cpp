#include "Utils/HostEnvironment.h"
#include "Utils/PathHelpers.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/DrawingFileTime.h"
#include "projects/base/VyreDataShortcutKey.h"

// A data reference is an entity that shows an object of another drawing, its source. The functions in this file mark an
// entity as a data reference, and store the key that identifies the source. The functions that access the source are in
// projects/EntityReferences.cpp.

// --- the flag and the attribute that mark a data reference ---

static bool hasReferenceMark(const VyreImpEnt& data) {
    const VyreAttribute* const mark = data.attributes() ? data.attributes()->find(kReferenceMark) : nullptr;
    return mark && mark->value<VyreAttribute::Truth>() != VyreAttribute::kFalse;
}

bool VyreImpEnt::isDataReference() const {
    return hasFlag(kIsDataReference) || hasReferenceMark(*this);
}

bool VyreDbEntity::hasDataReferenceAttribute() const {
    return hasReferenceMark(*impForRead());
}

bool VyreDbEntity::isWorkspaceReference() const {
    constexpr int reference = 0;  // the attribute's other values are 1 for a source and 2 for an entity
    const VyreAttributeBucket* const attributes = impForRead()->attributes();
    return attributes && attributes->hasAttribute(kCWSEntityType) && attributes->getInt(kCWSEntityType) == reference;
}

// Moves the objects in the entity's extension dictionary, such as its property sets, to a new extension dictionary.
// Undo then restores the former dictionary, and removes the new one with everything that updates have added to it.
static void replaceExtensionDictionary(OxDbObject& entity) {
    const SmartObject<OxDbDictionary> former(entity.extensionDictionary(), OxDb::kForWrite);
    if (!former || former->erase()) return;
    entity.createExtensionDictionary();
    const SmartObject<OxDbDictionary> next(entity.extensionDictionary(), OxDb::kForWrite);
    if (!next) {
        former->erase(false);
        return;
    }
    for (const auto& entry : former->entries()) {
        const SmartObject<OxDbObject> object(entry.id, OxDb::kForWrite);
        if (!object) continue;
        // Updates erase these objects without an undo record. Undo restores them only if it has an earlier record that
        // says that they weren't erased.
        entity.database()->undoLog().add(std::make_unique<ErasingRecord>(entry.id, false));
        OxDbObjectId id;
        static_cast<void>(next->setAt(entry.name, object.get(), id));
    }
}

void VyreImpEnt::setReferenceMarks(bool flag, bool mark) {
    if (!isDataReference()) {
        // When a data reference is updated, the data of its source replace its own data, and there is no undo record
        // for this. So record all its data now. Otherwise, undo couldn't restore them.
        assertWriteEnabled();
        // While the entity is being copied, its extension dictionary is still the one of the original.
        if (recordPartialUndo(Field::IsDataReference) && !dbObject()->isObjectIdsInFlux())
            database()->undoLog().together([this] { replaceExtensionDictionary(*dbObject()); });
        // An entity keeps its key when it stops showing an object of another drawing. If it shows that object again,
        // its own data may have changed in the meantime. So the next update must copy the object's data again.
        if (shortcutKey_) recordPartialUndo(Field::DataShortcutKey);
        markSourceDataOutdated();
    }
    setFlag(kIsDataReference, flag);
    VyreAttribute attribute(kReferenceMark);
    attribute.setValue<VyreAttribute::Truth>(mark ? VyreAttribute::kTrue : VyreAttribute::kFalse);
    setAttribute(attribute);
    if (!flag && !mark) removeAttribute(kReferenceFingerprints);  // the fingerprints of the former source
}

void VyreImpEnt::markSourceDataOutdated() const {
    if (!shortcutKey_) return;
    shortcutKey_->timeStamp = {};
    shortcutKey_->isSynchronized = false;
    reference_.status = 0;
    reference_.sourceMissing = false;
}

void VyreDbEntity::setDataReferenceFlags(bool isReference, bool attributeValue, bool markPending) {
    if (hasDataReferenceFlag() == isReference && hasDataReferenceAttribute() == attributeValue) return;
    VyreImpEnt& data = *impForWrite();
    data.setReferenceMarks(isReference, attributeValue);
    if (markPending) setDataReferenceUpdatePending(isReference || attributeValue);
    data.registerDataReference(false);
    data.notifyObjectAccess();
}

void VyreDbEntity::clearDataReference() {
    if (isDataReference()) setDataReferenceFlags(false, false, true);
}

// --- the key that identifies the source of a data reference, stored as attributes ---

namespace {

enum KeyAttribute : std::uint32_t {
    kKeyShortcutFile = 0x0409E000,
    kKeyObjectType = 0x0409E001,
    kKeyTimeHigh = 0x0109E002,
    kKeyTimeLow = 0x0109E003,
    kKeyMasterFile = 0x1309E004,
    kKeyVersion = 0x0109E005,
    kKeyHandleHigh = 0x0109E006,
    kKeyHandleLow = 0x0109E007
};

// Each part of the key that identifies the source is stored in an attribute. Calls `visit` with the attribute's id and
// the part, for reading and for writing.
template <class Key, class Visitor>
void visitKeyAttributes(Key& key, Visitor&& visit) {
    std::uint32_t handleHigh = key.handle.high(), handleLow = key.handle.low();
    visit(kKeyShortcutFile, key.shortcutFile);
    visit(kKeyObjectType, key.objectType);
    visit(kKeyTimeHigh, key.timeStamp.high);
    visit(kKeyTimeLow, key.timeStamp.low);
    visit(kKeyMasterFile, key.masterFileId);
    visit(kKeyVersion, key.version);
    visit(kKeyHandleHigh, handleHigh);
    visit(kKeyHandleLow, handleLow);
    if constexpr (!std::is_const_v<Key>) key.handle = OxDbHandle(handleLow, handleHigh);
}

}  // namespace

// Returns the path of the source's drawing as it must be stored in the file `drawing`. The path is relative to that
// file, so that the source is still found after both files have been moved together. Automatic backups (.sv$) and
// templates (.dwt) get the full path, because users open them from other folders.
static CString sourcePathFor(const CString& path, const CString& drawing) {
    const VyreFilename source(path), file(drawing);
    const bool isPassing =
        file.fileName().Right(4).CompareNoCase(u".sv$") == 0 || file.fileName().Right(4).CompareNoCase(u".dwt") == 0;
    if (file.isEmpty() || isPassing || source.isKeptAsGiven()) return path;
    const VyreFilename relative = source.relativeTo(file.folder());
    return relative.isEmpty() ? path : relative.text();
}

static CString fileOf(OxDbDatabase* drawing) {
    const DrawingFileTime* const file = DrawingFileTime::of(drawing);
    if (file && !file->saveTarget.IsEmpty()) return file->saveTarget;
    CString name;
    if (drawing) drawing->getFilename(name);
    return name;
}

static void storeText(VyreAttributeBucket& attributes, std::uint32_t id, const CString& text) {
    VyreAttribute attribute(id);
    attribute.setString(text);
    attributes.setAttribute(attribute);
}

void VyreImpEnt::writeKeyAttributes(const OxDbDwgFiler* filer) {
    if (!shortcutKey_) return;
    VyreAttributeBucket& attributes = getOrCreateAttributes();
    if (const CString& source = shortcutKey_->sourceDrawing; !source.IsEmpty()) {
        const bool isFile = filer->filerType() == OxDbDwgFiler::kFileFiler;
        storeText(attributes, kGeneralShortcutRelativeSourceDrawing,
                  isFile ? sourcePathFor(source, fileOf(database())) : source);
    }
    if (hasFlag(kIsDataReference)) return;
    visitKeyAttributes(std::as_const(*shortcutKey_), [&]<class T>(std::uint32_t id, const T& value) {
        if constexpr (std::is_same_v<T, CString>) {
            storeText(attributes, id, value);
        } else {
            VyreAttribute attribute(id);
            attribute.setValue<T>(value);
            attributes.setAttribute(attribute);
        }
    });
}

void VyreImpEnt::readKeyAttributes() {
    shortcutKey_ = std::make_unique<VyreDataShortcutKey>();
    visitKeyAttributes(*shortcutKey_, [&]<class T>(std::uint32_t id, T& value) {
        VyreAttribute attribute(id);
        if (!attributes_->getAttribute(attribute)) return;
        if constexpr (std::is_same_v<T, CString>)
            attribute.getString(value);
        else
            value = attribute.value<T>();
    });
}

void VyreImpEnt::dropKeyAttributes() {
    if (!shortcutKey_) return;
    dropAttribute(kGeneralShortcutRelativeSourceDrawing);
    visitKeyAttributes(std::as_const(*shortcutKey_), [&](std::uint32_t id, const auto&) { dropAttribute(id); });
}

// --- path of the drawing that contains the source ---

void VyreImpEnt::setSourceDrawingPath(const CString& path) {
    const CString file = fileOf(database());
    if (isAddInProcess() && isFilebridgeTempFile(VyreFilename(file))) return;
    if (shortcutKey_)
        shortcutKey_->sourceDrawing = path;
    else
        storeText(getOrCreateAttributes(), kGeneralShortcutRelativeSourceDrawing, sourcePathFor(path, file));
}

CString VyreImpEnt::getStoredSourceDrawingPath() const {
    if (shortcutKey_ && !shortcutKey_->sourceDrawing.IsEmpty())
        return sourcePathFor(shortcutKey_->sourceDrawing, fileOf(database()));
    return attributes_ ? attributes_->getString(kGeneralShortcutRelativeSourceDrawing) : CString();
}

CString VyreImpEnt::getSourceDrawingPath() const {
    if (shortcutKey_ && !shortcutKey_->sourceDrawing.IsEmpty()) return shortcutKey_->sourceDrawing;
    const VyreFilename stored(getStoredSourceDrawingPath());
    if (stored.form() != VyreFilename::Form::Relative) return stored.text();
    const CString file = fileOf(database());
    // The host's temporary copies (.ox$) are in another folder, so the path isn't relative to them.
    if (file.IsEmpty() || file.Find(u".ox$") >= 0) return stored.text();
    return VyreFilename::absolute(stored, VyreFilename(file).folder()).value_or(stored).text();
}
