#include "runtime/OxRxObject.h"

#include <memory>

#include "runtime/OxRxClass.h"

OXRX_DEFINE_MEMBERS(OxRxObject)

OxRxObject* OxRxObject::clone() const {
    std::unique_ptr<OxRxObject> copy(isA()->create());
    return copy && copy->copyFrom(this) == Quarn::eOk ? copy.release() : nullptr;
}

Quarn::ErrorStatus OxRxObject::copyFrom(const OxRxObject*) {
    return Quarn::eNotImplementedYet;
}

bool OxRxObject::isEqualTo(const OxRxObject* other) const {
    return this == other;
}

int OxRxObject::comparedTo(const OxRxObject* other) const {
    return this == other ? 0 : 1;
}

OxRxObject* OxRxObject::subQueryX(const OxRxClass*) const {
    return nullptr;
}

bool OxRxObject::isKindOf(const OxRxClass* ancestor) const {
    const OxRxClass* const own = isA();  // null if the class isn't registered
    return own && own->isDerivedFrom(ancestor);
}
