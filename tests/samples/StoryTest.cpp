// Runs all steps of a Story while something fails at one place after the other: a memory allocation, or a listener of
// another module. Nothing may crash, remain open, get lost or exist twice. The step must succeed at the next attempt,
// and undo must restore the drawing.
//
// Each attempt runs in a process of its own, so that the test can continue after a crash. Usually, only some places are
// tested. `STORY_EVERY=1` tests all of them. `STORY_TRY=save,0,27` runs a single attempt in this process, for
// debugging. It consists of the step, the number of the kind of failure (see `Kind`), and the number of the place.

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "Listeners.h"
#include "SampleModule.h"
#include "SoundDrawing.h"
#include "Story.h"
#include "machine/Files.h"
#include "runtime/OxHeap.h"
#include "support/DrawingContent.h"
#include "support/OnAllocation.h"

namespace {

// What fails: an allocation, the creation of a database object, or the notification of a listener. With the kinds that
// end in "From", all later ones fail too. Database objects are counted separately, because they are allocated on the
// host's own heap.
enum Kind { kAllocation, kAllocationsFrom, kObject, kNotice, kNoticesFrom, kNone };
constexpr const char* kindNames[] = {"allocation", "allocations from", "object", "notice", "notices from"};

// Places that are always tested, because they have caused failures that no other place shows.
constexpr struct {
    std::string_view step;
    Kind kind;
    int place;
} alwaysTried[] = {
    {"swapped ids", kAllocationsFrom, 9},  // what can't be reversed at once is reversed later
};

struct ListenerFailure {};

// Makes an allocation or a listener fail, depending on `kind`. `left` says how many more of them are reached until
// then.
struct Fault {
    void pass() {
        if (!left || --left) return;
        hasOccurred = true;
        if (kind == kAllocationsFrom || kind == kNoticesFrom) left = 1;
        if (kind <= kAllocationsFrom) throw std::bad_alloc();
        throw ListenerFailure();
    }

    Kind kind = kNone;
    int left = 0;
    bool hasOccurred = false;
} fault;

void onNotice() {
    if (fault.kind == kNotice || fault.kind == kNoticesFrom) fault.pass();
}

class StoryTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        loadRoadSigns();
        loadObjectProperties();
    }
    StoryTest() {
        onAllocation = [](std::size_t) {
            if (fault.kind <= kAllocationsFrom) fault.pass();
        };
    }
    ~StoryTest() override { onAllocation = nullptr; }

    // Performs the step with the failure, checks the drawing, and closes it. Returns whether the step has reached the
    // place of the failure.
    bool tryStep(const Story::Step& step, Kind kind, int place);
    // Calls `tryStep` in a new process, which saves its files in the folder with this number.
    pid_t startTry(const Story::Step& step, Kind kind, int place, int folder);
    void tryPlaces(const Story::Step& step, Kind kind, int first, int every);

    static constexpr int succeeded = 0,
                         placeNotReached = 2;  // exit codes of the process; 1 means that a check has failed

    Listeners listeners{onNotice};
    Story story;
    std::ostringstream failures;
};

bool StoryTest::tryStep(const Story::Step& step, Kind kind, int place) {
    OxDbDatabase& drawing = *story.drawing;
    const DrawingContent before = contentOf(drawing);
    const std::size_t position = drawing.undoLog().position();
    fault = {kind, kind == kObject ? 0 : place};
    if (kind == kObject) oxHeapFailAt(place);
    bool isDone = false;
    try {
        isDone = (story.*step.take)();
    } catch (const std::bad_alloc&) {
    } catch (const ListenerFailure&) {
    }
    fault.kind = kNone;
    oxHeapFailAt(0);
    if (!fault.hasOccurred && kind != kObject) {
        EXPECT_TRUE(isDone);
        return false;
    }
    // As long as no memory is available, a transaction can't be aborted completely, and undo fails. So complete the
    // abort now.
    if (kind == kAllocationsFrom) {
        drawing.transactions().abortDownTo(0);
        undoMark(&drawing);
    }
    EXPECT_EQ(drawing.transactions().numActiveTransactions(), 0);
    expectSound(drawing);
    EXPECT_TRUE((story.*step.take)()) << "again";
    expectSound(drawing);

    undoMark(&drawing);
    while (drawing.undoLog().position() > position) EXPECT_TRUE(undo(&drawing));
    expectSound(drawing);
    if (step.isUndone) expectSame(contentOf(drawing), before, "undo");
    EXPECT_EQ(drawing.saveAs(story.folder + u"plan.dwg"), Quarn::eOk);
    host().closeDocument(&drawing);
    return true;
}

pid_t StoryTest::startTry(const Story::Step& step, Kind kind, int place, int folder) {
    std::fflush(stdout);
    if (const pid_t child = fork()) return child;
    alarm(60);
    story.folder.Format(u"C:\\Story\\%d\\", folder);
    createFolderTree(story.folder);
    const int result = tryStep(step, kind, place) ? succeeded : placeNotReached;
    std::fflush(stdout);
    std::_Exit(result | HasFailure());
}

void StoryTest::tryPlaces(const Story::Step& step, Kind kind, int first, int every) {
    constexpr int objects = 60;  // more than any step creates
    struct Try {
        pid_t process = 0;
        int place = 0;
    } tries[4];
    bool isOver = false;
    const auto end = [&](Try& one) {
        if (!one.process) return;
        int status = 0;
        waitpid(std::exchange(one.process, 0), &status, 0);
        if (WIFEXITED(status) && WEXITSTATUS(status) == succeeded) return;
        isOver = isOver || (WIFEXITED(status) && WEXITSTATUS(status) & placeNotReached);
        if (WIFEXITED(status) && WEXITSTATUS(status) == placeNotReached) return;
        failures << '\n' << step.name << ", " << kindNames[kind] << ' ' << one.place;
        if (WIFSIGNALED(status)) failures << ": signal " << WTERMSIG(status);
    };
    for (int i = 0; !isOver && (kind != kObject || i * every < objects); ++i) {
        Try& one = tries[i % std::size(tries)];
        end(one);
        one = {startTry(step, kind, first + i * every, i % int(std::size(tries))), first + i * every};
    }
    for (Try& one : tries) end(one);
}

}  // namespace

TEST_F(StoryTest, CanRepeatEachStepAfterAnyFailure) {
    const char *const everyText = std::getenv("STORY_EVERY"), *const wanted = std::getenv("STORY_TRY");
    const int every = everyText ? std::atoi(everyText) : 100;
    for (const Story::Step& step : Story::steps) {
        undoMark(story.drawing);
        int kind = 0, place = 0;
        if (wanted && std::sscanf(wanted, (std::string(step.name) + ",%d,%d").c_str(), &kind, &place) == 2) {
            tryStep(step, Kind(kind), place);
            std::fflush(stdout);
            std::_Exit(HasFailure());
        }
        for (kind = 0; !wanted && kind < kNone; ++kind)
            tryPlaces(step, Kind(kind), 1, kind <= kAllocationsFrom ? every : (every + 9) / 10);
        constexpr int beyond = 1'000'000;  // more than the number of places in any step
        for (const auto& chosen : alwaysTried)
            if (!wanted && chosen.step == step.name) tryPlaces(step, chosen.kind, chosen.place, beyond);
        EXPECT_TRUE((story.*step.take)()) << step.name;
        expectSound(*story.drawing);
    }
    EXPECT_EQ(failures.str(), "");
}
