/*
 * Finds, lists and adds records in a dictionary that is itself an entry of the drawing's named
 * objects dictionary. No method keeps the dictionary's id; each looks it up again by name, so a
 * dictionary that `add` has just made is seen by the next call. A missing dictionary counts as an
 * empty one.
 */
#include "framework/KivDict.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "framework/KivObjectLists.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDbDictRecord)
OXRX_DEFINE_MEMBERS(KivImpDictRecord)
OXRX_DEFINE_MEMBERS(KivDbVars)
OXRX_DEFINE_MEMBERS(KivDict)

static const HostClasses classes{
    {u"KivDbDictRecord", u"KivDbObject", oxrxCreate<KivDbDictRecord>},
    {u"KivImpDictRecord", u"KivImpObj"},
    {u"KivDbVars", u"KivDbObject", oxrxCreate<KivDbVars>},
    {u"KivDict", u"OxRxObject"},
};

CString KivDbDictRecord::name() const {
    return kivObjectName(objectId());
}

// Called once, in the constructor, so a `KivDict` stays with its drawing when the working drawing
// changes later.
static OxDbDatabase* orWorkingDrawing(OxDbDatabase* drawing) {
    return drawing ? drawing : oxdbWorkingDatabase();
}

KivDict::KivDict(const CString& name, const OxRxClass* recordClass, int, bool, OxDbDatabase* drawing)
    : name_(name), recordClass_(recordClass), drawing_(orWorkingDrawing(drawing)) {}

OxDbObjectId KivDict::dictionaryId() const {
    OxDbObjectId id;
    if (!drawing_) return id;
    const SmartObject<OxDbDictionary> named(drawing_->namedObjectsDictionaryId());
    if (named) named->getAt(name_, id);
    return id;
}

bool KivDict::isUsable() const {
    const OxDbObjectId id = dictionaryId();
    // A null id means that the name is still free. An id that doesn't open as a dictionary makes
    // the name unusable.
    return drawing_ && (id.isNull() || SmartObject<OxDbDictionary>(id));
}

bool KivDict::has(const CString& name) const {
    OxDbObjectId id;
    return !idOf(name, id);
}

Quarn::ErrorStatus KivDict::idOf(const CString& name, OxDbObjectId& id) const {
    id.setNull();
    const SmartObject<OxDbDictionary> dictionary(dictionaryId());
    return dictionary ? dictionary->getAt(name, id) : Quarn::eKeyNotFound;
}

Quarn::ErrorStatus KivDict::ids(std::vector<OxDbObjectId>& ids) const {
    ids.clear();
    if (!isUsable()) return Quarn::eInvalidInput;
    const SmartObject<OxDbDictionary> dictionary(dictionaryId());
    // Nothing has been added yet, which is a success with an empty list.
    if (!dictionary) return Quarn::eOk;
    std::vector<std::pair<CString, OxDbObjectId>> byName;
    for (const auto& entry : dictionary->entries()) byName.emplace_back(entry.name, entry.id);
    // Pairs compare by name first, and the name is the dictionary key.
    std::ranges::sort(byName);
    for (const auto& entry : byName) ids.push_back(entry.second);
    return Quarn::eOk;
}

KivDbDictRecord* KivDict::newRecord() const {
    std::unique_ptr<OxRxObject> made(recordClass_ ? recordClass_->create() : nullptr);
    auto* const record = dynamic_cast<KivDbDictRecord*>(made.get());
    // If the cast fails, `made` keeps the object and deletes it.
    if (record) made.release();
    return record;
}

Quarn::ErrorStatus KivDict::add(const CString& name, KivDbDictRecord* record) {
    // Checked before anything is created, so that bad input doesn't leave an empty dictionary
    // behind. `isUsable` also ensures that `drawing_` isn't null below.
    if (name.IsEmpty() || !record || !isUsable()) return Quarn::eInvalidInput;
    if (has(name)) return Quarn::eDuplicateKey;
    OxDbObjectId id = dictionaryId();
    if (id.isNull())
        if (const auto status = findOrMakeEntry<OxDbDictionary>(drawing_->namedObjectsDictionaryId(), name_, id))
            return status;
    const SmartObject<OxDbDictionary> dictionary(id, OxDb::kForWrite);
    // `id` is the dictionary's until here, then serves as the output for the record's id.
    return dictionary ? dictionary->setAt(name, record, id) : dictionary.status();
}
