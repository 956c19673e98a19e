#pragma once

#include "Utils/LinearHashing.h"

// To be stored in a `ll_VyreIndividualHashTable`, an object must derive from this node.
struct VyreIndividualHashNode {
    std::uint32_t key = 0;
    VyreIndividualHashNode* next = nullptr;
};

// A hash table of nodes that the caller owns. Adding an entry allocates no memory for it. The functions return nodes.
// The hash of a node is its key.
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

    // Returns 0 if the key exists and `allowDuplicates` is false.
    int add(Node* node, bool allowDuplicates = false);
    // Returns the existing node, or adds the given one and returns it. If `existed` is null, always adds the node.
    Node* add_or_get(Node* node, int* existed = nullptr);
    // Replaces the existing node with the same key and returns the replaced node. If there is none, adds the node and
    // returns null.
    Node* replace(Node* node);
    Node* get(const std::uint32_t& key) const { return table_.find(key); }
    Node* rem(const std::uint32_t& key);
    // Removes the node at the cursor.
    Node* rem();
    Node* rem_first(std::uint32_t& key);
    Node* get_first_node() const { return table_.first(); }
    // Moves the cursor to the next node and returns that node. A walk begins where the last call of `add`, `add_or_get`
    // or `replace` has left the cursor.
    Node* get_next_node(bool sameKey = false);
    // Removes all nodes without accessing them.
    void reset(const bool& shrink);

    std::uint32_t get_count() const { return table_.entryCount(); }
    std::uint32_t bucketCount() const { return table_.bucketCount(); }
    std::uint32_t get_edit_count() const { return table_.editCount(); }
    void dump(bool verbose = false) const;

    // Visits all nodes without using the cursor.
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
