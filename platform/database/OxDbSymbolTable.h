#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbNamedEntries.h"

// A named record of one of a drawing's tables.
class OxDbSymbolTableRecord : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbSymbolTableRecord);

    const CString& getName() const;
    // `eInvalidInput` for an empty name, `eDuplicateKey` when the table has a record of that name.
    Quarn::ErrorStatus setName(const char16_t* name);
    // A record of a table keeps its own name.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    OXDB_FILED_FIELDS;
    friend class OxDbSymbolTable;
    CString name_;
};

// One of the tables of a drawing: its records by name. Names keep their case and compare without it; the order of
// adding stays.
class OxDbSymbolTable : public OxDbNamedEntries {
public:
    OXRX_DECLARE_MEMBERS(OxDbSymbolTable);

    bool has(const char16_t* name) const;
    // 0, or `eKeyNotFound` when there is no such record.
    Quarn::ErrorStatus getAt(const char16_t* name, OxDbObjectId& id) const;
    // The table becomes the owner; the record stays open. `eInvalidInput` for an empty name, `eDuplicateKey` when it is
    // taken; after a failure the record is still the caller's. A block named "*U" gets the next free number behind it.
    [[nodiscard]] Quarn::ErrorStatus add(OxDbSymbolTableRecord* record, OxDbObjectId& id);

    // `for (const auto& entry : table->records())`: ids in the order of adding, safe while records come and go. The
    // entries' names are keys for comparing; ask the record for its name.
    Entries records(bool skipErased = true) const { return entriesInOrder(skipErased); }

private:
    friend class OxDbSymbolTableRecord;
    int lastAnonymous_ = 0;
};

// A new record of that name. The table is open for write, or is opened for it.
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
    // Whether new viewports show the layer frozen.
    OXDB_FIELD(bool, isFrozenInNewViewports, setIsFrozenInNewViewports, false);
    OXDB_FILED_FIELDS;
    // For the lock on entities, which holds also while the layer is open for write.
    friend class OxDbEntity;
};

class OxDbViewportTableRecord : public OxDbSymbolTableRecord {
public:
    OXRX_DECLARE_MEMBERS(OxDbViewportTableRecord);

    OXDB_FIELD(std::int16_t, number, setNumber, 0);  // 0: not shown
    OXDB_FIELD(OxDbHardPointerId, visualStyle, setVisualStyle);
    OXDB_FILED_FIELDS;
};

// Records that are no more than their name.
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
