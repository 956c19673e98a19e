#include "Utils/VyreIntegerListT.h"

#include <algorithm>
#include <iterator>
#include <ostream>
#include <unordered_set>

template <class K>
VyreIntegerListT<K>::VyreIntegerListT(const VyreIntegerListT& other) : std::list<K>() {
    append(other);
}

template <class K>
void VyreIntegerListT<K>::merge(const VyreIntegerListT& other) {
    if (other.empty()) return;
    std::unordered_set<K> missing(other.begin(), other.end());
    for (const K value : *this) missing.erase(value);
    bool isLastNew = false;
    for (const K value : other) {
        isLastNew = missing.erase(value) != 0;
        if (isLastNew) add_tail(value);
    }
    // Move the cursor to where it would be if each value of the other list had been searched for.
    cursor_ = isLastNew ? pastLast() : firstOf(other.back());
}

template <class K>
void VyreIntegerListT<K>::append(const VyreIntegerListT& other) {
    std::size_t left = other.size();  // `other` may be this list
    for (auto at = other.begin(); left; --left, ++at) add_tail(*at);
}

template <class K>
void VyreIntegerListT<K>::intersect(const VyreIntegerListT& other) {
    keepWhere(other, true);
}

template <class K>
void VyreIntegerListT<K>::subtract(const VyreIntegerListT& other) {
    keepWhere(other, false);
}

template <class K>
void VyreIntegerListT<K>::keepWhere(const VyreIntegerListT& other, bool wanted) {
    const std::unordered_set<K> held(other.begin(), other.end());
    for (auto at = first(); at != pastLast();) {
        const auto next = std::next(at);
        if (held.contains(*at) != wanted) removeAt(at);
        at = next;
    }
}

template <class K>
VyreIntegerListT<K>& VyreIntegerListT<K>::operator=(const VyreIntegerListT& other) {
    std::list<K>::operator=(other);
    cursor_ = pastLast();
    return *this;
}

template <class K>
int VyreIntegerListT<K>::operator==(const VyreIntegerListT& other) const {
    return static_cast<const std::list<K>&>(*this) == static_cast<const std::list<K>&>(other);
}

template <class K>
int VyreIntegerListT<K>::add_after_index(std::uint32_t position, K value) {
    const auto found = at(position);
    if (found == pastLast()) return 0;
    cursor_ = found;
    this->insert(std::next(found), value);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::add_after_value(K anchor, K value) {
    cursor_ = firstOf(anchor);
    if (cursor_ == pastLast()) return 0;
    this->insert(std::next(cursor_), value);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::add_before_index(std::uint32_t position, K value) {
    const auto found = at(position);
    if (found == pastLast()) return 0;
    cursor_ = found;
    this->insert(found, value);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::add_before_value(K anchor, K value) {
    const auto found = firstOf(anchor);
    if (found == pastLast()) return 0;
    cursor_ = found;
    this->insert(found, value);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::found(K value) const {
    cursor_ = firstOf(value);
    return cursor_ != pastLast();
}

template <class K>
K VyreIntegerListT<K>::get_by_index(std::uint32_t position, int* atEnd) const {
    const auto found = at(position);
    if (found == pastLast()) {
        if (atEnd) *atEnd = 1;
        return 0;
    }
    cursor_ = found;
    return deliver(atEnd);
}

template <class K>
K VyreIntegerListT<K>::get_first(int* atEnd) const {
    cursor_ = first();
    return deliver(atEnd);
}

template <class K>
K VyreIntegerListT<K>::get_next(int* atEnd) const {
    if (cursor_ != pastLast()) ++cursor_;
    return deliver(atEnd);
}

template <class K>
K VyreIntegerListT<K>::get_tail(int* atEnd) const {
    cursor_ = this->empty() ? pastLast() : std::prev(pastLast());
    return deliver(atEnd);
}

template <class K>
int VyreIntegerListT<K>::rem_by_index(std::uint32_t position) {
    const auto found = at(position);
    if (found == pastLast()) return 0;
    removeAt(found);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::rem_by_value(K value) {
    const auto found = firstOf(value);
    if (found == pastLast()) return 0;
    removeAt(found);
    return 1;
}

template <class K>
int VyreIntegerListT<K>::rem_head() {
    if (this->empty()) return 0;
    this->pop_front();
    cursor_ = first();
    return 1;
}

template <class K>
int VyreIntegerListT<K>::rem_tail() {
    if (this->empty()) return 0;
    this->pop_back();
    cursor_ = this->empty() ? pastLast() : std::prev(pastLast());
    return 1;
}

template <class K>
void VyreIntegerListT<K>::rem_all() {
    this->clear();
    cursor_ = pastLast();
}

template <class K>
std::ostream& VyreIntegerListT<K>::writeToStream(std::ostream& stream) const {
    if (this->empty()) return stream << "(empty list)";
    stream << "(" << std::hex;
    int written = 0;
    for (const K value : *this) {
        stream << value << ", ";
        if (++written % 8 == 0) stream << std::endl;
    }
    return stream << ")" << std::dec;
}

template <class K>
typename VyreIntegerListT<K>::Position VyreIntegerListT<K>::at(std::uint32_t position) const {
    return position < this->size() ? std::next(first(), position) : pastLast();
}

template <class K>
typename VyreIntegerListT<K>::Position VyreIntegerListT<K>::firstOf(K value) const {
    return std::find(first(), pastLast(), value);
}

template <class K>
K VyreIntegerListT<K>::deliver(int* atEnd) const {
    const bool none = cursor_ == pastLast();
    if (atEnd) *atEnd = none;
    return none ? 0 : *cursor_;
}

template <class K>
void VyreIntegerListT<K>::removeAt(Position position) {
    if (cursor_ == position) cursor_ = pastLast();
    this->erase(position);
}

template class VyreIntegerListT<std::uint32_t>;
template class VyreIntegerListT<std::uint64_t>;
