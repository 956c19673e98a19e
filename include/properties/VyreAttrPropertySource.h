#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "properties/ClassPropertySource.h"

class IVyreAttributeBin;
class VyreAttrDynamicProperty;

// Lists the attributes of the objects of a class for the property palette. VyreDynamicPropertiesManager.h explains how
// a module registers its classes:
//
//     VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"RoadSigns");
//
// The string is the path of the settings node that defines how values are shown (VyreDbSettingsNode.h). Create this
// node before users can select an object. Otherwise, the first selection creates it, although selecting an object
// shouldn't change the drawing.
//
// The palette shows the product's attributes first, in the order in which the object lists them. User-defined
// attributes follow, sorted by name. If two of them have the same name, only the first one is shown. All properties are
// read-only if no user-interface module is loaded.
class VyreAttrPropertySource : public ClassPropertySource<VyreAttrPropertySource> {
public:
    static constexpr char16_t namePrefix[] = u"VyreAttrPropertySource_";

    HRESULT GetProperties(IUnknown* object, VARIANT* properties) override;
    // Returns a new property with a COM reference count of 0, or null if `attributes` is null. If the attribute is a
    // reference to another object, the user-interface module can provide the property. `readOnly` is set if that module
    // isn't loaded.
    virtual VyreAttrDynamicProperty* createProperty(IVyreAttributeBin* attributes, std::uint32_t id,
                                                    const VyreAttributeTableKey& key, bool readOnly,
                                                    OxDbObjectId selected, OxDbObjectId context);

private:
    struct Listing;

    const Listing* listing_ = nullptr;  // set while `GetProperties` runs
};
