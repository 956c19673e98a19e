#pragma once

#include "atoms/VyreAtom.h"
#include "support/PrintText.h"
#include "support/SettingsTest.h"
#include "text/Words.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Provides a drawing in millimetres. The tests change its format settings through `settings`. `object` has the same
// settings, and is passed to the functions that need an object.
//
//     useFormat(kDistanceSettings, kMetre, 2);
//     EXPECT_EQ(info.formatValueForObject(number(1500), object), u"1.50m");
class TypeInfoTest : public SettingsTest {
protected:
    TypeInfoTest() {
        useDrawingUnit(kMillimetre);
        settings.setInt(kSettingsFootToMeterConversion, kStandardUnits);
    }

    void useDrawingUnit(std::uint32_t unit) { settings.setInt(kSettingsDrawingUnit, static_cast<int>(unit)); }
    // Sets the unit and the number of decimals in a group of format settings, such as kDistanceSettings. For other
    // settings, call `settings.setInt`, for example `settings.setInt(group | VyreFormatPart::Sign, kNoSign)`.
    void useFormat(std::uint32_t group, std::uint32_t unit, int decimals) {
        settings.setInt(group | VyreAttribute::kENUM, static_cast<int>(unit));
        settings.setInt(group | VyreAttribute::kINT | 1, decimals);
    }

    const OxDbObjectId object = drawing.layerZero();
};

template <class T>
VyreAttribute valueOf(std::uint32_t id, const std::type_identity_t<T>& value) {
    VyreAttribute attribute(id);
    attribute.setValue<T>(value);
    return attribute;
}
inline VyreAttribute number(double value) {
    return valueOf<double>(VyreAttribute::kDOUBLE | 7, value);
}
inline VyreAttribute text(const CString& value) {
    VyreAttribute attribute(VyreAttribute::kSTRING | 7);
    attribute.setString(value);
    return attribute;
}
// Returns the id of an attribute of this kind. In error messages, the attribute is called "Value".
inline std::uint32_t named(std::uint32_t kind) {
    const std::uint32_t id = kind | 0xFF01;
    VyreAtom(id).registerName(u"Value", u"Value", false);
    return id;
}
