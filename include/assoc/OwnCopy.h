#pragma once

#include <memory>

// Holds an optional object on the heap. Unlike `std::unique_ptr`, it can be copied, and a copy has its own object. Two
// holders are equal if both are empty or if their objects are equal.
template <class T>
class OwnCopy {
public:
    OwnCopy() = default;
    OwnCopy(const OwnCopy& other) : object_(other ? std::make_unique<T>(*other) : nullptr) {}
    OwnCopy(OwnCopy&&) noexcept = default;
    OwnCopy& operator=(OwnCopy other) noexcept {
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

    friend bool operator==(const OwnCopy& a, const OwnCopy& b) {
        return a.object_ == b.object_ || (a && b && *a == *b);
    }

private:
    std::unique_ptr<T> object_;
};
