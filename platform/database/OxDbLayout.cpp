/*
 * Registers plot settings and layouts, which derive from them, and names the fields to be filed
 * for each.
 */
#include "database/OxDbLayout.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbPlotSettings)
OXRX_DEFINE_MEMBERS(OxDbLayout)

static const HostClasses classes{
    {u"OxDbPlotSettings", u"OxDbObject", oxrxCreate<OxDbPlotSettings>},
    {u"OxDbLayout", u"OxDbPlotSettings", oxrxCreate<OxDbLayout>},
};

OXDB_DEFINE_FILING(OxDbPlotSettings, OxDbObject, record(getPlotSettingsName_), record(modelType_),
                   record(plotPaperUnits_), record(plotRotation_))
OXDB_DEFINE_FILING(OxDbLayout, OxDbPlotSettings, record(getBlockTableRecordId_))

OxDbLayoutManager* oxdbLayoutManager() {
    // Created at the first call and shared by all callers, who must not delete it.
    static OxDbLayoutManager only;
    return &only;
}
