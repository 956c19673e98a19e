#pragma once

#include <unordered_set>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/OxDbObjectId.h"

class OxDbDimData;
class OxGiViewportDraw;
class OxGiWorldDraw;

namespace OxDb {

enum GripDrawType { kWarmGrip = 0, kHoverGrip = 1, kHotGrip = 2, kDragImageGrip = 3 };
// What a grip answers when it is picked. Not taken: the host moves the entity by itself.
enum GripOpStatus { kGripOpDone = 0, kGripOpNotTaken = 2 };
enum GripOpState { kGripBegins = 0, kGripDropped = 1, kGripCancelled = 2 };

}  // namespace OxDb

// One grip of an entity, as its class hands it to the host: where it is, and what is called while the user works with
// it. Callbacks are plain functions that get the record first; null is not wanted.
//
// An entity may delete its records when the host says that the grips are done. The host disposes of those that are
// still alive then; so every record knows whether it is.
class OxDbGripData {
public:
    OxDbGripData();
    explicit OxDbGripData(const OxGePoint3d& point, OxRxObject* applicationData = nullptr);
    ~OxDbGripData();
    OxDbGripData(const OxDbGripData&) = delete;
    OxDbGripData& operator=(const OxDbGripData&) = delete;

    static const std::unordered_set<const OxDbGripData*>& alive();

    using GripOperation = OxDb::GripOpStatus (*)(OxDbGripData*, OxDbObjectId entity, int contextFlags);
    using Dimension = void (*)(OxDbGripData*, OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& dimensions);
    using ItemChosen = void (*)(unsigned int index);

    OxGePoint3d gripPoint;
    OxGePoint3d* alternateBasePoint = nullptr;
    OxRxObject* applicationData = nullptr;
    GripOperation hotGrip = nullptr, hover = nullptr;
    // Status 0 with a menu: the host shows it and calls `chosen` with the picked index.
    Quarn::ErrorStatus (*rightClick)(OxArray<OxDbGripData*>& hotGrips, const OxArray<OxDbObjectId>& entities,
                                     CString& menuName, void*& menu, ItemChosen& chosen) = nullptr;
    // True: the grip is drawn for all viewports.
    bool (*worldDraw)(OxDbGripData*, OxGiWorldDraw*, OxDbObjectId entity, OxDb::GripDrawType,
                      const OxGePoint3d* imagePoint, double gripSize) = nullptr;
    void (*viewportDraw)(OxDbGripData*, OxGiViewportDraw*, OxDbObjectId entity, OxDb::GripDrawType,
                         const OxGePoint3d* imagePoint, int gripSize) = nullptr;
    void (*operationStatus)(OxDbGripData*, OxDbObjectId entity, OxDb::GripOpState) = nullptr;
    const char16_t* (*tooltip)(OxDbGripData*) = nullptr;
    Dimension hoverDimension = nullptr, hotGripDimension = nullptr;
    std::uint32_t bitFlags = 0;  // 0x8: draw at the image point; 0x800: the host's own right-click menu
    // May move the point that the user has entered. False: it doesn't count.
    bool (*inputPoint)(OxDbGripData*, OxGePoint3d& point) = nullptr;
    void* reserved[3] = {};
    // By default it deletes the record; records that belong to something else say what goes.
    void (*dispose)(OxDbGripData*) = [](OxDbGripData* record) { delete record; };
};
