#include "database/OxDbDictionary.h"

#include "database/GuardedCall.h"
#include "database/OxDbDatabase.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbDictionary)

static const HostClasses classes{{u"OxDbDictionary", u"OxDbNamedEntries", oxrxCreate<OxDbDictionary>}};

std::size_t OxDbDictionary::numEntries() const {
    std::size_t count = 0;
    for (auto entry = entries().begin(); entry != entries().end(); ++entry) ++count;
    return count;
}

Quarn::ErrorStatus OxDbDictionary::getAt(const char16_t* name, OxDbObjectId& id) const {
    const Entry* entry = liveEntry(viewOf(name));
    id = entry ? entry->id : OxDbObjectId();
    return entry ? Quarn::eOk : Quarn::eKeyNotFound;
}

OxDbObjectId OxDbDictionary::defaultId() const {
    return entries().begin()->id;
}

Quarn::ErrorStatus OxDbDictionary::nameAt(OxDbObjectId id, CString& name) const {
    const Entry* entry = liveEntry(id);
    name = entry ? entry->name : CString();
    return entry ? Quarn::eOk : Quarn::eKeyNotFound;
}

Quarn::ErrorStatus findEntry(OxDbObjectId dictionary, const char16_t* name, OxDbObjectId& id) {
    id.setNull();
    const SmartObject<OxDbDictionary> entries(dictionary);
    return entries ? entries->getAt(name, id) : entries.status();
}

Quarn::ErrorStatus OxDbDictionary::setAt(const char16_t* name, OxDbObject* object, OxDbObjectId& id) {
    id.setNull();
    if (!object) return Quarn::eInvalidInput;
    const Entry* present = liveEntry(viewOf(name));
    if (!present) return addAsOwner(name, object, id);
    if (present->id == object->objectId()) {
        id = present->id;
        return Quarn::eOk;
    }
    SmartObject<OxDbObject> replaced(present->id, OxDb::kForWrite);
    if (!replaced) return replaced.status();
    // Restores the erased object unless the new object has taken its place.
    struct Former {
        ~Former() {
            if (!isReplaced) quietly([this] { object.erase(false); });
        }
        OxDbObject& object;
        bool isReplaced = false;
    } former{*replaced};
    if (const auto status = replaced->erase()) return status;
    const auto status = addAsOwner(name, object, id);
    former.isReplaced = !status;
    return status;
}

Quarn::ErrorStatus OxDbDictionary::remove(const char16_t* name) {
    OxDbObjectId removed;
    return remove(name, removed);
}

Quarn::ErrorStatus OxDbDictionary::remove(const char16_t* name, OxDbObjectId& removed) {
    if (const auto status = getAt(name, removed)) return status;
    const SmartObject<OxDbObject> object(removed, OxDb::kForWrite);
    if (!object) {
        removed.setNull();
        return object.status();
    }
    together([&] {
        putEntry(name, {});
        object->setOwnerId({});
    });
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbDictionary::remove(OxDbObjectId id) {
    CString name;
    if (const auto status = nameAt(id, name)) return status;
    return remove(name);
}
