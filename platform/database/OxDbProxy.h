#pragma once

#include "database/OxDbEntity.h"
#include "filers/DwgRecord.h"
#include "filers/FiledClass.h"

// Replaces an object that can't be read, because its class isn't loaded, its record is damaged, or the class itself
// asked for a proxy.
//
// A proxy can be owned and opened like any other object. The properties of its base class can be changed. The rest of
// the record is kept and written back value by value, so that the ids in it can still be followed and translated.
class OxDbProxy {
public:
    virtual ~OxDbProxy() = default;

    // Creates a proxy for an object of the original class. The proxy is in no drawing. Returns null if memory runs out.
    // A damaged object remains a proxy even when its class is loaded later. Otherwise, a recovered drawing would fail
    // to load again.
    static OxDbObject* make(std::shared_ptr<const FiledClass> original, bool isDamaged);
    // Returns the object as a proxy, or null if it isn't a proxy.
    static const OxDbProxy* of(const OxDbObject* object);
    // Returns the name of the object's class. For a proxy, that is the original class. Returns an empty string if there
    // is no such object.
    static CString classNameOf(OxDbObjectId id);
    // If both objects are proxies, gives the copy the same original class as the source.
    static void copyClass(OxDbObject& copy, const OxDbObject& source);

    const std::shared_ptr<const FiledClass>& originalClass() const { return original_; }
    const DwgRecord& record() const { return record_; }
    bool isDamaged() const { return isDamaged_; }
    bool allows(OxDb::ProxyFlags change) const { return original_->proxyFlags & change; }

protected:
    Quarn::ErrorStatus readRecord(OxDbDwgFiler* filer);

    std::shared_ptr<const FiledClass> original_ = std::make_shared<FiledClass>();
    DwgRecord record_;
    bool isDamaged_ = false;
};

template <class Base>
class OxDbProxyOf : public Base, public OxDbProxy {
public:
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
};

class OxDbProxyObject : public OxDbProxyOf<OxDbObject> {
public:
    OXRX_DECLARE_MEMBERS(OxDbProxyObject);
};

class OxDbProxyEntity : public OxDbProxyOf<OxDbEntity> {
public:
    OXRX_DECLARE_MEMBERS(OxDbProxyEntity);

protected:
    Quarn::ErrorStatus errorMessageFor(OxDb::ProxyFlags change) const override {
        return allows(change) ? Quarn::eOk : Quarn::eNotAllowedForThisProxy;
    }
};
