// A sign that stands beside a road and stays there.

#include "RoadSign.h"
#include "SampleModule.h"
#include "database/OxDbLine.h"
#include "framework/KivAnchor.h"

using Quarn::eOk;

namespace {

class SignAtRoadTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }

    static void move(OxDbObjectId road, double x) {
        OpenedObject<OxDbLine>(road, OxDb::kForWrite)->transformBy(OxGeMatrix3d().setToTranslation({x, 0, 0}));
    }
    static double place(OxDbObjectId sign) { return OpenedObject<RoadSign>(sign)->location().x; }
};

}  // namespace

TEST_F(SignAtRoadTest, FollowsItsRoadThroughUndoRedoAndFiles) {
    const OxDbObjectId road = add(new OxDbLine({0, 0, 0}, {100, 0, 0}));
    const OxDbObjectId sign = add(new RoadSign(u"Bridge", RoadSignKind::Information, {20, 3, 0}));
    undoMark(&drawing);
    {
        auto* const anchor = new KivObjectAnchor;
        anchor->addReference(road, 0);
        ASSERT_EQ(OpenedObject<RoadSign>(sign, OxDb::kForWrite)->setAnchor(anchor), eOk);
    }
    undoMark(&drawing);
    move(road, 10);
    undoMark(&drawing);
    EXPECT_EQ(place(sign), 30);

    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(place(sign), 20);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(place(sign), 30);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(undo(&drawing)) << "the anchor";
    EXPECT_TRUE(redo(&drawing));
    EXPECT_TRUE(redo(&drawing));
    move(road, 1);
    EXPECT_EQ(place(sign), 31);

    const auto again = savedAndRead();
    move(in(*again, road), 1);
    EXPECT_EQ(place(in(*again, sign)), 32);
}
