#pragma once

#include <cstdint>
#include <new>
#include <utility>

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbObjectId;

// A value with a group code, in a linked list. A new node is filled with zeros and can be copied byte by byte, but its
// string belongs to the list.
//
// Integers are stored with their sign in all 64 bits, so they can be read in a smaller size than they were written.
struct resbuf {
    enum class Kind : std::int16_t { None, Integer, Real, Text, Point, Name };

    resbuf* rbnext = nullptr;
    std::int16_t restype = 0;
    Kind kind = Kind::None;  // says which member of the union is set, so that no table of group codes is needed
    union {
        std::int16_t rint;
        std::int32_t rlong;
        std::int64_t mnInt64 = 0;
        double rreal;
        char16_t* rstring;
        double rpoint[3];
        std::int64_t rlname[2];
    } resval;
};

// Create a node. Return null if memory runs out.
resbuf* resbufNew(int type, std::int64_t value);
resbuf* resbufNew(int type, double value);
resbuf* resbufNew(int type, const char16_t* text);
resbuf* resbufNewPoint(int type, const double (&point)[3]);
// An entity's name is a pair of numbers that is valid in this session. `oxdbGetObjectId` converts it back to the id. It
// fails with `eNullObjectId` for a null name, and with `eInvalidInput` if the name belongs to no open drawing.
resbuf* resbufNewName(int type, OxDbObjectId entity);
Quarn::ErrorStatus oxdbGetObjectId(OxDbObjectId& id, const std::int64_t (&name)[2]);
inline resbuf* resbufNew(int type, int value) {
    return resbufNew(type, std::int64_t{value});
}

// Appends nodes to a list, which may be null. Returns the first node of the list.
resbuf* resbufAppend(resbuf* chain, resbuf* more);
// Copies the whole list. Returns null if the list is empty or memory runs out.
resbuf* resbufCopy(const resbuf* chain);
void resbufFree(resbuf* chain);
bool resbufEqual(const resbuf* a, const resbuf* b);

struct ResbufFree {
    void operator()(resbuf* chain) const { resbufFree(chain); }
};

// Owns a list and frees it.
class ResbufChain {
public:
    explicit ResbufChain(resbuf* chain = nullptr) : chain_(chain), last_(chain) {}
    ResbufChain(ResbufChain&& other) noexcept : ResbufChain(other.release()) {}
    ResbufChain& operator=(ResbufChain&& other) noexcept {
        reset(other.release());
        return *this;
    }
    ~ResbufChain() { resbufFree(chain_); }
    // Throws if memory runs out, so that a failed copy can't be mistaken for an empty list.
    static ResbufChain copyOf(const resbuf* chain) {
        ResbufChain copy(resbufCopy(chain));
        if (chain && !copy) throw std::bad_alloc();
        return copy;
    }

    resbuf* get() const { return chain_; }
    resbuf* operator->() const { return chain_; }
    explicit operator bool() const { return chain_; }
    resbuf* release() {
        last_ = nullptr;
        return std::exchange(chain_, nullptr);
    }
    void reset(resbuf* chain = nullptr) {
        resbufFree(std::exchange(chain_, chain));
        last_ = chain;
    }
    template <class T>
    ResbufChain& add(int type, const T& value) {
        return append(resbufNew(type, value));
    }
    ResbufChain& append(resbuf* more) {
        if (!more) return *this;
        if (chain_)
            resbufAppend(last_, more);
        else
            chain_ = more;
        last_ = more;
        return *this;
    }

private:
    resbuf* chain_;
    resbuf* last_;  // where `append` begins to search for the end
};
