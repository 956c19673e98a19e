#pragma once

#include <cstdint>
#include <new>
#include <utility>

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbObjectId;

// A value with a group code, chained to the next. Zero-filled when made and copyable as a plain record; text belongs to
// the chain.
//
// Integers are stored sign-extended over the whole 64 bits, so that readers may take another width than the writer had.
struct resbuf {
    enum class Kind : std::int16_t { None, Integer, Real, Text, Point, Name };

    resbuf* rbnext = nullptr;
    std::int16_t restype = 0;
    Kind kind = Kind::None;  // which member of the union is filled, so that nobody needs a table of codes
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

// Null when the heap has nothing left.
resbuf* resbufNew(int type, std::int64_t value);
resbuf* resbufNew(int type, double value);
resbuf* resbufNew(int type, const char16_t* text);
resbuf* resbufNewPoint(int type, const double (&point)[3]);
// The name of an entity in this session; `oxdbGetObjectId` leads back. `eNullObjectId` for a null name, `eInvalidInput`
// for one of no drawing.
resbuf* resbufNewName(int type, OxDbObjectId entity);
Quarn::ErrorStatus oxdbGetObjectId(OxDbObjectId& id, const std::int64_t (&name)[2]);
inline resbuf* resbufNew(int type, int value) {
    return resbufNew(type, std::int64_t{value});
}

// Appends at the end of the chain, which may be null; answers the chain's head.
resbuf* resbufAppend(resbuf* chain, resbuf* more);
// The whole chain; null also when the heap has nothing left.
resbuf* resbufCopy(const resbuf* chain);
void resbufFree(resbuf* chain);
bool resbufEqual(const resbuf* a, const resbuf* b);

struct ResbufFree {
    void operator()(resbuf* chain) const { resbufFree(chain); }
};

// A chain that is freed with its holder.
class ResbufChain {
public:
    explicit ResbufChain(resbuf* chain = nullptr) : chain_(chain), last_(chain) {}
    ResbufChain(ResbufChain&& other) noexcept : ResbufChain(other.release()) {}
    ResbufChain& operator=(ResbufChain&& other) noexcept {
        reset(other.release());
        return *this;
    }
    ~ResbufChain() { resbufFree(chain_); }
    // Throws where the heap has nothing left: no data and data that couldn't be copied are two things.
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
    resbuf* last_;  // where appending starts to look for the end
};
