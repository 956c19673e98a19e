#include "editor/OxEdGripSession.h"

#include <algorithm>

#include "database/OxDbEntity.h"
#include "editor/KivGrip.h"

using Quarn::ErrorStatus;

static constexpr int gripSize = 5;  // half a glyph's width, in pixels

ErrorStatus OxEdGripSession::open(OxDbObjectId id) {
    cancel();
    const SmartObject<OxDbEntity> entity(id);
    if (!entity) return entity.status();
    entity_ = id;
    const OxGiView& view = sink_.view;
    isPlain_ = entity->getGripPoints(records_, view.pixelsPerUnit, gripSize, view.viewDir(), 0) != Quarn::eOk;
    if (isPlain_) {
        OxArray<OxGePoint3d> points;
        if (const ErrorStatus status = entity->getGripPoints(points)) {
            entity_.setNull();
            return status;
        }
        for (const OxGePoint3d& point : points) grips_.push_back(new OxDbGripData(point));
    } else {
        grips_.assign(records_.begin(), records_.end());
    }
    for (OxDbGripData* grip : grips_) draw(*grip, OxDb::kWarmGrip);
    return Quarn::eOk;
}

void OxEdGripSession::draw(OxDbGripData& grip, OxDb::GripDrawType type) {
    const OxGePoint3d* const image = type == OxDb::kHotGrip ? &current_ : nullptr;
    const double size = gripSize / sink_.view.pixelsPerUnit;
    if (grip.worldDraw && grip.worldDraw(&grip, &sink_.worldDraw(), entity_, type, image, size)) return;
    if (grip.viewportDraw) return grip.viewportDraw(&grip, &sink_.viewportDraw(), entity_, type, image, gripSize);
    // The host's own square.
    const OxGePoint3d& p = image ? *image : grip.gripPoint;
    const OxGePoint3d corners[] = {{p.x - size, p.y - size, p.z},
                                   {p.x + size, p.y - size, p.z},
                                   {p.x + size, p.y + size, p.z},
                                   {p.x - size, p.y + size, p.z}};
    sink_.polygon(4, corners);
}

CString OxEdGripSession::hover(int index) {
    OxDbGripData& grip = *grips_[index];
    if (grip.hover) grip.hover(&grip, entity_, 0);
    draw(grip, OxDb::kHoverGrip);
    return grip.tooltip ? grip.tooltip(&grip) : nullptr;
}

void OxEdGripSession::pick(int index) {
    hot_ = index;
    OxDbGripData& grip = *grips_[index];
    current_ = grip.gripPoint;
    isHostsOwn_ = grip.hotGrip && grip.hotGrip(&grip, entity_, 0) == OxDb::kGripOpNotTaken;
    if (grip.operationStatus) grip.operationStatus(&grip, entity_, OxDb::kGripBegins);
}

KivGrip* OxEdGripSession::hotFrameworkGrip() const {
    return isPlain_ ? nullptr : oxrxCast<KivGrip>(grips_[hot_]->applicationData);
}

bool OxEdGripSession::moveTo(const OxGePoint3d& point) {
    if (hot_ < 0) return false;
    OxDbGripData& grip = *grips_[hot_];
    OxGePoint3d entered = point;
    if (grip.inputPoint && !grip.inputPoint(&grip, entered)) return false;
    current_ = entered;
    if (KivGrip* const framework = hotFrameworkGrip()) framework->setCurrentPoint(current_);
    draw(grip, OxDb::kHotGrip);
    return true;
}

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
    const ErrorStatus status = apply(current_ - grips_[hot_]->gripPoint);
    end(status ? OxDb::kGripCancelled : OxDb::kGripDropped);
    return status;
}

void OxEdGripSession::end(OxDb::GripOpState state) {
    if (entity_.isNull()) return;
    if (hot_ >= 0)
        if (OxDbGripData& grip = *grips_[hot_]; grip.operationStatus) grip.operationStatus(&grip, entity_, state);
    if (const SmartObject<OxDbEntity> entity(entity_); entity) entity->gripStatus(OxDb::kGripsDone);
    for (OxDbGripData* grip : grips_)
        if (std::ranges::count(OxDbGripData::alive(), grip)) grip->dispose(grip);
    grips_.clear();
    records_.removeAll();
    entity_.setNull();
    hot_ = -1;
}
