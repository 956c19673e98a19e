#pragma once

#include "database/OxDbEntity.h"
#include "filers/DwgRecord.h"
#include "filers/FiledClass.h"

// Stands in for an object whose class isn't loaded, or whose reader asked for it.
//
// It is owned, opened and counted like any object. What its base class knows can be changed; the rest of the record is
// kept as it was filed and written back value by value, so that its ids are followed and translated all the same.
class OxDbProxy {
public:
    virtual ~OxDbProxy() = default;

    // A proxy for an object of that class, in no drawing. Null when the heap has nothing left. What was damaged stays
    // a proxy for good, so that a recovered drawing can be read again.
    static OxDbObject* make(std::shared_ptr<const FiledClass> original, bool isDamaged);
    // The object as a proxy, or null.
    static const OxDbProxy* of(const OxDbObject* object);
    // What the object's class is called: for a proxy, the one that it stands for. Empty when there is no such object.
    static CString classNameOf(OxDbObjectId id);
    // The copy of a proxy stands for the same class. Without effect on other objects.
    static void copyClass(OxDbObject& copy, const OxDbObject& source);

    const std::shared_ptr<const FiledClass>& originalClass() const { return original_; }
    const DwgRecord& record() const { return record_; }
    bool isDamaged() const { return isDamaged_; }
    bool allows(OxDb::ProxyFlags change) const { return original_->proxyFlags & change; }

protected:
    Quarn::ErrorStatus takeRecord(OxDbDwgFiler* filer);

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
    Quarn::ErrorStatus refusalOf(OxDb::ProxyFlags change) const override {
        return allows(change) ? Quarn::eOk : Quarn::eNotAllowedForThisProxy;
    }
};
