/*
 * Keeps the name in each record in step with the entry in its table. The table finds entries by a
 * lower-case key from `keyOf`, while the record stores the spelling as typed. `add` enters a
 * record under its key, and `setName` later renames the entry first and the record second.
 * Renaming the block of an attached drawing also renames the records that carry the block's name
 * as a prefix.
 */
#include "database/OxDbSymbolTable.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "runtime/HostRuntime.h"

// The last line covers the classes listed in `OXDB_PLAIN_RECORDS`. The class table below doesn't
// use that list, so a new plain record needs a row there too.
OXRX_DEFINE_MEMBERS(OxDbSymbolTable)
OXRX_DEFINE_MEMBERS(OxDbSymbolTableRecord)
OXRX_DEFINE_MEMBERS(OxDbLayerTableRecord)
OXRX_DEFINE_MEMBERS(OxDbViewportTableRecord)
OXDB_PLAIN_RECORDS(OXRX_DEFINE_MEMBERS)

static const HostClasses classes{
    {u"OxDbSymbolTable", u"OxDbNamedEntries", oxrxCreate<OxDbSymbolTable>},
    {u"OxDbSymbolTableRecord", u"OxDbObject"},
    {u"OxDbLayerTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbLayerTableRecord>},
    {u"OxDbViewportTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbViewportTableRecord>},
    {u"OxDbLinetypeTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbLinetypeTableRecord>},
    {u"OxDbTextStyleTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbTextStyleTableRecord>},
    {u"OxDbRegAppTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbRegAppTableRecord>},
    {u"OxDbViewTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbViewTableRecord>},
    {u"OxDbUCSTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbUCSTableRecord>},
};

OXDB_DEFINE_FILING(OxDbSymbolTableRecord, OxDbObject, record(name_))
OXDB_DEFINE_FILING(OxDbLayerTableRecord, OxDbSymbolTableRecord,  //
                   record(color_), record(isFrozen_), record(isLocked_), record(isOff_), record(isPlottable_),
                   record(linetypeObjectId_), record(lineWeight_), record(plotStyleNameId_), record(transparency_),
                   record(isFrozenInNewViewports_))
OXDB_DEFINE_FILING(OxDbViewportTableRecord, OxDbSymbolTableRecord, record(number_), record(visualStyle_))

namespace {

// Takes a copy, because `MakeLower` changes the string in place. Lookups, additions and renames
// must all use this key: "Walls" and "WALLS" both become "walls".
CString keyOf(CString name) {
    return name.MakeLower();
}

// Renames the records that belong to an attached drawing after its block was renamed. Their names are "block|record".
void renameShown(const OxDbDatabase& drawing, const CString& from, const CString& to) {
    // The bar is part of the key, so renaming "Site" affects "Site|Walls" but not "Site2|Walls" or
    // the block "Site" itself. With the new name "Plan", `Mid(4)` keeps "|Walls", which gives
    // "Plan|Walls".
    const CString key = keyOf(from + u'|');
    for (const OxDbObjectId id :
         {drawing.linetypeTableId(), drawing.textStyleTableId(), drawing.layerTableId(), drawing.blockTableId()})
        if (const SmartObject<OxDbSymbolTable> table(id); table)
            for (const auto& entry : table->records())
                if (entry.name.View().starts_with(key.View()))
                    if (const SmartObject<OxDbSymbolTableRecord> record(entry.id, OxDb::kForWrite); record)
                        record->setName(to + record->getName().Mid(from.GetLength()));
}

}  // namespace

const CString& OxDbSymbolTableRecord::getName() const {
    assertReadEnabled();
    return name_;
}

Quarn::ErrorStatus OxDbSymbolTableRecord::setName(const char16_t* name) {
    if (viewOf(name).empty()) return Quarn::eInvalidInput;
    assertWriteEnabled();
    CString next = name;  // allocated before the table's entry changes
    // A record without an owner has no entry to rename, as when `addNewRecord` names a new one. If
    // the table refuses the new key, `name_` is still unchanged.
    if (SmartObject<OxDbSymbolTable> table(ownerId(), OxDb::kForWrite); table)
        if (const auto status = table->renameEntry(keyOf(name_), keyOf(next))) return status;
    // The former name is needed below to find the records with the old prefix.
    const CString former = std::exchange(name_, std::move(next));
    const auto* const block = dynamic_cast<const OxDbBlockTableRecord*>(this);
    if (block && database() && !block->xrefPath().IsEmpty()) renameShown(*database(), former, name_);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbSymbolTableRecord::copyFrom(const OxRxObject* other) {
    // The base class may overwrite the name while copying. A record in a table gets its own name
    // back, since its entry is still filed under that name.
    CString name = name_;
    const auto status = OxDbObject::copyFrom(other);
    if (!ownerId().isNull()) name_ = std::move(name);
    return status;
}

bool OxDbSymbolTable::has(const char16_t* name) const {
    return liveEntry(keyOf(name));
}

Quarn::ErrorStatus OxDbSymbolTable::getAt(const char16_t* name, OxDbObjectId& id) const {
    const Entry* entry = liveEntry(keyOf(name));
    id = entry ? entry->id : OxDbObjectId();
    return entry ? Quarn::eOk : Quarn::eKeyNotFound;
}

Quarn::ErrorStatus OxDbSymbolTable::add(OxDbSymbolTableRecord* record, OxDbObjectId& id) {
    // The id is null after each failure that is found before `addAsOwner`.
    id.setNull();
    if (!record || record->getName().IsEmpty()) return Quarn::eInvalidInput;
    const CString name = record->getName();
    // The name "*U" enters the loop even if it is free itself, because `free == name` holds at
    // first. With `lastAnonymous_` at 11, it tries "*U12", then "*U13" if that is taken. Other
    // names skip the loop and fail below if they are in use.
    CString free = name;
    while (name == u"*U" && (free == name || has(free))) free.Format(u"*U%d", ++lastAnonymous_);
    if (has(free)) return Quarn::eDuplicateKey;
    // The record is renamed before it joins the table, so that its name and its key agree.
    if (free != name) record->setName(free);
    return addAsOwner(keyOf(free), record, id);
}
