#pragma once

#include <cstdint>
#include <iosfwd>
#include <list>

// A list of integers with a cursor of its own, for ids and other codes.
//
// The cursor stands on a value or at the end; look-ups and getters move it, also on a const list, so one list serves
// one walk at a time. Removing the value that it stands on ends the walk. Values may repeat and are never sorted.
// Positions count from 0. Edits answer 1 when done and 0 when the position or value is absent. Getters take an optional
// `atEnd` that becomes 1 when nothing was delivered (the result is then 0) and 0 otherwise.
template <class K>
class VyreIntegerListT : public std::list<K> {
public:
    VyreIntegerListT() = default;
    VyreIntegerListT(const VyreIntegerListT& other);
    virtual ~VyreIntegerListT() = default;

    virtual std::uint32_t get_count() const { return static_cast<std::uint32_t>(this->size()); }
    // Adds the other's values that aren't here yet, through `add_tail`. The cursor then stands on the other's last
    // value, or at the end where that was new.
    virtual void merge(const VyreIntegerListT& other);
    // Adds all of the other's values, through `add_tail`, so that a filtering subclass admits each.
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
    // "(1, a, ff, )": hexadecimal, eight values a line.
    std::ostream& writeToStream(std::ostream& stream) const;

private:
    using Position = typename std::list<K>::iterator;

    Position pastLast() const { return const_cast<VyreIntegerListT*>(this)->std::list<K>::end(); }
    Position first() const { return const_cast<VyreIntegerListT*>(this)->std::list<K>::begin(); }
    Position at(std::uint32_t position) const;  // the end for a bad position
    Position firstOf(K value) const;
    K deliver(int* atEnd) const;  // the value under the cursor
    void removeAt(Position position);
    // Keeps the values for which "the other list holds it" equals `wanted`.
    void keepWhere(const VyreIntegerListT& other, bool wanted);

    mutable Position cursor_ = std::list<K>::end();
};

extern template class VyreIntegerListT<std::uint32_t>;
extern template class VyreIntegerListT<std::uint64_t>;
