#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "geometry/OxArray.h"
#include "properties/VyreAttrDynamicProperty.h"

// Creates the palette's properties for attributes that refer to other objects, and lets users pick such an object in
// the drawing. The user-interface module implements this service, and registers it with the host (`oxrxSysRegistry`)
// under the name `serviceName()`.
//
// Don't reorder the virtual functions: the user-interface module is compiled against this order.
class VyreOPMHelperService : public OxRxObject {
public:
    using Key = VyreAttributeTableKey;
    static const CString& serviceName();

    // Return a new property with a COM reference count of 0, or null if the service has none for this attribute. If
    // `makeProperty` returns null, `makeOtherProperty` is called. `path` is the path of the settings node that defines
    // how values are shown.
    virtual VyreAttrDynamicProperty* makeProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                  const CString& path, OxDbObjectId selected) = 0;
    virtual VyreAttrDynamicProperty* makeOtherProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                                       const CString& path, OxDbObjectId selected) = 0;
    virtual std::int64_t queryLabelStyle(std::uint32_t id, std::uint32_t styleMode) = 0;
    // Lets the user pick one of the candidates in the drawing. Returns false if the user cancels. `filter` is an empty
    // array.
    virtual bool pickObject(OxDbObjectId& picked, OxArray<void*>& filter, OxDbObjectId selected, std::uint32_t id,
                            bool flag, const std::vector<OxDbObjectId>& candidates) = 0;
};

// Returns null if no module has registered a helper service.
VyreOPMHelperService* getVyreOPMHelperService();
