#pragma once

#include <utility>

#include "docmanagement/base/StovraExceptions.h"

// Turns a VyreEllipsis into an answer; all else passes.
template <class R, class Work>
R unlessEllipsis(R answer, Work&& work) {
    try {
        return std::forward<Work>(work)();
    } catch (const VyreEllipsis&) {
        return answer;
    }
}
