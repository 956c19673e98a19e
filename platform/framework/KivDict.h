#pragma once

#include <vector>

#include "framework/KivDbObject.h"

class OxDbDictionary;

// Base class of records that a dictionary holds by name.
class KivDbDictRecord : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbDictRecord);
    using KivDbObject::KivDbObject;

    // Returns the record's key in the dictionary that owns it, or an empty string if there is none.
    virtual CString name() const;
};

class KivImpDictRecord : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivImpDictRecord);
};

// Base class of objects that hold variables of a drawing.
class KivDbVars : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbVars);
    using KivDbObject::KivDbObject;
};

// Gives access to the records of one class in a named dictionary of a drawing. The dictionary is created when the first
// record is added.
class KivDict : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDict);

    // If `drawing` is null, the working drawing is used. `value` and `flag` have no effect.
    explicit KivDict(const CString& name, const OxRxClass* recordClass = KivDbDictRecord::desc(), int value = 0,
                     bool flag = false, OxDbDatabase* drawing = nullptr);

    // Returns false if there is no drawing, or if the drawing uses the name for something that isn't a dictionary.
    bool isUsable() const;
    bool has(const CString& name) const;
    // Returns `eKeyNotFound` if there is no such record.
    Quarn::ErrorStatus idOf(const CString& name, OxDbObjectId& id) const;
    // Returns the ids of all records, sorted by name.
    Quarn::ErrorStatus ids(std::vector<OxDbObjectId>& ids) const;

    // Creates a record that is in no drawing yet. The caller owns it until it is added. Returns null if the record
    // class can't create objects.
    KivDbDictRecord* newRecord() const;
    // Adds the record, which stays open. Returns `eInvalidInput` if the name is empty, and `eDuplicateKey` if it is in
    // use.
    Quarn::ErrorStatus add(const CString& name, KivDbDictRecord* record);

private:
    // Returns the null id if there is no dictionary yet.
    OxDbObjectId dictionaryId() const;

    const CString name_;
    const OxRxClass* const recordClass_;
    OxDbDatabase* const drawing_;
};
