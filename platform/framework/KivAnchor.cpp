#include "framework/KivAnchor.h"

#include <algorithm>

#include "database/ObjectAccess.h"
#include "database/OxDbCurve.h"
#include "filers/FieldFiler.h"
#include "framework/KivDrawingState.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivAnchor)
OXRX_DEFINE_MEMBERS(KivObjectAnchor)

static const HostClasses classes{
    {u"KivAnchor", u"KivDbObject", oxrxCreate<KivAnchor>, u"KIV_ANCHOR"},
    {u"KivObjectAnchor", u"KivAnchor", oxrxCreate<KivObjectAnchor>, u"KIV_OBJECT_ANCHOR"},
};

KivAnchor* kivMakeAnchor(const OxDbObject& object) {
    const auto* const source = dynamic_cast<const KivAnchorSource*>(&object);
    return source ? source->makeAnchor() : nullptr;
}

KivAnchor* KivAnchor::defaultAnchor() {
    static KivAnchor* const only = new KivAnchor;
    return only;
}

KivAnchor* KivAnchor::makeAnchor() const {
    std::unique_ptr<OxRxObject> made(clone());
    auto* const anchor = dynamic_cast<KivAnchor*>(made.get());
    if (anchor) made.release();
    return anchor;
}

// --- placement without constraints ---

double kivRotationOf(const OxGeVector3d& normal, const OxGeVector3d& xAxis) {
    return normal.perpVector().angleTo(xAxis, normal);
}

// Sets the axes from a normal and an x axis at a right angle to it, both of unit length. A mirrored entity stays
// mirrored.
static void turn(KivCoordinateSystem& place, const OxGeVector3d& normal, const OxGeVector3d& xAxis) {
    const OxGeVector3d yAxis = normal.crossProduct(xAxis);
    place.set(place.origin(), xAxis, place.matrix().det() < 0 ? -yAxis : yAxis, normal);
}

static OxGeVector3d directionAt(double rotation, const OxGeVector3d& normal) {
    return normal.perpVector().rotateBy(rotation, normal);
}

Quarn::ErrorStatus KivAnchor::setLocation(const OxGePoint3d& location, KivCoordinateSystem& place) {
    place.setOrigin(location);
    return Quarn::eOk;
}

Quarn::ErrorStatus KivAnchor::setDirection(const OxGeVector3d& direction, KivCoordinateSystem& place) {
    const OxGeVector3d normal = place.zAxis();
    OxGeVector3d inPlane = direction - normal * direction.dotProduct(normal);
    if (inPlane.isZeroLength()) return Quarn::eInvalidInput;
    turn(place, normal, inPlane.normalize());
    return Quarn::eOk;
}

Quarn::ErrorStatus KivAnchor::setRotation(double angle, KivCoordinateSystem& place) {
    const OxGeVector3d normal = place.zAxis();
    turn(place, normal, directionAt(angle, normal));
    return Quarn::eOk;
}

Quarn::ErrorStatus KivAnchor::setNormal(const OxGeVector3d& vector, KivCoordinateSystem& place) {
    if (vector.isZeroLength()) return Quarn::eInvalidInput;
    const OxGeVector3d normal = vector.normal();
    turn(place, normal, directionAt(kivRotationOf(place.zAxis(), place.xAxis()), normal));
    return Quarn::eOk;
}

Quarn::ErrorStatus KivAnchor::setEcs(const OxGeMatrix3d& ecs, KivCoordinateSystem& place) {
    place.setMatrix(ecs);
    return Quarn::eOk;
}

Quarn::ErrorStatus KivAnchor::transformBy(const OxGeMatrix3d& matrix, KivCoordinateSystem& place) {
    place.setMatrix(matrix * place.matrix());
    return Quarn::eOk;
}

// --- placement relative to an object ---

// Sets `place` to the coordinate system of the object, moved to the start point if the object is a curve. Returns false
// if the object isn't an entity, can't be opened, or belongs to a module that isn't loaded.
static bool findPlace(OxDbObjectId id, OxGeMatrix3d& place) {
    const SmartObject<OxDbEntity> entity(id);
    if (!entity || isProxyClass(entity->isA())) return false;
    entity->getEcs(place);
    OxGePoint3d start;
    const auto* const curve = oxrxCast<OxDbCurve>(entity.get());
    if (curve && !curve->getStartPoint(start)) place.setTranslation(start - OxGePoint3d::kOrigin);
    return true;
}

void KivObjectAnchor::clearReferences() {
    assertWriteEnabled();
    references_.clear();
    registerEntity(false);
}

void KivObjectAnchor::addReference(OxDbObjectId object, std::int32_t number) {
    assertWriteEnabled();
    if (references_.empty()) findPlace(object, followed_);
    references_.emplace_back(object, number);
    registerEntity(true);
}

std::vector<OxDbObjectId> KivObjectAnchor::referredObjects() const {
    std::vector<OxDbObjectId> objects;
    for (const auto& reference : references_)
        // The id is null if the anchor was copied without this object.
        if (!reference.first.isNull()) objects.push_back(reference.first);
    return objects;
}

bool KivObjectAnchor::wouldMakeEntityFollowItself(const OxDbObject& entity) const {
    const KivDrawingState* const state = KivDrawingState::of(entity.database());
    return state && state->followers.wouldFollowItself(entity.objectId(), referredObjects());
}

void KivObjectAnchor::registerEntity(bool follows) const {
    KivDrawingState* const state = ownerId().isNull() ? nullptr : KivDrawingState::of(database());
    if (!state) return;
    if (follows)
        state->followers.registerWithoutCheck(ownerId(), referredObjects(), objectId());
    else
        state->followers.unregister(ownerId(), objectId());
}

Quarn::ErrorStatus KivObjectAnchor::setOwnerId(OxDbObjectId owner) {
    // Changes the owner without an undo record of its own. Undo restores the whole anchor from the record that
    // `assertWriteEnabled` has made, and `dwgInFields` then registers the former entity again.
    assertWriteEnabled();
    registerEntity(false);
    const ScopedMark unrecorded(ObjectAccess::state(*this).undoOff);
    const auto status = KivAnchor::setOwnerId(owner);
    registerEntity(!isErased());
    return status;
}

void KivObjectAnchor::replaceReference(OxDbObjectId from, OxDbObjectId to) {
    if (!std::ranges::count(references_, from, [](const auto& reference) { return reference.first; })) return;
    assertWriteEnabled();
    for (auto& reference : references_)
        if (reference.first == from) reference.first = to;
    registerEntity(true);
}

// Returns whether the running operation transforms both the entity and the object that it follows.
bool KivObjectAnchor::isTransformedWithReference() const {
    const KivDrawingState* const state = KivDrawingState::of(database());
    return state && state->moved.contains(ownerId()) && state->moved.contains(references_.front().first);
}

bool KivObjectAnchor::hasMissedMove() const {
    OxGeMatrix3d now;
    return !references_.empty() && findPlace(references_.front().first, now) && now != followed_;
}

void KivObjectAnchor::apply(KivCoordinateSystem& place) {
    OxGeMatrix3d now;
    if (references_.empty() || !findPlace(references_.front().first, now) || now == followed_) return;
    if (database() && references_.front().first.database() != database()) return;  // copied without the object
    // The entity has opened its anchor for read only. But the anchor changes as well, and undo must restore both
    // together.
    const accessOxDbObjectForWrite writing(this);
    assertWriteEnabled();
    if (!isTransformedWithReference()) place.setMatrix(now * followed_.inverse() * place.matrix());
    followed_ = now;
}

Quarn::ErrorStatus KivObjectAnchor::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = KivAnchor::dwgOutFields(filer)) return status;
    filer->writeUInt32(static_cast<std::uint32_t>(references_.size()));
    for (const auto& [object, number] : references_) {
        filer->writeSoftPointerId(object);
        filer->writeInt32(number);
    }
    OxGePoint3d origin;
    OxGeVector3d axes[3];
    followed_.getCoordSystem(origin, axes[0], axes[1], axes[2]);
    filer->writePoint3d(origin);
    for (const OxGeVector3d& axis : axes) filer->writeVector3d(axis);
    return filer->filerStatus();
}

Quarn::ErrorStatus KivObjectAnchor::dwgInFields(OxDbDwgFiler* filer) {
    // While an anchor is copied, its owner id is still that of the original entity, which must stay registered.
    const auto type = filer->filerType();
    const bool isInPlace = type != OxDbDwgFiler::kDeepCloneFiler && type != OxDbDwgFiler::kWblockCloneFiler;
    if (isInPlace) registerEntity(false);
    if (const auto status = KivAnchor::dwgInFields(filer)) return status;
    references_.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count && !filer->filerStatus(); --count) {
        OxDbSoftPointerId object;
        std::int32_t number = 0;
        filer->readSoftPointerId(object);
        if (!filer->readInt32(number)) references_.emplace_back(object, number);
    }
    OxGePoint3d origin;
    OxGeVector3d axes[3];
    filer->readPoint3d(origin);
    for (OxGeVector3d& axis : axes) filer->readVector3d(axis);
    if (filer->filerStatus()) return filer->filerStatus();
    followed_.setCoordSystem(origin, axes[0], axes[1], axes[2]);

    // Which objects an entity follows is stored only in its anchor. So the anchor must register the entity when it is
    // read.
    if (isInPlace) registerEntity(!isErased());
    return Quarn::eOk;
}
