#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbNamedEntries.h"

// A named record in a symbol table, such as a layer.
class OxDbSymbolTableRecord : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbSymbolTableRecord);

    const CString& getName() const;
    // Fails with `eInvalidInput` if the name is empty, and with `eDuplicateKey` if another record of the table has that
    // name.
    Quarn::ErrorStatus setName(const char16_t* name);
    // Doesn't copy the name if this record is in a table.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    OXDB_FILED_FIELDS;
    friend class OxDbSymbolTable;
    CString name_;
};

// A symbol table of a drawing: records by name, in the order in which they were added. Names are stored as typed, but
// compared without regard to case.
class OxDbSymbolTable : public OxDbNamedEntries {
public:
    OXRX_DECLARE_MEMBERS(OxDbSymbolTable);

    bool has(const char16_t* name) const;
    // Fails with `eKeyNotFound` if there is no such record.
    Quarn::ErrorStatus getAt(const char16_t* name, OxDbObjectId& id) const;
    // Makes the table the owner of the record, which remains open. Fails with `eInvalidInput` if the name is empty, and
    // with `eDuplicateKey` if it is already in use. After a failure, the record still belongs to the caller. The name
    // "*U" gets the next free number, as in "*U12".
    [[nodiscard]] Quarn::ErrorStatus add(OxDbSymbolTableRecord* record, OxDbObjectId& id);

    // Returns the records for loops such as `for (const auto& entry : table->records())`. Records may be added and
    // removed during the loop. `entry.name` is in lower case; use `getName` of the record to show a name.
    Entries records(bool skipErased = true) const { return entriesInOrder(skipErased); }

private:
    friend class OxDbSymbolTableRecord;
    int lastAnonymous_ = 0;
};

// Create a record with the given name. The first function expects a table that is open for write; the second one opens
// it.
template <class Record>
Quarn::ErrorStatus addNewRecord(OxDbSymbolTable& table, const char16_t* name, OxDbObjectId& id) {
    NewObject record(std::make_unique<Record>());
    if (const auto status = record->setName(name)) return status;
    if (const auto status = table.add(record.get(), id)) return status;
    return record.keep();
}
template <class Record>
Quarn::ErrorStatus addNewRecord(OxDbObjectId table, const char16_t* name, OxDbObjectId& id) {
    const SmartObject<OxDbSymbolTable> records(table, OxDb::kForWrite);
    return records ? addNewRecord<Record>(*records, name, id) : records.status();
}

class OxDbLayerTableRecord : public OxDbSymbolTableRecord {
public:
    OXRX_DECLARE_MEMBERS(OxDbLayerTableRecord);

    OXDB_FIELD(OxCmColor, color, setColor, OxCmEntityColor(OxCmEntityColor::kByIndex, 7));
    OXDB_FIELD(bool, isFrozen, setIsFrozen, false);
    OXDB_FIELD(bool, isLocked, setIsLocked, false);
    OXDB_FIELD(bool, isOff, setIsOff, false);
    OXDB_FIELD(bool, isPlottable, setIsPlottable, true);
    OXDB_FIELD(OxDbHardPointerId, linetypeObjectId, setLinetypeObjectId);
    OXDB_FIELD(std::int32_t, lineWeight, setLineWeight, OxDb::kLineWeightDefault);
    OXDB_FIELD(OxDbHardPointerId, plotStyleNameId, setPlotStyleNameId);
    OXDB_FIELD(OxCmTransparency, transparency, setTransparency);
    // Whether the layer is frozen in new viewports.
    OXDB_FIELD(bool, isFrozenInNewViewports, setIsFrozenInNewViewports, false);
    OXDB_FILED_FIELDS;
    // `OxDbEntity` reads `isLocked_` directly, because entities are locked even while the layer itself is open for
    // write.
    friend class OxDbEntity;
};

class OxDbViewportTableRecord : public OxDbSymbolTableRecord {
public:
    OXRX_DECLARE_MEMBERS(OxDbViewportTableRecord);

    OXDB_FIELD(std::int16_t, number, setNumber, 0);  // 0 if the viewport isn't shown
    OXDB_FIELD(OxDbHardPointerId, visualStyle, setVisualStyle);
    OXDB_FILED_FIELDS;
};

// Records that only have a name.
#define OXDB_PLAIN_RECORDS(entry)                                                               \
    entry(OxDbLinetypeTableRecord) entry(OxDbTextStyleTableRecord) entry(OxDbRegAppTableRecord) \
        entry(OxDbViewTableRecord) entry(OxDbUCSTableRecord)
#define OXDB_PLAIN_RECORD(Class)                 \
    class Class : public OxDbSymbolTableRecord { \
    public:                                      \
        OXRX_DECLARE_MEMBERS(Class);             \
    };
OXDB_PLAIN_RECORDS(OXDB_PLAIN_RECORD)
#undef OXDB_PLAIN_RECORD
