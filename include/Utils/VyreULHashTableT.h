#pragma once

#include <memory>

#include "Utils/LinearHashing.h"

template <class K>
struct VyreHashNode {
    VyreHashNode* next;
    K key;
    void* data;
};

// A hash table from integers to pointers. It doesn't own the objects that the pointers refer to. `K`, the type of the
// keys, is std::uint32_t or std::uint64_t.
//
// The table has a cursor. `get`, `add`, `get_first` and `get_next` move it, so even reading changes the table.
// `get_next` returns the next entry of the whole table, bucket by bucket, or with `sameKey` the next entry with the
// same key. Entries that are added during such a walk may be skipped. If the entry at the cursor is removed, the walk
// is over.
template <class K>
class VyreULHashTableT {
public:
    VyreULHashTableT(std::uint8_t maxLoad, std::uint8_t minLoad, std::uint32_t size, K (*hash)(K) = nullptr)
        : table_(maxLoad, minLoad, size, hash) {}
    virtual ~VyreULHashTableT() = default;

    // Adds an entry and returns `data`. Returns null if the key exists and `allowDuplicates` is false. If a key has
    // several entries, the latest one comes first.
    void* add(K key, void* data, bool allowDuplicates = false);
    // Returns the data of the existing entry, or adds an entry and returns `data`. If `existed` is null, always adds an
    // entry.
    void* add_or_get(K key, void* data, int* existed = nullptr);
    // Replaces the data of the existing entry, or adds an entry.
    void remap(K key, void* data, int* existed = nullptr);
    void* get(K key) const {
        cursor_ = table_.find(key);
        return cursor_ ? cursor_->data : nullptr;
    }
    void* get_first(K* key = nullptr, int* atEnd = nullptr) const;
    void* get_next(bool sameKey = false, K* key = nullptr, int* atEnd = nullptr) const;
    void* rem(K key);
    // Removes the entry at the cursor.
    void* rem();
    void* rem_first(K* key = nullptr);

    std::uint32_t get_count() const { return table_.entryCount(); }
    bool is_usable() const { return table_.isUsable(); }
    // Returns whether any key has the same data in both tables. Moves both cursors.
    int overlaps(const VyreULHashTableT& other) const;
    void distribute() { table_.distribute(); }
    void dump(bool verbose = false) const;

    std::uint32_t bucketCount() const { return table_.bucketCount(); }
    std::uint32_t get_edit_count() const { return table_.editCount(); }

protected:
    using HashNodeT = VyreHashNode<K>;

    // Inserts a new node at `link`, which is the pointer in the bucket or in the previous node.
    virtual void insert_node(HashNodeT* node, HashNodeT** link) {
        node->next = *link;
        *link = node;
    }

private:
    void* insertAt(HashNodeT** link, K key, void* data);
    void* removeAt(HashNodeT** link);
    void* deliver(K* key, int* atEnd) const;
    // Must be called before the place of a new entry is determined, because it may move all nodes.
    void reserveNode() {
        if (!free_) growPool();
    }
    void growPool();

    LinearHashing<HashNodeT, K> table_;
    mutable HashNodeT* cursor_ = nullptr;
    // The array with all nodes. Each time it grows, the nodes are sorted by bucket, so that the nodes of a bucket are
    // close together in memory.
    std::unique_ptr<HashNodeT[]> pool_;
    HashNodeT* free_ = nullptr;
};

extern template class VyreULHashTableT<std::uint32_t>;
extern template class VyreULHashTableT<std::uint64_t>;

// The usual table with 32-bit keys.
class VyreULHashTable : public VyreULHashTableT<std::uint32_t> {
public:
    VyreULHashTable() : VyreULHashTableT(6, 2, 8) {}
};

// A table whose keys are object ids or pointers.
class VyreULPtrHashTable : public VyreULHashTableT<std::uint64_t> {
public:
    explicit VyreULPtrHashTable(std::uint8_t maxLoad = 6, std::uint8_t minLoad = 2, std::uint32_t size = 32768)
        : VyreULHashTableT(maxLoad, minLoad, size) {}

    void* find(const std::uint64_t& key) const { return get(key); }
    void* first() const { return get_first(); }
    void* next() const { return get_next(); }
    void* next_same() const { return get_next(true); }
    // Moves to the next entry and returns its data. `key` is only changed if there is an entry with data.
    void* next_key(std::uint64_t& key) const {
        std::uint64_t found = 0;
        void* data = get_next(false, &found);
        if (data) key = found;
        return data;
    }
    bool is_empty() const { return get_count() == 0; }
    bool has_entries() const { return get_count() > 0; }
    bool has_several() const { return get_count() > 1; }
};

// The same table for pointers to `T`.
template <class T, class K = std::uint32_t>
class VyreULHashTable2Base : public VyreULHashTableT<K> {
public:
    using VyreULHashTableT<K>::VyreULHashTableT;

    T* get(K key) const { return static_cast<T*>(VyreULHashTableT<K>::get(key)); }
};

template <class T>
class VyreULHashTable2 : public VyreULHashTable2Base<T> {
public:
    using VyreULHashTable2Base<T>::VyreULHashTable2Base;
};
