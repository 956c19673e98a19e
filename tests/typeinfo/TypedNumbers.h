#pragma once

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoTest.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Text that a user types, the number that is stored, and the text that is then shown.
struct TypedNumber {
    CString typed;
    double kept;
    CString shown;
};

// Tests type infos for numbers by tables of examples.
class TypedNumbersTest : public TypeInfoTest {
protected:
    // Sets the unit and the number of decimals in the type info's own settings.
    void useFormatOf(const VyreAttributeTypeInfo& info, std::uint32_t unit, int decimals) {
        useFormat(info.getSettingsGroupId(), unit, decimals);
    }

    void expectTyped(const VyreAttributeTypeInfo& info, std::initializer_list<TypedNumber> rows) {
        for (const auto& [typed, kept, shown] : rows) {
            VyreAttribute value = number(77);
            CString message;
            EXPECT_TRUE(info.parseValue(typed, value, object, &message)) << utf8Of(typed) << ": " << utf8Of(message);
            EXPECT_NEAR(value.getNumber(), kept, 1e-12 * std::max(1.0, std::abs(kept))) << utf8Of(typed);
            EXPECT_EQ(info.formatValueForObject(value, object), shown) << utf8Of(typed);
        }
    }

    void expectRefused(const VyreAttributeTypeInfo& info, const CString& typed, const CString& reason) {
        VyreAttribute value = number(77);
        CString message;
        EXPECT_FALSE(info.parseValue(typed, value, object, &message)) << utf8Of(typed);
        EXPECT_EQ(message, reason) << utf8Of(typed);
        EXPECT_EQ(value.getNumber(), 77);
    }

    // Returns the message for a value, which is empty if the value is valid and there is no warning.
    CString reasonAgainst(const VyreAttributeTypeInfo& info, const VyreAttribute& value, bool passes = false) {
        CString message;
        EXPECT_EQ(info.validateValue(value, object, &message, info.noTyping), passes) << value.getNumber();
        return message;
    }
    void expectValid(const VyreAttributeTypeInfo& info, std::initializer_list<double> numbers) {
        for (const double one : numbers) EXPECT_EQ(reasonAgainst(info, number(one), true), u"");
    }

    // Formats a string of the module. In messages, the name of the test's values is `name`.
    template <class... T>
    static CString text(std::uint32_t id, const T&... arguments) {
        return vyreFormattedText(id, arguments...);
    }
    const CString name = number(0).getAttrNameText(true);
};
