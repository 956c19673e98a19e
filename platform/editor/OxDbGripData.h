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
// The result of picking a grip. If it is `kGripOpNotTaken`, the host moves the entity itself.
enum GripOpStatus { kGripOpDone = 0, kGripOpNotTaken = 2 };
enum GripOpState { kGripBegins = 0, kGripDropped = 1, kGripCancelled = 2 };

}  // namespace OxDb

// One grip of an entity, as the entity's class passes it to the host: its position, and the callbacks for what the user
// does with it. Callbacks are plain functions. Most of them get the record as their first argument, and all except
// `dispose` may be null.
//
// When the host notifies an entity that its grips are done, the entity may delete its records. The host then disposes
// of the records that still exist. That is why `alive` lists all existing records.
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
    // If this returns 0 and sets `menu`, the host shows the menu and calls `chosen` with the index of the picked item.
    Quarn::ErrorStatus (*rightClick)(OxArray<OxDbGripData*>& hotGrips, const OxArray<OxDbObjectId>& entities,
                                     CString& menuName, void*& menu, ItemChosen& chosen) = nullptr;
    // Returns true if the grip is now drawn for all viewports. Otherwise, `viewportDraw` is called.
    bool (*worldDraw)(OxDbGripData*, OxGiWorldDraw*, OxDbObjectId entity, OxDb::GripDrawType,
                      const OxGePoint3d* imagePoint, double gripSize) = nullptr;
    void (*viewportDraw)(OxDbGripData*, OxGiViewportDraw*, OxDbObjectId entity, OxDb::GripDrawType,
                         const OxGePoint3d* imagePoint, int gripSize) = nullptr;
    void (*operationStatus)(OxDbGripData*, OxDbObjectId entity, OxDb::GripOpState) = nullptr;
    const char16_t* (*tooltip)(OxDbGripData*) = nullptr;
    Dimension hoverDimension = nullptr, hotGripDimension = nullptr;
    std::uint32_t bitFlags = 0;  // 0x8: draw at the image point; 0x800: use the host's own right-click menu
    // May change the point that the user has entered. Returns false if the point must be ignored.
    bool (*inputPoint)(OxDbGripData*, OxGePoint3d& point) = nullptr;
    void* reserved[3] = {};
    // Deletes the record by default. If the record is part of another object, this must delete that object instead.
    void (*dispose)(OxDbGripData*) = [](OxDbGripData* record) { delete record; };
};
