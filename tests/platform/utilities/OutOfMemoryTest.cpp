/*
 * Checks how handlers get a chance to free memory when an allocation fails. Handlers in the chain
 * are asked in turn until one returns a value other than 0, and one installed handler, which may
 * itself run the chain, is called by the allocator. The chain and the installed handler are shared
 * by the whole process, so each test must leave both empty.
 */
#include "utilities/OutOfMemory.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cstdint>
#include <new>
#include <vector>

#include "text/CString.h"

namespace {

std::vector<int> asked;
int answerOfFirst = 0;

// Logs a fixed 1 instead of the size, so that its calls can be told from those of the second
// handler in the list.
int first(std::size_t) {
    asked.push_back(1);
    return answerOfFirst;
}
int second(std::size_t size) {
    asked.push_back(static_cast<int>(size));
    return 2;
}

int runChain(std::size_t size) {
    return OutOfMemoryChain(size).run();
}

}  // namespace

TEST(OutOfMemory, ChainStopsAtTheFirstHandlerThatFreesMemory) {
    EXPECT_EQ(OutOfMemoryChain(100).run(), 0);
    OutOfMemoryChain::add(first);
    OutOfMemoryChain::add(second);

    asked.clear();
    answerOfFirst = 0;
    // The first handler answers 0, so the second is asked too and gets the size: 1, 100. With the
    // answer 7 the chain stops early and adds just another 1.
    EXPECT_EQ(OutOfMemoryChain(100).run(), 2);
    answerOfFirst = 7;
    EXPECT_EQ(OutOfMemoryChain(100).run(), 7);
    EXPECT_EQ(asked, (std::vector{1, 100, 1}));

    OutOfMemoryChain::remove(first);
    OutOfMemoryChain::remove(second);
    EXPECT_EQ(OutOfMemoryChain(100).run(), 0);
}

TEST(OutOfMemory, InstallingReturnsThePreviousHandler) {
    EXPECT_EQ(installNewHandler(runChain), nullptr);
    EXPECT_EQ(installNewHandler(first), runChain);
    EXPECT_EQ(installNewHandler(nullptr), first);
    EXPECT_EQ(std::get_new_handler(), nullptr);

    // A C++ new-handler that was installed before is also returned, and can be installed again.
    const std::new_handler plain = [] { throw std::bad_alloc(); };
    std::set_new_handler(plain);
    const OutOfMemoryHandler before = installNewHandler(runChain);
    ASSERT_NE(before, nullptr);
    EXPECT_THROW(before(0), std::bad_alloc);
    installNewHandler(before);
    EXPECT_EQ(std::get_new_handler(), plain);
    std::set_new_handler(nullptr);
}

#ifndef __SANITIZE_ADDRESS__  // the sanitizer's allocator never calls a new-handler

TEST(OutOfMemory, AllocationIsTriedAgainWhenMemoryWasFreed) {
    rlimit limit;
    getrlimit(RLIMIT_AS, &limit);
    // Static, so that the lambda that raises the limit needs no capture and still converts to a
    // plain function pointer.
    static rlim_t unlimited;
    unlimited = limit.rlim_cur;

    // A CString uses the same allocator as everything else, so the handler is also called for its buffer.
    const auto takeText = [] { CString().GetBuffer(1 << 29); };
    const auto takeBlock = [] {
        // The volatile pointer keeps the compiler from removing the allocation together with its
        // deletion.
        void* const volatile block = ::operator new(std::size_t(2) << 30);
        ::operator delete(block);
    };

    const auto succeeds = [&](auto take, OutOfMemoryHandler handler) {
        // The limit is 1 GiB. The block needs 2 GiB, and 2^29 characters of two bytes already fill
        // 1 GiB. The hard limit stays as it was, so that the soft limit can be raised again.
        const rlimit tight{std::size_t(1) << 30, limit.rlim_max};
        setrlimit(RLIMIT_AS, &tight);
        installNewHandler(handler);
        bool done = true;
        try {
            take();
        } catch (const std::bad_alloc&) {
            done = false;
        }
        // Handler and limit are restored before the result is checked, because the checks allocate
        // memory too.
        installNewHandler(nullptr);
        setrlimit(RLIMIT_AS, &limit);
        return done;
    };

    const auto raiseLimit = [](std::size_t size) {
        // A C++ new-handler has no parameter, so the size isn't known here and arrives as 0.
        EXPECT_EQ(size, 0u);
        rlimit raised;
        getrlimit(RLIMIT_AS, &raised);
        raised.rlim_cur = unlimited;
        return setrlimit(RLIMIT_AS, &raised) == 0 ? 1 : 0;
    };
    EXPECT_FALSE(succeeds(takeBlock, runChain)) << "an empty chain frees nothing";
    EXPECT_FALSE(succeeds(takeText, runChain));
    EXPECT_TRUE(succeeds(takeBlock, raiseLimit));
    EXPECT_TRUE(succeeds(takeText, raiseLimit));
}

#endif
