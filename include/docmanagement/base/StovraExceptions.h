#pragma once

#include <exception>
#include <utility>

#include "palette/ComBase.h"

// What comes out of calls into the document server's add-in.
//
// The add-in throws VyreProxy::Exception; VyreEllipsis is the product's other class. An operation of
// `VyreStovraInterface` without its function throws a `long`: see `stovraNotAvailable`. Callers treat all three
// differently.

struct VyreProxy {
    class Exception : public std::exception {
    public:
        const char* what() const noexcept override { return "the document server's add-in failed"; }
    };
};

class VyreEllipsis : public std::exception {
public:
    const char* what() const noexcept override { return "unnamed failure"; }
};

// Compare the low 32 bits: how wide a `long` is depends on the platform.
inline constexpr long stovraNotAvailable = 0x80004002;
inline bool isStovraNotAvailable(long thrown) {
    return static_cast<HRESULT>(thrown) == E_NOINTERFACE;
}

// Turns the two exceptions into answers; all others pass.
template <class R, class Work>
R answering(R onProxyException, R onEllipsis, Work&& work) {
    try {
        return std::forward<Work>(work)();
    } catch (const VyreProxy::Exception&) {
        return onProxyException;
    } catch (const VyreEllipsis&) {
        return onEllipsis;
    }
}

// Turns a VyreEllipsis into an answer; all others pass.
template <class R, class Work>
R unlessEllipsis(R answer, Work&& work) {
    try {
        return std::forward<Work>(work)();
    } catch (const VyreEllipsis&) {
        return answer;
    }
}
