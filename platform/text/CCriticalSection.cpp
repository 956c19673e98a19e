/*
 * A test stores a code with `failNext`, and the next lock to be constructed throws it.
 */
#include "text/CCriticalSection.h"

#include <atomic>

#include "text/CException.h"

namespace {

std::atomic<std::int32_t> nextFailure = 0;

}  // namespace

CCriticalSection::CCriticalSection() {
    // One atomic step reads and clears the code, so two threads can't both throw it.
    if (const std::int32_t code = nextFailure.exchange(0)) AfxThrowOleException(code);
}

void CCriticalSection::failNext(std::int32_t code) {
    nextFailure = code;
}
