#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/VyreDbEntity.h"
#include "host/OxDbHostApplicationServices.h"

// What entities take over from other objects: extended data, property sets, fields of data sources.

// Extended data is only accepted under names that the drawing knows.
static bool registerApplications(OxDbDatabase& drawing, const resbuf* groups) {
    const SmartObject<OxDbSymbolTable> table(drawing.regAppTableId(), OxDb::kForWrite);
    if (!table) return false;
    for (const resbuf* group = groups; group; group = group->rbnext) {
        if (group->restype != 1001 || table->has(group->resval.rstring)) continue;
        auto* const record = new OxDbRegAppTableRecord;
        record->setName(group->resval.rstring);
        if (OxDbObjectId id; table->add(record, id))
            delete record;
        else
            record->close();
    }
    return true;
}

bool VyreImpEnt::copyDataFromSource(const OxDbObject& source) {
    const ResbufChain groups(source.xData());
    if (!groups) return true;
    OxDbDatabase* const drawing = databaseOrWorking();
    if (!dbObject() || !drawing || !registerApplications(*drawing, groups.get())) return false;
    const SmartObject<OxDbObject> target(dbObject(), OxDb::kForWrite);
    return target && !target->setXData(groups.get());
}

bool VyreImpEnt::copyPropertySetsFrom(const OxDbObject& source) {
    return source.extensionDictionary().isNull();
}

bool VyreImpEnt::getPropertySetValue(const CString&, VyreAttribute&) const {
    return false;
}

Quarn::ErrorStatus VyreImpEnt::applyDataSourceMapping(OxDbObjectId) {
    return Quarn::eInvalidInput;
}
