#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// A pointer that shares the ownership of a type info with the registry and with other SharedTypeInfo objects. The last
// owner deletes the type info.
class SharedTypeInfo {
public:
    SharedTypeInfo(std::nullptr_t = nullptr) {}
    SharedTypeInfo(std::unique_ptr<VyreAttributeTypeInfo> own) : SharedTypeInfo(own.release()) {}
    // `info` may be null.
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
