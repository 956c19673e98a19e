#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

// For what is decided once in a process: runs the work in a new one, host and module included. What fails there fails
// here.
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
