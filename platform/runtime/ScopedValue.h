#pragma once

#include <type_traits>
#include <utility>

// Sets a variable until the end of the scope, then restores its previous value.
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

// Sets a variable. Its previous value is restored at the end of the scope unless `keep` was called.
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

// Sets a flag to true until the end of the scope.
class ScopedMark : public ScopedValue<bool> {
public:
    explicit ScopedMark(bool& mark) : ScopedValue(mark, true) {}
};
