#pragma once

#include <list>
#include <map>
#include <memory>
#include <unordered_map>

#include "database/OxDbDatabaseReactor.h"
#include "dbobject/display/VyreSubEntityTraits.h"
#include "geometry/OxDbExtents.h"
#include "geometry/OxGeMatrix3d.h"
#include "graphics/OxGiDrawable.h"

// Drawing of large objects, so that each viewport shows as much detail as suits it, and what has been drawn once is
// kept and shared.
//
// The graphics are cut into pieces, the children. A manager keeps them by number, and for each viewport a container
// with those that are shown there. The object's display representation chooses them:
//
//     manager.setOwner(entity);              // while drawing: before, the object may have no id
//     manager.prepareViewport(stream, detailed);
//     container->add(manager.getChild(7, …, true));
//     stream.drawDrawable(manager);
//
// A service of the product (frame/base/LODService.h) may hold the graphics of all these drawables; it is told when they
// go. That the object has changed it hears from `invalidateAll`, which the object calls in `beginRegen`. Without the
// service all works the same.

class OxDbObject;
class VyreLODChildDrawable;
class VyreLODManagerDrawable;
class VyreLODViewportReactor;
struct VyreLODViewportInfo;

class VyreLODDrawable : public OxGiDrawable {
    VYRE_DECLARE_CLASS(VyreLODDrawable);

    bool bounds(OxDbExtents& extents) const override;
    // There are none when the maximum is below the minimum in any direction.
    virtual void setBounds(const OxGePoint3d& minimum, const OxGePoint3d& maximum);

private:
    OxDbExtents extents_;
    bool hasBounds_ = false;
};

// What is shown in one viewport, in the order of adding. Children belong to the manager.
class VyreLODViewportContainer : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODViewportContainer);

    VyreLODViewportContainer(VyreLODManagerDrawable& manager, std::int16_t viewportNumber)
        : manager_(manager), viewportNumber_(viewportNumber) {}

    std::int16_t viewportNumber() const { return viewportNumber_; }
    std::size_t childCount() const { return children_.size(); }
    // False when it is in already. The child takes the container's traits.
    bool add(VyreLODChildDrawable* child);
    bool remove(VyreLODChildDrawable* child);
    bool contains(const VyreLODChildDrawable* child) const { return places_.contains(child); }
    void clear();
    // Calls until it answers false.
    using ChildCallback = bool (*)(VyreLODChildDrawable* child, void* argument);
    void forEachChild(ChildCallback callback, void* argument) const;

    // A change of either takes all children out: they were chosen for the former state.
    void setStreamFlag(bool on) { setFlag(kStream, on); }
    void setManagerFlag(bool on) { setFlag(kManager, on); }
    bool notifiesService() const { return flags_ & kNotifyService; }
    void setNotifyService(bool on) { flags_ = on ? flags_ | kNotifyService : flags_ & ~kNotifyService; }
    void setViewportFlag(bool on) { flags_ = on ? flags_ | kViewport : flags_ & ~kViewport; }
    std::uint8_t flags() const { return flags_; }

    void setTraits(const OxGiSubEntityTraits& traits);
    // Has the service draw it and its children again, if it follows this container.
    void invalidate();

    // Those of all children; none where one of them has none. They are worked out when somebody asks after a change.
    bool bounds(OxDbExtents& extents) const override;
    void updateBounds();

protected:
    std::uint32_t subSetAttributes(OxGiSubEntityTraits*) override { return 0x40002; }
    bool subWorldDraw(OxGiWorldDraw* draw) override;

private:
    enum Flag : std::uint8_t { kStream = 1, kManager = 2, kNotifyService = 4, kViewport = 8 };
    void setFlag(Flag flag, bool on);

    using Children = std::list<VyreLODChildDrawable*>;
    VyreLODManagerDrawable& manager_;
    const std::int16_t viewportNumber_;
    Children children_;
    std::unordered_map<const VyreLODChildDrawable*, Children::iterator> places_;
    VyreSubEntityTraits traits_;
    std::uint8_t flags_ = kManager;
    bool boundsAreOld_ = false;
};

// One piece of graphics. Product classes draw it in `subWorldDraw`.
class VyreLODChildDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODChildDrawable);

    explicit VyreLODChildDrawable(VyreLODManagerDrawable* manager) : manager_(manager) {}

    // The flags that it was asked for with, see `VyreLODManagerDrawable::getChild`.
    void setFirstKeyFlag(bool flag) { firstKeyFlag_ = flag; }
    void setSecondKeyFlag(bool flag) { secondKeyFlag_ = flag; }
    void setThirdKeyFlag(bool flag) { thirdKeyFlag_ = flag; }
    bool firstKeyFlag() const { return firstKeyFlag_; }
    bool secondKeyFlag() const { return secondKeyFlag_; }
    bool thirdKeyFlag() const { return thirdKeyFlag_; }
    // It is drawn again when it looks otherwise now. Two true colours count as the same.
    void setTraits(const OxGiSubEntityTraits& traits);

    virtual bool reserved1() const { return false; }
    // Whether its graphics are complete.
    virtual bool isReady() const { return false; }

protected:
    // With the traits that it was given.
    std::uint32_t subSetAttributes(OxGiSubEntityTraits* traits) override;

private:
    bool firstKeyFlag_ = false, secondKeyFlag_ = true, thirdKeyFlag_ = false;
    VyreSubEntityTraits traits_;
    VyreLODManagerDrawable* const manager_;
};

// What an object hands to the host in place of its graphics. It belongs to the object and isn't copied with it.
class VyreLODManagerDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODManagerDrawable);

    VyreLODManagerDrawable();
    ~VyreLODManagerDrawable() override;
    VyreLODManagerDrawable(const VyreLODManagerDrawable&) = delete;
    VyreLODManagerDrawable& operator=(const VyreLODManagerDrawable&) = delete;

    // What the service says of a viewport. Children that no viewport shows go when there are many.
    virtual bool applyViewportInfo(const VyreLODViewportInfo& info);
    // For product classes: true when other children were chosen.
    virtual bool onViewportInfo(const VyreLODViewportInfo&) { return false; }
    // False where nothing was shown.
    virtual bool removeViewport(std::int16_t number);
    virtual std::int32_t levelCount() const { return 0; }
    // The object that it draws for. From now on viewports are forgotten as they go.
    virtual void setOwner(const OxDbObject* owner);
    // Makes the container for the viewport that the stream draws for. Nothing without one: who draws for all, or takes
    // an object apart, draws its pieces directly.
    virtual void prepareViewport(KivStreamQuarn& stream, bool flag);
    virtual void clear();
    // Whether all that is shown there is complete. True for a manager that is switched off.
    virtual bool isViewportReady(std::int16_t number) const;
    // Null where there is none, unless it is made.
    virtual VyreLODViewportContainer* getViewportContainer(std::int16_t number, bool create);
    // The flags are part of a child's name: they choose another one of the same id.
    virtual VyreLODChildDrawable* getChild(std::uint32_t id, bool first, bool second, bool third, bool create);
    // The caller owns it. `id` is as it was asked for.
    virtual VyreLODChildDrawable* createChild(std::uint32_t id, const OxDbObject* owner,
                                              VyreLODManagerDrawable* manager) = 0;
    virtual void purgeUnusedChildren();

    void clearChildren();
    void clearViewports();
    // Has the service draw again: one drawable and the containers that show it, or all children.
    void invalidate(OxGiDrawable* drawable);
    void invalidateAll();

    bool isEnabled() const { return isEnabled_; }
    void setEnabled(bool enabled) { isEnabled_ = enabled; }
    // Given to each container that is prepared.
    void setContainerMode(bool mode) { containerMode_ = mode; }
    OxDbObjectId ownerId() const { return ownerId_; }
    std::size_t childCount() const { return children_.size(); }
    const OxGeMatrix3d& modelToWorld() const { return modelToWorld_; }
    static bool isPlotting();
    static void unregisterFromService(VyreLODManagerDrawable* manager);

protected:
    std::uint32_t subSetAttributes(OxGiSubEntityTraits*) override { return 0x4000A; }
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    bool isEnabled_ = true, containerMode_ = false;
    std::map<std::uint32_t, std::unique_ptr<VyreLODChildDrawable>> children_;
    std::map<std::int16_t, std::unique_ptr<VyreLODViewportContainer>> viewports_;
    OxDbObjectId ownerId_;
    const OxDbObject* owner_ = nullptr;
    OxGeMatrix3d modelToWorld_;
    std::unique_ptr<VyreLODViewportReactor> reactor_;
};

// Tells a manager of viewports that go, or come back with other contents.
class VyreLODViewportReactor : public OxDbDatabaseReactor {
    VYRE_DECLARE_CLASS(VyreLODViewportReactor);

    VyreLODViewportReactor(VyreLODManagerDrawable& manager, OxDbDatabase* drawing);
    ~VyreLODViewportReactor() override;
    VyreLODViewportReactor(const VyreLODViewportReactor&) = delete;
    VyreLODViewportReactor& operator=(const VyreLODViewportReactor&) = delete;

    void objectErased(const OxDbDatabase*, const OxDbObject* object, bool) override { forget(object); }
    void objectUnAppended(const OxDbDatabase*, const OxDbObject* object) override { forget(object); }
    void goodbye(const OxDbDatabase*) override { drawing_ = nullptr; }

private:
    // Hears nothing yet.
    explicit VyreLODViewportReactor(VyreLODManagerDrawable& manager) : manager_(manager) {}
    void forget(const OxDbObject* viewport);

    VyreLODManagerDrawable& manager_;
    OxDbDatabase* drawing_ = nullptr;
};
