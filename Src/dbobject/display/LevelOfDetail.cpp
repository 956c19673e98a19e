/*
 * Stores an object's graphics in pieces and shows a selection of them in each viewport. A manager
 * owns the children, found by a packed key, and one container per viewport number; containers list
 * children without owning them. `prepareViewport` creates and sets up the container.
 * `subViewportDraw` then passes the service's information to `onViewportInfo` and draws the
 * container, which draws its children. Before a child is deleted, it must have left the
 * containers, and the service must have been told to erase its graphics. A reactor lets the
 * manager drop the containers of viewports that are gone.
 */
#include "dbobject/display/LevelOfDetail.h"

#include <algorithm>

#include "Utils/BlockHelpers.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDbViewport.h"
#include "dbobject/display/ViewOrientation.h"
#include "frame/base/LODService.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivStreams.h"

VYRE_DEFINE_CLASS(VyreLODDrawable, OxGiDrawable)
VYRE_DEFINE_CLASS(VyreLODViewportContainer, VyreLODDrawable)
VYRE_DEFINE_CLASS(VyreLODChildDrawable, VyreLODDrawable)
VYRE_DEFINE_CLASS(VyreLODManagerDrawable, VyreLODDrawable)
VYRE_DEFINE_CLASS(VyreLODViewportReactor, OxDbDatabaseReactor)

static void eraseGraphics(OxGiDrawable* drawable) {
    if (VyreLODService* const service = getLODService()) service->eraseDrawable(drawable);
}

// --- boxes around the graphics ---

bool VyreLODDrawable::bounds(OxDbExtents& extents) const {
    // Without a box, `extents` keeps the caller's value, so the result must be checked first.
    if (hasBounds_) extents = extents_;
    return hasBounds_;
}

void VyreLODDrawable::setBounds(const OxGePoint3d& minimum, const OxGePoint3d& maximum) {
    // A minimum above the maximum on one axis means that there is no box. `updateBounds` relies on
    // this when it passes on empty extents.
    hasBounds_ = maximum.x >= minimum.x && maximum.y >= minimum.y && maximum.z >= minimum.z;
    if (hasBounds_) extents_.set(minimum, maximum);
}

bool VyreLODViewportContainer::bounds(OxDbExtents& extents) const {
    // The box is a cache, recomputed at the first query after the list of children has changed.
    // The cast lets a const query refresh it.
    if (boundsAreOld_) const_cast<VyreLODViewportContainer*>(this)->updateBounds();
    return VyreLODDrawable::bounds(extents);
}

void VyreLODViewportContainer::updateBounds() {
    OxDbExtents all, one;
    // A single child without a box leaves the container without one, because a box around the
    // others could be too small. The search stops at that child, and the extents gathered so far
    // are discarded below.
    const bool haveAll = std::ranges::all_of(children_, [&](const VyreLODChildDrawable* child) {
        const bool has = child->bounds(one);
        if (has) all.addExt(one);
        return has;
    });
    if (!haveAll) all = {};
    setBounds(all.minPoint(), all.maxPoint());
    boundsAreOld_ = false;
}

// --- containers: lists of the graphics shown in a viewport ---

bool VyreLODViewportContainer::add(VyreLODChildDrawable* child) {
    // A child that is already listed is refused, so it is drawn once and has one entry in
    // `places_`.
    if (!child || contains(child)) return false;
    child->setTraits(traits_);
    // Keeps the position in the list, so that `remove` needn't search for it. This requires a list
    // type whose iterators stay valid while other children are added or removed.
    places_.emplace(child, children_.insert(children_.end(), child));
    boundsAreOld_ = true;
    return true;
}

bool VyreLODViewportContainer::remove(VyreLODChildDrawable* child) {
    const auto place = places_.find(child);
    if (place == places_.end()) return false;
    // The list entry goes first, because its position is stored in the map entry erased next.
    children_.erase(place->second);
    places_.erase(place);
    boundsAreOld_ = true;
    return true;
}

// Only empties the lists. The children still belong to the manager and may be shown in other
// viewports.
void VyreLODViewportContainer::clear() {
    children_.clear();
    places_.clear();
    boundsAreOld_ = true;
}

// Stops as soon as the callback returns false. Children removed by an earlier call are skipped;
// the check compares pointers, so it doesn't touch a child that has been deleted.
void VyreLODViewportContainer::forEachChild(ChildCallback callback, void* argument) const {
    // Iterate over a copy, because the callback may remove children from the container.
    for (VyreLODChildDrawable* const child : std::vector(children_.begin(), children_.end()))
        if (contains(child) && !callback(child, argument)) return;
}

// A changed flag empties the container, so its children must be added again. The exclusive or sets
// the right value only because the first line has returned if the bit already had it.
void VyreLODViewportContainer::setFlag(Flag flag, bool on) {
    if (on == bool(flags_ & flag)) return;
    clear();
    flags_ ^= flag;
}

void VyreLODViewportContainer::setTraits(const OxGiSubEntityTraits& traits) {
    traits_.copyTraitsFrom(traits);
    for (VyreLODChildDrawable* const child : children_) child->setTraits(traits_);
}

void VyreLODViewportContainer::invalidate() {
    if (!notifiesService()) return;
    // For a child, the manager also updates the other notifying containers that show it, not just
    // this one.
    manager_.invalidate(this);
    for (VyreLODChildDrawable* const child : children_) manager_.invalidate(child);
}

bool VyreLODViewportContainer::subWorldDraw(OxGiWorldDraw* draw) {
    for (VyreLODChildDrawable* const child : children_)
        if (draw->geometry().draw(child)) break;
    return true;
}

// --- children: pieces of an object's graphics ---

void VyreLODChildDrawable::setTraits(const OxGiSubEntityTraits& traits) {
    // Must be compared before the copy overwrites the old values. Containers pass on their traits
    // repeatedly, and without this test each time would cause an update.
    const bool looksTheSame =
        traits_.color() == traits.color() && traits_.layerId() == traits.layerId() &&
        traits_.lineTypeId() == traits.lineTypeId() && traits_.lineTypeScale() == traits.lineTypeScale() &&
        traits_.lineWeight() == traits.lineWeight() && traits_.materialId() == traits.materialId();
    traits_.copyTraitsFrom(traits);
    if (!looksTheSame && manager_) manager_->invalidate(this);
}

std::uint32_t VyreLODChildDrawable::subSetAttributes(OxGiSubEntityTraits* traits) {
    if (traits) traits_.applyTraitsTo(*traits);
    return 0x600;
}

// --- managers, which store the graphics of an object for all viewports ---

VyreLODManagerDrawable::VyreLODManagerDrawable() = default;

// The reactor goes first, so that it can't ask for the removal of a viewport during the
// destruction. Containers go before the children they point to. The service releases the manager
// last, after its graphics have been erased.
VyreLODManagerDrawable::~VyreLODManagerDrawable() {
    reactor_.reset();
    clearViewports();
    clearChildren();
    eraseGraphics(this);
    unregisterFromService(this);
}

void VyreLODManagerDrawable::unregisterFromService(VyreLODManagerDrawable* manager) {
    if (VyreLODService* const service = getLODService()) service->releaseManager(manager);
}

bool VyreLODManagerDrawable::isPlotting() {
    // Without the `::`, the method would call itself.
    return ::isPlotting();
}

void VyreLODManagerDrawable::setOwner(const OxDbObject* owner) {
    const OxDbObjectId id = owner ? owner->objectId() : OxDbObjectId();
    // Replaced even if the id is the same, since the object may have been passed by another
    // pointer. The reactor, however, depends only on the id and is kept in that case.
    owner_ = owner;
    if (id == ownerId_ && reactor_) return;
    ownerId_ = id;
    reactor_.reset();
    // The viewports of an attached drawing are those of the drawing that shows it.
    if (OxDbDatabase* const drawing = getShowingDrawing(id.database()))
        reactor_ = std::make_unique<VyreLODViewportReactor>(*this, drawing);
}

VyreLODViewportContainer* VyreLODManagerDrawable::getViewportContainer(std::int16_t number, bool create) {
    const auto found = viewports_.find(number);
    if (found != viewports_.end()) return found->second.get();
    if (!create) return nullptr;
    return viewports_.emplace(number, std::make_unique<VyreLODViewportContainer>(*this, number)).first->second.get();
}

VyreLODChildDrawable* VyreLODManagerDrawable::getChild(std::uint32_t id, bool first, bool second, bool third,
                                                       bool create) {
    // The flags take bits 29 to 31, so `id` must be below 0x20000000 or it would mix with them.
    // For example, id 5 with only `first` set gives 0x40000005.
    const std::uint32_t key =
        id | std::uint32_t{first} << 30 | std::uint32_t{second} << 31 | std::uint32_t{third} << 29;
    const auto found = children_.find(key);
    if (found != children_.end()) return found->second.get();
    if (!create || !owner_) return nullptr;
    std::unique_ptr<VyreLODChildDrawable> child(createChild(id, owner_, this));
    // Nothing is stored when no child could be made, so a later call tries again.
    if (!child) return nullptr;
    child->setSecondKeyFlag(second);
    child->setThirdKeyFlag(third);
    child->setFirstKeyFlag(first);
    return children_.emplace(key, std::move(child)).first->second.get();
}

// Must run before `subViewportDraw`, which doesn't create containers. The traits are set before
// `onViewportInfo` is called, so a child added there gets the traits of this stream.
void VyreLODManagerDrawable::prepareViewport(KivStreamQuarn& stream, bool flag) {
    OxGiViewportDraw* const draw = stream.viewportDraw();
    VyreLODViewportContainer* const container =
        draw ? getViewportContainer(draw->viewport().viewportId(), true) : nullptr;
    if (!container) return;
    container->setManagerFlag(containerMode_);
    VyreSubEntityTraits traits;
    traits.setFromStream(stream);
    container->setTraits(traits);
    container->setStreamFlag(flag);
    VyreLODViewportInfo info;
    VyreLODService* const service = levelCount() > 0 ? getLODService() : nullptr;
    if (service && service->fillViewportInfo(draw, info)) onViewportInfo(info);
}

void VyreLODManagerDrawable::subViewportDraw(OxGiViewportDraw* draw) {
    modelToWorld_ = draw->geometry().getModelToWorldTransform();
    const SmartObject<OxDbObject> owner(ownerId_);
    if (!owner) return;
    VyreLODViewportInfo info;
    if (VyreLODService* const service = getLODService()) {
        if (service->fillViewportInfo(draw, info)) applyViewportInfo(info);
        service->noteManagerDrawn(this, draw);
    }
    // A viewport that was never prepared has no container, and nothing is drawn in it.
    VyreLODViewportContainer* const container = getViewportContainer(draw->viewport().viewportId(), false);
    if (!container) return;
    // Otherwise the container keeps the flags from an earlier draw.
    if (info.use) {
        container->setNotifyService(!info.dontNotify);
        container->setViewportFlag(info.viewportFlag);
    }
    draw->geometry().draw(container);
}

bool VyreLODManagerDrawable::applyViewportInfo(const VyreLODViewportInfo& info) {
    const bool hasChanged = onViewportInfo(info);
    // A purge looks up every child in the containers, so it waits until there are more than 100
    // children per viewport, such as 201 for two viewports. Without viewports, a single child is
    // enough.
    if (hasChanged && children_.size() > 100 * viewports_.size()) purgeUnusedChildren();
    return hasChanged;
}

// A disabled manager, an unknown viewport and an empty container all count as ready, so that
// nobody waits for them.
bool VyreLODManagerDrawable::isViewportReady(std::int16_t number) const {
    const auto found = viewports_.find(number);
    if (!isEnabled_ || found == viewports_.end()) return true;
    bool isReady = true;
    found->second->forEachChild(
        [](VyreLODChildDrawable* child, void* ready) { return *static_cast<bool*>(ready) = child->isReady(); },
        &isReady);
    return isReady;
}

void VyreLODManagerDrawable::invalidate(OxGiDrawable* drawable) {
    VyreLODService* const service = drawable ? getLODService() : nullptr;
    if (!service) return;
    service->updateDrawable(drawable);
    // The drawing of a child is part of the containers that list it, so those need an update too,
    // unless they are set not to notify.
    const auto* const child = dynamic_cast<const VyreLODChildDrawable*>(drawable);
    if (!child) return;
    for (const auto& [number, container] : viewports_)
        if (container->notifiesService() && container->contains(child)) service->updateDrawable(container.get());
}

void VyreLODManagerDrawable::invalidateAll() {
    for (const auto& [key, child] : children_) invalidate(child.get());
}

// --- removal ---

bool VyreLODManagerDrawable::removeViewport(std::int16_t number) {
    const auto found = viewports_.find(number);
    if (found == viewports_.end()) return false;
    // The service must let go of the container before it is destroyed. The purge comes after the
    // removal, because until then the container would still count as showing its children.
    eraseGraphics(found->second.get());
    viewports_.erase(found);
    purgeUnusedChildren();
    return true;
}

// Only the containers tell whether a child is in use. So a child that was created but not yet
// added to one is deleted as well.
void VyreLODManagerDrawable::purgeUnusedChildren() {
    std::erase_if(children_, [&](const auto& entry) {
        VyreLODChildDrawable* const child = entry.second.get();
        const bool isShown =
            std::ranges::any_of(viewports_, [&](const auto& viewport) { return viewport.second->contains(child); });
        if (!isShown) eraseGraphics(child);
        return !isShown;
    });
}

void VyreLODManagerDrawable::clear() {
    clearViewports();
    clearChildren();
}

void VyreLODManagerDrawable::clearViewports() {
    for (const auto& [number, container] : viewports_) eraseGraphics(container.get());
    viewports_.clear();
}

void VyreLODManagerDrawable::clearChildren() {
    // The containers outlive this call, so they must forget the children before these are deleted.
    for (const auto& [number, container] : viewports_) container->clear();
    for (const auto& [key, child] : children_) eraseGraphics(child.get());
    children_.clear();
}

// --- erased viewports ---

static const OxRxClass* const* viewportClasses() {
    // The null at the end stops the loop in the reactor's constructor.
    static const OxRxClass* const classes[] = {OxDbViewportTableRecord::desc(), OxDbViewport::desc(), nullptr};
    return classes;
}

// Calls the other constructor first. So if adding the second class reactor throws, the destructor runs and removes the
// first one.
VyreLODViewportReactor::VyreLODViewportReactor(VyreLODManagerDrawable& manager, OxDbDatabase* drawing)
    : VyreLODViewportReactor(manager) {
    // Must be set before a class reactor is added, because the destructor removes nothing while
    // `drawing_` is null.
    drawing_ = drawing;
    if (VyreBaseServices* const services = getVyreBaseServices())
        for (auto oxClass = viewportClasses(); *oxClass; ++oxClass) services->addClassReactor(this, drawing_, *oxClass);
}

VyreLODViewportReactor::~VyreLODViewportReactor() {
    VyreBaseServices* const services = drawing_ ? getVyreBaseServices() : nullptr;
    if (services) services->removeClassReactor(this, drawing_, nullptr);
}

void VyreLODViewportReactor::forget(const OxDbObject* viewport) {
    std::int16_t number = 0;
    if (const auto* const record = dynamic_cast<const OxDbViewportTableRecord*>(viewport)) number = record->number();
    if (const auto* const window = dynamic_cast<const OxDbViewport*>(viewport)) number = window->number();
    // The number stays 0 for an object of neither class, and then no container is removed.
    if (number) manager_.removeViewport(number);
}
