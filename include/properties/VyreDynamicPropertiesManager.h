#pragma once

#include "text/CString.h"

// Enters the palette properties of one application and takes them out again. One static object for each:
//
//     struct SignProperties : VyreDynamicPropertiesManager {
//         SignProperties() : VyreDynamicPropertiesManager(u"RoadSigns130") {}
//         void addProperties() override {
//             VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"RoadSigns");
//         }
//         void removeProperties() override { VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc()); }
//     } static properties;
class VyreDynamicPropertiesManager {
public:
    // The second name is the derived class's own.
    explicit VyreDynamicPropertiesManager(const CString& application, const CString& name = {});
    virtual ~VyreDynamicPropertiesManager();
    VyreDynamicPropertiesManager(const VyreDynamicPropertiesManager&) = delete;
    VyreDynamicPropertiesManager& operator=(const VyreDynamicPropertiesManager&) = delete;

    virtual void addProperties() = 0;
    virtual void removeProperties() = 0;

    // VyreModuleApp calls these at the start and the end of an application.
    static void addPropertiesForApp(const CString& application);
    static void removePropertiesForApp(const CString& application);

protected:
    const CString application_, name_;
};
