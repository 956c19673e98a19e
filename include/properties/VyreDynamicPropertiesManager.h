#pragma once

#include "text/CString.h"

// Registers the classes of an application for the property palette, and unregisters them when the application ends. To
// show the attributes of a class in the palette:
//
//     1. Define the attributes of the class (dbobject/VyreOwnAttributes.h), and register their names and type infos
//        (attributes/VyreAttributeInitializer.h).
//     2. Choose the path of a settings node. Its units and precisions define how the values are shown. Create the node
//        before the first object of the class is added to a drawing. If you don't, the palette creates it, and just
//        selecting an object changes the drawing:
//
//            VyreDbSettingsNode::findSettingsNodeByPath(drawing, u"RoadSigns", VyreDbSettingsNode::PathMode::Create);
//
//     3. Define one static object that registers the class (VyreAttrPropertySource.h). The string `RoadSigns130` is the
//        application's name (frame/VyreModuleApp.h):
//
//            struct SignProperties : VyreDynamicPropertiesManager {
//                SignProperties() : VyreDynamicPropertiesManager(u"RoadSigns130") {}
//                void addProperties() override {
//                    VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"RoadSigns");
//                }
//                void removeProperties() override {
//                    VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc());
//                }
//            } static properties;
//
//     4. Check what users see: select an object in a `PropertyPalette` (editor/PropertyPalette.h).
//
// For values that aren't attributes, register a `VyreParameterPropertySource` in the same way
// (VyreParameterProperties.h), or derive a source of your own from `ClassPropertySource`.
class VyreDynamicPropertiesManager {
public:
    // This class doesn't use `name`. Derived classes can read it.
    explicit VyreDynamicPropertiesManager(const CString& application, const CString& name = {});
    virtual ~VyreDynamicPropertiesManager();
    VyreDynamicPropertiesManager(const VyreDynamicPropertiesManager&) = delete;
    VyreDynamicPropertiesManager& operator=(const VyreDynamicPropertiesManager&) = delete;

    virtual void addProperties() = 0;
    virtual void removeProperties() = 0;

    // Add or remove the properties of an application's managers. VyreModuleApp calls these functions when the
    // application starts and ends.
    static void addPropertiesForApp(const CString& application);
    static void removePropertiesForApp(const CString& application);

protected:
    const CString application_, name_;
};
