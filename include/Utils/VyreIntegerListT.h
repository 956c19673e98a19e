#pragma once

#include <cstdint>
#include <iosfwd>
#include <list>

// A list of integers, such as ids or other codes, with a cursor.
//
// The cursor is at a value or at the end of the list. Searching and reading move it, even in a const list, so only one
// caller at a time can walk through a list. If the value at the cursor is removed, the cursor moves to the end, and the
// walk is over. `rem_head` and `rem_tail` always move the cursor to the new first or last value.
//
// Values may occur several times, and are never sorted. Positions start at 0. Functions that change the list return 1,
// or 0 if the position or value doesn't exist. Functions that return a value set the optional `atEnd` to 1 if there is
// none, and return 0; otherwise, they set it to 0.
template <class K>
class VyreIntegerListT : public std::list<K> {
public:
    VyreIntegerListT() = default;
    VyreIntegerListT(const VyreIntegerListT& other);
    virtual ~VyreIntegerListT() = default;

    virtual std::uint32_t get_count() const { return static_cast<std::uint32_t>(this->size()); }
    // Adds the values of the other list that aren't in this list yet, by calling `add_tail`. Then moves the cursor to
    // the last value of the other list, or to the end if that value is new.
    virtual void merge(const VyreIntegerListT& other);
    // Adds all values of the other list by calling `add_tail`, so that a subclass can reject some of them.
    virtual void append(const VyreIntegerListT& other);
    virtual void intersect(const VyreIntegerListT& other);
    virtual void subtract(const VyreIntegerListT& other);
    virtual VyreIntegerListT& operator=(const VyreIntegerListT& other);
    virtual int operator==(const VyreIntegerListT& other) const;

    virtual void add_head(K value) { this->push_front(value); }
    virtual void add_tail(K value) { this->push_back(value); }
    virtual int add_after_index(std::uint32_t position, K value);
    virtual int add_after_value(K anchor, K value);
    virtual int add_before_index(std::uint32_t position, K value);
    virtual int add_before_value(K anchor, K value);

    virtual int found(K value) const;
    virtual K get_by_index(std::uint32_t position, int* atEnd = nullptr) const;
    virtual K get_first(int* atEnd = nullptr) const;
    virtual K get_next(int* atEnd = nullptr) const;

    virtual int rem_by_index(std::uint32_t position);
    virtual int rem_by_value(K value);
    virtual int rem_head();
    virtual void rem_all();

    K get_head(int* atEnd = nullptr) const { return get_first(atEnd); }
    K get_tail(int* atEnd = nullptr) const;
    int rem_tail();
    // Needed because the compiler only derives this from an `operator==` that returns a bool.
    bool operator!=(const VyreIntegerListT& other) const { return !(*this == other); }
    // Writes the values in the form "(1, a, ff, )": hexadecimal, with eight values in a line.
    std::ostream& writeToStream(std::ostream& stream) const;

private:
    using Position = typename std::list<K>::iterator;

    Position pastLast() const { return const_cast<VyreIntegerListT*>(this)->std::list<K>::end(); }
    Position first() const { return const_cast<VyreIntegerListT*>(this)->std::list<K>::begin(); }
    Position at(std::uint32_t position) const;  // returns the end if there is no such position
    Position firstOf(K value) const;
    K deliver(int* atEnd) const;  // returns the value at the cursor
    void removeAt(Position position);
    // Keeps the values that are in the other list if `wanted` is true, or those that aren't in it if `wanted` is false.
    void keepWhere(const VyreIntegerListT& other, bool wanted);

    mutable Position cursor_ = std::list<K>::end();
};

extern template class VyreIntegerListT<std::uint32_t>;
extern template class VyreIntegerListT<std::uint64_t>;
