#include "runtime/OxDbObjectId.h"

#include "database/ObjectStore.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "database/OxDbProxy.h"
#include "text/Characters.h"

OxDbHandle::OxDbHandle(const char16_t* text) {
    std::uint64_t value = 0;
    int digits = 0;
    for (; text && *text; ++text, ++digits) {
        const int digit = hexDigitValue(*text);
        if (digit < 0 || digits == 16) return;
        value = value << 4 | static_cast<unsigned>(digit);
    }
    value_ = value;
}

void OxDbHandle::getIntoAsciiBuffer(char16_t (&buffer)[17]) const {
    int length = 1;
    while (length < 16 && value_ >> 4 * length) ++length;
    for (int i = 0; i < length; ++i) buffer[i] = u"0123456789ABCDEF"[value_ >> 4 * (length - 1 - i) & 15];
    buffer[length] = 0;
}

CString OxDbHandle::text() const {
    char16_t buffer[17];
    getIntoAsciiBuffer(buffer);
    return buffer;
}

bool OxDbObjectId::isValid() const {
    return ObjectStore::slotOf(*this);
}

bool OxDbObjectId::isErased() const {
    const ObjectStore::Slot* slot = ObjectStore::slotOf(*this);
    if (!slot) return false;
    if (slot->object) return slot->object->isErased();
    return !ObjectStore::databaseOf(*this)->objects().loader();
}

bool OxDbObjectId::isEffectivelyErased() const {
    const OxDbDatabase* drawing = database();
    // The owners may form a cycle by mistake, so stop after as many steps as there are objects.
    std::size_t steps = drawing ? drawing->objects().size() : 0;
    for (OxDbObjectId id = *this; steps-- > 0;) {
        if (id.isErased()) return true;
        const OxDbObject* object = ObjectStore::objectOf(id);
        if (!object) return false;
        id = object->ownerId();
    }
    return false;
}

OxDbDatabase* OxDbObjectId::database() const {
    return ObjectStore::databaseOf(*this);
}

OxRxClass* OxDbObjectId::objectClass() const {
    const ObjectStore::Slot* slot = ObjectStore::slotOf(*this);
    if (!slot) return nullptr;
    if (slot->object) return slot->object->isA();
    const ObjectLoader* loader = ObjectStore::databaseOf(*this)->objects().loader();
    return loader ? loader->classOf(*this) : nullptr;
}

OxDbHandle OxDbObjectId::handle() const {
    const ObjectStore::Slot* slot = ObjectStore::slotOf(*this);
    return slot ? OxDbHandle(slot->handle) : OxDbHandle();
}

bool isProxyClass(const OxRxClass* objectClass) {
    return objectClass && (objectClass == OxDbProxyObject::desc() || objectClass == OxDbProxyEntity::desc());
}
