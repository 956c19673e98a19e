#pragma once

#include <string>

// Registers the attributes of a class: their atoms and type infos.
//
// A class that has attributes defines one static object of this kind. It files itself while the module is loaded, and
// the module's start runs all of them, in the order of filing, once atoms and texts are there:
//
//     template <>
//     void VyreAttributeInitializerT<VyreDbRoadSign>::initialize() {
//         // The numbers are those of the names' texts in RoadSigns130.strings.
//         constexpr VyreAtomDefinition names[] = {{kSigns, u"RoadSign", 1}, {kHeight, u"RoadSignHeight", 2}};
//         VyreAtom::registerAtomDefinitions(u"RoadSigns130", names, std::size(names));
//         auto height = std::make_unique<VyreAttributeTypeInfoDistance>(kPositive);  // typeinfo/DistanceTypeInfos.h
//         height->setCategory(kSigns);
//         registerAttributeTypeInfo(kHeight, std::move(height));  // typeinfo/TypeInfoRegistry.h
//     }
//     static VyreAttributeInitializerT<VyreDbRoadSign> initializer(u"RoadSigns130");
class VyreAttributeInitializer {
public:
    // `module`: the resource module whose start it belongs to.
    explicit VyreAttributeInitializer(const char16_t* module);
    virtual ~VyreAttributeInitializer();
    virtual void initialize() = 0;
    VyreAttributeInitializer(const VyreAttributeInitializer&) = delete;
    VyreAttributeInitializer& operator=(const VyreAttributeInitializer&) = delete;

    // Each initializer runs once; one that is filed later waits for the next call.
    static void runAll(const char16_t* module);

private:
    const std::u16string module_;
};

// The initializer of a class, which defines `initialize`.
template <class Owner>
class VyreAttributeInitializerT : public VyreAttributeInitializer {
public:
    using VyreAttributeInitializer::VyreAttributeInitializer;
    void initialize() override;
};
