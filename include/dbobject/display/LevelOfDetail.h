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

// Drawing of large objects with different detail in each viewport. Graphics that have been drawn once are kept and
// shared between the viewports.
//
// The graphics are divided into pieces, the children. A manager stores all children by id. For each viewport it has a
// container that lists the children to be shown there. The object's display representation chooses them:
//
//     manager.setOwner(entity);              // call this while drawing, because a new object has no id
//     manager.prepareViewport(stream, detailed);
//     container->add(manager.getChild(7, …, true));
//     stream.drawDrawable(manager);
//
// The product may have a service (frame/base/LODService.h) that stores the graphics of these drawables. It is notified
// when a drawable is destroyed. When the object itself changes, its `beginRegen` must call `invalidateAll`, so that the
// service draws the children again. Everything also works without the service.

class OxDbObject;
class VyreLODChildDrawable;
class VyreLODManagerDrawable;
class VyreLODViewportReactor;
struct VyreLODViewportInfo;

class VyreLODDrawable : public OxGiDrawable {
    VYRE_DECLARE_CLASS(VyreLODDrawable);

    bool bounds(OxDbExtents& extents) const override;
    // The drawable has no bounds if the maximum is below the minimum in any direction.
    virtual void setBounds(const OxGePoint3d& minimum, const OxGePoint3d& maximum);

private:
    OxDbExtents extents_;
    bool hasBounds_ = false;
};

// The children that are shown in one viewport, in the order in which they were added. The manager owns them.
class VyreLODViewportContainer : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODViewportContainer);

    VyreLODViewportContainer(VyreLODManagerDrawable& manager, std::int16_t viewportNumber)
        : manager_(manager), viewportNumber_(viewportNumber) {}

    std::int16_t viewportNumber() const { return viewportNumber_; }
    std::size_t childCount() const { return children_.size(); }
    // Adds a child and gives it the container's traits. Returns false if the container already has the child.
    bool add(VyreLODChildDrawable* child);
    bool remove(VyreLODChildDrawable* child);
    bool contains(const VyreLODChildDrawable* child) const { return places_.contains(child); }
    void clear();
    // Calls the callback for each child, until it returns false.
    using ChildCallback = bool (*)(VyreLODChildDrawable* child, void* argument);
    void forEachChild(ChildCallback callback, void* argument) const;

    // Changing either flag removes all children from the container, because they were chosen for the old state.
    void setStreamFlag(bool on) { setFlag(kStream, on); }
    void setManagerFlag(bool on) { setFlag(kManager, on); }
    bool notifiesService() const { return flags_ & kNotifyService; }
    void setNotifyService(bool on) { flags_ = on ? flags_ | kNotifyService : flags_ & ~kNotifyService; }
    void setViewportFlag(bool on) { flags_ = on ? flags_ | kViewport : flags_ & ~kViewport; }
    std::uint8_t flags() const { return flags_; }

    void setTraits(const OxGiSubEntityTraits& traits);
    // If `notifiesService` returns true, asks the service that stores the graphics (frame/base/LODService.h) to draw
    // the container and its children again.
    void invalidate();

    // Returns the bounds of all children together, or false if any child has none. They are only calculated when they
    // are needed after a change.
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

// One piece of the graphics. Product classes draw it in `subWorldDraw`.
class VyreLODChildDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODChildDrawable);

    explicit VyreLODChildDrawable(VyreLODManagerDrawable* manager) : manager_(manager) {}

    // The flags that were passed to `VyreLODManagerDrawable::getChild` when the child was created.
    void setFirstKeyFlag(bool flag) { firstKeyFlag_ = flag; }
    void setSecondKeyFlag(bool flag) { secondKeyFlag_ = flag; }
    void setThirdKeyFlag(bool flag) { thirdKeyFlag_ = flag; }
    bool firstKeyFlag() const { return firstKeyFlag_; }
    bool secondKeyFlag() const { return secondKeyFlag_; }
    bool thirdKeyFlag() const { return thirdKeyFlag_; }
    // Sets the traits, and has the child drawn again if they make it look different. Colours are compared by their
    // index, which is 0 for all true colours, so a change between two true colours isn't noticed.
    void setTraits(const OxGiSubEntityTraits& traits);

    virtual bool reserved1() const { return false; }
    // Whether the child's graphics are complete.
    virtual bool isReady() const { return false; }

protected:
    // Applies the traits that the container has set.
    std::uint32_t subSetAttributes(OxGiSubEntityTraits* traits) override;

private:
    bool firstKeyFlag_ = false, secondKeyFlag_ = true, thirdKeyFlag_ = false;
    VyreSubEntityTraits traits_;
    VyreLODManagerDrawable* const manager_;
};

// The drawable that an object gives to the host instead of its own graphics. It belongs to the object and isn't copied
// with it.
class VyreLODManagerDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODManagerDrawable);

    VyreLODManagerDrawable();
    ~VyreLODManagerDrawable() override;
    VyreLODManagerDrawable(const VyreLODManagerDrawable&) = delete;
    VyreLODManagerDrawable& operator=(const VyreLODManagerDrawable&) = delete;

    // Called with the data that the service has about a viewport. These data may change which children are shown. If
    // there are many children, those that no viewport shows any more are then deleted.
    virtual bool applyViewportInfo(const VyreLODViewportInfo& info);
    // Product classes override this to choose the children for the viewport. Returns true if the choice has changed.
    virtual bool onViewportInfo(const VyreLODViewportInfo&) { return false; }
    // Returns false if the manager has no container for that viewport.
    virtual bool removeViewport(std::int16_t number);
    virtual std::int32_t levelCount() const { return 0; }
    // Sets the object whose graphics these are. From then on, the container of a viewport is removed when the viewport
    // is erased.
    virtual void setOwner(const OxDbObject* owner);
    // Creates the container for the viewport that the stream draws for. Does nothing if the stream has no viewport, as
    // when an object is exploded. In that case, the display representation draws the pieces directly.
    virtual void prepareViewport(KivStreamQuarn& stream, bool flag);
    virtual void clear();
    // Whether all children that are shown in the viewport are complete. Also true if the manager is disabled.
    virtual bool isViewportReady(std::int16_t number) const;
    // Returns null if there is no container and `create` is false.
    virtual VyreLODViewportContainer* getViewportContainer(std::int16_t number, bool create);
    // Returns the child with this id and these flags: children that have the same id but other flags are different
    // children. Returns null if there is none and `create` is false.
    virtual VyreLODChildDrawable* getChild(std::uint32_t id, bool first, bool second, bool third, bool create);
    // Creates the child that was requested with `id`. The caller owns it.
    virtual VyreLODChildDrawable* createChild(std::uint32_t id, const OxDbObject* owner,
                                              VyreLODManagerDrawable* manager) = 0;
    virtual void purgeUnusedChildren();

    void clearChildren();
    void clearViewports();
    // Ask the service to draw again: one drawable and the containers that show it, or all children.
    void invalidate(OxGiDrawable* drawable);
    void invalidateAll();

    bool isEnabled() const { return isEnabled_; }
    void setEnabled(bool enabled) { isEnabled_ = enabled; }
    // The manager flag that `prepareViewport` sets in each container (`VyreLODViewportContainer::setManagerFlag`).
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

// Notifies a manager when a viewport is erased or restored, so that the manager removes the viewport's container.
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
    // Doesn't register for any notifications yet.
    explicit VyreLODViewportReactor(VyreLODManagerDrawable& manager) : manager_(manager) {}
    void forget(const OxDbObject* viewport);

    VyreLODManagerDrawable& manager_;
    OxDbDatabase* drawing_ = nullptr;
};
