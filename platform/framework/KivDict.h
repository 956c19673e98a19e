#pragma once

#include <vector>

#include "framework/KivDbObject.h"

class OxDbDictionary;

// A record that a dictionary holds by name.
class KivDbDictRecord : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbDictRecord);
    using KivDbObject::KivDbObject;

    // The key under which the owner holds it; empty without one.
    virtual CString name() const;
};

class KivImpDictRecord : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivImpDictRecord);
};

// Variables of a drawing.
class KivDbVars : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbVars);
    using KivDbObject::KivDbObject;
};

// The way to the records of one class that a drawing keeps in a named dictionary. The dictionary comes with its first
// record.
class KivDict : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDict);

    // The working drawing for null. `value` and `flag` change nothing.
    explicit KivDict(const CString& name, const OxRxClass* recordClass = KivDbDictRecord::desc(), int value = 0,
                     bool flag = false, OxDbDatabase* drawing = nullptr);

    // False without a drawing, and where something else has the dictionary's name.
    bool isUsable() const;
    bool has(const CString& name) const;
    // `eKeyNotFound` when it isn't there.
    Quarn::ErrorStatus idOf(const CString& name, OxDbObjectId& id) const;
    // Sorted by name.
    Quarn::ErrorStatus ids(std::vector<OxDbObjectId>& ids) const;

    // In no drawing yet, and the caller's until it is added. Null where the class makes no record.
    KivDbDictRecord* newRecord() const;
    // The record stays open. `eInvalidInput` for an empty name, `eDuplicateKey` for one in use.
    Quarn::ErrorStatus add(const CString& name, KivDbDictRecord* record);

private:
    // Null where there is none yet.
    OxDbObjectId dictionaryId() const;

    const CString name_;
    const OxRxClass* const recordClass_;
    OxDbDatabase* const drawing_;
};
