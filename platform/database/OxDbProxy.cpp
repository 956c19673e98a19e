/*
 * Stands in for objects that can't be read and files them without losing data. `make` picks an
 * entity or an object proxy and attaches the original class. `dwgInFields` then lets the base
 * class read its fields and keeps the rest in `record_`, and `dwgOutFields` writes both parts back
 * in the same order. `OxDbProxyOf` gives these overrides to both proxy classes, while the
 * `OxDbProxy` part holds the state that they share.
 */
#include "database/OxDbProxy.h"

#include "database/ObjectStore.h"
#include "filers/DwgPlayer.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbProxyObject)
OXRX_DEFINE_MEMBERS(OxDbProxyEntity)

static const HostClasses classes{
    {u"OxDbProxyObject", u"OxDbObject", oxrxCreate<OxDbProxyObject>},
    {u"OxDbProxyEntity", u"OxDbEntity", oxrxCreate<OxDbProxyEntity>},
};

OxDbObject* OxDbProxy::make(std::shared_ptr<const FiledClass> original, bool isDamaged) {
    OxDbObject* const object = original->isEntity ? static_cast<OxDbObject*>(new (std::nothrow) OxDbProxyEntity)
                                                  : new (std::nothrow) OxDbProxyObject;
    if (!object) return nullptr;
    // `OxDbObject` and `OxDbProxy` are unrelated bases, so this is a cast across the hierarchy. It
    // can't fail, because both classes created above derive from `OxDbProxy`.
    auto& proxy = dynamic_cast<OxDbProxy&>(*object);
    proxy.original_ = std::move(original);
    proxy.isDamaged_ = isDamaged;
    return object;
}

const OxDbProxy* OxDbProxy::of(const OxDbObject* object) {
    if (const auto* const entity = oxrxCast<OxDbProxyEntity>(object)) return entity;
    return oxrxCast<OxDbProxyObject>(object);
}

CString OxDbProxy::classNameOf(OxDbObjectId id) {
    // The proxy is asked first, because its own runtime class is just one of the two proxy
    // classes.
    if (const OxDbProxy* const proxy = of(ObjectStore::objectOf(id))) return proxy->originalClass()->name;
    const OxRxClass* const oxClass = id.objectClass();
    return oxClass ? CString(oxClass->name()) : CString();
}

void OxDbProxy::copyClass(OxDbObject& copy, const OxDbObject& source) {
    auto* const to = const_cast<OxDbProxy*>(of(&copy));
    const OxDbProxy* const from = of(&source);
    if (!to || !from) return;
    // Both proxies share one `FiledClass` from here on. The class isn't among the fields that
    // `dwgOutFields` writes, so it has to be copied separately.
    to->original_ = from->original_;
    to->isDamaged_ = from->isDamaged_;
}

Quarn::ErrorStatus OxDbProxy::readRecord(OxDbDwgFiler* filer) {
    auto* const player = dynamic_cast<DwgPlayer*>(filer);
    if (!player) return Quarn::eInvalidInput;
    // Takes what the base class has left unread, so this must run after `Base::dwgInFields`. Only
    // a `DwgPlayer` is accepted; with another filer, `record_` stays as it was.
    record_ = player->readRest();
    return player->filerStatus();
}

template <class Base>
Quarn::ErrorStatus OxDbProxyOf<Base>::copyFrom(const OxRxObject* other) {
    const auto* const source = dynamic_cast<const OxDbObject*>(other);
    const auto status = Base::copyFrom(other);
    if (!status && source) copyClass(*this, *source);
    return status;
}

template <class Base>
Quarn::ErrorStatus OxDbProxyOf<Base>::subErase(bool erasing) {
    // The flag matters only for erasing. Restoring an erased proxy goes to the base class even if
    // the original class forbids erasure.
    return !erasing || allows(OxDb::kEraseAllowed) ? Base::subErase(erasing) : Quarn::eNotAllowedForThisProxy;
}

template <class Base>
Quarn::ErrorStatus OxDbProxyOf<Base>::dwgInFields(OxDbDwgFiler* filer) {
    const auto status = Base::dwgInFields(filer);
    return status ? status : readRecord(filer);
}

template <class Base>
Quarn::ErrorStatus OxDbProxyOf<Base>::dwgOutFields(OxDbDwgFiler* filer) const {
    const auto status = Base::dwgOutFields(filer);
    return status ? status : record_.writeTo(filer, this->database());
}

// The member functions are defined in this source file, so a proxy with another base class needs
// its own line here to link.
template class OxDbProxyOf<OxDbObject>;
template class OxDbProxyOf<OxDbEntity>;
