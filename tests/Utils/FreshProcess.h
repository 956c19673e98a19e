#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

// Runs `work` in a new process, in which the host and the module are started again. Needed to test what is decided only
// once in a process. If a check fails in the new process, the calling test fails too.
template <class Work>
void inFreshProcess(Work&& work) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto workAndReport = [&] {
        work();
        const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        for (int i = 0; i < result.total_part_count(); ++i)
            std::fprintf(stderr, "line %d: %s\n", result.GetTestPartResult(i).line_number(),
                         result.GetTestPartResult(i).message());
        std::_Exit(result.Failed());
    };
    EXPECT_EXIT(workAndReport(), testing::ExitedWithCode(0), "");
}
