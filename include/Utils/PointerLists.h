#pragma once

#include <cstdint>
#include <iosfwd>

class KivSimpleListNode {
public:
    KivSimpleListNode* getNext() const { return next_; }
    void setNext(KivSimpleListNode* next) { next_ = next; }

private:
    KivSimpleListNode* next_ = nullptr;
};

// A linked list of nodes that the caller creates and deletes.
class KivSimpleList {
public:
    KivSimpleList() = default;
    KivSimpleList(const KivSimpleList&) = delete;
    KivSimpleList& operator=(const KivSimpleList&) = delete;
    virtual ~KivSimpleList() = default;

    virtual void addNodeTail(KivSimpleListNode* node);
    virtual void addNodeHead(KivSimpleListNode* node);
    virtual std::uint32_t get_count() const { return count_; }

    KivSimpleListNode* getHead() const { return head_; }
    KivSimpleListNode* getTail() const { return tail_; }
    // These return the removed node, or null if there was none.
    KivSimpleListNode* removeHeadNode() { return removeAfter(nullptr); }
    KivSimpleListNode* removeTailNode() { return removeNode(tail_); }
    KivSimpleListNode* removeNode(KivSimpleListNode* node);

protected:
    // Insert or remove a node after `before`. If `before` is null, that is the head of the list.
    void insertAfter(KivSimpleListNode* before, KivSimpleListNode* node);
    KivSimpleListNode* removeAfter(KivSimpleListNode* before);

private:
    KivSimpleListNode* head_ = nullptr;
    KivSimpleListNode* tail_ = nullptr;
    std::uint32_t count_ = 0;
};

// A linked list of values with a cursor. Base class of the two lists below.
//
// The cursor is at a node or nowhere. Searching moves it, even in a const list, so only one caller at a time can walk
// through a list. The cursor is never at a removed node: removing the head moves it to the new head, removing the tail
// moves it to the new tail, and removing any other node leaves it nowhere.
template <class Value>
class CursorList : public KivSimpleList {
public:
    struct Node : KivSimpleListNode {
        explicit Node(const Value& value) : value(value) {}
        Node* next() const { return static_cast<Node*>(getNext()); }
        Value value;
    };

    CursorList() = default;
    CursorList(const CursorList& other) : KivSimpleList() { append(other); }
    CursorList& operator=(const CursorList& other);
    ~CursorList() override { CursorList::removeAll(); }

    virtual void removeAll();

    int operator==(const CursorList& other) const;
    bool operator!=(const CursorList& other) const { return !(*this == other); }
    void append(const CursorList& other);
    void intersect(const CursorList& other);
    void subtract(const CursorList& other);
    // Appends the values of the other list that aren't in this list yet.
    void merge(const CursorList& other);

protected:
    struct Place {
        Node* before = nullptr;
        Node* node = nullptr;  // null if the value isn't in the list
        std::uint32_t position = 0;
    };
    Node* head() const { return static_cast<Node*>(getHead()); }
    Node* tail() const { return static_cast<Node*>(getTail()); }
    Place placeOf(const Value& value) const;
    Place placeAt(std::uint32_t position) const;
    Place placeOfNode(const Node* node) const;
    void add(Node* before, const Value& value) { insertAfter(before, new Node(value)); }
    // Returns the removed value, or null if the place has no node.
    Value remove(const Place& place);
    Value removeUnderCursor(Node* before);
    // Returns the value at the cursor.
    Value deliver(int* atEnd) const;

    // Afterwards, the cursor is nowhere.
    template <class Test>
    void removeWhere(Test&& test);

    mutable Node* cursor_ = nullptr;

private:
    template <class Test>
    Place firstWhere(Test&& test) const;
};

// A list of pointers. It doesn't own the objects. Pointers may be null and may occur several times.
//
// Positions start at 0. Functions that change the list return 1, or 0 if the position or pointer doesn't exist.
// Functions that return a pointer set the optional `atEnd` to 1 if there is none, and return null; otherwise, they set
// it to 0.
class KivPointerList : public CursorList<void*> {
public:
    void add_head(void* pointer) { add(nullptr, pointer); }
    void add_tail(void* pointer) { add(tail(), pointer); }
    // Adds the pointer at the head. Returns 0 if it is already in the list.
    int add_unique(void* pointer);
    // These move the cursor to the pointer next to which they insert. `add_after_index` fails if the pointer at that
    // position is null.
    int add_after_index(std::uint32_t position, void* pointer);
    int add_after_value(void* anchor, void* pointer);
    int add_before_index(std::uint32_t position, void* pointer);
    int add_before_value(void* anchor, void* pointer);

    int found(void* pointer, std::uint32_t* position = nullptr) const;
    void* get_first(int* atEnd = nullptr) const;
    void* get_tail(int* atEnd = nullptr) const;
    void* get_next(int* atEnd = nullptr) const;
    void* get_by_index(std::uint32_t position, int* atEnd = nullptr) const;
    void* get_cur(int* atEnd = nullptr) const { return deliver(atEnd); }
    void set_cur(void* pointer);
    Node* save_cursor(Node*& node) const { return node = cursor_; }
    void restore_cursor(Node* node) const { cursor_ = node; }

    void* rem_head() { return remove({nullptr, head()}); }
    void* rem_tail() { return remove(placeOfNode(tail())); }
    // Removes the pointer at the cursor, and moves the cursor to the previous one, so that `get_next` returns the
    // pointer after the removed one. If the head is removed, the cursor moves to the new head instead, and the caller
    // continues with `get_cur`. Passing the previous node as `before` saves a search.
    void* rem_cur(Node* before = nullptr) { return removeUnderCursor(before); }
    void* rem_by_index(std::uint32_t position) { return remove(placeAt(position)); }
    void* rem_by_value(void* pointer) { return remove(placeOf(pointer)); }
    // Replaces the first occurrence of `old` by `pointer`. If `pointer` is null, or if `unique` is set and `pointer` is
    // already in the list, `old` is only removed.
    int replace(void* old, void* pointer, int unique);
};

// Writes the pointers in the form "(0x10, 0x2f)", with eight pointers in a line.
std::ostream& operator<<(std::ostream& stream, const KivPointerList& list);

struct VyrePointerPair {
    void* first = nullptr;
    void* second = nullptr;
    bool operator==(const VyrePointerPair&) const = default;
};

// A list of pairs of pointers, with the same functions. Functions that return a pair return the first pointer and write
// the second one to an argument.
class VyrePairList : public CursorList<VyrePointerPair> {
public:
    void add_head(void* first, void* second) { add(nullptr, {first, second}); }
    void add_tail(void* first, void* second) { add(tail(), {first, second}); }

    int found(void* first, void* second) const;
    void* get_first(void*& second, int* atEnd = nullptr) const;
    void* get_next(void*& second, int* atEnd = nullptr) const;
    void* get_tail(void*& second, int* atEnd = nullptr) const;
    void set_cur(void* first, void* second);

    void* rem_head(void*& second) { return split(remove({nullptr, head()}), second); }
    void* rem_tail(void*& second) { return split(remove(placeOfNode(tail())), second); }
    void* rem_cur(void*& second, Node* before = nullptr) { return split(removeUnderCursor(before), second); }
    // Removes all pairs with that first pointer. If `second` isn't null, the second pointer must match too. Returns the
    // number of removed pairs.
    std::uint32_t rem_by_value(void* first, void* const* second = nullptr);

private:
    static void* split(const VyrePointerPair& pair, void*& second) {
        second = pair.second;
        return pair.first;
    }
};

extern template class CursorList<void*>;
extern template class CursorList<VyrePointerPair>;
