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

// These classes draw large objects with a different level of detail in each viewport. Graphics that have been drawn
// once are kept and shared between the viewports.
//
// The graphics of an object are divided into pieces, which are called children. A manager stores all children by id.
// For each viewport, it has a container that lists the children to be shown there. The object's display representation
// chooses them:
//
//     manager.setOwner(entity);              // call this while drawing, because a new object has no id
//     manager.prepareViewport(stream, detailed);
//     container->add(manager.getChild(7, …, true));
//     stream.drawDrawable(manager);
//
// The product may have a service that stores the graphics of the children (frame/base/LODService.h). The classes notify
// it when a child or a container is destroyed. If the object itself has changed since it was last drawn, the display
// representation must call `invalidateAll`, so that the service draws the children again. The object's `beginRegen`
// isn't suitable for this: the host doesn't call it for objects in blocks and attached drawings. If the display
// representation replaces children in a container, it must call the container's `invalidate`. Everything also works
// without the service.

class OxDbObject;
class VyreLODChildDrawable;
class VyreLODManagerDrawable;
class VyreLODViewportReactor;
struct VyreLODViewportInfo;

class VyreLODDrawable : public OxGiDrawable {
    VYRE_DECLARE_CLASS(VyreLODDrawable);

    bool bounds(OxDbExtents& extents) const override;
    // Sets the corners of a box around the graphics. If the maximum is below the minimum in any direction, the drawable
    // has no bounds.
    virtual void setBounds(const OxGePoint3d& minimum, const OxGePoint3d& maximum);

private:
    OxDbExtents extents_;
    bool hasBounds_ = false;
};

// Lists the pieces of an object's graphics that are shown in one viewport, in the order in which they were added. The
// pieces are called children. The manager owns them.
class VyreLODViewportContainer : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODViewportContainer);

    VyreLODViewportContainer(VyreLODManagerDrawable& manager, std::int16_t viewportNumber)
        : manager_(manager), viewportNumber_(viewportNumber) {}

    std::int16_t viewportNumber() const { return viewportNumber_; }
    std::size_t childCount() const { return children_.size(); }
    // Adds a child, which is a piece of the object's graphics, and gives it the container's traits, such as the colour.
    // Returns false if the container already has the child.
    bool add(VyreLODChildDrawable* child);
    bool remove(VyreLODChildDrawable* child);
    bool contains(const VyreLODChildDrawable* child) const { return places_.contains(child); }
    void clear();
    // Calls the callback for each child, which is a piece of the object's graphics, until the callback returns false.
    using ChildCallback = bool (*)(VyreLODChildDrawable* child, void* argument);
    void forEachChild(ChildCallback callback, void* argument) const;

    // A container lists the pieces of an object's graphics that are shown in a viewport. `setStreamFlag` and
    // `setManagerFlag` empty this list if the flag changes, because the pieces were chosen for the old flag.
    void setStreamFlag(bool on) { setFlag(kStream, on); }
    void setManagerFlag(bool on) { setFlag(kManager, on); }
    bool notifiesService() const { return flags_ & kNotifyService; }
    void setNotifyService(bool on) { flags_ = on ? flags_ | kNotifyService : flags_ & ~kNotifyService; }
    void setViewportFlag(bool on) { flags_ = on ? flags_ | kViewport : flags_ & ~kViewport; }
    std::uint8_t flags() const { return flags_; }

    void setTraits(const OxGiSubEntityTraits& traits);
    // If `notifiesService` returns true, asks the service that stores the graphics (frame/base/LODService.h) to draw
    // this list of graphics and each piece in it again.
    void invalidate();

    // Sets `extents` to the common bounds of all pieces of the graphics in this list. Returns false if any piece has no
    // bounds.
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

// One piece of a large object's graphics. Product classes derive from this class and draw the piece in `subWorldDraw`.
class VyreLODChildDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODChildDrawable);

    explicit VyreLODChildDrawable(VyreLODManagerDrawable* manager) : manager_(manager) {}

    // The flags that were passed to `VyreLODManagerDrawable::getChild` when this piece of the graphics was created.
    void setFirstKeyFlag(bool flag) { firstKeyFlag_ = flag; }
    void setSecondKeyFlag(bool flag) { secondKeyFlag_ = flag; }
    void setThirdKeyFlag(bool flag) { thirdKeyFlag_ = flag; }
    bool firstKeyFlag() const { return firstKeyFlag_; }
    bool secondKeyFlag() const { return secondKeyFlag_; }
    bool thirdKeyFlag() const { return thirdKeyFlag_; }
    // Sets the colour, the layer and the other traits of this piece of the graphics. If its appearance changes, it is
    // drawn again. Colours are compared by their index, which is 0 for all true colours, so a change between two true
    // colours isn't noticed.
    void setTraits(const OxGiSubEntityTraits& traits);

    virtual bool reserved1() const { return false; }
    // Whether this piece of the graphics is complete.
    virtual bool isReady() const { return false; }

protected:
    // Applies the traits that `setTraits` has stored, such as the colour.
    std::uint32_t subSetAttributes(OxGiSubEntityTraits* traits) override;

private:
    bool firstKeyFlag_ = false, secondKeyFlag_ = true, thirdKeyFlag_ = false;
    VyreSubEntityTraits traits_;
    VyreLODManagerDrawable* const manager_;
};

// Stores the graphics of a large object, and draws them in each viewport. When the host draws the object, the object
// passes this manager to the host. The manager belongs to the object, and copies of the object don't get it.
class VyreLODManagerDrawable : public VyreLODDrawable {
    VYRE_DECLARE_CLASS(VyreLODManagerDrawable);

    VyreLODManagerDrawable();
    ~VyreLODManagerDrawable() override;
    VyreLODManagerDrawable(const VyreLODManagerDrawable&) = delete;
    VyreLODManagerDrawable& operator=(const VyreLODManagerDrawable&) = delete;

    // Chooses the pieces of the graphics to show in a viewport: calls `onViewportInfo` with the data that the service
    // for these graphics has about the viewport. If the choice changes and there are many pieces, those that no
    // viewport shows are deleted.
    virtual bool applyViewportInfo(const VyreLODViewportInfo& info);
    // Product classes override this function to choose the pieces of the graphics to show in the viewport. Returns
    // whether the choice has changed.
    virtual bool onViewportInfo(const VyreLODViewportInfo&) { return false; }
    // Removes the list of the graphics shown in a viewport. Returns false if the manager has no list for this viewport.
    virtual bool removeViewport(std::int16_t number);
    virtual std::int32_t levelCount() const { return 0; }
    // Sets the object whose graphics the manager stores. From then on, if a viewport is erased, the manager deletes its
    // list of the graphics shown there.
    virtual void setOwner(const OxDbObject* owner);
    // Creates and prepares the container, which lists the graphics to show, for the viewport that the stream draws for.
    // Does nothing if the stream has no viewport, for example while an object is exploded. The display representation
    // must then draw the graphics directly. If the viewport's number is 0, as for exports, or if the object is in no
    // drawing, like a copy that is being dragged, it must draw the container: the manager would draw nothing.
    virtual void prepareViewport(KivStreamQuarn& stream, bool flag);
    virtual void clear();
    // Whether all pieces of the graphics that are shown in the viewport are complete. Also true if the manager is
    // disabled.
    virtual bool isViewportReady(std::int16_t number) const;
    // Returns the container that lists the graphics shown in a viewport. If there is none, creates it if `create` is
    // set, and returns null otherwise.
    virtual VyreLODViewportContainer* getViewportContainer(std::int16_t number, bool create);
    // Returns the child, a piece of the graphics, with this id and these flags. Children that have the same id but
    // other flags are different children. If there is none, creates it if `create` is set, and returns null otherwise.
    virtual VyreLODChildDrawable* getChild(std::uint32_t id, bool first, bool second, bool third, bool create);
    // Called by `getChild` to create the piece of the graphics with this id. Returns a new object, which the caller
    // owns.
    virtual VyreLODChildDrawable* createChild(std::uint32_t id, const OxDbObject* owner,
                                              VyreLODManagerDrawable* manager) = 0;
    virtual void purgeUnusedChildren();

    void clearChildren();
    void clearViewports();
    // Ask the service that stores the graphics (frame/base/LODService.h) to draw them again. `invalidate` is for a
    // single drawable and the containers that show it, and `invalidateAll` for all pieces of the graphics.
    void invalidate(OxGiDrawable* drawable);
    void invalidateAll();

    bool isEnabled() const { return isEnabled_; }
    void setEnabled(bool enabled) { isEnabled_ = enabled; }
    // `prepareViewport` passes this mode to the function `setManagerFlag` of the container that it prepares.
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

// When a viewport is erased, removes the manager's list of the graphics shown there.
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
    // Creates a reactor that isn't registered for any notifications yet.
    explicit VyreLODViewportReactor(VyreLODManagerDrawable& manager) : manager_(manager) {}
    void forget(const OxDbObject* viewport);

    VyreLODManagerDrawable& manager_;
    OxDbDatabase* drawing_ = nullptr;
};
