/*
 * Opens, drags and closes grip sessions on an entity that can offer its grip in several ways, and
 * checks the drawn squares, the final place and the clean-up. The entity writes its notifications
 * to a shared log, a digit for a state of the drag and d for a status of its grips, so a string
 * such as 01d shows the order of calls. A session is opened, then a grip is picked, moved and
 * dropped or cancelled. It also has to end properly if a callback throws or the drawing goes
 * first. A separate test flattens a selection into a chain of items.
 */
#include <gtest/gtest.h>

#include "database/OxDbCurve.h"
#include "database/OxDbDatabase.h"
#include "editor/KivGrip.h"
#include "editor/OxEdGripSession.h"
#include "editor/OxEdSelection.h"
#include "runtime/HostRuntime.h"

namespace {

// A post with a grip at its foot. `kind` selects the kind of grip.
class Post : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(Post);
    OXDB_FIELD(OxGePoint3d, foot, setFoot);

public:
    enum Kind { Plain, Framework, HostRecord, FailingLate, ThrowingLate };
    // These statics outlive a test, and the fixture clears only the log. So each test that uses a
    // post sets kind itself and puts the other switches back after changing them.
    static inline Kind kind = Plain;
    static inline OxDb::GripOpStatus answer = OxDb::kGripOpDone;
    static inline std::string log;
    static inline bool throwsAtEnd = false;

protected:
    Quarn::ErrorStatus subGetGripPoints(OxDbGripDataPtrArray& grips, double, int, const OxGeVector3d&,
                                        int) const override {
        // Without grip records, the grip has to come from the overload that lists points, and the
        // move from the one that takes indices.
        if (kind == Plain) return Quarn::eNotImplementedYet;
        if (kind == Framework) {
            grips.append((new KivGrip(foot(), *this))->hostRecord());
            return Quarn::eOk;
        }
        // Fails after a grip was already appended. The session must still show one grip, not two,
        // and the appended one must not leak.
        if (kind == FailingLate) {
            grips.append((new KivGrip(foot(), *this))->hostRecord());
            return Quarn::eNotImplementedYet;
        }
        // The entity owns this record and the array gets a bare pointer, so own_ has to live until
        // the grips are done.
        own_ = std::make_unique<OxDbGripData>(foot());
        // The record is already in the array when the exception leaves, and it still has to be
        // released.
        if (kind == ThrowingLate) {
            grips.append(own_.get());
            throw std::bad_alloc();
        }
        own_->hotGrip = [](OxDbGripData*, OxDbObjectId, int) { return answer; };
        own_->tooltip = [](OxDbGripData*) { return u"Foot"; };
        own_->operationStatus = [](OxDbGripData*, OxDbObjectId, OxDb::GripOpState state) {
            // Logged before the throw, so the digit is there even if the call fails.
            log += std::to_string(state);
            if (throwsAtEnd && state != OxDb::kGripBegins) throw std::bad_alloc();
        };
        // Keeps the foot on the ground.
        own_->inputPoint = [](OxDbGripData*, OxGePoint3d& point) {
            point.z = 0;
            return point.x >= 0;
        };
        grips.append(own_.get());
        return Quarn::eOk;
    }
    Quarn::ErrorStatus subGetGripPoints(OxArray<OxGePoint3d>& points) const override {
        points.append(foot());
        return Quarn::eOk;
    }
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<int>& indices, const OxGeVector3d& offset) override {
        EXPECT_EQ(indices[0], 0);
        return setFoot(foot() + offset);
    }
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>&, const OxGeVector3d& offset, int) override {
        return setFoot(foot() + offset);
    }
    void subGripStatus(OxDb::GripStat status) override {
        // Any status is logged, but the record is freed only when the grips are done, since it may
        // be in use until then.
        log += 'd';
        if (status == OxDb::kGripsDone) own_.reset();
    }

    OXDB_FILED_FIELDS;
    mutable std::unique_ptr<OxDbGripData> own_;
};
OXRX_DEFINE_MEMBERS(Post)
OXDB_DEFINE_FILING(Post, OxDbEntity, record(foot_))
const HostClasses classes{{u"Post", u"OxDbEntity", oxrxCreate<Post>, u"POST"}};

class Grips : public testing::Test {
protected:
    Grips() {
        auto* post = new Post;
        post->setFoot({10, 0, 0});
        EXPECT_EQ(drawing.addOxDbObject(id, post), Quarn::eOk);
        post->close();
        // Ends the undo step of the set-up, so that an undo in a test takes back the drag and not
        // the creation of the post.
        undoMark(&drawing);
        // At this scale the expected square of 2 units is 10 pixels wide.
        sink.view.pixelsPerUnit = 5;
        Post::log.clear();
    }
    ~Grips() override {
        EXPECT_EQ(OxDbGripData::alive().size(), 0u);
        EXPECT_EQ(openObjectCount(&drawing), 0);
    }
    OxGePoint3d foot() const { return OpenedObject<Post>(id)->foot(); }

    OxDbDatabase drawing;
    OxDbObjectId id;
    OxGiRecorder sink;
    OxEdGripSession session{sink};
};

}  // namespace

TEST_F(Grips, MoveTheEntityOnceWhateverTheirKind) {
    for (const auto kind : {Post::Plain, Post::Framework, Post::HostRecord, Post::FailingLate}) {
        Post::kind = kind;
        sink.clear();
        ASSERT_EQ(session.open(id), Quarn::eOk);
        ASSERT_EQ(session.count(), 1);
        EXPECT_EQ(session.pointOf(0), foot());
        EXPECT_EQ(sink.toText(), "polygon (9, -1, 0) (11, -1, 0) (11, 1, 0) (9, 1, 0)\n");
        session.pick(0);
        sink.clear();
        EXPECT_TRUE(session.moveTo({20, 3, 0}));
        EXPECT_TRUE(session.moveTo({7, 3, 0}));
        // A coordinate that isn't a number is refused. The grip stays at (7, 3, 0), and the drop
        // puts the foot there.
        EXPECT_FALSE(session.moveTo({NAN, 3, 0}));
        // Index 1 is the square of the second move, which reaches 1 unit to each side of (7, 3,
        // 0).
        EXPECT_EQ(sink.primitives()[1].toText(), "polygon (6, 2, 0) (8, 2, 0) (8, 4, 0) (6, 4, 0)");
        // The entity in the drawing doesn't move before the drop.
        EXPECT_EQ(foot(), OxGePoint3d(10, 0, 0));
        EXPECT_EQ(session.drop(), Quarn::eOk);
        EXPECT_EQ(foot(), OxGePoint3d(7, 3, 0));
        EXPECT_EQ(session.drop(), Quarn::eInvalidInput);
        // The whole drag is one undo step. Taking it back also returns the foot to x = 10 for the
        // next kind.
        undoMark(&drawing);
        undo(&drawing);
        EXPECT_EQ(foot(), OxGePoint3d(10, 0, 0));
    }
}

TEST_F(Grips, RecordsControlTheDragAndAreNotifiedOfItsEnd) {
    Post::kind = Post::HostRecord;
    // The drag goes on with this answer of hotGrip as well as with the default one, which the
    // later drags use.
    Post::answer = OxDb::kGripOpNotTaken;
    session.open(id);
    EXPECT_EQ(session.hover(0), u"Foot");
    session.pick(0);
    // inputPoint sets z to 0 here and refuses x = -1 in the next move, so the drop uses (4, 0, 0).
    EXPECT_TRUE(session.moveTo({4, 0, 9}));
    EXPECT_FALSE(session.moveTo({-1, 0, 0}));
    session.drop();
    Post::answer = OxDb::kGripOpDone;
    EXPECT_EQ(foot(), OxGePoint3d(4, 0, 0));
    // 0 is the begin of the drag, 1 its drop and d the end of the grips. A cancelled drag gives 2
    // instead of 1.
    EXPECT_EQ(Post::log, "01d");
    session.open(id);
    session.pick(0);
    session.moveTo({1, 0, 0});
    session.cancel();
    EXPECT_EQ(foot(), OxGePoint3d(4, 0, 0));
    EXPECT_EQ(Post::log, "01d02d");
    OxEdGripSession(sink).open(id);  // is destroyed while it is open
    // No grip was picked, so d comes without any digit.
    EXPECT_EQ(Post::log, "01d02dd");

    Post::log.clear();
    session.open(id);
    session.pick(0);
    session.moveTo({1, 0, 0});
    session.pick(0);  // ends the first drag as cancelled
    EXPECT_EQ(Post::log, "020");
    // The second drag was never moved, so its drop leaves the foot where it is.
    EXPECT_EQ(session.drop(), Quarn::eOk);
    EXPECT_EQ(foot(), OxGePoint3d(4, 0, 0));
}

TEST_F(Grips, AreDeletedEvenIfACallbackThrows) {
    Post::kind = Post::ThrowingLate;
    {
        OxEdGripSession broken(sink);
        EXPECT_THROW(broken.open(id), std::bad_alloc);
    }
    // The grips were given up although open threw, and no drag had begun.
    EXPECT_EQ(Post::log, "d");
    Post::kind = Post::HostRecord;
    Post::throwsAtEnd = true;
    session.open(id);
    session.pick(0);
    session.moveTo({4, 0, 0});
    EXPECT_THROW(session.drop(), std::bad_alloc);
    // The foot has moved even though the notification about the drop threw.
    EXPECT_EQ(foot(), OxGePoint3d(4, 0, 0));
    {
        // Its destructor cancels the drag, and the callback throws again. The exception must not
        // leave the destructor, or the program would be terminated.
        OxEdGripSession left(sink);
        left.open(id);
        left.pick(0);
    }
    Post::throwsAtEnd = false;
    EXPECT_EQ(Post::log, "d01d02d");
}

TEST_F(Grips, AreClosedWithTheirDrawing) {
    Post::kind = Post::HostRecord;
    {
        // Is destroyed before the session, in the middle of a drag. From here on, id refers to an
        // object of this drawing.
        OxDbDatabase other;
        auto* const post = new Post;
        ASSERT_EQ(other.addOxDbObject(id, post), Quarn::eOk);
        post->close();
        session.open(id);
        session.pick(0);
    }
    // The drag is cancelled and the grips are given up while the post still exists to be told.
    EXPECT_EQ(Post::log, "02d");
    EXPECT_EQ(session.count(), 0);
    EXPECT_FALSE(session.moveTo({1, 0, 0}));
    EXPECT_EQ(session.drop(), Quarn::eInvalidInput);
}

TEST(Selection, IsAFlatChainWithSharedPolygons) {
    OxDbDatabase drawing;
    const OxDbObjectId id = drawing.layerZero();
    const OxEdSelection::Points square{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}};
    OxEdSelection selection;
    // This selection and the next have the same points, so both refer to the polygon by -1 and the
    // chain lists it once, at its end.
    selection.addCrossing(id, 7, square);
    // 70000 doesn't fit in 16 bits, so a number that is cut on its way into the chain would show.
    selection.addWindow(id, 70000, square);
    selection.addPick(id, 1, {5, 6, 0});
    const ResbufChain chain = selection.toResbuf();
    std::string text;
    int depth = 0;
    for (const resbuf* item = chain.get(); item; item = item->rbnext) {
        if (item->restype == 5017) --depth, text += ')';
        if (item->restype == 5016) ++depth, text += '(';
        if (item->restype == 5003 || item->restype == 5010) text += std::to_string(item->resval.mnInt64) + ' ';
        if (item->restype == 5006) text += "id ";
        if (item->restype == 5009) text += 'p';
    }
    EXPECT_EQ(depth, 0);
    // The pick holds its own point in place of a reference to a polygon.
    EXPECT_EQ(text, "(3 id 7 -1 )(2 id 70000 -1 )(1 id 1 (0 p))(-1 (0 p)(0 p)(0 p))");
}
