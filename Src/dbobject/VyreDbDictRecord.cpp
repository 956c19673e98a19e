/*
 * Registers dictionary record and drawing variable classes with the runtime, and looks up the name
 * of a text style by its id.
 */
#include "dbobject/VyreDbDictRecord.h"

#include "Utils/ModuleText.h"
#include "database/OxDbSymbolTable.h"

VYRE_DEFINE_CLASS(VyreImpDictRecord, KivImpDictRecord, .creator = oxrxCreate<VyreImpDictRecord>,
                  .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDbDictRecord, KivDbDictRecord, .creator = oxrxCreate<VyreDbDictRecord>,
                  .dxfName = u"VYRE_DICT_RECORD", .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDbVars, KivDbVars, .creator = oxrxCreate<VyreDbVars>, .dxfName = u"VYRE_VARS",
                  .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDict, KivDict)

CString VyreDbDictRecord::getTextStyleName(OxDbObjectId textStyle) {
    const SmartObject<OxDbTextStyleTableRecord> style(textStyle);
    // An id that can't be opened as a text style record gives an empty string, not an error.
    return style ? style->getName() : CString();
}
