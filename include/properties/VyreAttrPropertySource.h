#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "properties/ClassPropertySource.h"

class IVyreAttributeBin;
class VyreAttrDynamicProperty;

// Lists the attributes of the objects of a class for the property palette. VyreDynamicPropertiesManager.h shows how a
// module enters its classes:
//
//     VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"RoadSigns");
//
// The text is the path of the settings node that says how values are shown (VyreDbSettingsNode.h). A listing makes the
// node where it is missing, so make it before: a mere look shouldn't change the drawing.
//
// The product's attributes come as the object lists them, those of users behind them by their names. Of two with the
// same name the first one counts. Nothing can be edited while no user-interface module is loaded.
class VyreAttrPropertySource : public ClassPropertySource<VyreAttrPropertySource> {
public:
    static constexpr char16_t namePrefix[] = u"VyreAttrPropertySource_";

    HRESULT GetProperties(IUnknown* object, VARIANT* properties) override;
    // Without references yet; null when there is nothing to make it of. References get richer ones. `readOnly`: while
    // there is no user-interface module.
    virtual VyreAttrDynamicProperty* createProperty(IVyreAttributeBin* attributes, std::uint32_t id,
                                                    const VyreAttributeTableKey& key, bool readOnly,
                                                    OxDbObjectId selected, OxDbObjectId context);

private:
    struct Listing;

    const Listing* listing_ = nullptr;  // while an object is listed
};
