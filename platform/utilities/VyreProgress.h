#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "text/CString.h"

// The product's progress display.
//
// If a task starts while another one is running, the new task is shown until it ends; then the outer task is shown
// again. While the display is disabled, all other calls are ignored. For example, reading another drawing disables the
// display and enables it again in the middle of a task, and the task must then continue unchanged.
class VyreProgress {
public:
    static void setProgressTaskStart(const CString& title, std::int64_t total);
    static void setProgressTaskStatus(std::int64_t position);
    static void incProgressTaskStatus();
    static void incProgressStatus() { incProgressTaskStatus(); }
    static void setProgressEnd() noexcept;
    static void setProgressEnabled(bool enabled);

    // Returns the position of the current task, or 0 if there is none.
    static std::int64_t position();

    struct Task {
        CString title;
        std::int64_t total = 0;
        std::int64_t position = 0;
        std::vector<std::int64_t> positions;  // the last 20 positions that were shown, without the initial 0
    };

    // Returns the current task, or null if none is running.
    static const Task* shown();
    // Returns the last 100 tasks that have ended, for tests.
    static std::deque<Task>& ended();
};

// Shows a task until the end of the scope, even if an exception is thrown.
class VyreProgressTask {
public:
    VyreProgressTask(const CString& title, std::int64_t total) { VyreProgress::setProgressTaskStart(title, total); }
    ~VyreProgressTask() { VyreProgress::setProgressEnd(); }
    VyreProgressTask(const VyreProgressTask&) = delete;
    VyreProgressTask& operator=(const VyreProgressTask&) = delete;
};
