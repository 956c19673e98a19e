#pragma once

#include <array>
#include <cstdint>
#include <memory>

// Numbers below a power of two, the lowest of which is found at once.
//
// The lowest level has a bit for each number; each level above has one for each word below it that isn't 0, up to a
// single word.
class NumberSet {
public:
    // Empties it. False, and nothing changed, when there is no memory; none is needed up to 64.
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
    // There must be one.
    std::uint32_t lowest() const;

private:
    std::array<std::uint32_t, 6> starts_{};
    int top_ = 0;
    std::uint64_t single_ = 0;
    std::unique_ptr<std::uint64_t[]> many_;
    std::uint64_t* words_ = &single_;
};

// Linear hashing over chained nodes: the common part of the module's hash tables.
//
// The table grows and shrinks one bucket at a time, so no operation rehashes all of it: a bucket is split whenever the
// average load passes the maximum, and the last one merged back when it falls below the minimum. Never fewer than 8
// buckets. Nodes with equal keys are neighbours in their chain, the most recently linked first.
//
// `Node` has the members `key` and `next`. Nodes are neither made nor freed here.
template <class Node, class K>
class LinearHashing {
public:
    using Hash = K (*)(K);  // null: the key itself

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
        // Buckets that aren't there yet are still part of those in the lower half. No branch: it couldn't be foreseen.
        const bool isMissing = (hash & highMask_) >= bucketCount_;
        return static_cast<std::uint32_t>(hash & (highMask_ >> isMissing));
    }
    // The first node with the key, or null.
    Node* find(K key) const {
        Node* node = directory_[addressOf(key)];
        while (node && node->key != key) node = node->next;
        return node;
    }
    // The link that points to the first node with the key, or the chain's end.
    Node** linkOf(K key) {
        Node** link = &directory_[addressOf(key)];
        while (*link && (*link)->key != key) link = &(*link)->next;
        return link;
    }
    Node* bucket(std::uint32_t index) const { return directory_[index]; }
    Node* first() const;
    // The next of all nodes or, with `sameKey`, of those with the node's key.
    Node* next(const Node* node, bool sameKey) const;

    // Call after linking or unlinking a node: counts it and splits or merges buckets. A split that finds no memory is
    // left for later.
    void linked(K key);
    void unlinked();
    void replaced() { ++editCount_; }
    bool split();
    void merge();
    // Splits until every slot of the directory is in use.
    void distribute() {
        while (bucketCount_ < directorySize_ && split()) {
        }
    }
    // `move` gets each node, bucket by bucket, and answers the one that takes its place.
    template <class Move>
    void moveNodes(Move&& move) {
        for (std::uint32_t bucket = 0; bucket < bucketCount_; ++bucket)
            for (Node** link = &directory_[bucket]; *link; link = &(*link)->next) *link = move(*link);
    }
    // Forgets all nodes; with `shrink`, goes back to the size it was made with.
    void forgetAll(bool shrink);

private:
    Node* firstFrom(std::uint32_t bucket) const;
    bool resize(std::uint32_t size);

    std::uint8_t maxLoad_, minLoad_;
    std::uint32_t initialSize_, directorySize_, bucketCount_;
    std::uint32_t entryCount_ = 0, editCount_ = 0;
    // Whoever empties a table asks for the first node again and again. Holds every bucket that has nodes, and some that
    // had.
    mutable NumberSet filled_;
    K highMask_;
    Hash hash_;
    std::unique_ptr<Node*[]> directory_;
};

// Statistics on the host's command line.
struct LinearHashingReport {
    const char16_t* title;
    std::uint32_t maxLoad, minLoad, buckets, directorySize, entries;
    std::uint64_t memory;
    std::uint32_t (*lengthOf)(const void* table, std::uint32_t bucket);
    const void* table;

    void print(bool verbose) const;
};
