#include "associative/VyreRelGraph.h"

#include <gtest/gtest.h>

namespace {

// A node with links. It counts how often its object is open.
class Joint : public VyreObject {
public:
    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override {
        ++opened;
        return VyreObject::getObject(object, mode);
    }
    void closeObject() override { --opened; }
    Quarn::ErrorStatus collectLinkPaths(VyreRelPathList& paths) const override { return links_.collectPaths(paths); }
    Quarn::ErrorStatus addLink(VyreRelNode& node) override { return links_.add(node); }
    Quarn::ErrorStatus visitLinks(VyreRelVisitor& visitor) const override { return links_.visit(visitor); }

    int opened = 0;

private:
    VyreRelLinks links_;
};

TEST(VyreRelPath, ResolvesToNullAfterItsNodeWasDestroyed) {
    EXPECT_EQ(VyreRelPath().resolve(), nullptr);
    auto joint = std::make_unique<Joint>();
    const VyreRelPath path = *joint, same = *joint, copy = path;
    Joint other = *joint;
    EXPECT_EQ(path.resolve(), joint.get());
    EXPECT_TRUE(path == same);
    EXPECT_FALSE(path == VyreRelPath(other)) << "a copy is a separate node";

    VyreObject* object = nullptr;
    EXPECT_EQ(path.resolve()->getObject(object, VyreRelNode::Read), Quarn::eOk);
    EXPECT_EQ(object, joint.get());
    path.release();
    EXPECT_EQ(joint->opened, 0);

    joint.reset();
    for (const VyreRelPath& each : {path, same, copy}) EXPECT_EQ(each.resolve(), nullptr);
    path.release();
}

TEST(VyreRelLinks, AreVisitedNewestFirstUntilTheVisitorStops) {
    Joint hub, first, second, third;
    for (Joint* each : {&first, &second, &third}) EXPECT_EQ(hub.addLink(*each), Quarn::eOk);

    struct Visitor : VyreRelVisitor {
        const VyreRelNode* last = nullptr;
        std::vector<VyreRelNode*> seen;
        Quarn::ErrorStatus visitLink(VyreRelPath path) override {
            seen.push_back(path.resolve());
            return seen.back() == last ? 7 : 0;
        }
    } visitor;
    EXPECT_EQ(hub.visitLinks(visitor), Quarn::eOk);
    EXPECT_EQ(visitor.seen, (std::vector<VyreRelNode*>{&third, &second, &first}));
    visitor.last = &second;
    visitor.seen.clear();
    EXPECT_EQ(hub.visitLinks(visitor), 7u);
    EXPECT_EQ(visitor.seen.size(), 2u);

    VyreRelPathList paths(4);
    EXPECT_EQ(hub.collectLinkPaths(paths), Quarn::eOk);
    ASSERT_EQ(paths.size(), 3u);
    EXPECT_EQ(paths[0].resolve(), &third);
    EXPECT_THROW(hub.collectLinkPaths(paths), std::length_error);
}

TEST(VyreRelFactory, ReturnsTheFactoryThatWasRegisteredLast) {
    struct Factory : VyreRelFactory {
        VyreRelPath path(const OxDbObjectId&) override { return {}; }
        VyreRelPath path(const OxDbObjectId&, std::uint32_t) override { return {}; }
    } first, second;
    EXPECT_EQ(VyreRelFactory::factory(), nullptr);
    VyreRelFactory::registerFactory(first);
    VyreRelFactory::registerFactory(second);
    EXPECT_EQ(VyreRelFactory::factory(), &second);
    VyreRelFactory::unregisterFactory(second);
    EXPECT_EQ(VyreRelFactory::factory(), &first);
    VyreRelFactory::unregisterFactory(first);
    EXPECT_EQ(VyreRelFactory::factory(), nullptr);
}

}  // namespace
