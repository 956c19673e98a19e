/*
 * Finds the settings nodes of a drawing and reads single settings from them. The searches go
 * through a table of function pointers that is filled elsewhere, and as long as an entry is null,
 * its search returns the null id.
 */
#include "settings/base/DrawingSettings.h"

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"

VyreSettingsFinders& settingsFinders() {
    // With constinit, the table is ready before any dynamic initialization, so static objects in
    // other files can already use it.
    static constinit VyreSettingsFinders finders;
    return finders;
}

// --- nodes ---

// Returns the id that `finder` finds in the drawing. Returns the null id if there is no drawing or `finder` is null.
template <class... T>
static OxDbObjectId find(OxDbObjectId (*finder)(OxDbDatabase*, T...), OxDbDatabase* drawing, T... which) {
    return finder && drawing ? finder(drawing, which...) : OxDbObjectId();
}

OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing, bool create) {
    return find(settingsFinders().rootNode, drawing, create);
}
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) {
    return oxClass ? find(settingsFinders().classNode, drawing, oxClass, create) : OxDbObjectId();
}
OxDbObjectId findStyleNode(OxDbDatabase* drawing, VyreAtom key) {
    return find(settingsFinders().styleNode, drawing, key);
}

// Chooses the drawing whose settings apply. A drawing that is being saved and has no settings root
// gives way to the working drawing, as does a null one.
OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing) {
    OxDbDatabase* const working = oxdbWorkingDatabase();
    if (!drawing || drawing == working) return working;
    VyreBaseServices* const services = getVyreBaseServices();
    const bool isSaving = services && services->isSaving(drawing);
    return !isSaving || getRootSettingsNodeId(drawing, false).isValid() ? drawing : working;
}

OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing) {
    return getRootSettingsNodeId(getSettingsDatabase(drawing));
}

// --- settings ---

VyreAttribute readSetting(const IVyreAttributeBin* bin, std::uint32_t id) {
    VyreAttribute setting(id);
    // If the bin has no value, the result must still carry the requested id.
    if (bin && !bin->getAttribute(setting)) setting.changeAttrIdTo(id);
    return setting;
}

VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id) {
    const SmartObject<OxDbObject> open(object);
    return readSetting(vyreGetAttributeBin(open.get()), id);
}
