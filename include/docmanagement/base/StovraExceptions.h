#pragma once

#include <exception>
#include <utility>

#include "palette/ComBase.h"

// Exceptions that calls of the document server's add-in can throw.
//
// The add-in throws VyreProxy::Exception, or VyreEllipsis for an unnamed failure. If the add-in doesn't provide a
// function, VyreStovraInterface throws `stovraNotAvailable`, which is a `long`. Callers handle these three cases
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

// The width of a `long` depends on the platform, so compare only the low 32 bits.
inline constexpr long stovraNotAvailable = 0x80004002;
inline bool isStovraNotAvailable(long thrown) {
    return static_cast<HRESULT>(thrown) == E_NOINTERFACE;
}

// Returns the result of `work`, or one of the given results if it throws VyreProxy::Exception or VyreEllipsis. All
// other exceptions are passed on.
template <class R, class Work>
R resultOrStovraFailure(R onProxyException, R onEllipsis, Work&& work) {
    try {
        return std::forward<Work>(work)();
    } catch (const VyreProxy::Exception&) {
        return onProxyException;
    } catch (const VyreEllipsis&) {
        return onEllipsis;
    }
}

// Returns the result of `work`, or `answer` if it throws VyreEllipsis. All other exceptions are passed on.
template <class R, class Work>
R resultOrEllipsisFailure(R answer, Work&& work) {
    try {
        return std::forward<Work>(work)();
    } catch (const VyreEllipsis&) {
        return answer;
    }
}
