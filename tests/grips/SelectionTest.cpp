/*
 * Checks how a selection list from the host becomes a set of items, and how those items feed
 * tables of markers. A test builds a result chain, passes it to a selection set and inspects the
 * items, their selectors and their polygons. Other tests cut the chain at each possible place, add
 * items directly, or try points on the edges of a polygon. The marker table is filled from a set
 * and then changed through its own methods.
 */
#include <numeric>

#include "database/OxDbLine.h"
#include "editor/CommandLine.h"
#include "editor/OxEdSelection.h"
#include "grips/MarkerTable.h"
#include "support/DrawingTest.h"

namespace {

class Selection : public DrawingTest {
protected:
    const OxDbObjectId first = add(new OxDbLine), second = add(new OxDbLine);
    const OxEdSelection::Points square{{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}};
};

int lengthOf(const resbuf* chain) {
    int length = 0;
    for (; chain; chain = chain->rbnext) ++length;
    return length;
}

// The cast is to a reference, so an item of another type throws and fails the test instead of
// giving a null pointer.
template <class Item>
Item& itemOf(VyreSelSet& set, int index) {
    return dynamic_cast<Item&>(*set.items()[index]);
}

// Returns the list by which the host describes one selected entity: the selection method, the entity and a marker.
ResbufChain plainItem(int method, OxDbObjectId entity) {
    ResbufChain chain;
    // 5016 and 5017 open and close the list. The marker is fixed at 1.
    chain.add(5016, 0).add(5003, method).append(resbufNewName(5006, entity)).add(5003, 1).add(5017, 0);
    return chain;
}

}  // namespace

TEST_F(Selection, IsReadForAllSelectionMethods) {
    OxEdSelection chain;
    chain.addPlain(first, 3);
    // The marker 70,000 doesn't fit into 16 bits and must still arrive unchanged, as must the
    // negative one below.
    chain.addPick(second, 70'000, {5, 6, 0});
    chain.addCrossing(first, -2, square);
    chain.addWindow(second, 4, square);
    chain.addFence(first, 5, {{0, 0, 0}, {9, 9, 0}});
    VyreImpSelectionSet set;
    EXPECT_TRUE(set.addSelectionResult(chain.toResbuf().get()));
    ASSERT_EQ(set.items().size(), 5u);
    EXPECT_EQ(set.items()[1]->entityId(), second);
    EXPECT_EQ(set.items()[1]->path().subentId, (OxDbSubentId{2, 70'000}));
    EXPECT_EQ(set.items()[2]->path().subentId.index, -2);
    EXPECT_EQ(itemOf<VyrePickPointSelItem>(set, 1).pickPoint().point, OxGePoint3d(5, 6, 0));
    EXPECT_EQ(set.items()[0]->selector(), nullptr);
    OxArray<OxGePoint3d> fence;
    // This point is there to be replaced: getPoints must leave the two fence points, not three.
    fence.append({7, 7, 7});
    dynamic_cast<VyreFenceSelector&>(*set.items()[4]->selector()).getPoints(fence);
    EXPECT_EQ(fence.length(), 2);
    for (const int index : {2, 3}) {
        const auto& selector = dynamic_cast<VyreVolumeSelector&>(*set.items()[index]->selector());
        EXPECT_EQ(selector.isCrossing(), index == 2);
        // The height of 9 above the polygon doesn't matter; the test of the volume uses x and y.
        EXPECT_TRUE(selector.isInside({5, 5, 9}));
        EXPECT_FALSE(selector.isInside({15, 5, 0}));
    }
    // Removing the crossing item moves the window item to index 2. Its polygon must still be
    // complete without the removed item.
    set.items().erase(set.items().begin() + 2);
    EXPECT_EQ(itemOf<VyreWindowSelItem>(set, 2).polygon()->size(), 4u);
}

TEST_F(Selection, KeepsTheItemsBeforeAFault) {
    OxEdSelection selection;
    selection.addPick(first, 3, {5, 6, 0});
    selection.addPlain(second, 4);
    selection.addCrossing(first, 5, square);
    selection.addFence(second, 6, square);
    const ResbufChain whole = selection.toResbuf();
    const int length = lengthOf(whole.get());
    // The number of values in each item's list, and in the polygon's list at the end.
    const int lengths[] = {4 + 4 + 1, 5, 6, 4 + 4 * 4 + 1, 2 + 4 * 4 + 1};
    ASSERT_EQ(std::accumulate(std::begin(lengths), std::end(lengths), 0), length);
    // The first item's 9 values plus the opening, the method and the entity of the second, which
    // makes 12.
    constexpr int plainName = 4 + 4 + 1 + 3;
    for (int cut = 1; cut <= length; ++cut) {
        // Each pass shortens its own copy, so the whole chain stays intact for the next one.
        const ResbufChain chain(resbufCopy(whole.get()));
        resbuf* last = chain.get();
        for (int i = 1; i < cut; ++i) last = last->rbnext;
        // Cuts the chain after `cut` values. The detached rest gets an owner of its own, so both
        // parts are freed once.
        const ResbufChain rest(std::exchange(last->rbnext, nullptr));
        std::size_t items = 0;
        int end = 0;
        bool isWhole = false;
        for (const int each : lengths) {
            end += each;
            // The limit of 4 leaves out the polygon's list, which is not an item. A cut at 20
            // therefore counts three items and succeeds, although the crossing item's polygon
            // hasn't followed.
            if (cut >= end && items < 4) ++items;
            isWhole |= cut == end;
        }
        if (cut == plainName) ++items;  // the chain may end after an entity's name
        VyreImpSelectionSet set;
        EXPECT_EQ(set.addSelectionResult(chain.get()), isWhole || cut == plainName) << cut;
        EXPECT_EQ(set.items().size(), items) << cut;
    }

    // A further list around the whole result is refused, and no item is taken from inside it.
    ResbufChain wrapped;
    wrapped.add(5016, 0).append(resbufCopy(whole.get())).add(5017, 0);
    VyreImpSelectionSet none;
    EXPECT_FALSE(none.addSelectionResult(wrapped.get()));
    EXPECT_EQ(none.items().size(), 0u);

    ResbufChain withBadMethod = plainItem(8, first);
    // release() gives up the ownership of each list because the chain takes it over; otherwise the
    // lists would be freed twice.
    withBadMethod.append(plainItem(6, first).release()).append(plainItem(0, first).release());
    EXPECT_FALSE(none.addSelectionResult(withBadMethod.get()));
    EXPECT_EQ(none.items().size(), 1u);
}

TEST_F(Selection, ItemsAreAddedByIdOrPath) {
    VyreImpSelectionSet set;
    EXPECT_TRUE(set.add(first, 7, OxGePoint3d(1, 2, 0)));
    EXPECT_TRUE(set.add(second, 8));
    const OxDbFullSubentPath path(first, {OxDb::kVertexSubentType, 2});
    EXPECT_TRUE(set.add(path));
    EXPECT_TRUE(set.add(path, OxGePoint3d(3, 4, 0)));
    // The list names the second entity, but the path that is passed with it decides: the item
    // keeps the path on the first.
    EXPECT_TRUE(set.add(path, plainItem(0, second).get()));
    // An item added by id and marker gets subentity type 1, with the marker as its index.
    EXPECT_EQ(set.items()[0]->path().subentId, (OxDbSubentId{1, 7}));
    EXPECT_EQ(set.items()[4]->path(), path);
    set.clear();
    EXPECT_EQ(set.items().size(), 0u);
    EXPECT_TRUE(VyreNonGraphicalSelItem().entityId().isNull());
}

TEST(VyrePointDescriptor, HasNoVectorAfterReadingAPointWithoutOne) {
    VyrePointDescriptor descriptor;
    // The same descriptor reads both points, the one with a vector first, so a flag left over from
    // it would show in the second pass.
    for (const bool hasVector : {true, false}) {
        ResbufChain chain;
        chain.add(5016, 0).add(5003, 1).append(resbufNewPoint(5009, {1, 2, 3}));
        if (hasVector) chain.append(resbufNewPoint(5009, {0, 0, 1}));
        chain.add(5017, 0).add(5017, 0);
        const resbuf* cursor = chain.get();
        EXPECT_TRUE(descriptor.readResbuf(cursor));
        EXPECT_EQ(descriptor.hasVector, hasVector);
    }
}

TEST(VyreVolumeSelector, IncludesOneOfTwoOppositeEdges) {
    // The same square in both directions, counterclockwise and then clockwise. Points on x = 0 and
    // x = 10 are inside the first and outside the second. The direction makes no difference at y =
    // 10, which is inside, or at y = 0, which is outside.
    const VyrePointDescriptors left{{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}},
        right{{0, 0, 0}, {0, 10, 0}, {10, 10, 0}, {10, 0, 0}};
    const struct {
        OxGePoint3d point;
        bool insideLeft, insideRight;
    } cases[] = {
        {{0, 5, 0}, true, false}, {{10, 5, 0}, true, false}, {{5, 10, 0}, true, true}, {{5, 0, 0}, false, false}};
    for (const auto& [point, insideLeft, insideRight] : cases) {
        EXPECT_EQ(VyreVolumeSelector(left, true).isInside(point), insideLeft) << point.x << ' ' << point.y;
        EXPECT_EQ(VyreVolumeSelector(right, true).isInside(point), insideRight) << point.x << ' ' << point.y;
    }
    VyrePointDescriptors directions = left;
    // Once its vertices have vectors, the polygon doesn't contain even its centre.
    for (VyrePointDescriptor& each : directions) each.hasVector = true;
    EXPECT_FALSE(VyreVolumeSelector(directions, true).isInside({5, 5, 0}));
}

TEST_F(Selection, FillsATableOfMarkers) {
    VyreImpSelectionSet set;
    // The repeated 7 is stored once, and the dump lists the markers in ascending order, as "3 7".
    for (const std::int64_t marker : {7, 3, 7}) set.add(first, marker);
    set.items().push_back(std::make_unique<VyreNonGraphicalSelItem>());  // without an entity
    set.items().push_back(nullptr);                                      // a null item must be ignored
    VyreMarkerTable table(set);
    EXPECT_EQ(table.get_count(), 1u);
    EXPECT_TRUE(table.hasMarker(first, 3));
    EXPECT_FALSE(table.hasMarker(first, 4));
    EXPECT_FALSE(table.hasMarker(second, 3));
    table.addMarker(second, 1);
    // Static, because the lambda captures nothing and must still reach it.
    static CString output;
    const CommandLineSink former = setCommandLineSink([](const CString& text) { output += text; });
    table.dump();
    // Puts the former sink back so that later output doesn't end up in this test's string.
    setCommandLineSink(former);
    EXPECT_NE(output.Find(u"OxDbLine id = "), -1);
    EXPECT_NE(output.Find(u" \n Subentity ids = 3 7 \n"), -1);
    EXPECT_NE(output.Find(u" \n Subentity ids = 1 \n"), -1);

    EXPECT_FALSE(table.removeMarker(first, 9));
    EXPECT_TRUE(table.removeMarker(first, 3));
    EXPECT_TRUE(table.removeMarker(first, 7));
    EXPECT_FALSE(table.removeEntry(first)) << "it was removed with its last marker";
    VyreSubentityIdSet* record = nullptr;
    EXPECT_FALSE(table.getMarkers(first, record));
    // With true as the last argument, a missing entry is created with no markers; the call before
    // it must not create one.
    EXPECT_TRUE(table.getMarkers(first, record, true));
    EXPECT_EQ(record->markers.size(), 0u);
    EXPECT_TRUE(table.removeEntry(first));

    VyreULPtrHashTable index;
    indexSelection(set, index);
    // Of the five items, just the null one is left out. The repeated marker and the item without
    // an entity count here, unlike in the marker table.
    EXPECT_EQ(index.get_count(), 4u);
}
