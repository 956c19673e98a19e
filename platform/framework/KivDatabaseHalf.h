#pragma once

#include <memory>

#include "framework/KivImpObj.h"

// The half of a persisted object that the host knows, on top of the host's class `Host`.
//
// A record holds the host's fields, whether an implementation follows, and the implementation's own record. DXF leaves
// the implementation out. A copy takes the host's fields through a copy filer and hands the implementation's over by
// its own `copyFrom`, which may keep some of them back.
template <class Host>
class KivDatabaseHalf : public Host {
public:
    KivDatabaseHalf() = default;
    KivDatabaseHalf(const KivDatabaseHalf&) = delete;
    KivDatabaseHalf& operator=(const KivDatabaseHalf&) = delete;

    // Takes ownership; an implementation that was there before is deleted.
    void attach(KivImpObj* implementation) {
        implementation_.reset(implementation);
        if (implementation) implementation->setDbObject(this);
    }
    KivImpObj* impForRead() const { return implementation_.get(); }
    // Checks and records nothing: placed entities take it at every close, also when open for read only. Undo comes from
    // the write assertions that callers make themselves.
    KivImpObj* impForWrite() { return implementation_.get(); }

    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        if (const auto status = Host::copyFrom(other)) return status;
        const auto* source = dynamic_cast<const KivDatabaseHalf*>(other);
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
    // A record whose implementation this object lacks, or the reverse, is kept as a proxy.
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
