/*
 * Runs a manager of child drawables through preparing viewports, choosing children, drawing, and
 * cleaning up. The manager creates children by id and owns them, and for each viewport a container
 * refers to the children shown there. A viewport must be prepared before its container can be
 * used. Drawing then picks the container by the viewport number in the recorder. A simulated
 * service, found through the system registry, records the notifications.
 */
#include "dbobject/display/LevelOfDetail.h"

#include "SampleEntity.h"
#include "database/OxDbSymbolTable.h"
#include "frame/base/LODService.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivStreams.h"
#include "graphics/OxGiRecorder.h"
#include "runtime/OxRxDictionary.h"

namespace {

// A child that draws a circle with its id as the radius, so the recorded text tells which children
// were drawn and in what order.
class Piece : public VyreLODChildDrawable {
public:
    Piece(VyreLODManagerDrawable* manager, std::uint32_t id) : VyreLODChildDrawable(manager), id(id) { ++alive; }
    ~Piece() override { --alive; }
    bool isReady() const override { return ready; }

    const std::uint32_t id;
    bool ready = false;
    static inline int alive = 0;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override {
        draw->geometry().circle({}, id, OxGeVector3d::kZAxis);
        return true;
    }
};

class Manager : public VyreLODManagerDrawable {
public:
    VyreLODChildDrawable* createChild(std::uint32_t id, const OxDbObject*, VyreLODManagerDrawable* manager) override {
        return new Piece(manager, id);
    }
    bool onViewportInfo(const VyreLODViewportInfo&) override { return true; }
    // The last argument asks for the child to be created if it doesn't exist. Later calls with the
    // same id return the same object. The cast is valid because createChild makes nothing but
    // Piece objects.
    Piece* piece(std::uint32_t id) { return static_cast<Piece*>(getChild(id, false, false, false, true)); }
};

// A service for storing graphics that records which of its functions are called.
class Service : public VyreLODService {
public:
    // The service is found by name in the system registry, and so it is present just as long as
    // this object lives.
    Service() { oxrxSysRegistry()->atPut(oxrxTypeKey(u"VyreLODService"), this); }
    ~Service() override { oxrxSysRegistry()->remove(oxrxTypeKey(u"VyreLODService")); }
    void updateDrawable(OxGiDrawable* drawable) override { updated.push_back(drawable); }
    void eraseDrawable(OxGiDrawable* drawable) override { erased.push_back(drawable); }
    bool fillViewportInfo(OxGiViewportDraw*, VyreLODViewportInfo& filled) override {
        // The prepared values are copied in any case. Whether they count is told by the return
        // value.
        filled = info;
        return fills;
    }
    void noteManagerDrawn(OxGiDrawable*, OxGiViewportDraw*) override { ++drawn; }
    void releaseManager(OxGiDrawable*) override { ++released; }
    bool isActive() const override { return true; }

    std::vector<OxGiDrawable*> updated, erased;
    VyreLODViewportInfo info;
    bool fills = false;
    int drawn = 0, released = 0;
};

class LevelOfDetailTest : public EntityTest {
protected:
    LevelOfDetailTest() {
        // The pipe is open just for this statement. The destructor checks that no object has been
        // left open.
        manager.setOwner(OpenedObject<Pipe>(id).get());
        sink.view.number = 2;
    }
    ~LevelOfDetailTest() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    // Prepares a viewport, as a display representation does before it chooses the graphics to show there.
    VyreLODViewportContainer& prepare(std::int16_t number = 2, bool flag = false) {
        // The number stays set after the call. A test that prepares several viewports must set it
        // again before it draws in an earlier one.
        sink.view.number = number;
        KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
        manager.prepareViewport(stream, flag);
        // With false, a missing container gives a null pointer, so prepareViewport must have
        // created it before.
        return *manager.getViewportContainer(number, false);
    }
    std::string drawn() {
        sink.clear();
        sink.drawForViewport(manager);
        return sink.toText();
    }

    OxGiRecorder sink;
    Manager manager;
};

}  // namespace

TEST_F(LevelOfDetailTest, ShowsSeparateChildrenInEachViewport) {
    EXPECT_EQ(drawn(), "") << "no viewport has been prepared";
    sink.traits.setColor(3);
    VyreLODViewportContainer& first = prepare(2);
    VyreLODViewportContainer& second = prepare(3);
    EXPECT_NE(&first, &second);
    // The children are drawn in the order in which they were added, 7, 5, 6, and not by their ids.
    for (const std::uint32_t number : {7, 5, 6}) EXPECT_TRUE(first.add(manager.piece(number)));
    EXPECT_FALSE(first.add(manager.piece(5))) << "the container already has this child";
    second.add(manager.piece(5));
    // Preparing the second viewport has left the number at 3.
    sink.view.number = 2;
    EXPECT_EQ(drawn(), "circle (0, 0, 0) 7 color 3\ncircle (0, 0, 0) 5 color 3\ncircle (0, 0, 0) 6 color 3\n");
    sink.view.number = 3;
    EXPECT_EQ(drawn(), "circle (0, 0, 0) 5 color 3\n");

    first.remove(manager.piece(5));
    EXPECT_EQ(first.childCount(), 2u);
    // The container is emptied but not replaced, so the reference to it stays valid.
    prepare(2, true);
    EXPECT_EQ(first.childCount(), 0u) << "the children were chosen for the old flag";

    // A stream for all viewports has no viewport number, so no container is made.
    KivStreamOxGi forAll(&sink.worldDraw(), nullptr);
    manager.prepareViewport(forAll, false);
    EXPECT_EQ(manager.getViewportContainer(0, false), nullptr);
    manager.setOwner(nullptr);
    EXPECT_EQ(drawn(), "");
}

TEST_F(LevelOfDetailTest, FindsChildrenByIdAndFlags) {
    // The three flags are part of the key, so the same id with other flags is another child.
    const auto* const first = manager.getChild(5, true, false, false, true);
    const auto* const others = manager.getChild(5, false, true, true, true);
    EXPECT_NE(first, others);
    EXPECT_EQ(static_cast<const Piece*>(others)->id, 5u);
    // In the combined key, the first flag is bit 30, and the other two are bits 31 and 29. A key
    // with these bits finds the same child as an id with separate flags. The child itself is
    // created with the plain id 5.
    EXPECT_EQ(manager.getChild(5 + (1u << 30), false, false, false, false), first);
    EXPECT_EQ(manager.getChild(5 + (1u << 31) + (1u << 29), false, false, false, false), others);
    EXPECT_EQ(manager.getChild(6, false, false, false, false), nullptr);
    manager.setOwner(nullptr);
    EXPECT_EQ(manager.getChild(6, false, false, false, true), nullptr) << "the manager has no owner";
}

TEST_F(LevelOfDetailTest, CombinesTheBoundsOfAllChildren) {
    VyreLODViewportContainer& container = prepare();
    OxDbExtents box;
    // An empty container has no bounds.
    EXPECT_FALSE(container.bounds(box));
    manager.piece(1)->setBounds({0, 0, 0}, {1, 1, 0});
    manager.piece(2)->setBounds({5, -5, 0}, {6, 1, 2});
    for (const std::uint32_t number : {1, 2, 3}) container.add(manager.piece(number));
    // One child without bounds is enough to make the result unknown, since a box of the other two
    // would be too small.
    EXPECT_FALSE(container.bounds(box)) << "the third has none";
    container.remove(manager.piece(3));
    ASSERT_TRUE(container.bounds(box));
    EXPECT_EQ(box.minPoint(), OxGePoint3d(0, -5, 0));
    EXPECT_EQ(box.maxPoint(), OxGePoint3d(6, 1, 2));
    // The maximum y of -1 lies below the minimum of 0. Such a box is invalid and leaves the child
    // without bounds.
    manager.piece(1)->setBounds({0, 0, 0}, {1, -1, 0});
    EXPECT_FALSE(manager.piece(1)->bounds(box));
}

TEST_F(LevelOfDetailTest, DeletesChildrenThatNoViewportShows) {
    VyreLODViewportContainer& container = prepare(2);
    prepare(3);
    for (int i = 0; i < 200; ++i) manager.piece(i);
    container.add(manager.piece(7));
    // Unused children are kept as long as there are no more than 200. The child created next is
    // the 201st, so the second call deletes all but number 7, which a container still shows.
    manager.applyViewportInfo({});
    EXPECT_EQ(manager.childCount(), 200u);
    manager.piece(200);
    manager.applyViewportInfo({});
    EXPECT_EQ(manager.childCount(), 1u);
    // Deleting the children also takes them out of the containers, or these would keep dangling
    // pointers.
    manager.clearChildren();
    EXPECT_EQ(container.childCount(), 0u);
    EXPECT_EQ(drawn(), "");
    EXPECT_EQ(Piece::alive, 0);
}

TEST_F(LevelOfDetailTest, CanRemoveChildrenDuringIteration) {
    VyreLODViewportContainer& container = prepare();
    for (const std::uint32_t number : {1, 2, 3}) container.add(manager.piece(number));
    const auto removeAll = [](VyreLODChildDrawable*, void* from) {
        // Empties the container at the first child, while two more are still to be visited, so the
        // iteration must not rely on the container staying as it was.
        static_cast<VyreLODViewportContainer*>(from)->clear();
        return true;
    };
    container.forEachChild(removeAll, &container);
    EXPECT_EQ(container.childCount(), 0u);
}

TEST_F(LevelOfDetailTest, RemovesTheContainerOfAnErasedViewport) {
    const auto addViewport = [&](std::int16_t number) {
        const SmartObject<OxDbSymbolTable> table(drawing.viewportTableId(), OxDb::kForWrite);
        auto* const record = new OxDbViewportTableRecord;
        // The number is part of the name, which keeps the two records apart in the table.
        record->setName((u"Window" + CString(std::to_string(number).c_str())));
        record->setNumber(number);
        OxDbObjectId added;
        EXPECT_EQ(table->add(record, added), Quarn::eOk);
        record->close();
        return added;
    };
    const OxDbObjectId shown = addViewport(5), hidden = addViewport(0);
    for (const std::int16_t number : {0, 5}) prepare(number).add(manager.piece(number));
    // Erasing the record with number 0 removes nothing, although a container was prepared for that
    // number. Erasing number 5 removes its container and the child shown there, so one of two
    // children is left.
    OpenedObject<OxDbObject>(hidden, OxDb::kForWrite)->erase();
    EXPECT_EQ(manager.childCount(), 2u);
    OpenedObject<OxDbObject>(shown, OxDb::kForWrite)->erase();
    EXPECT_EQ(manager.getViewportContainer(5, false), nullptr);
    EXPECT_EQ(manager.childCount(), 1u);
}

TEST_F(LevelOfDetailTest, IsReadyWhenAllShownChildrenAreReady) {
    EXPECT_TRUE(manager.isViewportReady(2)) << "nothing is shown there";
    VyreLODViewportContainer& container = prepare();
    for (const std::uint32_t number : {1, 2}) container.add(manager.piece(number));
    manager.piece(1)->ready = true;
    EXPECT_FALSE(manager.isViewportReady(2));
    manager.piece(2)->ready = true;
    EXPECT_TRUE(manager.isViewportReady(2));
    // Readiness is asked again each time, so a child that is no longer ready takes the viewport
    // back.
    manager.piece(1)->ready = false;
    EXPECT_FALSE(manager.isViewportReady(2));
    // A disabled manager shows nothing that one could wait for, so it counts as ready.
    manager.setEnabled(false);
    EXPECT_TRUE(manager.isViewportReady(2));
}

TEST_F(LevelOfDetailTest, NotifiesTheServiceOfChangedAndDeletedDrawables) {
    EXPECT_FALSE(VyreDatabaseDataVyreBase::of(&drawing)->lodState());
    // Destroyed before the manager of the fixture, and by then no longer in the registry. A
    // drawing takes its state from the registry when it is created, so the existing one stays off
    // and the new one is on.
    Service service;
    OxDbDatabase* const later = host().newDocument();
    EXPECT_TRUE(VyreDatabaseDataVyreBase::of(later)->lodState());
    host().closeDocument(later);

    VyreLODViewportContainer& container = prepare();
    container.add(manager.piece(1));
    // Adding the child may already have sent notifications, which don't belong to the change of
    // colour.
    service.updated.clear();
    VyreSubEntityTraits traits;
    traits.setColor(4);
    container.setTraits(traits);
    using Drawables = std::vector<OxGiDrawable*>;
    EXPECT_EQ(service.updated, Drawables{manager.piece(1)});
    service.updated.clear();
    container.setTraits(traits);
    EXPECT_EQ(service.updated, Drawables()) << "it looks the same";

    service.fills = true;
    // Handed to the manager when it draws. With dontNotify off, the container reports to the
    // service from then on.
    service.info = {.use = true, .viewportFlag = true, .dontNotify = false};
    drawn();
    EXPECT_EQ(service.drawn, 1);
    EXPECT_TRUE(container.notifiesService());
    manager.invalidateAll();
    EXPECT_EQ(service.updated, (Drawables{manager.piece(1), &container}));
    // Collected before clear(), which deletes both. Afterwards, piece() would create a new child.
    // The container is erased before its child, while invalidateAll goes the other way round.
    const Drawables both{&container, manager.piece(1)};
    manager.clear();
    EXPECT_EQ(service.erased, both);
    { const Manager brief; }
    EXPECT_EQ(service.released, 1);
}
