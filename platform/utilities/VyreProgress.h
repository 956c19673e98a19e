#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "text/CString.h"

// The one progress display of the product.
//
// A start inside a running task opens an inner one, whose end brings the outer one back. While progress is off every
// other call is ignored: reading another drawing switches it off and on in the middle of a task, which must go on as it
// was.
class VyreProgress {
public:
    static void setProgressTaskStart(const CString& title, std::int64_t total);
    static void setProgressTaskStatus(std::int64_t position);
    static void incProgressTaskStatus();
    static void incProgressStatus() { incProgressTaskStatus(); }
    static void setProgressEnd() noexcept;
    static void setProgressEnabled(bool enabled);

    // Of the task shown; 0 without one.
    static std::int64_t position();

    struct Task {
        CString title;
        std::int64_t total = 0;
        std::int64_t position = 0;
        std::vector<std::int64_t> positions;  // the last 20 that were shown, without the 0 of the start
    };

    // Null without a running task.
    static const Task* shown();
    // The last 100 tasks that ended, for tests.
    static std::deque<Task>& ended();
};

// A task from here to the end of the scope, whatever is thrown meanwhile.
class VyreProgressTask {
public:
    VyreProgressTask(const CString& title, std::int64_t total) { VyreProgress::setProgressTaskStart(title, total); }
    ~VyreProgressTask() { VyreProgress::setProgressEnd(); }
    VyreProgressTask(const VyreProgressTask&) = delete;
    VyreProgressTask& operator=(const VyreProgressTask&) = delete;
};
