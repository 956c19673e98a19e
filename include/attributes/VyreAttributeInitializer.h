#pragma once

#include <string>

// Registers the attributes of a class: their names and type infos.
//
// A class with attributes defines one static object of this type, which registers itself while the module is loaded.
// When the module starts, and atoms and strings are available, it runs all its initializers in the order of their
// registration:
//
//     template <>
//     void VyreAttributeInitializerT<VyreDbRoadSign>::initialize() {
//         // The last number in each row is the id of the localized name in RoadSigns130.strings. `kSigns` is the
//         // category of the attributes in the property palette. Its id is a number without a kind of value.
//         constexpr VyreAtomDefinition names[] = {{kSigns, u"RoadSign", 1}, {kHeight, u"RoadSignHeight", 2}};
//         VyreAtom::registerAtomDefinitions(u"RoadSigns130", names, std::size(names));
//         auto height = std::make_unique<VyreAttributeTypeInfoDistance>(kPositive);  // typeinfo/DistanceTypeInfos.h
//         height->setCategory(kSigns);
//         registerAttributeTypeInfo(kHeight, std::move(height));  // typeinfo/TypeInfoRegistry.h
//     }
//     static VyreAttributeInitializerT<VyreDbRoadSign> initializer(u"RoadSigns130");
//
// The folder typeinfo/ contains type infos for all kinds of values, such as `VyreAttributeTypeInfoBoolNoYes` in
// BoolTypeInfos.h.
class VyreAttributeInitializer {
public:
    // `module` is the name of the resource module that runs the initializer when it starts.
    explicit VyreAttributeInitializer(const char16_t* module);
    virtual ~VyreAttributeInitializer();
    virtual void initialize() = 0;
    VyreAttributeInitializer(const VyreAttributeInitializer&) = delete;
    VyreAttributeInitializer& operator=(const VyreAttributeInitializer&) = delete;

    // Runs the initializers of a module that haven't run yet.
    static void runAll(const char16_t* module);

private:
    const std::u16string module_;
};

// The initializer of the class `Owner`, whose source file defines `initialize` as shown above.
template <class Owner>
class VyreAttributeInitializerT : public VyreAttributeInitializer {
public:
    using VyreAttributeInitializer::VyreAttributeInitializer;
    void initialize() override;
};
