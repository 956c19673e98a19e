#pragma once

#include <memory>

#include "Utils/LinearHashing.h"

template <class K>
struct VyreHashNode {
    VyreHashNode* next;
    K key;
    void* data;
};

// Integer keys to data pointers; the data is never owned.
//
// One cursor: `get`, `add` and the walk set it, so even reading changes the table. `get_next` walks all entries bucket
// by bucket, or the remaining entries of the current key. Entries that come during a walk may be missed. Removing the
// one that the cursor stands on ends it.
template <class K>
class VyreULHashTableT {
public:
    VyreULHashTableT(std::uint8_t maxLoad, std::uint8_t minLoad, std::uint32_t size, K (*hash)(K) = nullptr)
        : table_(maxLoad, minLoad, size, hash) {}
    virtual ~VyreULHashTableT() = default;

    // Null when the key is there and may not repeat. The latest of equal keys comes first.
    void* add(K key, void* data, bool allowDuplicates = false);
    // The present entry's data, or adds. Without `existed` it always adds.
    void* add_or_get(K key, void* data, int* existed = nullptr);
    // Gives the key new data, or adds it.
    void remap(K key, void* data, int* existed = nullptr);
    void* get(K key) const {
        cursor_ = table_.find(key);
        return cursor_ ? cursor_->data : nullptr;
    }
    void* get_first(K* key = nullptr, int* atEnd = nullptr) const;
    void* get_next(bool sameKey = false, K* key = nullptr, int* atEnd = nullptr) const;
    void* rem(K key);
    // The entry under the cursor.
    void* rem();
    void* rem_first(K* key = nullptr);

    std::uint32_t get_count() const { return table_.entryCount(); }
    bool is_usable() const { return table_.isUsable(); }
    // Whether some key has the same data in both tables. Moves both cursors.
    int overlaps(const VyreULHashTableT& other) const;
    void distribute() { table_.distribute(); }
    void dump(bool verbose = false) const;

    std::uint32_t bucketCount() const { return table_.bucketCount(); }
    std::uint32_t get_edit_count() const { return table_.editCount(); }

protected:
    using HashNodeT = VyreHashNode<K>;

    // Links a new node where `link` points: directly behind a node, or into the bucket's slot.
    virtual void insert_node(HashNodeT* node, HashNodeT** link) {
        node->next = *link;
        *link = node;
    }

private:
    void* insertAt(HashNodeT** link, K key, void* data);
    void* removeAt(HashNodeT** link);
    void* deliver(K* key, int* atEnd) const;
    // Call before looking for the place of a new entry.
    void reserveNode() {
        if (!free_) growPool();
    }
    void growPool();

    LinearHashing<HashNodeT, K> table_;
    mutable HashNodeT* cursor_ = nullptr;
    // All nodes lie in one array. Each time it grows they are laid out bucket by bucket, so that walking a chain mostly
    // stays within a cache line or two.
    std::unique_ptr<HashNodeT[]> pool_;
    HashNodeT* free_ = nullptr;
};

extern template class VyreULHashTableT<std::uint32_t>;
extern template class VyreULHashTableT<std::uint64_t>;

// The everyday table of 32-bit keys.
class VyreULHashTable : public VyreULHashTableT<std::uint32_t> {
public:
    VyreULHashTable() : VyreULHashTableT(6, 2, 8) {}
};

// Object ids and pointers as keys.
class VyreULPtrHashTable : public VyreULHashTableT<std::uint64_t> {
public:
    explicit VyreULPtrHashTable(std::uint8_t maxLoad = 6, std::uint8_t minLoad = 2, std::uint32_t size = 32768)
        : VyreULHashTableT(maxLoad, minLoad, size) {}

    void* find(const std::uint64_t& key) const { return get(key); }
    void* first() const { return get_first(); }
    void* next() const { return get_next(); }
    void* next_same() const { return get_next(true); }
    // The key is replaced only by an entry with data.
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

// The same with a name for what the data pointers point to.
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
