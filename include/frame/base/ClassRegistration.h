#pragma once

#include "frame/base/ClassVersions.h"
#include "framework/KivClassRecord.h"

// Determines what users can do with an object whose class isn't loaded.
namespace VyreProxyFlags {

inline constexpr std::uint32_t eraseAndClone = 0x81;  // for objects that aren't entities
inline constexpr std::uint32_t entity = 0x37D;        // for entities: everything except transforming and copying
inline constexpr std::uint32_t other = 0x400;         // for data sources
inline constexpr std::uint32_t everything = 0xBFF;

}  // namespace VyreProxyFlags

// How the host sees a class. If a class has a DXF name, its objects are saved in drawings, and it is registered with
// its version and proxy flags.
struct VyreClassTraits {
    OxRxCreator creator = nullptr;
    const char16_t* dxfName = nullptr;
    std::uint32_t proxyFlags = VyreProxyFlags::eraseAndClone;
    // The name of the module's strings, such as u"Roads130". The class record is registered under this name, and the
    // product's other modules find it there.
    const char16_t* module = nullptr;
    std::int32_t displayNameId = -1;  // the id of the string that users see as the name of the class
    // Only set if the class has another parent in the host than in C++.
    const char16_t* parent = nullptr;
    // The class version, for classes whose objects aren't saved in drawings. With -1, it is 0 for a class without a
    // creator, or else the module's class version.
    int number = -1;
    int dwgVersion = 25;
    // What the host shows for objects whose module isn't loaded. If null, it is the name of the module and that of the
    // product.
    const char16_t* application = nullptr;
};

// Connects a C++ class with its runtime class in the host. There is a static object of this type for each class. It
// registers the class's record during static initialisation, and the framework creates the runtime class from the
// record when the host loads the module.
//
// Use the macros to define these objects:
//
//     class RoadNode : public VyreDbObject {
//         VYRE_DECLARE_CLASS(RoadNode);
//     …
//     VYRE_DEFINE_CLASS(RoadNode, VyreDbObject, .creator = oxrxCreate<RoadNode>, .dxfName = u"ROAD_NODE",
//                       .module = u"Roads130")
//
// Drawings identify a class by its name, so avoid renaming classes. If you rename one, keep an empty class with the
// former name that derives from the renamed one. Otherwise, the class's objects in older drawings can't be loaded any
// more and remain proxies. Even with such a class, the settings that users have made in these drawings aren't used for
// new objects, because they are stored under the former name.
class VyreRuntimeClass {
public:
    VyreRuntimeClass(const char16_t* name, const char16_t* parentName, std::type_index type, std::type_index parent,
                     OxRxClass* (*rxInit)(), OxRxClass* (*desc)(), const VyreClassTraits& traits,
                     void* const* moduleHandle);
    ~VyreRuntimeClass();

    // Creates the runtime class, or returns the existing one. Stops the host with "Class mismatch" if another class has
    // the same name. The host stores `nameChange` with the class.
    OxRxClass* make(OxRxNameChange nameChange = nullptr);
    // Returns the runtime class, or null if it doesn't exist yet. Once found, it is cached.
    OxRxClass* find() {
        if (!class_) class_ = oxrxFindOxRxClass(name_);
        return class_;
    }
    const KivClassRecord& record() const { return record_; }

private:
    const char16_t* const name_;
    const char16_t* const parentName_;
    const VyreClassTraits traits_;
    OxRxClass* class_ = nullptr;
    KivClassRecord record_;
};

// The handle of the library that contains the code. Each module defines its own variable.
extern __attribute__((visibility("hidden"))) void* moduleInstanceHandle;

#define VYRE_DECLARE_CLASS(Class)                                         \
public:                                                                   \
    static OxRxClass* desc();                                             \
    static OxRxClass* rxInit();                                           \
    [[maybe_unused]] static OxRxClass* rxInit(OxRxNameChange nameChange); \
    OxRxClass* isA() const override

#define VYRE_DEFINE_CLASS(Class, Parent, ...)                                                               \
    static VyreRuntimeClass runtimeClassOf##Class(u"" #Class, u"" #Parent, typeid(Class), typeid(Parent),   \
                                                  Class::rxInit, Class::desc, VyreClassTraits{__VA_ARGS__}, \
                                                  &moduleInstanceHandle);                                   \
    OxRxClass* Class::rxInit() {                                                                            \
        return runtimeClassOf##Class.make();                                                                \
    }                                                                                                       \
    OxRxClass* Class::rxInit(OxRxNameChange nameChange) {                                                   \
        return runtimeClassOf##Class.make(nameChange);                                                      \
    }                                                                                                       \
    OxRxClass* Class::desc() {                                                                              \
        return runtimeClassOf##Class.find();                                                                \
    }                                                                                                       \
    OxRxClass* Class::isA() const {                                                                         \
        return desc();                                                                                      \
    }
