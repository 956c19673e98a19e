/*
 * Checks that the board of one sign stays as wide as the text of another requires, through edits,
 * undo, saving, copying, exploding and erasing. The fixture connects two signs and starts with a
 * text of five letters. The tests then change a text, let the network of actions be evaluated, and
 * convert the resulting width back into a number of letters. A changed text takes effect only with
 * an evaluation, so the order of the two matters.
 */
#include "WidthFollower.h"

#include "SampleModule.h"
#include "Utils/TransactionHelpers.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivObjectLists.h"
#include "support/DrawingContent.h"

namespace {

// A new drawing contains three signs. The width of the second one follows the text of the first.
class WidthFollowerTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    WidthFollowerTest() {
        EXPECT_TRUE(WidthFollower::follow(follower, followed));
        write(followed, u"12345");
        // With this mark, an undo in a test returns to the connected signs with five letters
        // instead of removing the connection.
        undoMark(&drawing);
    }

    static void evaluate(OxDbDatabase& drawing) {
        EXPECT_EQ(VyreDbAssocManager::evaluateTopLevelNetwork({}, &drawing, nullptr, {}), Quarn::eOk);
    }
    static void write(OxDbObjectId id, const char16_t* text) {
        // The temporary closes the sign before the evaluation. The database is taken from the id,
        // so that signs in a drawing that was read again can be changed too.
        OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setString(kSignText, text);
        evaluate(*id.database());
    }
    // Returns the number of letters for which the board is wide enough.
    static int lettersOf(OxDbObjectId id) {
        const OpenedObject<VyreDbRoadSign> sign(id);
        // A board 3 times as wide as high gives (3 - 1) / 0.4 = 5 letters. Rounding absorbs
        // floating-point errors, which a mere cast could turn into 4.
        return static_cast<int>(std::lround((sign->getDouble(kBoardWidth) / sign->getDouble(kBoardHeight) - 1) / 0.4));
    }
    std::vector<OxDbObjectId> copiesOf(std::initializer_list<OxDbObjectId> ids) {
        OxArray<OxDbObjectId> array;
        for (const OxDbObjectId id : ids) array.append(id);
        OxDbIdMapping map;
        // The signs are cloned in one call, so that those connected to each other can stay
        // connected as copies. The result has the order of ids.
        EXPECT_EQ(drawing.deepCloneObjects(array, drawing.modelSpaceId(), map), Quarn::eOk);
        std::vector<OxDbObjectId> copies;
        for (const OxDbObjectId id : ids) {
            OxDbIdPair pair{id, {}};
            EXPECT_TRUE(map.compute(pair));
            copies.push_back(pair.target);
        }
        return copies;
    }

    static void erase(OxDbObjectId id, bool erasing = true) {
        OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite, true)->erase(erasing);
    }
    // Returns the number of filed objects that belong to actions, without the networks that contain them.
    static int partsIn(const OxDbDatabase& drawing) {
        int parts = 0;
        for (const auto& [handle, object] : contentOf(drawing, OxDbDwgFiler::kFileFiler))
            parts += object.name == "WidthFollower" || object.name.starts_with("VyreDbAssoc");
        return parts;
    }

    // Members are initialized in the order of their declaration, so signs must stay above the two
    // ids taken from it.
    const std::vector<OxDbObjectId> signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    const OxDbObjectId followed = signs[0], follower = signs[1];
};

}  // namespace

TEST_F(WidthFollowerTest, AdjustsTheBoardToTheTextOfTheOtherSign) {
    EXPECT_EQ(lettersOf(follower), 5);
    write(followed, u"1234567");
    EXPECT_EQ(lettersOf(follower), 7);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(lettersOf(follower), 5);
    // An evaluation right after undo must neither change the width nor prevent the redo that
    // follows.
    evaluate(drawing);
    EXPECT_EQ(lettersOf(follower), 5);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(lettersOf(follower), 7);

    const auto again = savedAndRead();
    write(in(*again, followed), u"123");
    EXPECT_EQ(lettersOf(in(*again, follower)), 3);

    // Without the other sign, the board falls back to the follower's own text, which has two
    // letters.
    OpenedObject<VyreDbRoadSign>(followed, OxDb::kForWrite)->erase();
    evaluate(drawing);
    EXPECT_EQ(lettersOf(follower), 2);
}

TEST_F(WidthFollowerTest, AdjustsABoardOnALockedLayer) {
    // The write function would evaluate at once. Here the layer has to be locked between the
    // change and the evaluation.
    OpenedObject<VyreDbRoadSign>(followed, OxDb::kForWrite)->setString(kSignText, u"1234567");
    OpenedObject<OxDbLayerTableRecord>(drawing.layerZero(), OxDb::kForWrite)->setIsLocked(true);
    evaluate(drawing);
    EXPECT_EQ(lettersOf(follower), 7);
}

TEST_F(WidthFollowerTest, ConnectsCopiesToTheRightSign) {
    // If both signs are copied, the copies follow each other: 7 letters. A follower copied alone
    // stays with the original sign: 9 letters. A copy of the followed sign alone affects neither
    // of them.
    const auto both = copiesOf({followed, follower}), alone = copiesOf({follower}), plain = copiesOf({followed});
    write(followed, u"123456789");
    write(both[0], u"1234567");
    write(plain[0], u"1");
    EXPECT_EQ(lettersOf(follower), 9);
    EXPECT_EQ(lettersOf(both[1]), 7);
    EXPECT_EQ(lettersOf(alone[0]), 9);
}

TEST_F(WidthFollowerTest, ConnectsTheSignsOfAnExplodedBlock) {
    OxDbDatabase* written = nullptr;
    OxArray<OxDbObjectId> ids;
    for (const OxDbObjectId id : {followed, follower}) ids.append(id);
    ASSERT_EQ(drawing.wblock(written, ids, {}), Quarn::eOk);
    OxDbObjectId block, shown;
    ASSERT_EQ(drawing.insert(block, u"Signs", written), Quarn::eOk);
    // The insertion leaves the written drawing to its caller.
    delete written;
    auto* const reference = new OxDbBlockReference({}, block);
    ASSERT_EQ(transAddToModelSpace(shown, reference, &drawing), Quarn::eOk);
    reference->close();
    ASSERT_EQ(OpenedObject<OxDbBlockReference>(shown)->explodeToOwnerSpace(), Quarn::eOk);
    const auto all = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    evaluate(drawing);
    // The signs from the block are the last two in the list, the followed one before its follower.
    // The change from 5 to 7 shows that they are connected to each other and not to the originals.
    EXPECT_EQ(lettersOf(all.end()[-1]), 5);
    write(all.end()[-2], u"1234567");
    EXPECT_EQ(lettersOf(all.end()[-1]), 7);
}

TEST_F(WidthFollowerTest, RemovesItsActionWhenASignIsErased) {
    const int parts = partsIn(drawing);
    // Without this, the comparisons with zero below would prove nothing.
    EXPECT_GT(parts, 0);
    // Covers the follower alone and both signs in either order, since the action may lose either
    // end first.
    for (const auto& gone : {std::vector{follower}, {follower, followed}, {followed, follower}}) {
        for (const OxDbObjectId id : gone) erase(id);
        evaluate(drawing);
        EXPECT_EQ(partsIn(drawing), 0);
        EXPECT_EQ(partsIn(*savedAndRead()), 0);
        undoMark(&drawing);
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(partsIn(drawing), parts);
        // The restored action must work, not just exist. The second undo takes this text back for
        // the next round.
        write(followed, u"1234567");
        EXPECT_EQ(lettersOf(follower), 7);
        undoMark(&drawing);
        EXPECT_TRUE(undo(&drawing));
    }
    erase(follower);
    evaluate(drawing);
    // The followed sign may follow another one now that its own follower is erased.
    // RefusesToLetASignFollowInACircle shows the same call failing while it still has one.
    EXPECT_TRUE(WidthFollower::follow(followed, signs[2]));

    erase(signs[2]);
    evaluate(drawing);
    EXPECT_EQ(partsIn(drawing), 0) << "a sign can't follow an erased one";
}

TEST_F(WidthFollowerTest, FitsTheSignsOwnTextIfItIsCopiedAlone) {
    OxDbDatabase other;
    OxArray<OxDbObjectId> ids;
    ids.append(follower);
    OxDbIdMapping map;
    EXPECT_EQ(drawing.wblockCloneObjects(ids, other.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    evaluate(other);
    EXPECT_EQ(lettersOf(kivObjectsOfClass(&other, VyreDbRoadSign::desc())[0]), 2);
    // The followed sign isn't in the other drawing, so the action must not remain there either.
    EXPECT_EQ(partsIn(other), 0);

    auto* const copy = oxrxCast<VyreDbRoadSign>(OpenedObject<VyreDbRoadSign>(follower)->clone());
    OxDbObjectId id;
    EXPECT_EQ(transAddToModelSpace(id, copy, &drawing), Quarn::eOk);
    copy->close();
    // There is no evaluation before this check, so the clone must already fit its own text when it
    // is added.
    EXPECT_EQ(lettersOf(id), 2);
}

TEST_F(WidthFollowerTest, RefusesToLetASignFollowInACircle) {
    // A chain is enough for a refusal: the third sign follows nothing, but the first one already
    // has a follower. It therefore keeps the width for its own five letters.
    EXPECT_FALSE(WidthFollower::follow(followed, signs[2]));
    write(signs[2], u"1234567");
    EXPECT_EQ(lettersOf(followed), 5);
}
