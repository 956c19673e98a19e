#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "geometry/OxArray.h"
#include "properties/VyreAttrDynamicProperty.h"

// Makes the palette's properties for references, and lets users pick objects in the drawing. The user-interface module
// publishes it in the system registry, under `serviceName`.
//
// The order of the operations is part of the interface.
class VyreOPMHelperService : public OxRxObject {
public:
    using Key = VyreAttributeTableKey;
    static const CString& serviceName();

    // The second one is asked where the first has none. New properties have no references yet. `path`: of the settings
    // that the source shows values with.
    virtual VyreAttrDynamicProperty* makeProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                  const CString& path, OxDbObjectId selected) = 0;
    virtual VyreAttrDynamicProperty* makePropertyToo(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                     const CString& path, OxDbObjectId selected) = 0;
    virtual std::int64_t queryLabelStyle(std::uint32_t id, std::uint32_t styleMode) = 0;
    // One of the candidates; false when the user has picked none. `filter` comes empty.
    virtual bool pickObject(OxDbObjectId& picked, OxArray<void*>& filter, OxDbObjectId selected, std::uint32_t id,
                            bool flag, const std::vector<OxDbObjectId>& candidates) = 0;
};

// Null while nobody has published one.
VyreOPMHelperService* getVyreOPMHelperService();
