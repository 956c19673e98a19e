#include "assoc/SubassemblySettings.h"

#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/tree/TreeById.h"

OxDbObjectId subassemblySettingsId(bool /*create*/) {
    VyreAtom key;
    if (!VyreAtom::lookup(u"VyreSubAssembly", key)) return {};
    return findChildByKey(getAmbientSettingsNodeId(oxdbWorkingDatabase()), key);
}
