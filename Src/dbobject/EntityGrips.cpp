/*
 * Lets users select edges and vertices of an entity by marker number, and gives the host the grips
 * of the entity or of its selected parts. Functions for parts note the selected indices with the
 * service for editing parts, and then run the code for the whole entity or pass the request to the
 * implementation object. Grips that are handed out are also kept in `grips_` until the host
 * reports `kGripsDone`.
 */
#include "dbobject/VyreDbEntity.h"
#include "frame/base/SubEntServices.h"

// Grips, and subentities: the parts of an entity that users can select.

Quarn::ErrorStatus VyreDbEntity::subGetSubentPathsAtGsMarker(OxDb::SubentType type, std::int64_t marker,
                                                             const OxGePoint3d&, const OxGeMatrix3d&,
                                                             OxArray<OxDbFullSubentPath>& paths) const {
    if (type == OxDb::kClassSubentType) {
        paths.removeAll();
        return Quarn::eNotImplementedYet;
    }
    // The marker itself serves as the index: marker 7 of an edge gives the path {edge, 7}, and
    // `subGetGsMarkersAtSubentPath` turns it back into 7.
    if (type == OxDb::kEdgeSubentType || type == OxDb::kVertexSubentType) {
        paths.removeAll();
        paths.append(OxDbFullSubentPath(objectId(), {type, marker}));
    }
    // Other types also end here with `eOk`, but `paths` stays as the caller passed it. So test the
    // array as well as the status, as `forEachEdge` does.
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbEntity::subGetGsMarkersAtSubentPath(const OxDbFullSubentPath& path,
                                                             OxArray<std::int64_t>& markers) const {
    if (path.subentId.type != OxDb::kEdgeSubentType) return KivDbEntity::subGetGsMarkersAtSubentPath(path, markers);
    markers.append(path.subentId.index);
    return Quarn::eOk;
}

template <class Call>
static void forEachEdge(const VyreDbEntity& entity, const std::vector<std::int64_t>& markers, Call&& call) {
    for (const std::int64_t marker : markers) {
        OxArray<OxDbFullSubentPath> paths;
        // `eOk` is zero, so `!` means success. Markers that yield no path are skipped.
        if (!entity.getSubentPathsAtGsMarker(OxDb::kEdgeSubentType, marker, {}, {}, paths) && !paths.isEmpty())
            call(paths[0]);
    }
}

void VyreDbEntity::highlightMarkers(const std::vector<std::int64_t>& markers) const {
    forEachEdge(*this, markers, [&](const OxDbFullSubentPath& edge) { highlight(edge); });
}

void VyreDbEntity::unhighlightMarkers(const std::vector<std::int64_t>& markers) const {
    forEachEdge(*this, markers, [&](const OxDbFullSubentPath& edge) { unhighlight(edge); });
}

// --- grips of the whole entity ---

Quarn::ErrorStatus VyreDbEntity::subGetGripPoints(OxDbGripDataPtrArray& grips, double viewUnitSize, int gripSize,
                                                  const OxGeVector3d& viewDirection, int flags) const {
    VyreEntityGrips made;
    // Leaves before `grips` or `grips_` has changed, so a failure hands out nothing.
    if (const auto status = collectGripRecords(made, viewUnitSize, gripSize, viewDirection, flags)) return status;
    grips.setPhysicalLength(grips.length() + static_cast<int>(made.size()));
    for (VyreEntityGrip& grip : made) {
        grips.append(grip.hostRecord);
        // Comes after the append, because the move may empty `grip`. Repeated calls add to
        // `grips_`; earlier entries stay until `kGripsDone`.
        grips_.push_back(std::move(grip));
    }
    return Quarn::eOk;
}

void VyreDbEntity::subGripStatus(OxDb::GripStat status) {
    KivDbEntity::subGripStatus(status);
    if (impForWrite()) impForWrite()->gripStatusChanged();
    releaseSubEntGrips(status);
}

// Only the end of grip editing drops the grips; other states leave `grips_` and the service's
// record alone.
void VyreDbEntity::releaseSubEntGrips(OxDb::GripStat status) {
    if (status != OxDb::kGripsDone) return;
    grips_.clear();
    if (VyreSubEntServices* const services = getSubEntServices()) services->releaseRecord(objectId());
}

Quarn::ErrorStatus VyreDbEntity::impGripQuery(void* argument, const std::uint32_t& first, const std::uint32_t& second) {
    return impForWrite()->gripQuery(argument, first, second);
}

// --- grips of subentities ---

namespace {

// While this object exists, the service for editing parts (VyreSubEntServices) has a record of the parts of the entity
// that are being edited.
class EditedParts {
public:
    EditedParts(const VyreDbEntity& entity, const OxDbFullSubentPath* paths, int count)
        : services_(getSubEntServices()), entity_(entity.objectId()) {
        SubEntRecord* const record = services_ ? services_->findRecord(entity_, true) : nullptr;
        for (int i = 0; record && i < count; ++i)
            record->indices.insert(static_cast<std::uint64_t>(paths[i].subentId.index));
    }
    // Runs on every way out, exceptions included. It releases by entity, not by index, so two such
    // objects for one entity must not overlap.
    ~EditedParts() {
        if (services_) services_->releaseRecord(entity_);
    }
    // A copy would release the record while the original still needs it.
    EditedParts(const EditedParts&) = delete;
    EditedParts& operator=(const EditedParts&) = delete;

private:
    VyreSubEntServices* const services_;
    const OxDbObjectId entity_;
};

}  // namespace

Quarn::ErrorStatus VyreDbEntity::subGetGripPointsAtSubentPath(const OxDbFullSubentPath& path,
                                                              OxDbGripDataPtrArray& grips, double viewUnitSize,
                                                              int gripSize, const OxGeVector3d& viewDirection,
                                                              int flags) const {
    // Needs a name: a temporary would be destroyed at the end of this statement, before the grips
    // are collected.
    const EditedParts edited(*this, &path, 1);
    return subGetGripPoints(grips, viewUnitSize, gripSize, viewDirection, flags);
}

Quarn::ErrorStatus VyreDbEntity::subMoveGripPointsAtSubentPaths(const OxArray<OxDbFullSubentPath>& paths,
                                                                const OxArray<void*>& grips, const OxGeVector3d& offset,
                                                                int flags) {
    const EditedParts edited(*this, paths.asArrayPtr(), paths.length());
    return subMoveGripPointsAt(grips, offset, flags);
}

Quarn::ErrorStatus VyreDbEntity::subDeleteSubentPaths(const OxArray<OxDbFullSubentPath>& paths) {
    const EditedParts edited(*this, paths.asArrayPtr(), paths.length());
    return impForWrite()->deleteSubentPaths(paths);
}

// `path` matters only to the base class: when the grips of one part are done, all grips of the
// entity are dropped.
void VyreDbEntity::subSubentGripStatus(OxDb::GripStat status, const OxDbFullSubentPath& path) {
    KivDbEntity::subSubentGripStatus(status, path);
    releaseSubEntGrips(status);
}
