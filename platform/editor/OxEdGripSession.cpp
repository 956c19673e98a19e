/*
 * Takes the grips of one entity from reading to release and passes each step of the user to the
 * callbacks in the grip records. `open` fills `grips_`, `pick` makes one of them hot, `moveTo` and
 * `type` move and redraw it, and `drop` applies the offset. A finished drop, `cancel` and a
 * closing drawing all go through `end`, which first finishes the drag and then releases the grips.
 * A `KivGrip` keeps its own position, so `hotPoint` asks it; for other grips the session keeps
 * `entered_`. Outside a drag, `hot_` is -1.
 */
#include "editor/OxEdGripSession.h"

#include <algorithm>

#include "database/GuardedCall.h"
#include "database/OxDbEntity.h"
#include "editor/KivGrip.h"
#include "editor/PopupMenus.h"
#include "runtime/ScopedValue.h"

using Quarn::ErrorStatus;

static constexpr int gripSize = 5;             // half the width of a glyph, in pixels
static constexpr double dimensionOffset = 20;  // distance between dimension lines and what they measure, in pixels

// The entities of all open sessions. An entity deletes its grips when it is notified that they are done, so only the
// last session of an entity may do that.
static std::vector<OxDbObjectId>& grippedEntities() {
    static std::vector<OxDbObjectId> entities;
    return entities;
}

static void disposeOf(OxArray<OxDbGripData*>& grips) {
    // The entity may already have deleted some records, so each pointer is looked up in `alive`
    // before it is dereferenced.
    for (OxDbGripData* const grip : grips)
        if (OxDbGripData::alive().contains(grip)) grip->dispose(grip);
    grips.removeAll();
}

OxEdGripSession::OxEdGripSession(OxGiRecorder& sink) : sink_(sink) {
    oxrxEvent()->addReactor(this);
}

OxEdGripSession::~OxEdGripSession() {
    // Unregisters first, so that no notification reaches a session that is being destroyed.
    oxrxEvent()->removeReactor(this);
    quietly([this] { cancel(); });  // ignore exceptions: the session has ended in any case
}

void OxEdGripSession::drawingClosing(OxDbDatabase* drawing) {
    if (entity_.database() == drawing) cancel();
}

ErrorStatus OxEdGripSession::open(OxDbObjectId id) {
    cancel();
    const SmartObject<OxDbEntity> entity(id);
    if (!entity) return entity.status();
    // Each session adds an entry of its own, so an entity that is open in two sessions is listed
    // twice. The entry must exist before `entity_` is set, because `release` erases one for any
    // entity that isn't null.
    grippedEntities().push_back(id);
    entity_ = id;
    const OxGiView& view = sink_.view;
    isPlain_ = entity->getGripPoints(grips_, view.pixelsPerUnit, gripSize, view.viewDir(), 0) != Quarn::eOk;
    if (isPlain_) {
        disposeOf(grips_);  // the entity may have created some before it failed
        OxArray<OxGePoint3d> points;
        // Discards shapes left from an earlier call, so that those taken below were set while this
        // entity's points were read.
        takeCustomGrips();
        if (const ErrorStatus status = entity->getGripPoints(points)) {
            cancel();
            return status;
        }
        shapes_ = takeCustomGrips();
        for (const OxGePoint3d& point : points) {
            // The `unique_ptr` owns the record until `append` has succeeded. From then on,
            // `disposeOf` is responsible for it.
            auto grip = std::make_unique<OxDbGripData>(point);
            grips_.append(grip.get());
            grip.release();
        }
    }
    for (int i = 0; i < count(); ++i) draw(i, OxDb::kWarmGrip);
    return Quarn::eOk;
}

static void drawShape(OxGiRecorder& sink, const OxEdGripGlyph& shape, const OxGePoint3d& center, double size) {
    std::vector<OxGePoint3d> points;
    for (const OxGePoint2d& p : shape.points) points.push_back(center + OxGeVector3d(p.x, p.y, 0) * size);
    sink.traits.setTrueColor(shape.color.entityColor());
    if (shape.isStrokes)
        for (std::size_t i = 1; i < points.size(); i += 2) sink.polyline(2, &points[i - 1]);
    else
        sink.polygon(static_cast<std::uint32_t>(points.size()), points.data());
}

// Tries `worldDraw`, then `viewportDraw`, then the shape set for this index, and finally the
// square. Only a hot grip is drawn at its dragged position and gets an image point; for the other
// types the image point is null.
void OxEdGripSession::draw(int index, OxDb::GripDrawType type) {
    OxDbGripData& grip = *grips_[index];
    const OxGePoint3d p = type == OxDb::kHotGrip ? hotPoint() : grip.gripPoint;
    const OxGePoint3d* const image = type == OxDb::kHotGrip ? &p : nullptr;
    const ScopedValue traits(sink_.traits, sink_.traits);  // a grip may change the colour without restoring it
    const double size = gripSize / sink_.view.pixelsPerUnit;
    if (grip.worldDraw && grip.worldDraw(&grip, &sink_.worldDraw(), entity_, type, image, size)) return;
    if (grip.viewportDraw) return grip.viewportDraw(&grip, &sink_.viewportDraw(), entity_, type, image, gripSize);
    if (index < shapes_.length()) return drawShape(sink_, shapes_[index], p, size);
    // Draw the host's default square.
    const OxGePoint3d corners[] = {{p.x - size, p.y - size, p.z},
                                   {p.x + size, p.y - size, p.z},
                                   {p.x + size, p.y + size, p.z},
                                   {p.x - size, p.y + size, p.z}};
    sink_.polygon(4, corners);
}

// --- dimensions ---

void OxEdGripSession::showDimensions(OxDbGripData::Dimension callback, OxDbGripData& grip) {
    dropDimensions();
    // Directs records created by the callback to `dimensionRecords_`, which owns them. `shown_`
    // holds only plain pointers.
    const OxDbDimRecords::Collecting collecting(dimensionRecords_);
    if (callback) callback(&grip, entity_, dimensionOffset / sink_.view.pixelsPerUnit, shown_);
}

void OxEdGripSession::dropDimensions() {
    // The pointers go before the records they point to. `chosen_` is an index into this list, so
    // it is reset as well.
    shown_.removeAll();
    dimensionRecords_.clear();
    chosen_ = -1;
}

int OxEdGripSession::focus() const {
    if (chosen_ >= 0) return chosen_;
    int found = -1;
    for (int i = 0; i < shown_.length(); ++i) {
        if (!(shown_[i]->flags & OxDbDimData::kEditable)) continue;
        // A later dimension replaces the one found only if it has the focus flag and the other
        // doesn't. With the flags 0x1, 0x8, 0x5 and 0x5, the result is index 2; without any focus
        // flag, it is the first editable one.
        if (found < 0 || (shown_[i]->flags & ~shown_[found]->flags & OxDbDimData::kHasFocus)) found = i;
    }
    return found;
}

void OxEdGripSession::nextDimension() {
    const int count = shown_.length(), from = focus();
    // Searches at most one full round. If 0 and 2 of three dimensions are editable, the focus goes
    // from 0 past 1 to 2, and from 2 back to 0. A single editable dimension keeps the focus, as
    // the last step returns to it.
    for (int i = 1; from >= 0 && i <= count; ++i) {
        chosen_ = (from + i) % count;
        if (shown_[chosen_]->flags & OxDbDimData::kEditable) return;
    }
}

ErrorStatus OxEdGripSession::type(double value) {
    const OxDbDimData* const into = focus() < 0 ? nullptr : shown_[focus()];
    if (!hotFrameworkGrip() || !into || !into->handler || !std::isfinite(value)) return Quarn::eInvalidInput;
    // The handler does the move, so `entered_` isn't touched here. If it refuses the value,
    // nothing is redrawn.
    if (const ErrorStatus status = into->handler->valueTyped(value)) return status;
    drawDrag();
    return Quarn::eOk;
}

// --- a drag ---

CString OxEdGripSession::hover(int index) {
    if (hot_ >= 0) return nullptr;
    OxDbGripData& grip = *grips_[index];
    if (grip.hover) grip.hover(&grip, entity_, 0);
    showDimensions(grip.hoverDimension, grip);
    draw(index, OxDb::kHoverGrip);
    return grip.tooltip ? grip.tooltip(&grip) : nullptr;
}

void OxEdGripSession::pick(int index) {
    // A drag still in progress is cancelled first, so that its grip is told of the end before the
    // next drag begins.
    endDrag(OxDb::kGripCancelled);
    hot_ = index;
    OxDbGripData& grip = *grips_[index];
    entered_ = grip.gripPoint;
    // Stays false if there is no `hotGrip` callback. It must be known before `beginDrag`, which
    // receives it, and it later decides in `apply` who moves the entity.
    isHostsOwn_ = grip.hotGrip && grip.hotGrip(&grip, entity_, 0) == OxDb::kGripOpNotTaken;
    if (KivGrip* const framework = hotFrameworkGrip()) framework->beginDrag(isHostsOwn_);
    if (grip.operationStatus) grip.operationStatus(&grip, entity_, OxDb::kGripBegins);
    showDimensions(grip.hotGripDimension, grip);
}

KivGrip* OxEdGripSession::hotFrameworkGrip() const {
    return hot_ < 0 ? nullptr : oxrxCast<KivGrip>(grips_[hot_]->applicationData);
}

OxGePoint3d OxEdGripSession::hotPoint() const {
    const KivGrip* const framework = hotFrameworkGrip();
    return framework ? framework->currentPoint() : entered_;
}

bool OxEdGripSession::moveTo(const OxGePoint3d& point) {
    if (hot_ < 0 || !std::isfinite(point.x) || !std::isfinite(point.y) || !std::isfinite(point.z)) return false;
    OxDbGripData& grip = *grips_[hot_];
    // `inputPoint` may change this copy. `entered_` takes it over only once both the callback and
    // the framework grip have accepted it.
    OxGePoint3d entered = point;
    if (grip.inputPoint && !grip.inputPoint(&grip, entered)) return false;
    KivGrip* const framework = hotFrameworkGrip();
    if (framework && framework->dragTo(entered)) return false;
    entered_ = entered;
    drawDrag();
    return true;
}

void OxEdGripSession::drawDrag() {
    if (KivGrip* const framework = hotFrameworkGrip()) {
        const ScopedValue traits(sink_.traits, sink_.traits);  // a grip may change the colour without restoring it
        KivStreamOxGi stream(&sink_.viewportDraw(), nullptr);
        framework->drawDrag(stream);
    }
    draw(hot_, OxDb::kHotGrip);
}

// A framework grip applies its drag itself unless the host does the move. Otherwise the entity is
// opened for writing and told which grip moved: by index for plain points, by application data for
// grip records.
ErrorStatus OxEdGripSession::apply(const OxGeVector3d& offset) {
    KivGrip* const framework = hotFrameworkGrip();
    if (framework && !isHostsOwn_) return framework->applyDrag(offset);
    const SmartObject<OxDbEntity> entity(entity_, OxDb::kForWrite);
    if (!entity) return entity.status();
    if (isPlain_) {
        OxArray<int> indices;
        indices.append(hot_);
        return entity->moveGripPointsAt(indices, offset);
    }
    OxArray<void*> data;
    data.append(grips_[hot_]->applicationData);
    return entity->moveGripPointsAt(data, offset, 0);
}

ErrorStatus OxEdGripSession::drop() {
    if (hot_ < 0) return Quarn::eInvalidInput;
    // The offset is measured from the original grip point: a grip at (2, 0, 0) dragged to (7, 3,
    // 0) gives (5, 3, 0). It must be computed before `end`, which resets `hot_` and disposes of
    // the grips.
    const ErrorStatus status = apply(hotPoint() - grips_[hot_]->gripPoint);
    end(status ? OxDb::kGripCancelled : OxDb::kGripDropped);
    return status;
}

void OxEdGripSession::endDrag(OxDb::GripOpState state) {
    if (hot_ < 0) return;
    // Resets `hot_` before any callback runs, so a nested call finds no drag to end. The record
    // itself may be gone by now, hence the check below.
    OxDbGripData* const grip = grips_[std::exchange(hot_, -1)];
    if (!OxDbGripData::alive().contains(grip)) return;
    if (KivGrip* const framework = oxrxCast<KivGrip>(grip->applicationData)) framework->endDrag();
    if (grip->operationStatus) grip->operationStatus(grip, entity_, state);
}

void OxEdGripSession::end(OxDb::GripOpState state) {
    if (entity_.isNull()) return;
    try {
        // The callbacks may throw. The grips are released even then, before the exception is
        // passed on.
        endDrag(state);
    } catch (...) {
        release();
        throw;
    }
    release();
}

static void notifyGripsDone(OxDbObjectId id) {
    // The entity may have been erased in the meantime, but must still be notified.
    constexpr bool evenErased = true;
    if (const SmartObject<OxDbEntity> entity(id, OxDb::kForRead, evenErased); entity)
        entity->gripStatus(OxDb::kGripsDone);
}

void OxEdGripSession::release() noexcept {
    auto& gripped = grippedEntities();
    // Erases only one entry. If another session has the same entity open, the count stays above 0
    // and the entity isn't notified, so that session keeps its grips.
    gripped.erase(std::ranges::find(gripped, entity_));
    if (std::ranges::count(gripped, entity_) == 0) quietly([this] { notifyGripsDone(entity_); });
    dropDimensions();
    // Must follow the notification, in which the entity may delete records itself; this disposes
    // of the rest.
    disposeOf(grips_);
    shapes_.removeAll();
    entity_.setNull();
}

// --- menus ---

CString OxEdGripSession::rightClick() {
    CString name;
    OxArray<OxDbGripData*> hot;
    if (hot_ >= 0) hot.append(grips_[hot_]);
    if (hot.isEmpty() || !hot[0]->rightClick) return name;
    OxArray<OxDbObjectId> entities;
    entities.append(entity_);
    void* menu = nullptr;
    OxDbGripData::ItemChosen chosen = nullptr;
    // A nonzero status or a null menu means that there is nothing to show, but the name is still
    // returned.
    if (hot[0]->rightClick(hot, entities, name, menu, chosen) || !menu) return name;
    const auto picked = popupMenus().track(*static_cast<PopupMenu*>(menu), PopupMenus::kReturnCommand, 0, 0, 0);
    if (picked && chosen) chosen(picked);
    return name;
}

OxArray<OxDbGripMode> OxEdGripSession::modes(int index) {
    OxArray<OxDbGripMode> modes;
    const SmartObject<OxDbEntity> entity(entity_);
    const auto* const protocol =
        entity ? oxrxCast<OxDbMultiModesGripPE>(entity->queryX(OxDbMultiModesGripPE::desc())) : nullptr;
    std::uint32_t current = 0;
    // Also drops modes that the extension added before it returned false.
    if (!protocol || !protocol->getGripModes(entity.get(), grips_[index], modes, current)) modes.removeAll();
    return modes;
}

bool OxEdGripSession::setMode(int index, std::uint32_t mode) {
    const SmartObject<OxDbEntity> entity(entity_);
    auto* const protocol =
        entity ? oxrxCast<OxDbMultiModesGripPE>(entity->queryX(OxDbMultiModesGripPE::desc())) : nullptr;
    return protocol && protocol->setMode(entity.get(), grips_[index], mode);
}
