#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"

// A single setting of an object, as it applies there; the kind's default when there is none.
inline VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id) {
    VyreAttribute setting(id);
    const SmartObject<OxDbObject> open(object);
    if (const auto* const bin = vyreGetAttributeBin(static_cast<const OxDbObject*>(open.get())))
        if (!bin->getAttribute(setting)) setting.changeAttrIdTo(id);
    return setting;
}
