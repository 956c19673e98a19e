#include <algorithm>
#include <new>

#include "attributes/AttributeFiling.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ThrowOnMemoryShortage.h"
#include "attributes/VyreAttributeBucket.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbDatabase.h"
#include "dbobject/EntityNameIndex.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreChangeCountList.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "settings/base/DrawingSettings.h"
#include "settings/classes/VyreDbClassFolderNode.h"

// How an entity's data are filed and copied. Drawings and copies contain the whole record; undo records contain single
// fields.

namespace {

// The product versions in which the format of the record changed.
constexpr int withTooltips = 144;
constexpr int withFileTimes = 149;
constexpr int firstWithChangeCounts = 405, lastWithChangeCounts = 517;
constexpr int withFolder = 1100;

template <class Fields>
using EntityRecord = VyreRecordFields<Fields>;

bool isFor(const OxDbDwgFiler* filer, OxDbDwgFiler::Type type) {
    return filer->filerType() == type;
}

}  // namespace

// --- the whole record ---

template <class Record>
void VyreImpEnt::fileFields(Record record) {
    record.value(flags_);
    if (Record::reading && record.version < withTooltips) flags_ |= kShowsTooltips;
    if (hasFlag(kIsProjectObject)) {
        record.value(projectGuid_);
        record.value(projectVersion_);
        record.value(projectObjectEditCount_);
    }
    if constexpr (Record::reading) {
        record.value(name_);
        EntityNameIndex::noteName(*this, name_);
    } else {
        name_.dwgOutTyped(record.filer, record.version);
    }
    record.value(description_);
    fileAttributes(record);
    fileReference(record);
    fileOffsets(record);
    record.value(objectGuid_);
    if (record.version >= firstWithChangeCounts && record.version <= lastWithChangeCounts) {
        VyreChangeCountList none;
        Record::reading ? none.dwgInFields(record.filer) : none.dwgOutFields(record.filer);
    }
    // When an entity is copied to another drawing, the host also copies the objects that the record refers to. So file
    // the id of the class node, which contains the settings of the entity's class, so that these settings are copied
    // too.
    if (isFor(record.filer, OxDbDwgFiler::kWblockCloneFiler) && dbObject()) {
        OxDbHardPointerId node = findClassNode(database(), dbObject()->isA());
        record.value(node);
    }
    if (record.version >= withFolder) record.value(parentFolder_);
}

template <class Record>
void VyreImpEnt::fileAttributes(Record& record) {
    const bool withKey = !Record::reading && isDataReference();
    if (withKey) writeKeyAttributes(record.filer);
    bool present = attributes_ && !attributes_->isEmpty();
    record.value(present);
    if constexpr (Record::reading) {
        attributes_.reset();
        if (present) getOrCreateAttributes().dwgIn(record.filer, record.version);
        if (present && record.version < withFileTimes) replaceDates();
        if (present && dbObject())
            upgradeFieldCodes(*attributes_, record.filer, record.version, dbObject()->objectId());
        loadFingerprints();
    } else if (present) {
        attributes_->dwgOut(record.filer, record.version);
    }
    if (withKey) dropKeyAttributes();
}

// Older releases stored dates as text in the language of the user, which can't be converted. The current time replaces
// them.
void VyreImpEnt::replaceDates() {
    attributes_->removeAttribute(kGeneralDateCreatedDeprecated);
    attributes_->removeAttribute(kGeneralDateModifiedDeprecated);
    for (const std::uint32_t id : {kGeneralDateCreated, kGeneralDateModified}) {
        VyreAttribute date(id);
        date.setValue<FILETIME>(nowFileTime());
        attributes_->setAttribute(date);
    }
}

// A data reference is an entity that shows an object of another drawing. Files the key that identifies this object. If
// a record is read in which the entity isn't a data reference, the present key is kept, because undo may make the
// entity a data reference again.
template <class Record>
void VyreImpEnt::fileReference(Record& record) {
    if (hasFlag(kIsDataReference)) {
        fileKey(record);
    } else if (isDataReference()) {
        if (Record::reading) readKeyAttributes();
        fileReferenceState(record);
    }
    if (!Record::reading || !isDataReference()) return;
    reference_.status = 0;
    if (const VyreFilename stored(getStoredSourceDrawingPath()); stored.form() == VyreFilename::Form::Relative)
        shortcutKey_->relativeDrawing = stored.text();
    shortcutKey_->sourceDrawing = getSourceDrawingPath();
    dropKeyAttributes();
    registerDataReference(false);
}

template <class Record>
void VyreImpEnt::fileKey(Record& record) {
    if constexpr (Record::reading) {
        shortcutKey_ = std::make_unique<VyreDataShortcutKey>();
        shortcutKey_->dwgIn(record.filer, record.version);
    } else {
        (shortcutKey_ ? *shortcutKey_ : VyreDataShortcutKey()).dwgOut(record.filer);
    }
    fileReferenceState(record);
}

// Files what is currently known about the source of a data reference, which is the object of another drawing that the
// entity shows. Copies and undo records contain this, but drawing files don't.
template <class Record>
void VyreImpEnt::fileReferenceState(Record& record) {
    if (isFor(record.filer, OxDbDwgFiler::kFileFiler)) return;
    bool isSynchronized = shortcutKey_ && shortcutKey_->isSynchronized;
    record.value(isSynchronized);
    record.value(reference_.sourceMissing);
    if (Record::reading && shortcutKey_) shortcutKey_->isSynchronized = isSynchronized;
    if (!isFor(record.filer, OxDbDwgFiler::kUndoFiler)) return;
    // `unrecordedUpdate` is the number of the last update that wrote no undo record. Undo must not reduce this number.
    // It is filed nevertheless, because undo may have to create the object again.
    std::uint32_t update = reference_.unrecordedUpdate;
    record.value(update);
    reference_.unrecordedUpdate = std::max(reference_.unrecordedUpdate, update);
}

template <class Record>
void VyreImpEnt::fileOffsets(Record& record) {
    std::uint32_t count = offsets_ ? static_cast<std::uint32_t>(offsets_->size()) : 0;
    record.value(count);
    if constexpr (Record::reading) {
        offsets_.reset();
        for (; count && !record.status(); --count) {
            std::uint32_t id = 0;
            Offset entry;
            record.value(id);
            record.value(entry.offset);
            if (!record.value(entry.flag)) setOffset(id, entry.offset, entry.flag);
        }
    } else if (count) {
        for (auto& [id, entry] : *offsets_) {
            record.value(id);
            record.value(entry.offset);
            record.value(entry.flag);
        }
    }
}

Quarn::ErrorStatus VyreImpEnt::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    const_cast<VyreImpEnt*>(this)->fileFields(EntityRecord<FieldWriter>(filer, version));
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreImpEnt::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) try {
    const ThrowOnMemoryShortage all;
    if (filer->filerType() == OxDbDwgFiler::kFileFiler) VyreDatabaseDataVyreBase::initDatabaseDataFor(database());
    fileFields(EntityRecord<FieldReader>(filer, version));
    if (dbObject() && !dbObject()->objectId().isNull()) copiedFrom_.setNull();
    return filer->filerStatus();
} catch (const std::bad_alloc&) {
    return Quarn::eOutOfMemory;
}

Quarn::ErrorStatus VyreImpEnt::dwgInFields(OxDbDwgFiler* filer) {
    assertWriteEnabled();
    return VyreVersionedFiling::dwgInFields(filer);
}

Quarn::ErrorStatus VyreImpEnt::dxfInFields(OxDbDxfFiler* filer) {
    assertWriteEnabled();
    return VyreVersionedFiling::dxfInFields(filer);
}

// --- copies in memory ---

template <class T>
static std::unique_ptr<T> copyOf(const std::unique_ptr<T>& part) {
    return part ? std::make_unique<T>(*part) : nullptr;
}

Quarn::ErrorStatus VyreImpEnt::copyFrom(const OxRxObject* other) {
    if (const auto status = KivImpEnt::copyFrom(other)) return status;
    const auto* const source = oxrxCast<VyreImpEnt>(other);
    if (!source) return Quarn::eWrongObjectType;
    if (source == this) return Quarn::eOk;
    flags_ = source->flags_;
    projectGuid_ = source->projectGuid_;
    projectVersion_ = source->projectVersion_;
    projectObjectEditCount_ = source->projectObjectEditCount_;
    EntityNameIndex::noteName(*this, source->name_);
    name_ = source->name_;
    description_ = source->description_;
    attributes_.reset();
    // Copy only the attributes and not the whole bucket that contains them, because the bucket belongs to the source's
    // drawing.
    if (source->attributes_) getOrCreateAttributes().copyAttributesFrom(*source->attributes_);
    loadFingerprints();
    pointers_ = copyOf(source->pointers_);
    offsets_ = copyOf(source->offsets_);
    shortcutKey_ = copyOf(source->shortcutKey_);
    copiedFrom_ = source->dbObject() ? source->dbObject()->objectId() : OxDbObjectId();
    return Quarn::eOk;
}

// --- undo of single fields ---

// Records the present value of a field, then changes the field. If a setter calls this, undo can restore the value. If
// `applyPartialUndo` calls it, redo can restore the value.
template <class T>
void VyreImpEnt::change(Field field, T& member, const T& value) {
    if (member == value) return;
    recordPartialUndo(field);
    if constexpr (std::is_same_v<T, VyreAtom>) EntityNameIndex::noteName(*this, value);
    member = value;
}

// The flags, in the order of their numbers in `Field`, which begin with 1. Each undo record for a flag contains all
// flags, but undo restores only the flag that was changed.
static constexpr VyreImpEnt::Flag flagFields[] = {VyreImpEnt::kIsProjectObject, VyreImpEnt::kIsDataReference,
                                                  VyreImpEnt::kIsLocked, VyreImpEnt::kSpecialFlag,
                                                  VyreImpEnt::kShowsTooltips};

void VyreImpEnt::setFlag(Flag flag, bool on) {
    const auto index = std::ranges::find(flagFields, flag) - std::begin(flagFields);
    change(static_cast<Field>(index + 1), flags_, static_cast<std::uint8_t>(on ? flags_ | flag : flags_ & ~flag));
}
void VyreImpEnt::setName(VyreAtom name) {
    change(Field::Name, name_, name);
}
void VyreImpEnt::setDescription(const CString& description) {
    change(Field::Description, description_, description);
}
void VyreImpEnt::setProjectGuid(const GUID& guid) {
    change(Field::ProjectGuid, projectGuid_, guid);
}
void VyreImpEnt::setProjectVersion(std::int32_t version) {
    change(Field::ProjectVersion, projectVersion_, version);
}
void VyreImpEnt::setProjectObjectEditCount(std::int32_t count) {
    change(Field::ProjectObjectEditCount, projectObjectEditCount_, count);
}

bool VyreImpEnt::setParentFolderId(OxDbObjectId folder) {
    if (!dbObject()) return false;
    const OxDbObjectId root = VyreDbClassFolderNode::getClassFolderNode(database(), dbObject()->isA(), true);
    if (root.isNull()) return false;
    if (folder == root) folder.setNull();
    if (folder == parentFolder_) return true;
    if (const SmartObject<VyreDbClassFolderNode> node(folder); !folder.isNull() && !(node && node->hasAncestor(root)))
        return false;
    change(Field::ParentFolder, parentFolder_, OxDbSoftPointerId(folder));
    return true;
}

template <class Visitor>
void VyreImpEnt::visitField(Field field, Visitor&& visit) {
    switch (field) {
        case Field::IsProjectObject:
        case Field::IsDataReference:
        case Field::IsLocked:
        case Field::SpecialFlag:
        case Field::ShowsTooltips:
            return visit(flags_);
        case Field::ProjectGuid:
            return visit(projectGuid_);
        case Field::ProjectVersion:
            return visit(projectVersion_);
        case Field::ProjectObjectEditCount:
            return visit(projectObjectEditCount_);
        case Field::Name:
            return visit(name_);
        case Field::Description:
            return visit(description_);
        case Field::ParentFolder:
            return visit(parentFolder_);
        default:
            return;
    }
}

bool VyreImpEnt::recordPartialUndo(Field field, std::uint32_t attribute) {
    OxDbObject* const entity = dbObject();
    if (!entity) {
        assertWriteEnabled();
        return false;
    }
    entity->assertWriteEnabled(false, true);
    // During undo, don't record what has changed, because the host notifies the listeners itself.
    using Change = VyreDbChangeInformation;
    if (!entity->isUndoing())
        Change::recordChange(entity, field == Field::Name ? Change::kName : Change::kData, false, true);

    OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(entity);
    if (!filer) return false;
    filer->writeAddress(VyreDbEntity::desc());
    filer->writeInt32(static_cast<std::int32_t>(field));
    EntityRecord<FieldWriter> record(filer);
    if (field == Field::Attribute) {
        VyreAttribute present(attribute);
        const bool hasValue = attributes_ && attributes_->getAttribute(present);
        const bool flag = attributes_ && attributes_->getEntryFlag(attribute);
        writeAttribute(hasValue ? &present : nullptr, filer, record.version, attribute, flag);
    } else if (field == Field::DataShortcutKey) {
        record.value(shortcutKey_ != nullptr);
        if (shortcutKey_) {
            fileKey(record);
            record.value(shortcutKey_->sourceDrawing);
        }
    } else {
        visitField(field, [&](auto& member) { record.value(member); });
    }
    return true;
}

Quarn::ErrorStatus VyreImpEnt::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    if (recorder != VyreDbEntity::desc()) return Quarn::eOk;
    std::int32_t number = 0;
    if (const auto status = filer->readInt32(number)) return status;
    const auto field = static_cast<Field>(number);
    EntityRecord<FieldReader> record(filer);
    if (field == Field::Attribute) {
        if (const auto status = replayAttribute(filer)) return status;
    } else if (field == Field::DataShortcutKey) {
        bool hasKey = false;
        if (record.value(hasKey)) return filer->filerStatus();
        recordPartialUndo(field);
        registerDataReference(true);
        shortcutKey_.reset();
        reference_.status = 0;
        if (hasKey) {
            fileKey(record);
            record.value(shortcutKey_->sourceDrawing);
            registerDataReference(false);
        }
        notifyObjectAccess();
    } else if (number >= 1 && number <= std::ssize(flagFields)) {
        const Flag flag = flagFields[number - 1];
        std::uint8_t former = flags_;
        if (!record.value(former)) setFlag(flag, former & flag);
        if (flag == kIsDataReference) {
            registerDataReference(false);
            notifyObjectAccess();
        }
    } else {
        visitField(field, [&](auto& member) {
            auto former = member;
            if (!record.value(former)) change(field, member, former);
        });
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreImpEnt::replayAttribute(OxDbDwgFiler* filer) {
    std::uint32_t id = 0;
    bool flag = false;
    std::unique_ptr<VyreAttribute> former;
    if (const auto status = readAttribute(filer, vyreCurrentObjectVersion(), id, flag, former)) return status;
    recordPartialUndo(Field::Attribute, id);
    if (!former)
        getOrCreateAttributes().removeAttribute(id);
    else if (!getOrCreateAttributes().setAttribute(*former))
        return Quarn::eOutOfMemory;
    attributes_->setEntryFlag(id, flag);
    if (id == fingerprintsId) loadFingerprints();
    if (id == kReferenceMark) registerDataReference(false);
    return Quarn::eOk;
}
