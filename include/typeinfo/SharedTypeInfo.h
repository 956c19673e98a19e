#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// Holds a type info together with the registry, or others: who is the last one deletes it.
class SharedTypeInfo {
public:
    SharedTypeInfo(std::nullptr_t = nullptr) {}
    SharedTypeInfo(std::unique_ptr<VyreAttributeTypeInfo> own) : SharedTypeInfo(own.release()) {}
    // Null is fine.
    explicit SharedTypeInfo(VyreAttributeTypeInfo* info) : info_(info) {
        if (info_) info_->addReference();
    }
    SharedTypeInfo(SharedTypeInfo&& other) noexcept : info_(std::exchange(other.info_, nullptr)) {}
    SharedTypeInfo& operator=(SharedTypeInfo other) noexcept {
        std::swap(info_, other.info_);
        return *this;
    }
    ~SharedTypeInfo() {
        if (info_ && info_->releaseReference() < 1) delete info_;
    }

    explicit operator bool() const { return info_; }
    VyreAttributeTypeInfo* get() const { return info_; }
    VyreAttributeTypeInfo* operator->() const { return info_; }
    VyreAttributeTypeInfo& operator*() const { return *info_; }

private:
    VyreAttributeTypeInfo* info_ = nullptr;
};
