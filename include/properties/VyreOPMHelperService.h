#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "geometry/OxArray.h"
#include "properties/VyreAttrDynamicProperty.h"

// Creates the palette's properties for references, and lets users pick objects in the drawing. The user-interface
// module registers this service in the system registry under the name `serviceName()`.
//
// The order of the virtual functions is part of the binary interface.
class VyreOPMHelperService : public OxRxObject {
public:
    using Key = VyreAttributeTableKey;
    static const CString& serviceName();

    // Return a new property with a COM reference count of 0, or null. `makeOtherProperty` is called if `makeProperty`
    // returns null. `path` is the path of the settings node that defines how values are shown.
    virtual VyreAttrDynamicProperty* makeProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                  const CString& path, OxDbObjectId selected) = 0;
    virtual VyreAttrDynamicProperty* makeOtherProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                       const CString& path, OxDbObjectId selected) = 0;
    virtual std::int64_t queryLabelStyle(std::uint32_t id, std::uint32_t styleMode) = 0;
    // Lets the user pick one of the candidates. Returns false if the user doesn't pick any. `filter` is an empty array.
    virtual bool pickObject(OxDbObjectId& picked, OxArray<void*>& filter, OxDbObjectId selected, std::uint32_t id,
                            bool flag, const std::vector<OxDbObjectId>& candidates) = 0;
};

// Returns null if no module has registered a helper service.
VyreOPMHelperService* getVyreOPMHelperService();
