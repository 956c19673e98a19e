#pragma once

#include <type_traits>
#include <utility>

// Sets a value for the length of a scope, then puts the former one back.
template <class T>
class ScopedValue {
public:
    ScopedValue(T& place, std::type_identity_t<T> value)
        : place_(place), former_(std::exchange(place, std::move(value))) {}
    ~ScopedValue() { place_ = std::move(former_); }
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;

private:
    T& place_;
    T former_;
};

// Sets a value for a piece of work. Unless the work is done, the former one comes back.
template <class T>
class ProvisionalValue {
public:
    ProvisionalValue(T& place, std::type_identity_t<T> value)
        : place_(place), former_(std::exchange(place, std::move(value))) {}
    ~ProvisionalValue() {
        if (!isKept_) place_ = std::move(former_);
    }
    ProvisionalValue(const ProvisionalValue&) = delete;
    ProvisionalValue& operator=(const ProvisionalValue&) = delete;

    void keep() { isKept_ = true; }

private:
    T& place_;
    T former_;
    bool isKept_ = false;
};

// Something that is going on.
class ScopedMark : public ScopedValue<bool> {
public:
    explicit ScopedMark(bool& mark) : ScopedValue(mark, true) {}
};
