#include "Utils/PointerLists.h"

#include <ostream>

// --- KivSimpleList ---

void KivSimpleList::addNodeTail(KivSimpleListNode* node) {
    if (tail_)
        tail_->setNext(node);
    else
        head_ = node;
    tail_ = node;
    ++count_;
}

void KivSimpleList::addNodeHead(KivSimpleListNode* node) {
    node->setNext(head_);
    head_ = node;
    if (!tail_) tail_ = node;
    ++count_;
}

void KivSimpleList::insertAfter(KivSimpleListNode* before, KivSimpleListNode* node) {
    if (!before) return addNodeHead(node);
    if (before == tail_) return addNodeTail(node);
    node->setNext(before->getNext());
    before->setNext(node);
    ++count_;
}

KivSimpleListNode* KivSimpleList::removeAfter(KivSimpleListNode* before) {
    KivSimpleListNode* const node = before ? before->getNext() : head_;
    if (!node) return nullptr;
    if (before)
        before->setNext(node->getNext());
    else
        head_ = node->getNext();
    if (node == tail_) tail_ = before;
    node->setNext(nullptr);
    --count_;
    return node;
}

KivSimpleListNode* KivSimpleList::removeNode(KivSimpleListNode* node) {
    KivSimpleListNode* before = nullptr;
    for (KivSimpleListNode* at = head_; at; before = at, at = at->getNext())
        if (at == node) return removeAfter(before);
    return nullptr;
}

// --- CursorList ---

template <class Value>
CursorList<Value>& CursorList<Value>::operator=(const CursorList& other) {
    if (this != &other) {
        removeAll();
        append(other);
    }
    return *this;
}

template <class Value>
void CursorList<Value>::removeAll() {
    while (KivSimpleListNode* node = removeHeadNode()) delete static_cast<Node*>(node);
    cursor_ = nullptr;
}

template <class Value>
int CursorList<Value>::operator==(const CursorList& other) const {
    if (get_count() != other.get_count()) return 0;
    const Node* node = head();
    const Node* theirs = other.head();
    for (; node && theirs && node->value == theirs->value; node = node->next()) theirs = theirs->next();
    return !node && !theirs;
}

template <class Value>
void CursorList<Value>::append(const CursorList& other) {
    const Node* const last = other.tail();  // `other` may be this list
    for (const Node* node = other.head(); node; node = node == last ? nullptr : node->next()) add(tail(), node->value);
}

template <class Value>
template <class Test>
void CursorList<Value>::removeWhere(Test&& test) {
    Node* before = nullptr;
    for (Node *node = head(), *next; node; node = next) {
        next = node->next();
        if (test(node->value))
            delete static_cast<Node*>(removeAfter(before));
        else
            before = node;
    }
    cursor_ = nullptr;
}

template <class Value>
void CursorList<Value>::intersect(const CursorList& other) {
    removeWhere([&](const Value& value) { return !(other.cursor_ = other.placeOf(value).node); });
}

template <class Value>
void CursorList<Value>::subtract(const CursorList& other) {
    removeWhere([&](const Value& value) { return (other.cursor_ = other.placeOf(value).node) != nullptr; });
}

template <class Value>
void CursorList<Value>::merge(const CursorList& other) {
    for (const Node* node = other.head(); node; node = node->next()) {
        cursor_ = placeOf(node->value).node;
        if (!cursor_) add(tail(), node->value);
    }
    other.cursor_ = nullptr;
}

template <class Value>
template <class Test>
auto CursorList<Value>::firstWhere(Test&& test) const -> Place {
    Place place{nullptr, head()};
    for (; place.node && !test(place); ++place.position) {
        place.before = place.node;
        place.node = place.node->next();
    }
    return place;
}

template <class Value>
auto CursorList<Value>::placeOf(const Value& value) const -> Place {
    return firstWhere([&](const Place& place) { return place.node->value == value; });
}

template <class Value>
auto CursorList<Value>::placeAt(std::uint32_t position) const -> Place {
    return firstWhere([&](const Place& place) { return place.position == position; });
}

template <class Value>
auto CursorList<Value>::placeOfNode(const Node* node) const -> Place {
    return firstWhere([&](const Place& place) { return place.node == node; });
}

template <class Value>
Value CursorList<Value>::remove(const Place& place) {
    cursor_ = nullptr;
    if (!place.node) return {};
    const bool wasTail = place.node == tail();
    const Value value = place.node->value;
    delete static_cast<Node*>(removeAfter(place.before));
    if (!place.before)
        cursor_ = head();
    else if (wasTail)
        cursor_ = tail();
    return value;
}

template <class Value>
Value CursorList<Value>::removeUnderCursor(Node* before) {
    if (!cursor_) return {};
    const Place place = before && before->next() == cursor_ ? Place{before, cursor_} : placeOfNode(cursor_);
    const Value value = remove(place);
    if (place.before) cursor_ = place.before;
    return value;
}

template <class Value>
Value CursorList<Value>::deliver(int* atEnd) const {
    if (atEnd) *atEnd = cursor_ == nullptr;
    return cursor_ ? cursor_->value : Value{};
}

template class CursorList<void*>;
template class CursorList<VyrePointerPair>;

// --- KivPointerList ---

int KivPointerList::add_unique(void* pointer) {
    if (placeOf(pointer).node) return 0;
    add_head(pointer);
    return 1;
}

int KivPointerList::add_after_index(std::uint32_t position, void* pointer) {
    cursor_ = placeAt(position).node;
    if (!cursor_ || !cursor_->value) return 0;
    add(cursor_, pointer);
    return 1;
}

int KivPointerList::add_after_value(void* anchor, void* pointer) {
    cursor_ = placeOf(anchor).node;
    if (!cursor_) return 0;
    add(cursor_, pointer);
    return 1;
}

int KivPointerList::add_before_index(std::uint32_t position, void* pointer) {
    const Place place = placeAt(position);
    cursor_ = place.node;
    if (!cursor_) return 0;
    add(place.before, pointer);
    return 1;
}

int KivPointerList::add_before_value(void* anchor, void* pointer) {
    const Place place = placeOf(anchor);
    cursor_ = place.node;
    if (!cursor_) return 0;
    add(place.before, pointer);
    return 1;
}

int KivPointerList::found(void* pointer, std::uint32_t* position) const {
    const Place place = placeOf(pointer);
    cursor_ = place.node;
    if (cursor_ && position) *position = place.position;
    return cursor_ != nullptr;
}

void* KivPointerList::get_first(int* atEnd) const {
    cursor_ = head();
    return deliver(atEnd);
}

void* KivPointerList::get_tail(int* atEnd) const {
    cursor_ = tail();
    return deliver(atEnd);
}

void* KivPointerList::get_next(int* atEnd) const {
    if (cursor_) cursor_ = cursor_->next();
    return deliver(atEnd);
}

void* KivPointerList::get_by_index(std::uint32_t position, int* atEnd) const {
    cursor_ = placeAt(position).node;
    return deliver(atEnd);
}

void KivPointerList::set_cur(void* pointer) {
    if (cursor_) cursor_->value = pointer;
}

int KivPointerList::replace(void* old, void* pointer, int unique) {
    const Place place = placeOf(old);
    if (!place.node) return 0;
    if (pointer && !(unique && placeOf(pointer).node)) {
        place.node->value = pointer;
        return 1;
    }
    if (cursor_ == place.node) cursor_ = nullptr;
    delete static_cast<Node*>(removeAfter(place.before));
    return 1;
}

std::ostream& operator<<(std::ostream& stream, const KivPointerList& list) {
    int atEnd = 0;
    void* pointer = list.get_first(&atEnd);
    if (atEnd) return stream << "(empty list)";
    stream << '(' << std::hex;
    for (int written = 1; !atEnd; ++written) {
        stream << pointer;
        pointer = list.get_next(&atEnd);
        if (!atEnd) stream << ", ";
        if (written % 8 == 0) stream << std::endl;
    }
    return stream << ')' << std::dec;
}

// --- VyrePairList ---

int VyrePairList::found(void* first, void* second) const {
    cursor_ = placeOf(VyrePointerPair{first, second}).node;
    return cursor_ != nullptr;
}

void* VyrePairList::get_first(void*& second, int* atEnd) const {
    cursor_ = head();
    return split(deliver(atEnd), second);
}

void* VyrePairList::get_next(void*& second, int* atEnd) const {
    if (cursor_) cursor_ = cursor_->next();
    return split(deliver(atEnd), second);
}

void* VyrePairList::get_tail(void*& second, int* atEnd) const {
    cursor_ = tail();
    return split(deliver(atEnd), second);
}

void VyrePairList::set_cur(void* first, void* second) {
    if (cursor_) cursor_->value = {first, second};
}

std::uint32_t VyrePairList::rem_by_value(void* first, void* const* second) {
    const std::uint32_t count = get_count();
    removeWhere(
        [&](const VyrePointerPair& pair) { return pair.first == first && (!second || pair.second == *second); });
    return count - get_count();
}
