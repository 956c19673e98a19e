#pragma once

#include "frame/base/ClassVersions.h"
#include "framework/KivClassRecord.h"

// What may be done to an object whose class isn't loaded.
namespace VyreProxyFlags {

inline constexpr std::uint32_t eraseAndClone = 0x81;  // plain objects
inline constexpr std::uint32_t entity = 0x37D;        // all but transforming and copying: copied drawings lack them
inline constexpr std::uint32_t other = 0x400;         // data sources
inline constexpr std::uint32_t everything = 0xBFF;

}  // namespace VyreProxyFlags

// How a class appears in the host. Classes with a DXF name are persisted and registered with their versions and flags.
struct VyreClassTraits {
    OxRxCreator creator = nullptr;
    const char16_t* dxfName = nullptr;
    std::uint32_t proxyFlags = VyreProxyFlags::eraseAndClone;
    // Files the record under this resource module, where the product's other modules look it up.
    const char16_t* module = nullptr;
    std::int32_t displayNameId = -1;
    // Where the host sees another parent than C++ does.
    const char16_t* parent = nullptr;
    // For classes that aren't persisted; -1: 0 without a creator, else the module's class version.
    int number = -1;
    int dwgVersion = 25;
    // What the host shows for objects whose module isn't loaded; null for the module's name and the product's.
    const char16_t* application = nullptr;
};

// A class's way to its runtime class: one static object for each, made during static initialisation. It files the
// class's record; the framework makes the class from it when the host loads the module.
//
// Use it through the macros:
//
//     class RoadNode : public VyreDbObject {
//         VYRE_DECLARE_CLASS(RoadNode);
//     …
//     VYRE_DEFINE_CLASS(RoadNode, VyreDbObject, .creator = oxrxCreate<RoadNode>, .dxfName = u"ROAD_NODE")
//
// Drawings know a class by its name. Who renames one leaves an empty class of the former name that derives from it:
// without that, the objects of older drawings stay proxies.
class VyreRuntimeClass {
public:
    VyreRuntimeClass(const char16_t* name, const char16_t* parentName, std::type_index type, std::type_index parent,
                     OxRxClass* (*rxInit)(), OxRxClass* (*desc)(), const VyreClassTraits& traits,
                     void* const* moduleHandle);
    ~VyreRuntimeClass();

    // The creation function. A class that is there already comes back; the host is stopped with "Class mismatch" when
    // another one has taken the name. The host keeps the function with the class.
    OxRxClass* make(OxRxNameChange nameChange = nullptr);
    // The type test: found by name until it exists, then kept.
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

// The handle of the library that a class's code lies in: each module defines its own.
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
