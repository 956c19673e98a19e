#pragma once

#include <cstdint>
#include <mutex>

// A recursive lock; `std::lock_guard guard(section)` holds it for a scope. The constructor can throw a COleException.
class CCriticalSection {
public:
    CCriticalSection();
    CCriticalSection(const CCriticalSection&) = delete;
    CCriticalSection& operator=(const CCriticalSection&) = delete;

    void Lock() { mutex_.lock(); }
    void Unlock() { mutex_.unlock(); }
    void lock() { Lock(); }
    void unlock() { Unlock(); }

    // For tests: the next constructor call throws a COleException with this HRESULT.
    static void failNext(std::int32_t code);

private:
    std::recursive_mutex mutex_;
};
