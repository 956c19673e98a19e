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

// A chain of nodes that somebody else makes and frees.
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
    // The node that was unlinked, or null.
    KivSimpleListNode* removeHeadNode() { return removeAfter(nullptr); }
    KivSimpleListNode* removeTailNode() { return removeNode(tail_); }
    KivSimpleListNode* removeNode(KivSimpleListNode* node);

protected:
    // Null stands for the place before the head.
    void insertAfter(KivSimpleListNode* before, KivSimpleListNode* node);
    KivSimpleListNode* removeAfter(KivSimpleListNode* before);

private:
    KivSimpleListNode* head_ = nullptr;
    KivSimpleListNode* tail_ = nullptr;
    std::uint32_t count_ = 0;
};

// Values in a chain, with one cursor: what the two lists below share.
//
// The cursor stands on a node or nowhere. Look-ups move it, also on a const list, so one list serves one walk at a
// time; it never stays on a node that was removed. Removing the head or the tail puts it on the new one, removing an
// inner node takes it away.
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
    void append(const CursorList& other);
    void intersect(const CursorList& other);
    void subtract(const CursorList& other);
    // Appends the other's values that aren't here yet.
    void merge(const CursorList& other);

protected:
    struct Place {
        Node* before = nullptr;
        Node* node = nullptr;  // null: not in the list
        std::uint32_t position = 0;
    };
    Node* head() const { return static_cast<Node*>(getHead()); }
    Node* tail() const { return static_cast<Node*>(getTail()); }
    Place placeOf(const Value& value) const;
    Place placeAt(std::uint32_t position) const;
    Place placeOfNode(const Node* node) const;
    void add(Node* before, const Value& value) { insertAfter(before, new Node(value)); }
    // Nothing where there is no node.
    Value remove(const Place& place);
    Value removeUnderCursor(Node* before);
    // The value under the cursor.
    Value deliver(int* atEnd) const;

    // Takes the cursor away.
    template <class Test>
    void removeWhere(Test&& test);

    mutable Node* cursor_ = nullptr;

private:
    template <class Test>
    Place firstWhere(Test&& test) const;
};

// Pointers whose objects belong to somebody else. They may repeat and may be null.
//
// Positions count from 0. Edits answer 1 when done and 0 when the position or pointer is absent. Getters take an
// optional `atEnd` that becomes 1 when nothing was delivered (the result is then null) and 0 otherwise.
class KivPointerList : public CursorList<void*> {
public:
    void add_head(void* pointer) { add(nullptr, pointer); }
    void add_tail(void* pointer) { add(tail(), pointer); }
    // At the head; 0 when it is there.
    int add_unique(void* pointer);
    // These put the cursor on the anchor. Nothing goes behind a position that holds null.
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
    // The predecessor becomes the cursor, so that `get_next` goes on behind the gap. In place of the head the new one
    // does, and `get_cur` goes on. Who knows the predecessor saves the search for it.
    void* rem_cur(Node* before = nullptr) { return removeUnderCursor(before); }
    void* rem_by_index(std::uint32_t position) { return remove(placeAt(position)); }
    void* rem_by_value(void* pointer) { return remove(placeOf(pointer)); }
    // The first `old` becomes `pointer`. It is removed instead for null and, with `unique`, for a pointer that is in
    // the list.
    int replace(void* old, void* pointer, int unique);
};

// "(0x10, 0x2f)", eight pointers a line.
std::ostream& operator<<(std::ostream& stream, const KivPointerList& list);

struct VyrePointerPair {
    void* first = nullptr;
    void* second = nullptr;
    bool operator==(const VyrePointerPair&) const = default;
};

// The same for pairs of pointers. Getters answer the first and write the second.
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
    // All pairs with that first pointer and, when given, that second one. Answers how many they were.
    std::uint32_t rem_by_value(void* first, void* const* second = nullptr);

private:
    static void* split(const VyrePointerPair& pair, void*& second) {
        second = pair.second;
        return pair.first;
    }
};

extern template class CursorList<void*>;
extern template class CursorList<VyrePointerPair>;
