#include "assoc/SubassemblySettings.h"

#include "host/OxDbHostApplicationServices.h"
#include "settings/tree/VyreDbSettingsNode.h"

OxDbObjectId subassemblySettingsId() {
    return VyreDbSettingsNode::findSettingsNodeByPath(oxdbWorkingDatabase(), u"VyreSubAssembly",
                                                      VyreDbSettingsNode::PathMode::Create);
}
