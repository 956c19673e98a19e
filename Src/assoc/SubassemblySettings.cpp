#include "assoc/SubassemblySettings.h"

#include "host/OxDbHostApplicationServices.h"
#include "settings/tree/VyreDbSettingsNode.h"

OxDbObjectId subassemblySettingsId(bool create) {
    using Mode = VyreDbSettingsNode::PathMode;
    return VyreDbSettingsNode::findSettingsNodeByPath(oxdbWorkingDatabase(), u"VyreSubAssembly",
                                                      create ? Mode::Create : Mode::Find);
}
