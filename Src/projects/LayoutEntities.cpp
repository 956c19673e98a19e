#include "projects/LayoutEntities.h"

#include <algorithm>

#include "Utils/DiagnosticLog.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "docmanagement/base/StovraExceptions.h"

std::u16string getDataReferenceCounterName(const std::u16string& className) {
    static constexpr std::pair<std::u16string_view, const char16_t*> counters[] = {
        {u"VyreDbAlignment", u"NumberOfAlignment"},
        {u"VyreDbAlignmentCurbReturn", u"NumberOfAlignmentCurbReturn"},
        {u"VyreDbAlignmentMisc", u"NumberOfAlignmentMisc"},
        {u"VyreDbAlignmentOffset", u"NumberOfAlignmentOffset"},
        {u"VyreDbAlignmentRail", u"NumberOfAlignmentRail"},
        {u"VyreDbVAlignment", u"NumberOfProfile"},
        {u"VyreDbCorridor", u"NumberOfCorridor"},
        {u"VyreDbNetwork", u"NumberOfPipeNetwork"},
        {u"VyreDbPressurePipeNetwork", u"NumberOfPressurePipeNetwork"},
        {u"VyreDbSampleLineGroup", u"NumberOfSampleLineGroup"},
        {u"VyreDbSurfaceTin", u"NumberOfSurfaceTin"},
        {u"VyreDbSurfaceGrid", u"NumberOfSurfaceGrid"},
        {u"VyreDbViewFrameGroup", u"NumberOfViewFrameGroup"},
    };
    const auto found = std::ranges::find(counters, className, [](const auto& counter) { return counter.first; });
    if (found != std::end(counters)) return found->second;
    CString message;
    message.Format(u"Unexpected Dref object type : %s!", className);
    writeLogMessage(message, 3);
    return className;
}

static bool isFiled(OxDbObjectId id) {
    const SmartObject<VyreDbEntity> entity(id);
    return entity && !entity->getParentFolderId().isNull();
}

bool collectLayoutEntityIds(OxDbDatabase* drawing, const OxRxClass* entityClass, OxArray<OxDbObjectId>& ids,
                            bool derived, bool skipFiled) {
    if (!drawing) return false;
    const auto isWanted = [&](OxDbObjectId id) {
        if (!id.isValid() || id.isEffectivelyErased()) return false;
        if (entityClass && !(derived ? id.isKindOf(entityClass) : id.objectClass() == entityClass)) return false;
        return !skipFiled || !isFiled(id);
    };
    return resultOrEllipsisFailure(false, [&] {
        const SmartObject<OxDbSymbolTable> blocks(drawing->blockTableId());
        if (!blocks) return false;
        for (const auto& entry : blocks->records()) {
            const SmartObject<OxDbBlockTableRecord> block(entry.id);
            if (!block || !block->isLayout()) continue;
            for (const OxDbObjectId id : block->entities())
                if (isWanted(id)) ids.append(id);
        }
        return true;
    });
}
