#include "grips/CreatePoints.h"

#include <algorithm>

#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbLine.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/Reach.h"
#include "runtime/HostAbort.h"
#include "runtime/OxRxService.h"

OXRX_DEFINE_MEMBERS(VyreProtExtCreatePointsBase)

bool VyreProtExtCreatePointsSelectable::isSelectable(std::int32_t kind) const {
    return std::ranges::find(kinds_, kind) != kinds_.end();
}

// --- points along curves ---

bool VyreProtExtCreatePointsLine::pointAtDistance(const OxDbEntity* entity, double distance, void*, OxGePoint3d& point,
                                                  OxGeVector3d& direction, std::int32_t&) const {
    const auto* const line = oxrxCast<OxDbLine>(entity);
    if (!line) return false;
    direction = (line->endPoint() - line->startPoint()).normal();
    point = line->startPoint() + direction * distance;
    return true;
}

// Finds the point at a distance from the start of an arc, which is extended to a full circle. Doesn't rotate the start
// point about the centre: the centre of a flat arc is so far away that the result would be inexact.
static void goAlongCircle(const OxGeCircArc3d& arc, double distance, OxGePoint3d& point, OxGeVector3d& direction) {
    point = arc.evalPoint(arc.startAngle() + distance / arc.radius());
    direction = arc.normal().crossProduct(point - arc.centre());
}

bool VyreProtExtCreatePointsArc::pointAtDistance(const OxDbEntity* entity, double distance, void*, OxGePoint3d& point,
                                                 OxGeVector3d& direction, std::int32_t&) const {
    const auto* const arc = oxrxCast<OxDbArc>(entity);
    if (!arc || arc->radius() == 0) return false;
    const OxGeVector3d normal = arc->normal();
    goAlongCircle({arc->center(), normal, normal.perpVector(), arc->radius(), arc->startAngle(), arc->endAngle()},
                  distance, point, direction);
    return true;
}

namespace {

struct Segment {
    OxDbPolyline::SegType type = OxDbPolyline::kEmpty;
    OxGePoint3d start, end;
    OxGeCircArc3d arc;
    double length = 0;
};

Segment segmentOf(const OxDbPolyline& line, unsigned int index) {
    Segment segment;
    segment.type = line.segType(index);
    line.getPointAt(index, segment.start);
    line.getPointAt((index + 1) % line.numVerts(), segment.end);
    if (segment.type == OxDbPolyline::kArc) {
        if (line.getArcSegAt(index, segment.arc)) segment.type = OxDbPolyline::kEmpty;
        segment.length = segment.arc.radius() * (segment.arc.endAngle() - segment.arc.startAngle());
    } else {
        segment.length = segment.start.distanceTo(segment.end);
    }
    return segment;
}

// Calls `elevationAt` of the extension that is attached to the entity's class. That function may change the height of
// `point`.
std::int32_t elevationOf(const OxDbEntity& entity, OxGePoint3d& point) {
    const auto* const points =
        oxrxCast<VyreProtExtCreatePointsBase>(entity.queryX(VyreProtExtCreatePointsBase::desc()));
    return points ? points->elevationAt(&entity, point.x, point.y, point.z) : 0;
}

}  // namespace

bool VyreProtExtCreatePointsPolyline::pointAtDistance(const OxDbEntity* entity, double distance, void*,
                                                      OxGePoint3d& point, OxGeVector3d& direction,
                                                      std::int32_t& elevation) const {
    const auto* const line = oxrxCast<OxDbPolyline>(entity);
    if (!line || line->numVerts() < 2) return false;
    // A closed polyline has an additional segment from the last vertex to the first.
    const unsigned int count = line->numVerts() - !line->isClosed();
    Segment segment;
    double start = 0;
    for (unsigned int i = 0; i < count; ++i) {
        const Segment next = segmentOf(*line, i);
        // Skip segments without a length.
        if (next.type != OxDbPolyline::kLine && next.type != OxDbPolyline::kArc) continue;
        start += segment.length;
        segment = next;
        if (start + segment.length + reachAt(segment.end, OxGeContext::gTol) >= distance) break;
    }
    const double offset = std::abs(distance - start);
    if (segment.type == OxDbPolyline::kLine) {
        direction = (segment.end - segment.start).normal();
        point = segment.start + direction * offset;
        elevation = elevationOf(*line, point);
        return true;
    }
    if (segment.type != OxDbPolyline::kArc) return false;
    const OxGeCircArc3d& arc = segment.arc;
    goAlongCircle(arc, offset, point, direction);
    elevation = elevationOf(OxDbCircle(arc.centre(), arc.normal(), arc.radius()), point);
    return true;
}

// --- start and end of the module ---

namespace {

struct Attachment {
    OxRxClass* (*hostClass)();
    std::unique_ptr<VyreProtExtCreatePointsBase> (*make)();
    std::unique_ptr<VyreProtExtCreatePointsBase> extension = nullptr;
};

template <class Extension, std::int32_t... kinds>
std::unique_ptr<VyreProtExtCreatePointsBase> make() {
    if constexpr (sizeof...(kinds) == 0)
        return std::make_unique<Extension>();
    else
        return std::make_unique<Extension>(std::vector<std::int32_t>{kinds...});
}

Attachment attachments[] = {
    {OxDbEntity::desc, make<VyreProtExtCreatePointsDefault>},
    {OxDbLine::desc, make<VyreProtExtCreatePointsLine, 0, 1>},
    {OxDbArc::desc, make<VyreProtExtCreatePointsArc, 0, 1>},
    {OxDb3dPolyline::desc, make<VyreProtExtCreatePointsSelectable, 1, 3, 7, 8>},
    {OxDbPolyline::desc, make<VyreProtExtCreatePointsPolyline, 0, 1, 3, 7, 8>},
    {OxDbPoint::desc, make<VyreProtExtCreatePointsSelectable, 5>},
    {OxDbBlockReference::desc, make<VyreProtExtCreatePointsSelectable, 6>},
};

constexpr char16_t className[] = u"VyreProtExtCreatePointsBase";
OxRxClass* baseClass = nullptr;

}  // namespace

void registerCreatePointsExtensions() {
    oxrxRegisterService(className);
    OxRxClass* const present = oxrxFindOxRxClass(className);
    if (baseClass && present && present != baseClass) oxrx_abort(u"Class mismatch");
    if (!baseClass || !present) baseClass = newOxRxClass(className, u"OxRxObject");
    oxrxBuildClassHierarchy();
    for (Attachment& attachment : attachments) {
        attachment.extension = attachment.make();
        attachment.hostClass()->addX(baseClass, attachment.extension.get());
    }
}

void unregisterCreatePointsExtensions() {
    if (OxRxDictionary* const services = oxrxServiceDictionary()) delete services->remove(className);
    for (Attachment& attachment : attachments) {
        attachment.hostClass()->delX(baseClass);
        attachment.extension.reset();
    }
    deleteOxRxClass(std::exchange(baseClass, nullptr));
}
