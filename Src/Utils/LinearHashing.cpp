#include "Utils/LinearHashing.h"

#include <algorithm>
#include <bit>
#include <new>
#include <string>
#include <vector>

#include "Utils/VyreULHashTableT.h"
#include "Utils/ll_VyreIndividualHashTable.h"
#include "editor/CommandLine.h"

static constexpr std::uint32_t smallest = 8;

bool NumberSet::resize(std::uint32_t size) {
    std::array<std::uint32_t, 6> starts{};
    int top = 0;
    std::uint32_t words = (size + 63) / 64, all = words;
    for (; words > 1; all += words) {
        starts[++top] = all;
        words = (words + 63) / 64;
    }
    std::unique_ptr<std::uint64_t[]> many;
    if (all > 1) {
        many.reset(new (std::nothrow) std::uint64_t[all]());
        if (!many) return false;
    }
    starts_ = starts;
    top_ = top;
    single_ = 0;
    many_ = std::move(many);
    words_ = many_ ? many_.get() : &single_;
    return true;
}

void NumberSet::remove(std::uint32_t number) {
    for (int level = 0; level <= top_; ++level, number >>= 6) {
        std::uint64_t& word = words_[starts_[level] + (number >> 6)];
        word &= ~(std::uint64_t{1} << (number & 63));
        if (word) return;
    }
}

std::uint32_t NumberSet::lowest() const {
    std::uint32_t number = 0;
    for (int level = top_; level >= 0; --level)
        number = number << 6 | static_cast<std::uint32_t>(std::countr_zero(words_[starts_[level] + number]));
    return number;
}

template <class Node, class K>
LinearHashing<Node, K>::LinearHashing(std::uint8_t maxLoad, std::uint8_t minLoad, std::uint32_t size, Hash hash)
    : maxLoad_(std::max<std::uint8_t>(maxLoad, 1)),
      minLoad_(std::clamp<std::uint8_t>(minLoad, 1, maxLoad_)),
      initialSize_(size <= smallest ? smallest : std::bit_floor(size)),
      directorySize_(initialSize_),
      bucketCount_(initialSize_),
      highMask_(initialSize_ - 1),
      hash_(hash),
      directory_(new Node*[initialSize_]()) {
    if (!filled_.resize(initialSize_)) throw std::bad_alloc();
}

template <class Node, class K>
Node* LinearHashing<Node, K>::firstFrom(std::uint32_t bucket) const {
    if (!entryCount_) return nullptr;
    for (; bucket < bucketCount_; ++bucket)
        if (directory_[bucket]) return directory_[bucket];
    return nullptr;
}

template <class Node, class K>
Node* LinearHashing<Node, K>::first() const {
    if (!entryCount_) return nullptr;
    for (;;) {
        const std::uint32_t bucket = filled_.lowest();
        if (directory_[bucket]) return directory_[bucket];
        filled_.remove(bucket);
    }
}

template <class Node, class K>
Node* LinearHashing<Node, K>::next(const Node* node, bool sameKey) const {
    if (sameKey) return node->next && node->next->key == node->key ? node->next : nullptr;
    return node->next ? node->next : firstFrom(addressOf(node->key) + 1);
}

template <class Node, class K>
void LinearHashing<Node, K>::linked(K key) {
    ++entryCount_;
    filled_.add(addressOf(key));
    while (entryCount_ > std::uint64_t{maxLoad_} * bucketCount_ && split()) {
    }
    ++editCount_;
}

template <class Node, class K>
void LinearHashing<Node, K>::unlinked() {
    --entryCount_;
    while (entryCount_ < std::uint64_t{minLoad_} * bucketCount_ && bucketCount_ > smallest) merge();
    ++editCount_;
}

template <class Node, class K>
bool LinearHashing<Node, K>::resize(std::uint32_t size) {
    std::unique_ptr<Node*[]> slots(new (std::nothrow) Node*[size]());
    if (slots && filled_.resize(size)) {
        const std::uint32_t kept = std::min(bucketCount_, size);
        std::copy_n(directory_.get(), kept, slots.get());
        directory_ = std::move(slots);
        for (std::uint32_t bucket = 0; bucket < kept; ++bucket)
            if (directory_[bucket]) filled_.add(bucket);
    } else if (size > directorySize_)
        return false;  // if memory runs out while shrinking, keep the larger arrays
    directorySize_ = size;
    highMask_ = size - 1;
    return true;
}

template <class Node, class K>
bool LinearHashing<Node, K>::split() {
    if (bucketCount_ == directorySize_ && !resize(2 * directorySize_)) return false;
    const std::uint32_t added = bucketCount_, source = static_cast<std::uint32_t>(added & (highMask_ >> 1));
    ++bucketCount_;
    Node** stay = &directory_[source];
    Node** move = &directory_[added];
    for (Node* node = *stay; node; node = node->next) {
        Node**& end = addressOf(node->key) == source ? stay : move;
        *end = node;
        end = &node->next;
    }
    *stay = *move = nullptr;
    if (directory_[added]) filled_.add(added);
    return true;
}

template <class Node, class K>
void LinearHashing<Node, K>::merge() {
    const std::uint32_t last = bucketCount_ - 1;
    Node** end = &directory_[last & (highMask_ >> 1)];
    while (*end) end = &(*end)->next;
    *end = directory_[last];
    if (*end) filled_.add(last & (highMask_ >> 1));
    directory_[last] = nullptr;
    filled_.remove(last);
    bucketCount_ = last;
    if (directorySize_ / 2 >= bucketCount_) resize(directorySize_ / 2);
}

template <class Node, class K>
void LinearHashing<Node, K>::removeAllNodes(bool shrink) {
    std::fill_n(directory_.get(), directorySize_, nullptr);
    if (shrink && bucketCount_ > initialSize_) {
        bucketCount_ = initialSize_;
        resize(initialSize_);
    }
    entryCount_ = editCount_ = 0;
}

template class LinearHashing<VyreHashNode<std::uint32_t>, std::uint32_t>;
template class LinearHashing<VyreHashNode<std::uint64_t>, std::uint64_t>;
template class LinearHashing<VyreIndividualHashNode, std::uint32_t>;

// Prints statistics about a hash table on the host's command line.
static void report(const auto& table, const char16_t* title, std::uint64_t memory, bool verbose) {
    const std::uint32_t buckets = table.bucketCount(), maxLoad = table.maxLoad(), minLoad = table.minLoad();
    std::vector<std::uint32_t> lengths(buckets);
    for (std::uint32_t i = 0; i < buckets; ++i)
        for (auto* node = table.bucket(i); node; node = node->next) ++lengths[i];

    oxutPrintf(u"%s", title);
    oxutPrintf(u"\tbucket count:       %d\n", buckets);
    oxutPrintf(u"\tdirectory size:     %d\n", table.directorySize());
    oxutPrintf(u"\telement count:      %d\n", table.entryCount());
    oxutPrintf(u"\tmemory size:        %d bytes\n", memory);
    if (verbose) {
        oxutPrintf(u"\n*** Dumping bucket counts ***\n");
        for (std::uint32_t i = 0; i < buckets; ++i) oxutPrintf(u"\tbucket %d has %d nodes\n", i, lengths[i]);
        oxutPrintf(u"\n*** Finished Dumping bucket counts ***\n");
    }

    const std::uint32_t slots = buckets == table.directorySize() ? maxLoad + 3 : 2 * maxLoad + 2;
    std::vector<std::uint32_t> histogram(slots);
    for (const std::uint32_t length : lengths) ++histogram[std::min(length, slots - 1)];
    oxutPrintf(u"\toversized buckets:  %d\n", std::ranges::count_if(lengths, [&](auto n) { return n > maxLoad; }));
    oxutPrintf(u"\tundersized buckets: %d\n", std::ranges::count_if(lengths, [&](auto n) { return n < minLoad; }));
    oxutPrintf(u"\tmax bucket size:    %d\n", std::ranges::max(lengths));
    oxutPrintf(u"\tmin bucket size:    %d\n", std::min(std::ranges::min(lengths), maxLoad));
    oxutPrintf(u"\n*** Bucket Histogram ***\n\n");
    const std::uint32_t most = std::ranges::max(histogram);
    const std::uint32_t scale = most < 56 ? 1 : most / 55 + 1;
    for (std::uint32_t i = 0; i < slots; ++i)
        oxutPrintf(u"element count %s%d : %d\t%s\n", i + 1 == slots ? u">" : u"", i, histogram[i],
                   std::u16string(histogram[i] / scale, u'*'));
    oxutPrintf(u"\n");
}

// --- VyreULHashTableT ---

template <class K>
void VyreULHashTableT<K>::growPool() {
    const std::size_t used = table_.entryCount(), size = std::max<std::size_t>(8, used + used / 2);
    std::unique_ptr<HashNodeT[]> grown(new HashNodeT[size]);
    HashNodeT* next = grown.get();
    HashNodeT* cursor = nullptr;
    table_.moveNodes([&](const HashNodeT* node) {
        if (node == cursor_) cursor = next;
        *next = *node;
        return next++;
    });
    for (HashNodeT* node = grown.get() + size; node != next;) {
        (--node)->next = free_;
        free_ = node;
    }
    cursor_ = cursor;
    pool_ = std::move(grown);
}

template <class K>
void* VyreULHashTableT<K>::insertAt(HashNodeT** link, K key, void* data) {
    HashNodeT* node = free_;
    free_ = node->next;
    node->key = key;
    node->data = data;
    insert_node(node, link);
    cursor_ = node;
    table_.linked(key);
    return data;
}

template <class K>
void* VyreULHashTableT<K>::removeAt(HashNodeT** link) {
    HashNodeT* node = *link;
    if (!node) return nullptr;
    if (cursor_ == node) cursor_ = nullptr;
    *link = node->next;
    node->next = free_;
    free_ = node;
    table_.unlinked();
    return node->data;
}

template <class K>
void* VyreULHashTableT<K>::add(K key, void* data, bool allowDuplicates) {
    reserveNode();
    HashNodeT** link = table_.linkOf(key);
    if (*link && !allowDuplicates) {
        cursor_ = nullptr;
        return nullptr;
    }
    return insertAt(link, key, data);
}

template <class K>
void* VyreULHashTableT<K>::add_or_get(K key, void* data, int* existed) {
    reserveNode();
    HashNodeT** link = table_.linkOf(key);
    if (existed) {
        *existed = *link != nullptr;
        if (*link) return (cursor_ = *link)->data;
    }
    return insertAt(link, key, data);
}

template <class K>
void VyreULHashTableT<K>::remap(K key, void* data, int* existed) {
    reserveNode();
    HashNodeT** link = table_.linkOf(key);
    if (existed) *existed = *link != nullptr;
    if (*link)
        (cursor_ = *link)->data = data;
    else
        insertAt(link, key, data);
}

template <class K>
void* VyreULHashTableT<K>::deliver(K* key, int* atEnd) const {
    if (atEnd) *atEnd = cursor_ == nullptr;
    if (!cursor_) return nullptr;
    if (key) *key = cursor_->key;
    return cursor_->data;
}

template <class K>
void* VyreULHashTableT<K>::get_first(K* key, int* atEnd) const {
    cursor_ = table_.first();
    return deliver(key, atEnd);
}

template <class K>
void* VyreULHashTableT<K>::get_next(bool sameKey, K* key, int* atEnd) const {
    if (cursor_) cursor_ = table_.next(cursor_, sameKey);
    return deliver(key, atEnd);
}

template <class K>
void* VyreULHashTableT<K>::rem(K key) {
    return removeAt(table_.linkOf(key));
}

template <class K>
void* VyreULHashTableT<K>::rem() {
    if (!cursor_) return nullptr;
    HashNodeT** link = table_.linkOf(cursor_->key);
    while (*link != cursor_) link = &(*link)->next;
    return removeAt(link);
}

template <class K>
void* VyreULHashTableT<K>::rem_first(K* key) {
    HashNodeT* node = table_.first();
    if (!node) return nullptr;
    cursor_ = nullptr;
    if (key) *key = node->key;
    return removeAt(table_.linkOf(node->key));
}

template <class K>
int VyreULHashTableT<K>::overlaps(const VyreULHashTableT& other) const {
    K key = 0;
    int atEnd = 0;
    for (void* data = get_first(&key, &atEnd); !atEnd; data = get_next(false, &key, &atEnd))
        if (data && other.get(key) == data) return 1;
    return 0;
}

template <class K>
void VyreULHashTableT<K>::dump(bool verbose) const {
    report(table_, u"*** Dumping VyreULHashTableT<T> ***\n\n",
           (3 * std::uint64_t{table_.entryCount()} + table_.directorySize()) * 8, verbose);
}

template class VyreULHashTableT<std::uint32_t>;
template class VyreULHashTableT<std::uint64_t>;

// --- ll_VyreIndividualHashTable ---

int ll_VyreIndividualHashTable::add(Node* node, bool allowDuplicates) {
    Node** link = table_.linkOf(node->key);
    if (*link && !allowDuplicates) {
        cursor_ = nullptr;
        return 0;
    }
    insert_node(node, link);
    cursor_ = node;
    table_.linked(node->key);
    return 1;
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::add_or_get(Node* node, int* existed) {
    if (existed) {
        Node* present = table_.find(node->key);
        *existed = present != nullptr;
        if (present) return cursor_ = present;
    }
    add(node, true);
    return node;
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::replace(Node* node) {
    Node** link = table_.linkOf(node->key);
    Node* present = *link;
    if (!present) {
        add(node);
        return nullptr;
    }
    node->next = present->next;
    *link = cursor_ = node;
    table_.replaced();
    return present;
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::removeAt(Node** link) {
    Node* node = *link;
    if (!node) return nullptr;
    if (cursor_ == node) cursor_ = nullptr;
    *link = node->next;
    table_.unlinked();
    return node;
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::rem(const std::uint32_t& key) {
    return removeAt(table_.linkOf(key));
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::rem() {
    if (!cursor_) return nullptr;
    Node** link = table_.linkOf(cursor_->key);
    while (*link != cursor_) link = &(*link)->next;
    return removeAt(link);
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::rem_first(std::uint32_t& key) {
    Node* node = table_.first();
    if (!node) return nullptr;
    cursor_ = nullptr;
    key = node->key;
    return removeAt(table_.linkOf(node->key));
}

VyreIndividualHashNode* ll_VyreIndividualHashTable::get_next_node(bool sameKey) {
    return cursor_ = cursor_ ? table_.next(cursor_, sameKey) : nullptr;
}

void ll_VyreIndividualHashTable::reset(const bool& shrink) {
    table_.removeAllNodes(shrink);
    cursor_ = nullptr;
}

void ll_VyreIndividualHashTable::dump(bool verbose) const {
    report(table_, u"*** Dumping VyreIndividualHashTable ***\n\n",
           (table_.directorySize() + 2 * std::uint64_t{table_.entryCount()}) * 8, verbose);
}
