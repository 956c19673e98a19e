#include "assoc/SubassemblySettings.h"

OxDbObjectId subassemblySettingsId(bool /*create*/) {
    return {};
}
