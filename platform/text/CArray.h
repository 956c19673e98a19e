#pragma once

#include <concepts>
#include <type_traits>
#include <vector>

#include "text/CException.h"
#include "text/CObject.h"

// An array that grows as needed and owns copies of its elements. A bad index throws CInvalidArgException.
template <class T, class Argument = const T&>
class CArray : public CObject {
public:
    int GetSize() const { return static_cast<int>(elements_.size()); }
    int GetCount() const { return GetSize(); }
    int GetUpperBound() const { return GetSize() - 1; }
    bool IsEmpty() const { return elements_.empty(); }
    void SetSize(int size) {
        if (size < 0) AfxThrowInvalidArgException();
        elements_.resize(size);
    }

    const T& GetAt(int index) const { return elements_[checked(index)]; }
    T& GetAt(int index) { return elements_[checked(index)]; }
    const T& operator[](int index) const { return GetAt(index); }
    T& operator[](int index) { return GetAt(index); }
    void SetAt(int index, Argument element) { GetAt(index) = element; }
    // Sets an element. If the index is beyond the end, the array grows, and new elements before the index get default
    // values.
    void SetAtGrow(int index, Argument element) {
        if (index >= GetSize()) {
            const T copy = element;  // `element` may be in this array
            SetSize(index + 1);
            elements_[index] = copy;
        } else {
            SetAt(index, element);
        }
    }

    // Both return the index of the first new element.
    int Add(Argument element) {
        elements_.push_back(element);
        return GetUpperBound();
    }
    int Append(const CArray& other) {
        const int at = GetSize();
        const std::vector<T> copy = other.elements_;  // `other` may be this array
        elements_.insert(elements_.end(), copy.begin(), copy.end());
        return at;
    }
    void Copy(const CArray& other) { elements_ = other.elements_; }

    // If the index is beyond the end, the array first grows up to the index.
    void InsertAt(int index, Argument element, int count = 1) {
        if (index < 0 || count < 0) AfxThrowInvalidArgException();
        const T copy = element;
        if (index > GetSize()) SetSize(index);
        elements_.insert(elements_.begin() + index, count, copy);
    }
    void RemoveAt(int index, int count = 1) {
        if (index < 0 || count < 0 || index > GetSize() - count) AfxThrowInvalidArgException();
        elements_.erase(elements_.begin() + index, elements_.begin() + index + count);
    }
    void RemoveAll() { elements_.clear(); }

    auto begin() const { return elements_.begin(); }
    auto end() const { return elements_.end(); }
    auto begin() { return elements_.begin(); }
    auto end() { return elements_.end(); }

private:
    int checked(int index) const {
        if (index < 0 || index >= GetSize()) AfxThrowInvalidArgException();
        return index;
    }

    std::vector<T> elements_;
};

// Arrays and lists of pointers never own the objects that they point to.
using CPtrArray = CArray<void*, void*>;

template <class Base, class Pointer>
requires std::same_as<Base, CPtrArray> && std::is_pointer_v<Pointer>
class CTypedPtrArray : public CArray<Pointer, Pointer> {
};
