#pragma once

#include <array>
#include <cstdint>
#include <memory>

// A set of numbers below a given size that finds its lowest number quickly.
//
// It is a tree of bits. The lowest level has a bit for each possible number. Each level above has a bit for each 64-bit
// word of the level below, which is set if that word isn't 0. The top level is a single word.
class NumberSet {
public:
    // Removes all numbers and changes the size. Returns false and changes nothing if memory runs out, which can't
    // happen for sizes up to 64.
    bool resize(std::uint32_t size);
    void add(std::uint32_t number) {
        for (int level = 0;; ++level, number >>= 6) {
            std::uint64_t& word = words_[starts_[level] + (number >> 6)];
            const bool isKnownAbove = word || level == top_;
            word |= std::uint64_t{1} << (number & 63);
            if (isKnownAbove) return;
        }
    }
    void remove(std::uint32_t number);
    // The set must not be empty.
    std::uint32_t lowest() const;

private:
    std::array<std::uint32_t, 6> starts_{};
    int top_ = 0;
    std::uint64_t single_ = 0;
    std::unique_ptr<std::uint64_t[]> many_;
    std::uint64_t* words_ = &single_;
};

// Linear hashing with chained nodes. All hash tables of the module are based on it. Other modules can use these tables,
// but not this template, because it is compiled only for the nodes of the tables.
//
// The table grows and shrinks by one bucket at a time, so no operation has to rehash the whole table. When the average
// number of nodes in a bucket exceeds `maxLoad`, a bucket is split; when it falls below `minLoad`, the last bucket is
// merged with another one. There are always at least 8 buckets. Nodes with equal keys are next to each other in their
// chain, and the latest one comes first.
//
// `Node` must have the members `key` and `next`. This class neither creates nor deletes nodes.
template <class Node, class K>
class LinearHashing {
public:
    using Hash = K (*)(K);  // if null, the key itself is the hash

    LinearHashing(std::uint8_t maxLoad, std::uint8_t minLoad, std::uint32_t size, Hash hash);
    LinearHashing(const LinearHashing&) = delete;
    LinearHashing& operator=(const LinearHashing&) = delete;

    std::uint32_t entryCount() const { return entryCount_; }
    std::uint32_t bucketCount() const { return bucketCount_; }
    std::uint32_t directorySize() const { return directorySize_; }
    std::uint32_t editCount() const { return editCount_; }
    std::uint32_t maxLoad() const { return maxLoad_; }
    std::uint32_t minLoad() const { return minLoad_; }
    bool isUsable() const { return directory_ != nullptr; }

    std::uint32_t addressOf(K key) const {
        const K hash = hash_ ? hash_(key) : key;
        // If the bucket doesn't exist yet, its nodes are still in the bucket whose number lacks the highest bit. This
        // is computed without a branch, because the processor couldn't predict it.
        const bool isMissing = (hash & highMask_) >= bucketCount_;
        return static_cast<std::uint32_t>(hash & (highMask_ >> isMissing));
    }
    // Returns the first node with the key, or null.
    Node* find(K key) const {
        Node* node = directory_[addressOf(key)];
        while (node && node->key != key) node = node->next;
        return node;
    }
    // Returns the link that points to the first node with the key. If there is none, returns the null link at the end
    // of the chain.
    Node** linkOf(K key) {
        Node** link = &directory_[addressOf(key)];
        while (*link && (*link)->key != key) link = &(*link)->next;
        return link;
    }
    Node* bucket(std::uint32_t index) const { return directory_[index]; }
    Node* first() const;
    // Returns the next node of the whole table, or with `sameKey` the next node that has the same key as `node`.
    Node* next(const Node* node, bool sameKey) const;

    // Must be called after a node was linked or unlinked. They update the number of entries, and split or merge
    // buckets. If memory runs out, the bucket is split later.
    void linked(K key);
    void unlinked();
    void replaced() { ++editCount_; }
    bool split();
    void merge();
    // Splits buckets until the number of buckets equals the size of the directory.
    void distribute() {
        while (bucketCount_ < directorySize_ && split()) {
        }
    }
    // Calls `move` with each node, bucket by bucket, and replaces the node by the result.
    template <class Move>
    void moveNodes(Move&& move) {
        for (std::uint32_t bucket = 0; bucket < bucketCount_; ++bucket)
            for (Node** link = &directory_[bucket]; *link; link = &(*link)->next) *link = move(*link);
    }
    // Removes all nodes without accessing them. With `shrink`, the table also returns to its initial size.
    void removeAllNodes(bool shrink);

private:
    Node* firstFrom(std::uint32_t bucket) const;
    bool resize(std::uint32_t size);

    std::uint8_t maxLoad_, minLoad_;
    std::uint32_t initialSize_, directorySize_, bucketCount_;
    std::uint32_t entryCount_ = 0, editCount_ = 0;
    // The numbers of all buckets that contain nodes, and possibly of some that have become empty. Without this set,
    // `first` would search through ever more empty buckets while a caller removes the first node again and again.
    mutable NumberSet filled_;
    K highMask_;
    Hash hash_;
    std::unique_ptr<Node*[]> directory_;
};
