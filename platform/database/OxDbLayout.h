#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbObject.h"

// Settings for plotting a sheet.
class OxDbPlotSettings : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbPlotSettings);

    enum PlotPaperUnits : std::int32_t { kInches = 0, kMillimeters = 1, kPixels = 2 };

    OXDB_FIELD(CString, getPlotSettingsName, setPlotSettingsName);
    OXDB_FIELD(bool, modelType, setModelType, false);  // belongs to the model layout
    OXDB_FIELD(PlotPaperUnits, plotPaperUnits, setPlotPaperUnits, kMillimeters);
    OXDB_FIELD(std::int32_t, plotRotation, setPlotRotation, 0);  // number of quarter turns
    OXDB_FILED_FIELDS;
};

// A sheet that shows model space or a paper space. The layout dictionary contains it under its name.
class OxDbLayout : public OxDbPlotSettings {
public:
    OXRX_DECLARE_MEMBERS(OxDbLayout);

    OXDB_FIELD(OxDbSoftPointerId, getBlockTableRecordId, setBlockTableRecordId);
    OXDB_FILED_FIELDS;
};

// Stores the name of the layout that the user works in.
class OxDbLayoutManager {
public:
    CString currentLayout = u"Model";
};
OxDbLayoutManager* oxdbLayoutManager();
