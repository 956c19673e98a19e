#include "editor/KivGrip.h"

#include <algorithm>

#include "database/OxDbEntity.h"
#include "framework/KivStreams.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivGrip)

static const HostClasses classes{{u"KivGrip", u"OxRxObject"}};

// --- host records ---

static std::vector<OxDbGripData*>& aliveRecords() {
    static auto& all = *new std::vector<OxDbGripData*>;
    return all;
}

const std::vector<OxDbGripData*>& OxDbGripData::alive() {
    return aliveRecords();
}

OxDbGripData::OxDbGripData() : OxDbGripData(OxGePoint3d()) {}

OxDbGripData::OxDbGripData(const OxGePoint3d& point, OxRxObject* data) : gripPoint(point), applicationData(data) {
    aliveRecords().push_back(this);
}

OxDbGripData::~OxDbGripData() {
    std::erase(aliveRecords(), this);
}

// --- grips of the framework ---

static KivGrip& gripOf(OxDbGripData* record) {
    return *static_cast<KivGrip*>(record->applicationData);
}

KivGrip::KivGrip() : record_(OxGePoint3d(), this) {
    record_.hotGrip = [](OxDbGripData* record, OxDbObjectId entity, int flags) {
        return gripOf(record).hotGrip(entity, flags);
    };
    record_.viewportDraw = [](OxDbGripData* record, OxGiViewportDraw* draw, OxDbObjectId, OxDb::GripDrawType type,
                              const OxGePoint3d*, int size) {
        KivStreamOxGi stream(draw, nullptr);
        gripOf(record).drawGlyph(stream, type, size);
    };
    record_.dispose = [](OxDbGripData* record) { delete &gripOf(record); };
}

KivGrip::KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity) : KivGrip() {
    setGripPoint(gripPoint);
    owner_ = entity.objectId();
}

void KivGrip::setGripPoint(const OxGePoint3d& point) {
    record_.gripPoint = currentPoint_ = point;
    hasGripPoint_ = true;
}

Quarn::ErrorStatus KivGrip::applyDrag(const OxGeVector3d& offset) {
    const SmartObject<OxDbEntity> owner(owner_, OxDb::kForWrite);
    if (!owner) return owner.status();
    OxArray<void*> grips;
    grips.append(this);
    return owner->moveGripPointsAt(grips, offset, 0);
}

void KivGrip::drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType, double size) {
    OxGiViewportDraw* const draw = context.viewportDraw();
    if (!draw) return;
    OxGePoint2d pixels(1, 1);
    draw->viewport().getNumPixelsInUnitSquare(currentPoint_, pixels);
    const OxGeVector3d x = currentXAxis_ * (size / pixels.x), y = currentYAxis_ * (size / pixels.y);
    const OxGePoint3d corners[] = {currentPoint_ - x - y, currentPoint_ + x - y, currentPoint_ + x + y,
                                   currentPoint_ - x + y};
    draw->geometry().polygon(4, corners);
}
