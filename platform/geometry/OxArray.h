#pragma once

#include <algorithm>
#include <cassert>
#include <cstdint>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

// Policies for copying elements. They are only part of the name of the array's type: how elements are copied depends on
// the type of the elements.
template <class T>
class OxArrayMemCopyReallocator;
template <class T>
class OxArrayObjectCopyReallocator;

// The host's dynamic array.
//
// An array of pointers doesn't own the objects. An index out of range is a programming error. When the array is full,
// its memory grows by the grow length, and from 64 elements on it doubles.
template <class T, class Policy = OxArrayMemCopyReallocator<T>>
class OxArray {
public:
    OxArray() noexcept = default;
    explicit OxArray(int physicalLength, int growLength = 8) : growLength_(growLength) {
        assert(growLength > 0);
        setPhysicalLength(physicalLength);
    }
    OxArray(const OxArray& other) : OxArray(0, other.growLength_) { append(other); }
    OxArray(OxArray&& other) noexcept { swap(other); }
    ~OxArray() {
        std::destroy(begin(), end());
        release(data_, physicalLength_);
    }
    OxArray& operator=(const OxArray& other) {
        if (this != &other) OxArray(other).swap(*this);
        return *this;
    }
    OxArray& operator=(OxArray&& other) noexcept {
        OxArray(std::move(other)).swap(*this);
        return *this;
    }
    void swap(OxArray& other) noexcept {
        std::swap(data_, other.data_);
        std::swap(physicalLength_, other.physicalLength_);
        std::swap(logicalLength_, other.logicalLength_);
        std::swap(growLength_, other.growLength_);
    }

    int length() const { return logicalLength_; }
    int logicalLength() const { return logicalLength_; }
    int physicalLength() const { return physicalLength_; }
    int growLength() const { return growLength_; }
    bool isEmpty() const { return logicalLength_ == 0; }

    const T* asArrayPtr() const { return data_; }
    T* asArrayPtr() { return data_; }
    const T* begin() const { return data_; }
    const T* end() const { return data_ + logicalLength_; }
    T* begin() { return data_; }
    T* end() { return data_ + logicalLength_; }

    const T& operator[](int index) const {
        assert(isValid(index));
        return data_[index];
    }
    T& operator[](int index) {
        assert(isValid(index));
        return data_[index];
    }
    const T& first() const { return (*this)[0]; }
    T& first() { return (*this)[0]; }
    const T& last() const { return (*this)[logicalLength_ - 1]; }
    T& last() { return (*this)[logicalLength_ - 1]; }

    // Takes the value by copy, so that it may be an element of the same array. Returns the index of the new element.
    int append(T value) {
        reserveFor(logicalLength_ + 1);
        std::construct_at(end(), std::move(value));
        return logicalLength_++;
    }
    template <class OtherPolicy>
    OxArray& append(const OxArray<T, OtherPolicy>& other) {
        const int count = other.length();
        reserveFor(logicalLength_ + count);
        std::uninitialized_copy(other.begin(), other.end(), end());
        logicalLength_ += count;
        return *this;
    }
    OxArray& insertAt(int index, T value) {
        assert(index >= 0 && index <= logicalLength_);
        append(std::move(value));
        std::rotate(begin() + index, end() - 1, end());
        return *this;
    }

    OxArray& removeAt(int index) {
        assert(isValid(index));
        std::move(begin() + index + 1, end(), begin() + index);
        std::destroy_at(data_ + --logicalLength_);
        return *this;
    }
    // Removes the first element that equals the value. Returns false if there is none.
    bool remove(const T& value) {
        int index;
        if (!find(value, index)) return false;
        removeAt(index);
        return true;
    }
    // Keeps the memory.
    void removeAll() { setLogicalLength(0); }

    bool contains(const T& value) const { return std::find(begin(), end(), value) != end(); }
    bool find(const T& value, int& index) const {
        const T* found = std::find(begin(), end(), value);
        if (found == end()) return false;
        index = static_cast<int>(found - begin());
        return true;
    }

    // New elements have the default value of their type: 0 for numbers, null for pointers.
    OxArray& setLogicalLength(int length) {
        assert(length >= 0);
        if (length > logicalLength_) {
            reserveFor(length);
            std::uninitialized_value_construct(end(), data_ + length);
        } else
            std::destroy(data_ + length, end());
        logicalLength_ = length;
        return *this;
    }
    // Removes the elements that no longer fit.
    OxArray& setPhysicalLength(int length) {
        assert(length >= 0);
        if (length == physicalLength_) return *this;
        if (length < logicalLength_) setLogicalLength(length);
        T* moved = length ? std::allocator<T>().allocate(length) : nullptr;
        if (moved) std::uninitialized_move(begin(), end(), moved);
        std::destroy(begin(), end());
        release(data_, physicalLength_);
        data_ = moved;
        physicalLength_ = length;
        return *this;
    }
    OxArray& setGrowLength(int length) {
        assert(length > 0);
        growLength_ = length;
        return *this;
    }

    friend bool operator==(const OxArray& a, const OxArray& b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }

private:
    bool isValid(int index) const { return index >= 0 && index < logicalLength_; }

    void reserveFor(int length) {
        if (length <= physicalLength_) return;
        const int step = physicalLength_ < 64 ? growLength_ : std::max(growLength_, physicalLength_);
        setPhysicalLength(std::max(length, physicalLength_ + step));
    }
    static void release(T* data, int physicalLength) {
        if (data) std::allocator<T>().deallocate(data, physicalLength);
    }

    // Don't reorder these members: attribute values contain arrays with exactly this layout.
    T* data_ = nullptr;
    std::int32_t physicalLength_ = 0;
    std::int32_t logicalLength_ = 0;
    std::int32_t growLength_ = 8;
};
