/*
 * Drives six linked objects through random edits, undo, redo and aborted transactions, and
 * compares their content with a remembered snapshot after each undo, redo and abort. The
 * constructor links the objects at random, and run() keeps one snapshot per undo step. Erasing or
 * restoring one object spreads along the links through erase(), reached either from the object's
 * own hook or from objectErased(). The choices come from one seeded generator, so a failing walk
 * can be repeated with its seed and length.
 */
#include <gtest/gtest.h>

#include <iostream>
#include <random>

#include "NoticeRecorder.h"
#include "database/OxTransactionManager.h"
#include "filers/DwgRecorder.h"
#include "support/OnAllocation.h"
#include "support/RandomWalks.h"

using namespace Quarn;
using OxDb::kForWrite;

// Makes random changes to objects that erase and restore others together with themselves, either in `subErase` or in a
// listener. Undo, redo and aborted transactions must always restore the whole drawing.
namespace {

class ErasingWalk : OxDbDatabaseReactor {
public:
    explicit ErasingWalk(unsigned seed) : random_(seed) {
        for (int i = 0; i < 6; ++i) {
            const OxDbObjectId id = addSample(drawing_, i);
            objects_.push_back(id);
            // Parts have higher numbers than their owners, so that no object erases itself. A part may belong to
            // several owners.
            for (int part = i + 1; part < 6; ++part)
                if (!below(3)) (below(3) ? parts_ : followers_).emplace(i, part);
        }
        // The hook captures this and looks up parts_ at each call, so the walk must not be moved
        // or copied once it is built.
        for (int i = 0; i < 6; ++i) write(i)->onErase = [this, i](bool erasing) { return erase(parts_, i, erasing); };
        drawing_.addReactor(this);
    }
    ~ErasingWalk() override { drawing_.removeReactor(this); }

    // states[at] is the content at the current undo position, and entries after it are the steps
    // that can still be redone. states[0] is the content at the first mark, below which the walk
    // never undoes.
    void run(int length) {
        undoMark(&drawing_);
        std::vector<Content> states{content()};
        std::size_t at = 0;
        for (int step = 0; step < length && !testing::Test::HasFailure(); ++step) {
            switch (below(5)) {
                case 0:
                    // An abort leaves both `at` and the later snapshots alone, so steps that could
                    // be redone before the transaction must still be redoable after it.
                    drawing_.transactions().startTransaction();
                    change();
                    drawing_.transactions().abortTransaction();
                    check(states[at], "aborted");
                    break;
                case 1:
                case 2: {
                    const std::size_t before = drawing_.undoLog().position();
                    change();
                    undoMark(&drawing_);
                    tell("changed");
                    // If the changes recorded nothing, the log has no new step, and an extra
                    // snapshot would put states out of line with it.
                    if (drawing_.undoLog().position() == before) break;
                    // A new step discards the steps that could be redone. With four snapshots and
                    // at = 1, at becomes 2, snapshots 0 and 1 stay, and the new one is added as
                    // number 2.
                    states.resize(++at);
                    states.push_back(content());
                    break;
                }
                case 3:
                    if (!at) break;
                    replay(undo);
                    check(states[--at], "undone");
                    break;
                default:
                    if (at + 1 == states.size()) break;
                    replay(redo);
                    check(states[++at], "redone");
            }
        }
        EXPECT_EQ(openObjectCount(&drawing_), 0);
    }

private:
    using Content = std::vector<DwgRecord>;

    // Returns a number from 0 to limit - 1, so limit must be positive.
    int below(int limit) { return static_cast<int>(random_() % limit); }
    SmartObject<Sample> write(int object) { return SmartObject<Sample>(objects_[object], kForWrite, true); }

    // Passes the erasing or restoring on to each object listed under owner. Each call to
    // part->erase() can come back here for the part's own links, and since part numbers rise along
    // a link, the chain ends at object 5 at the latest. An owner without entries gives an empty
    // range.
    ErrorStatus erase(const std::multimap<int, int>& others, int owner, bool erasing) {
        for (auto [at, end] = others.equal_range(owner); at != end; ++at) {
            const auto part = write(at->second);
            if (part) part->erase(erasing);
        }
        return eOk;
    }
    void objectErased(const OxDbDatabase*, const OxDbObject* object, bool erased) override {
        // The position in objects_ is the key used in followers_. Objects that the walk did not
        // create are ignored.
        const auto found = std::ranges::find(objects_, object->objectId());
        if (found != objects_.end()) erase(followers_, static_cast<int>(found - objects_.begin()), erased);
    }

    void change() {
        // Makes one to three changes, which may hit the same object again or one that is already
        // erased.
        for (int count = 1 + below(3); count--;) {
            const int object = below(6);
            switch (below(4)) {
                case 0:
                    write(object)->setNumber(below(100));
                    break;
                case 1:
                    write(object)->setText(CString(u"ABC"[below(3)]));
                    break;
                case 2:
                    write(object)->erase();
                    break;
                default:
                    write(object)->erase(false);
            }
        }
    }
    // Undoes or redoes a step. Sometimes, memory runs out at the first attempt. The second attempt must then succeed.
    void replay(bool (*way)(OxDbDatabase*)) {
        bool isDone = false;
        // If memory runs out, isDone stays false and the step is tried again below. After a
        // successful first attempt, way() must not run again, as it would move two steps while
        // `at` moves one.
        runWithFailingAllocation({below(40)}, [&] { isDone = way(&drawing_); });
        EXPECT_TRUE(isDone || way(&drawing_));
    }

    // Returns all fields of all objects, and whether the objects are erased.
    Content content() {
        Content records;
        for (int i = 0; i < 6; ++i) {
            // The filer writes into the newest record and is gone before the next emplace_back(),
            // which may move the records.
            DwgRecorder filer(records.emplace_back(), OxDbDwgFiler::kUndoFiler, &drawing_);
            write(i)->dwgOutFields(&filer);
            // The erased flag is added after the fields, so that two states differing only in
            // erasure compare as different.
            filer.writeBool(write(i)->isErased());
        }
        return records;
    }
    void check(const Content& expected, const char* what) {
        tell(what);
        EXPECT_TRUE(content() == expected) << what;
    }
    void tell(const char* what) {
        // Prints only if WALK_TELL is set, for example "undone: + - + + + +" when object 1 is
        // erased.
        if (!std::getenv("WALK_TELL")) return;
        std::cerr << what << ':';
        for (const OxDbObjectId id : objects_) std::cerr << ' ' << (id.isErased() ? '-' : '+');
        std::cerr << '\n';
    }

    std::mt19937 random_;
    OxDbDatabase drawing_{false};
    std::vector<OxDbObjectId> objects_;
    std::multimap<int, int> parts_, followers_;
};

}  // namespace

TEST(ErasingWalk, UndoRestoresObjectsThatWereErasedTogether) {
    runWalks(100, 60, [](unsigned seed, int length) { ErasingWalk(seed).run(length); });
}
