#include "editor/KivGrip.h"
#include "geometry/Reach.h"
#include "grips/GripDimensions.h"

VYRE_DEFINE_CLASS(VyreGripDimensionsNone, KivGripDimensions)
VYRE_DEFINE_CLASS(Vyre_GripDimensionsPosition, KivGripDimensions)

using Position = Vyre_GripDimensionsPosition;
using Length = VyreEditDimensionLength;

const Position::Axis Position::legOrders[6][axes] = {{X, Y, N}, {Y, X, N}, {X, N, Y}, {N, X, Y}, {Y, N, X}, {N, Y, X}};

Position::Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr (&&handlers)[axes], const OxGePoint3d& origin,
                                      const OxGeVector3d (&axis)[axes], const OxGeVector3d& reference, double offset,
                                      std::int32_t order, bool isPlanar)
    : KivGripDimensions(grip),
      origin_(origin),
      axis_{axis[X].normal(), axis[Y].normal(), axis[N].normal()},
      plane_(origin, axis_[X], axis_[Y]),
      normal_(isPlanar ? axis_[X].crossProduct(axis_[Y]).normal() : axis_[N]),
      reference_(reference),
      offset_(offset),
      handlers_{std::move(handlers[X]), std::move(handlers[Y]), std::move(handlers[N])},
      order_(order),
      isPlanar_(isPlanar),
      drawsLeg_{true, true, !isPlanar} {
    if (normal_.dotProduct(reference) < 0) normal_ = -normal_;
    setUp();
}

Position::Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                      KivValueHandlerPtr handlerZ, const OxGePoint3d& origin, const OxGeVector3d& xAxis,
                                      const OxGeVector3d& yAxis, const OxGeVector3d& elevationAxis,
                                      const OxGeVector3d& reference, double offset, std::int32_t order)
    : Vyre_GripDimensionsPosition(grip, {std::move(handlerX), std::move(handlerY), std::move(handlerZ)}, origin,
                                  {xAxis, yAxis, elevationAxis}, reference, offset, order < 0 || order > 5 ? 0 : order,
                                  false) {}

Position::Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                      const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
                                      const OxGeVector3d& reference, double offset, std::uint8_t order)
    : Vyre_GripDimensionsPosition(grip, {std::move(handlerX), std::move(handlerY), nullptr}, origin,
                                  {xAxis, yAxis, OxGeVector3d()}, reference, offset, order, true) {}

// --- the chain of lengths ---

int Position::legOrder() const {
    return isPlanar_ ? order_ == 1 : order_;
}

// Builds the chain of lengths from the origin to `point`, along one axis after the other.
Position::Chain Position::chainTo(const OxGePoint3d& point, int order) const {
    const OxGePoint3d onPlane = plane_.closestPointTo(point);
    const OxGeVector3d toPlane = onPlane - origin_;
    double way[] = {toPlane.dotProduct(axis_[X]), toPlane.dotProduct(axis_[Y]), (point - origin_).dotProduct(axis_[N])};
    const double reach = reachAt(point, OxGeContext::gTol);
    for (double& length : way)
        if (std::abs(length) <= reach) length = 0;
    const Axis(&visited)[axes] = legOrders[order];
    Chain chain;
    OxGePoint3d at = origin_;
    for (int i = 0; i < count(); ++i) {
        Leg& leg = chain.legs[visited[i]];
        leg.start = at;
        at += axis_[visited[i]] * way[visited[i]];
        if (i == 1 && visited[2] == N) at = onPlane;
        if (i == 2) at = point;
        leg.end = at;
    }

    // The lengths along X and Y form a corner, and their dimensions are placed outside this corner. The dimension of
    // the elevation is placed on the same side as the dimension of a neighbouring length.
    const bool isXFirst = std::ranges::find(visited, X) < std::ranges::find(visited, Y);
    chain.legs[X].side = axis_[Y] * (isXFirst == (way[Y] >= 0) ? -1 : 1);
    chain.legs[Y].side = axis_[X] * (isXFirst == (way[X] >= 0) ? 1 : -1);
    const Axis neighbour = visited[0] == N ? visited[1] : visited[1] == N ? visited[0] : visited[1];
    chain.legs[N].side = chain.legs[neighbour].side;
    OxGeVector3d& upright = chain.legs[N].normal = chain.legs[neighbour == X ? Y : X].side;
    if (upright.dotProduct(reference_) < 0) upright = -upright;
    chain.legs[X].normal = chain.legs[Y].normal = normal_;
    return chain;
}

// --- dimensions of the chain ---

std::unique_ptr<Length> Position::makeDimension(const Leg& leg, int axis, KivValueHandlerPtr handler) const {
    auto dimension = std::make_unique<Length>(leg.start, leg.end, leg.side, leg.normal, offset_, std::move(handler),
                                              grip()->ownerId(), false);
    dimension->setConstraintDirection(axis_[axis]);
    applyDistance(*dimension);
    return dimension;
}

void Position::appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!canShow(entity)) return;
    setScale(scale);
    const int order = isPlanar_ ? order_ != 0 : order_;
    Chain chain = chainTo(grip()->gripPoint(), order);
    for (int axis = X; axis < count(); ++axis) {
        Leg& leg = chain.legs[axis];
        if (isPlanar_) {
            leg.start += leg.side * offset_;
            leg.end += leg.side * offset_;
        }
        const auto shown = makeDimension(leg, axis, nullptr);
        if (isPlanar_) shown->setFlags(OxDbDimData::kGripState, state_);
        shown->appendDimData(records);
        if (axis == N) shown->setDisplayFlags(legOrders[order][0] != N, legOrders[order][0] == N);
    }
}

void Position::appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!canShow(entity)) return;
    setScale(scale);
    const Chain chain = chainTo(grip()->gripPoint(), legOrder());
    for (int axis = X; axis < count(); ++axis) {
        auto& dimension = dimensions_[axis];
        if (!dimension) dimension = makeDimension(chain.legs[axis], axis, handlers_[axis]);
        applyDistance(*dimension);
        dimension->setEditable(true);
        dimension->setFlags(OxDbDimData::kHasFocus, axis == X);
        dimension->appendDimData(records);
        if (handlers_[axis]) handlers_[axis]->editDimension = dimension.get();
    }
    const bool isElevationFirst = legOrders[legOrder()][0] == N;
    if (!isPlanar_) dimensions_[N]->setDisplayFlags(!isElevationFirst, isElevationFirst);
}

void Position::updateDimensions(OxDbObjectId entity, double, OxArray<OxDbDimData*>&) {
    if (!canShow(entity) || !dimensions_[X] || !dimensions_[Y] || (!isPlanar_ && !dimensions_[N])) return;
    const Chain chain = chainTo(grip()->currentPoint(), legOrder());
    OxGeVector3d along[axes];
    const OxGeVector3d withoutLength[] = {-axis_[Y], axis_[X], axis_[X]};
    for (int axis = X; axis < count(); ++axis) {
        const Leg& leg = chain.legs[axis];
        dimensions_[axis]->setPoints(leg.start, leg.end, false);
        along[axis] = directionBetween(leg.start, leg.end);
        if (along[axis].isZeroLength()) along[axis] = withoutLength[axis];
    }
    // Defines on which side of each length its dimension line is placed: in the direction of another length of the
    // chain (1), or in the opposite direction (-1). There is a row for each order of the lengths.
    struct Side {
        Axis along;
        int sign;
    };
    constexpr Side sides[6][axes] = {
        {{Y, -1}, {X, 1}, {X, 1}}, {{Y, 1}, {X, -1}, {Y, 1}}, {{Y, -1}, {X, 1}, {X, 1}},
        {{N, 1}, {N, 1}, {X, -1}}, {{Y, 1}, {X, -1}, {Y, 1}}, {{N, 1}, {N, 1}, {X, -1}},
    };
    for (int axis = X; axis < count(); ++axis) {
        const Side& side = sides[legOrder()][axis];
        dimensions_[axis]->setOffsetDirection(along[side.along] * side.sign);
    }
}

void Position::releaseDimensions() {
    for (auto& dimension : dimensions_) dimension.reset();
}

void Position::setState(bool state) {
    KivGripDimensions::setState(state);
    for (const auto& dimension : dimensions_)
        if (dimension) dimension->setFlags(OxDbDimData::kGripState, state);
}

void Position::draw(KivStreamQuarn& context) {
    if (!isDrawn_ || !grip() || (!drawsLeg_[X] && !drawsLeg_[N])) return;
    const OxGePoint3d& point = grip()->currentPoint();
    if (isPlanar_)
        if (const OxGePoint3d onPlane = plane_.closestPointTo(point); onPlane != point)
            context.drawLine(point, onPlane);
    const Chain chain = chainTo(point, legOrder());
    for (int axis = X; axis < count(); ++axis)
        if (const Leg& leg = chain.legs[axis]; drawsLeg_[axis] && leg.start != leg.end)
            context.drawLine(leg.start, leg.end);
}
