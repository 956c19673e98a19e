#pragma once

#include <memory>

// Holds an optional object on the heap. Unlike `std::unique_ptr`, it can be copied, and a copy has its own object. Two
// holders are equal if both are empty or if their objects are equal.
template <class T>
class CopyableOptional {
public:
    CopyableOptional() = default;
    CopyableOptional(const CopyableOptional& other) : object_(other ? std::make_unique<T>(*other) : nullptr) {}
    CopyableOptional(CopyableOptional&&) noexcept = default;
    CopyableOptional& operator=(CopyableOptional other) noexcept {
        object_.swap(other.object_);
        return *this;
    }

    T& emplace(T value = {}) {
        object_ = std::make_unique<T>(std::move(value));
        return *object_;
    }
    void reset() { object_.reset(); }

    bool has_value() const { return object_ != nullptr; }
    explicit operator bool() const { return has_value(); }
    T* get() const { return object_.get(); }
    T& operator*() const { return *object_; }
    T* operator->() const { return object_.get(); }

    friend bool operator==(const CopyableOptional& a, const CopyableOptional& b) {
        return a.object_ == b.object_ || (a && b && *a == *b);
    }

private:
    std::unique_ptr<T> object_;
};
