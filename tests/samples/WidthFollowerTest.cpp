#include "WidthFollower.h"

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbIdMapping.h"
#include "framework/KivObjectLists.h"

namespace {

// A new drawing has three signs; the second one follows the first.
class WidthFollowerTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    WidthFollowerTest() {
        EXPECT_TRUE(WidthFollower::follow(follower, followed));
        write(followed, u"12345");
        undoMark(&drawing);
    }

    static void evaluate(OxDbDatabase& drawing) {
        EXPECT_EQ(VyreDbAssocManager::evaluateTopLevelNetwork({}, &drawing, nullptr, {}), Quarn::eOk);
    }
    static void write(OxDbObjectId id, const char16_t* text) {
        OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setString(kSignText, text);
        evaluate(*id.database());
    }
    // How many letters the board is made for.
    static int lettersOf(OxDbObjectId id) {
        const OpenedObject<VyreDbRoadSign> sign(id);
        return static_cast<int>(std::lround((sign->getDouble(kBoardWidth) / sign->getDouble(kBoardHeight) - 1) / 0.4));
    }
    std::vector<OxDbObjectId> copiesOf(std::initializer_list<OxDbObjectId> ids) {
        OxArray<OxDbObjectId> array;
        for (const OxDbObjectId id : ids) array.append(id);
        OxDbIdMapping map;
        EXPECT_EQ(drawing.deepCloneObjects(array, drawing.modelSpaceId(), map), Quarn::eOk);
        std::vector<OxDbObjectId> copies;
        for (const OxDbObjectId id : ids) {
            OxDbIdPair pair{id, {}};
            EXPECT_TRUE(map.compute(pair));
            copies.push_back(pair.target);
        }
        return copies;
    }

    const std::vector<OxDbObjectId> signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    const OxDbObjectId followed = signs[0], follower = signs[1];
};

}  // namespace

TEST_F(WidthFollowerTest, TheBoardFitsTheOtherText) {
    EXPECT_EQ(lettersOf(follower), 5);
    write(followed, u"1234567");
    EXPECT_EQ(lettersOf(follower), 7);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(lettersOf(follower), 5);
    evaluate(drawing);
    EXPECT_EQ(lettersOf(follower), 5);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(lettersOf(follower), 7);

    const auto again = savedAndRead();
    write(in(*again, followed), u"123");
    EXPECT_EQ(lettersOf(in(*again, follower)), 3);

    OpenedObject<VyreDbRoadSign>(followed, OxDb::kForWrite)->erase();
    evaluate(drawing);
    EXPECT_EQ(lettersOf(follower), 2);
}

TEST_F(WidthFollowerTest, CopiesFollowAsOneWouldExpect) {
    const auto both = copiesOf({followed, follower}), alone = copiesOf({follower}), plain = copiesOf({followed});
    write(followed, u"123456789");
    write(both[0], u"1234567");
    write(plain[0], u"1");
    EXPECT_EQ(lettersOf(follower), 9);
    EXPECT_EQ(lettersOf(both[1]), 7);
    EXPECT_EQ(lettersOf(alone[0]), 9);
}

TEST_F(WidthFollowerTest, OneThatIsFollowedKeepsItsWidth) {
    EXPECT_FALSE(WidthFollower::follow(followed, signs[2]));
    write(signs[2], u"1234567");
    EXPECT_EQ(lettersOf(followed), 5);
}
