#pragma once

#include <memory>

#include "framework/KivImpObj.h"

// The database half of a persisted object: the part that the host knows, derived from the host's class `Host`. It owns
// the other half, the implementation (KivImpObj.h), which holds the framework's data.
//
// An object's record in a drawing consists of the host's fields, a flag that says whether there is an implementation,
// and the fields of the implementation. DXF files don't contain the implementation. `copyFrom` copies the host's fields
// through a copy filer, and calls `copyFrom` of the implementation, which may leave out some of its fields.
template <class Host>
class KivImplementationOwner : public Host {
public:
    KivImplementationOwner() = default;
    KivImplementationOwner(const KivImplementationOwner&) = delete;
    KivImplementationOwner& operator=(const KivImplementationOwner&) = delete;

    // Takes ownership of the implementation and deletes the previous one.
    void attach(KivImpObj* implementation) {
        implementation_.reset(implementation);
        if (implementation) implementation->setDbObject(this);
    }
    KivImpObj* impForRead() const { return implementation_.get(); }
    // Doesn't check that the object is open for write, because some entities call this whenever they are closed.
    // Callers that change data must call `assertWriteEnabled` themselves, which also records undo.
    KivImpObj* impForWrite() { return implementation_.get(); }

    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        if (const auto status = Host::copyFrom(other)) return status;
        const auto* source = dynamic_cast<const KivImplementationOwner*>(other);
        if (!implementation_ || !source || !source->implementation_) return Quarn::eOk;
        return implementation_->copyFrom(source->implementation_.get());
    }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override {
        if (const auto status = Host::audit(info)) return status;
        return implementation_ ? implementation_->audit(info) : Quarn::eOk;
    }
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        if (const auto status = Host::dwgOutFields(filer)) return status;
        const bool follows = implementation_ && filer->filerType() != OxDbDwgFiler::kCopyFiler;
        if (const auto status = filer->writeBool(follows)) return status;
        return follows ? implementation_->dwgOutFields(filer) : Quarn::eOk;
    }
    // Returns `eMakeMeProxy` if the record has an implementation and this object has none, or the other way round. The
    // host then keeps the record as a proxy.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        if (const auto status = Host::dwgInFields(filer)) return status;
        bool follows = false;
        if (const auto status = filer->readBool(follows)) return status;
        if (filer->filerType() == OxDbDwgFiler::kCopyFiler) return Quarn::eOk;
        if (follows != (implementation_ != nullptr)) return Quarn::eMakeMeProxy;
        return follows ? implementation_->dwgInFields(filer) : Quarn::eOk;
    }

private:
    std::unique_ptr<KivImpObj> implementation_;
};
