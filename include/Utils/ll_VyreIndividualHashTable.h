#pragma once

#include "Utils/LinearHashing.h"

// What a caller's object begins with to stand in a `ll_VyreIndividualHashTable`.
struct VyreIndividualHashNode {
    std::uint32_t key = 0;
    VyreIndividualHashNode* next = nullptr;
};

// The linear-hashing table over nodes that the caller owns: nothing is allocated for an entry, and results are nodes.
// The key is the hash.
class ll_VyreIndividualHashTable {
public:
    using Node = VyreIndividualHashNode;

    ll_VyreIndividualHashTable(const std::uint8_t& maxLoad, const std::uint8_t& minLoad, const std::uint32_t& size)
        : table_(maxLoad, minLoad, size, nullptr) {}

protected:
    virtual void insert_node(Node* node, Node** link) {
        node->next = *link;
        *link = node;
    }

public:
    virtual ~ll_VyreIndividualHashTable() = default;

    // 0 when the key is there and may not repeat.
    int add(Node* node, bool allowDuplicates = false);
    // The present node, or links the given one. Without `existed` it always links.
    Node* add_or_get(Node* node, int* existed = nullptr);
    // The node takes the place of the one with its key, which is handed back; else it is added and the answer is null.
    Node* replace(Node* node);
    Node* get(const std::uint32_t& key) const { return table_.find(key); }
    Node* rem(const std::uint32_t& key);
    // The node under the cursor.
    Node* rem();
    Node* rem_first(std::uint32_t& key);
    Node* get_first_node() const { return table_.first(); }
    // Moves the cursor, which the last `add`, `add_or_get` or `replace` has set.
    Node* get_next_node(bool sameKey = false);
    // Forgets all nodes and leaves them untouched.
    void reset(const bool& shrink);

    std::uint32_t get_count() const { return table_.entryCount(); }
    std::uint32_t bucketCount() const { return table_.bucketCount(); }
    std::uint32_t get_edit_count() const { return table_.editCount(); }
    void dump(bool verbose = false) const;

    // Walks every node without the cursor.
    struct Iterator {
        const ll_VyreIndividualHashTable* table;
        Node* current;

        Node* advance() { return current = current ? table->table_.next(current, false) : nullptr; }
    };
    Iterator iterator() const { return {this, table_.first()}; }

private:
    Node* removeAt(Node** link);

    LinearHashing<Node, std::uint32_t> table_;
    Node* cursor_ = nullptr;
};
