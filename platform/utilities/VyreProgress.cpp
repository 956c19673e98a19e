/*
 * Keeps the running tasks on a stack and moves each one to a bounded list when it ends. Updates go
 * to the innermost task and are dropped while the display is disabled, but `position` and `shown`
 * still read the stack then.
 */
#include "utilities/VyreProgress.h"

#include <new>
#include <utility>

namespace {

struct Progress {
    std::vector<VyreProgress::Task> running;  // the innermost last
    std::deque<VyreProgress::Task> ended;
    bool enabled = true;

    VyreProgress::Task* current() { return enabled && !running.empty() ? &running.back() : nullptr; }
};

Progress& progress() {
    static Progress only;
    return only;
}

}  // namespace

void VyreProgress::setProgressTaskStart(const CString& title, std::int64_t total) {
    if (progress().enabled) progress().running.push_back({title, total, 0, {}});
}

void VyreProgress::setProgressTaskStatus(std::int64_t position) {
    Task* const task = progress().current();
    if (!task) return;
    // Makes room first, so the list never holds more than 20 positions: the 21st pushes out the
    // first.
    if (task->positions.size() == 20) task->positions.erase(task->positions.begin());
    task->positions.push_back(task->position = position);
}

void VyreProgress::incProgressTaskStatus() {
    setProgressTaskStatus(position() + 1);
}

void VyreProgress::setProgressEnd() noexcept {
    Progress& p = progress();
    // Ends are dropped while the display is disabled, so a task that was running before stays on
    // the stack.
    if (!p.current()) return;
    try {
        p.ended.push_back(std::move(p.running.back()));
        if (p.ended.size() > 100) p.ended.pop_front();
    } catch (const std::bad_alloc&) {  // if memory runs out, only the tests miss this task
    }
    // This comes after the handler, so the outer task becomes current again even if the list
    // couldn't grow.
    p.running.pop_back();
}

void VyreProgress::setProgressEnabled(bool enabled) {
    progress().enabled = enabled;
}

std::int64_t VyreProgress::position() {
    return progress().running.empty() ? 0 : progress().running.back().position;
}

const VyreProgress::Task* VyreProgress::shown() {
    return progress().running.empty() ? nullptr : &progress().running.back();
}

std::deque<VyreProgress::Task>& VyreProgress::ended() {
    return progress().ended;
}
