/*
 * Lets callers that hold only an object's id read and write its attributes. Each function opens
 * the object for the length of the call, finds its attribute bin and forwards the request to it.
 * Functions that only query open the object for reading, and the setters ask for write mode. If no
 * bin can be reached, the caller gets an error status, a default value, false or ~0u, or, from the
 * functions that return nothing, no sign at all.
 */
#include "settings/tree/AttributesById.h"

#include "Utils/KivULongList.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"

using Key = VyreAttributeTableKey;
using Quarn::ErrorStatus;

namespace {

// Opens an object until the end of the scope, and gives access to its attributes.
class OpenedBin {
public:
    explicit OpenedBin(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead)
        : object_(id, mode), bin_(static_cast<VyreAttributeBin*>(vyreGetAttributeBin(object_.get()))) {}

    // False covers two failures: the object couldn't be opened, or it opened but has no attribute
    // bin. Test this before using the arrow operator, which returns the pointer unchecked.
    explicit operator bool() const { return bin_; }
    VyreAttributeBin* operator->() const { return bin_; }
    // Meaningful only after the bool test has failed. It has no success result for an open object:
    // even one with a bin would be reported as a proxy or as the wrong type.
    ErrorStatus status() const {
        if (!object_) return object_.status();
        return isProxyClass(object_->isA()) ? Quarn::eNotAllowedForThisProxy : Quarn::eWrongObjectType;
    }

private:
    // Must stay declared before `bin_`. Members are initialized in the order of declaration, and
    // `bin_` is computed from the open object.
    const SmartObject<OxDbObject> object_;
    // The cast in the constructor is safe, because all objects with attributes are derived from VyreAttributeBin.
    VyreAttributeBin* const bin_;
};

}  // namespace

// The getter returns `Type()` on failure, which can equal a stored value such as 0 or false, so
// only `status` tells them apart. Callers that don't need that may pass a null `status`.
#define VYRE_DEFINE_BY_ID(Name, Type, BinName)                                                                       \
    Type getObjectAttribute##Name(OxDbObjectId object, std::uint32_t id, ErrorStatus* status, const Key& key) {      \
        const OpenedBin bin(object);                                                                                 \
        if (bin) return bin->get##BinName(id, status, key);                                                          \
        if (status) *status = bin.status();                                                                          \
        return Type();                                                                                               \
    }                                                                                                                \
    ErrorStatus setObjectAttribute##Name(OxDbObjectId object, std::uint32_t id, const Type& value, const Key& key) { \
        const OpenedBin bin(object, OxDb::kForWrite);                                                                \
        return bin ? bin->set##BinName(id, value, key) : bin.status();                                               \
    }
// An entry with the name Bool, for example, yields `getObjectAttributeBool` and
// `setObjectAttributeBool`.
VYRE_ATTRIBUTES_BY_ID(VYRE_DEFINE_BY_ID)

bool getObjectAttribute(OxDbObjectId object, VyreAttribute& attribute, const Key& key) {
    const OpenedBin bin(object);
    return bin && bin->getAttribute(attribute, key);
}

ErrorStatus setObjectAttribute(OxDbObjectId object, const VyreAttribute& attribute, const Key& key) {
    const OpenedBin bin(object, OxDb::kForWrite);
    if (!bin) return bin.status();
    // The bin reports only success or failure, so every refusal becomes `eNotApplicable`, while a
    // failed opening keeps its own status.
    return bin->setAttribute(attribute, key) ? Quarn::eOk : Quarn::eNotApplicable;
}

bool getObjectAttributeFlag(OxDbObjectId object, std::uint32_t id) {
    const OpenedBin bin(object);
    return bin && bin->getEntryFlag(id);
}

void setObjectAttributeFlag(OxDbObjectId object, std::uint32_t id, bool flag) {
    if (const OpenedBin bin(object, OxDb::kForWrite); bin) bin->setEntryFlag(id, flag);
}

// If there is no bin, `ids` keeps whatever the caller had in it.
void getObjectAttributes(OxDbObjectId object, KivULongList& ids, const Key& key) {
    if (const OpenedBin bin(object); bin) bin->getAttrIds(ids, key);
}

void getObjectAttributesEx(OxDbObjectId object, KivULongList& ids, const Key& key, bool flag) {
    if (const OpenedBin bin(object); bin) bin->getAttrIds(ids, key, flag);
}

void getObjectNameTemplateAttrIds(OxDbObjectId object, KivULongList& ids, const Key& key) {
    if (const OpenedBin bin(object); bin) bin->getNameTemplateAttrIds(ids, key);
}

std::uint32_t getObjectCollectionAttrIds(OxDbObjectId object, KivULongList& ids, const Key& key, bool flag) {
    const OpenedBin bin(object);
    // Failure gives 4294967295, not 0, so a test for a non-zero result would take it for success.
    return bin ? bin->getCollectionAttrIds(ids, key, flag) : ~0u;
}

bool getObjectReserved25(OxDbObjectId object) {
    const OpenedBin bin(object);
    return bin && bin->reserved25();
}

std::uint32_t getObjectReserved29(OxDbObjectId object) {
    const OpenedBin bin(object);
    return bin ? bin->reserved29() : ~0u;
}
