/*
 * Stores named blocks of bytes with an object, each in a record of the object's extension
 * dictionary. `setBinaryData` creates the dictionary if needed, then overwrites the record of that
 * name or adds one. `getBinaryData` takes the same way through dictionary and record, and returns
 * a copy.
 */
#include <cstring>

#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbXrecord.h"

Quarn::ErrorStatus OxDbObject::createExtensionDictionary() {
    OxDbDatabase* drawing = database();
    if (!drawing) return Quarn::eNoDatabase;
    // An erased dictionary counts as missing, so a new one takes its place.
    if (!extensionDictionary_.isNull() && !extensionDictionary_.isErased()) return Quarn::eAlreadyInDb;
    beginChange(true);
    NewObject dictionary(std::make_unique<OxDbDictionary>());
    dictionary->setOwnerId(id_);
    OxDbObjectId id;
    if (const auto status = drawing->addOxDbObject(id, dictionary.get())) return status;
    // The object refers to the dictionary only after the drawing has accepted it. If adding fails,
    // the former id stays.
    change(&ObjectAccess::extensionDictionary, id);
    return dictionary.keep();
}

Quarn::ErrorStatus OxDbObject::setBinaryData(const char16_t* name, const void* bytes, std::size_t length) {
    const auto status = createExtensionDictionary();
    // `eAlreadyInDb` is the usual case here and means that the dictionary can be used as it is.
    if (status && status != Quarn::eAlreadyInDb) return status;
    const SmartObject<OxDbDictionary> dictionary(extensionDictionary_, OxDb::kForWrite);
    if (!dictionary) return dictionary.status();

    OxDbObjectId id;
    if (dictionary->getAt(name, id) == Quarn::eOk) {
        const SmartObject<OxDbXrecord> present(id, OxDb::kForWrite);
        return present ? present->setBytes(bytes, length) : present.status();
    }
    NewObject record(std::make_unique<OxDbXrecord>());
    record->setBytes(bytes, length);
    if (const auto status = dictionary->setAt(name, record.get(), id)) return status;
    return record.keep();
}

Quarn::ErrorStatus OxDbObject::getBinaryData(const char16_t* name, void*& bytes, std::size_t& length) const {
    // Cleared first, so that each failure leaves a null pointer and length 0. An empty record
    // gives the same values, but with `eOk`.
    bytes = nullptr;
    length = 0;
    if (extensionDictionary_.isNull()) return Quarn::eKeyNotFound;
    const SmartObject<OxDbDictionary> dictionary(extensionDictionary_);
    if (!dictionary) return dictionary.status();
    OxDbObjectId id;
    if (const auto status = dictionary->getAt(name, id)) return status;
    const SmartObject<OxDbXrecord> record(id);
    if (!record) return record.status();

    const std::vector<std::uint8_t>& kept = record->bytes();
    if (kept.empty()) return Quarn::eOk;
    // The buffer is a separate copy that nothing here keeps track of, so releasing it is up to the
    // caller.
    bytes = oxHeapAlloc(kept.size());
    if (!bytes) return Quarn::eOutOfMemory;
    std::memcpy(bytes, kept.data(), kept.size());
    length = kept.size();
    return Quarn::eOk;
}
