/*
 * Keeps the objects of an owner under names, and records single changes of entries for undo.
 * Additions pass through adopt, which sets the owner and adds the object to the drawing if needed,
 * and then reach putEntry, as do renaming and removal. From there, replaceEntry writes the undo
 * record before it changes names_. applyPartialUndo reads such a record and calls replaceEntry
 * with the former entry. Entries of erased objects stay in names_, so liveEntry has to filter them
 * out.
 */
#include "database/OxDbNamedEntries.h"

#include "database/ErasedOwners.h"
#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "filers/FieldFiler.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbNamedEntries)

static const HostClasses classes{{u"OxDbNamedEntries", u"OxDbObject"}};

OxDbNamedEntries::Entries::Iterator& OxDbNamedEntries::Entries::Iterator::operator++() {
    // The search continues from a number and not from a stored position, so a loop can go on after
    // the current entry has been removed.
    const Entry* next = names_->after(entry_.number);
    while (next && skipErased_ && next->id.isErased()) next = names_->after(next->number);
    // At the end, the empty entry has a null id, which is what the comparison with the sentinel
    // tests.
    entry_ = next ? *next : Entry{};
    return *this;
}

OxDbNamedEntries::Entries OxDbNamedEntries::entriesInOrder(bool skipErased) const {
    assertReadEnabled();
    return {names_, skipErased};
}

const OxDbNamedEntries::Entry* OxDbNamedEntries::liveEntry(std::u16string_view name) const {
    assertReadEnabled();
    const Entry* entry = names_.find(name);
    return entry && !entry->id.isErased() ? entry : nullptr;
}

const OxDbNamedEntries::Entry* OxDbNamedEntries::liveEntry(OxDbObjectId id) const {
    assertReadEnabled();
    const Entry* entry = names_.find(id);
    return entry && !entry->id.isErased() ? entry : nullptr;
}

// Sets the owner first, so that listeners which are notified of the new object can already see it.
Quarn::ErrorStatus adopt(OxDbObject& owner, OxDbObject* object, OxDbObjectId& id) {
    id.setNull();
    if (!object) return Quarn::eNullObjectPointer;
    OxDbDatabase* drawing = owner.database();
    if (!drawing) return Quarn::eNoDatabase;
    // An object that is already in this drawing may move to another owner, but not to one that it
    // owns itself, because that would close a loop.
    if (object->database() && (object->database() != drawing || isOwnedBy(owner.objectId(), object->objectId())))
        return Quarn::eInvalidInput;
    owner.assertWriteEnabled(false, true);

    const OxDbObjectId formerOwner = object->ownerId();
    auto status = object->setOwnerId(owner.objectId());
    if (!status && !object->database()) {
        status = drawing->addOxDbObject(id, object);
        // The drawing refused the object, so the owner that was set above is taken back.
        if (status) object->setOwnerId(formerOwner);
    }
    if (!status) id = object->objectId();
    return status;
}

void OxDbNamedEntries::removeFromOwner(OxDbObjectId owner, OxDbObjectId id) {
    const SmartObject<OxDbNamedEntries> entries(owner, OxDb::kForWrite, true);
    // The name is copied, because the call removes the entry that holds it.
    if (const Entry* const entry = entries ? entries->names_.find(id) : nullptr)
        entries->putEntry(CString(entry->name), {});
}

void disown(OxDbObject& object, OxDbObjectId formerOwner, bool wasAdded) {
    // Only an object that adopt added is taken out of the drawing. One that was there before just
    // gets its former owner back.
    if (wasAdded) object.database()->removeNewObject(object);
    object.setOwnerId(formerOwner);
}

Quarn::ErrorStatus OxDbNamedEntries::addAsOwner(const CString& name, OxDbObject* object, OxDbObjectId& id) {
    // The id is captured by reference, because adopt sets it only shortly before it calls this.
    return adopt(*this, object, id, [&] { putEntry(name, id); });
}

bool OxDbNamedEntries::hasLostItsName(const OxDbObject& object) {
    const SmartObject<OxDbNamedEntries> owner(object.ownerId());
    return owner && owner->lost_.contains(object.objectId());
}

bool OxDbNamedEntries::restoreEntryOf(OxDbObject& owned, bool hasReturned) {
    const auto find = [&](const Entry& entry) { return names_.find(entry.name); };
    // Passing the former number puts the entry back in its former position.
    return lost_.restore(owned.objectId(), hasReturned, find, [&](const Entry& entry) {
        const accessOxDbObjectForWrite writing(this);
        putEntry(entry.name, entry.id, entry.number);
    });
}

Quarn::ErrorStatus OxDbNamedEntries::renameEntry(const CString& from, const CString& to) {
    const Entry* present = liveEntry(from);
    if (!present) return Quarn::eKeyNotFound;
    if (from == to) return Quarn::eOk;
    if (liveEntry(to)) return Quarn::eDuplicateKey;
    // A copy is needed, because removing the old name also removes the entry to which `present`
    // points.
    const Entry entry = *present;
    // Without the grouping, a failure of the second step would leave the object without a name. An
    // entry with number 2 keeps it, and so stays between 1 and 3.
    together([&] {
        putEntry(from, {});
        putEntry(to, entry.id, entry.number);
    });
    return Quarn::eOk;
}

void OxDbNamedEntries::putEntry(const CString& name, OxDbObjectId id, std::uint64_t number) {
    // No automatic undo record is wanted here, because replaceEntry records just this entry.
    assertWriteEnabled(false, true);
    replaceEntry(names_.find(name), name, id, number);
}

void OxDbNamedEntries::replaceEntry(const Entry* present, const CString& name, OxDbObjectId id, std::uint64_t number) {
    if (OxDbDwgFiler* undo = undoFiler()) {
        // A name that had no entry is recorded with a null id, so undoing the change removes the
        // name again.
        Entry former = present ? *present : Entry{name, {}, 0};
        undo->writeAddress(desc());
        FieldWriter record(undo);
        readOrWriteEntry(record, former);
        // applyPartialUndo reads the former entry and then this id, so both places must keep the
        // same order.
        undo->writeSoftPointerId(id);
    }
    lost_.replace(present, id, [&] {
        if (id.isNull())
            names_.remove(name);
        else
            names_.put(name, id, number);
    });
}

// Restores the entry that a name had before the undone change. Usually, the present entry is the one that this change
// had added.
Quarn::ErrorStatus OxDbNamedEntries::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    // Records that a base class has written are left to that class.
    if (recorder != desc()) return OxDbObject::applyPartialUndo(filer, recorder);
    Entry former;
    OxDbSoftPointerId entered;
    FieldReader record(filer);
    readOrWriteEntry(record, former);
    if (const auto status = record.value(entered)) return status;
    assertWriteEnabled(false, true);
    const Entry* const present = names_.find(former.name);
    if (lost_.mustBeKept(present, entered, former.id)) return Quarn::eOk;
    // Restoring goes through replaceEntry, so it is recorded in turn whenever there is an undo
    // filer.
    replaceEntry(present, former.name, former.id, former.number);
    return Quarn::eOk;
}

// The number of an entry is only filed for undo, which needs it to restore the entry's position.
template <class Fields>
Quarn::ErrorStatus OxDbNamedEntries::readOrWriteEntry(Fields& record, Entry& entry) const {
    // The id is filed as an owning reference. It is copied in for writing and back out for
    // reading, since both directions share this code.
    OxDbHardOwnershipId id = entry.id;
    record.value(entry.name);
    record.value(id);
    if (record.filer->filerType() == OxDbDwgFiler::kUndoFiler) record.value(entry.number);
    entry.id = id;
    return record.status();
}

Quarn::ErrorStatus OxDbNamedEntries::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbObject::dwgOutFields(filer)) return status;
    FieldWriter record(filer);
    // Drawing files leave out erased objects, while other filers also get their entries.
    const Entries entries(names_, filer->filerType() == OxDbDwgFiler::kFileFiler);
    std::uint32_t count = 0;
    // The reader needs the count first, so the entries are visited twice with the same filter.
    for (auto next = entries.begin(); next != entries.end(); ++next) ++count;
    record.value(count);
    for (Entry entry : entries) readOrWriteEntry(record, entry);
    return record.status();
}

Quarn::ErrorStatus OxDbNamedEntries::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbObject::dwgInFields(filer)) return status;
    FieldReader record(filer);
    OrderedNames names;
    std::uint32_t count = 0;
    record.value(count);
    // Stops at the first error, so a wrong count can't keep the loop running after the data has
    // ended.
    for (std::uint32_t i = 0; i < count && !record.status(); ++i) {
        Entry entry;
        // Objects that weren't copied have a null id and get no entry.
        if (!readOrWriteEntry(record, entry) && !entry.id.isNull()) names.put(entry.name, entry.id, entry.number);
    }
    // Undo keeps the present entries: each change of an entry has its own record, and entries that were created on
    // demand must remain. If the fields of another dictionary are copied to one in a drawing, that one also keeps its
    // own entries.
    const auto type = filer->filerType();
    const bool staysAsItIs = type == OxDbDwgFiler::kUndoFiler || type == OxDbDwgFiler::kCopyFiler;
    // The entries have been read even if they are dropped here, so that the filer stands at
    // whatever follows them. A copy that is in no drawing yet does take them over.
    if (!staysAsItIs || !database()) names_ = std::move(names);
    return record.status();
}
