#pragma once

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoTest.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// What a user types, what is kept of it, and what is shown then.
struct TypedNumber {
    CString typed;
    double kept;
    CString shown;
};

// Tables of examples for the families of numbers.
class TypedNumbersTest : public TypeInfoTest {
protected:
    // The unit and the decimals of the type info's own settings.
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

    // Empty when the value passes without a warning.
    CString reasonAgainst(const VyreAttributeTypeInfo& info, const VyreAttribute& value, bool passes = false) {
        CString message;
        EXPECT_EQ(info.validateValue(value, object, &message, info.noTyping), passes) << value.getNumber();
        return message;
    }
    void expectValid(const VyreAttributeTypeInfo& info, std::initializer_list<double> numbers) {
        for (const double one : numbers) EXPECT_EQ(reasonAgainst(info, number(one), true), u"");
    }

    // With the name that the test's values have.
    template <class... T>
    static CString text(std::uint32_t id, const T&... arguments) {
        return vyreFormattedText(id, arguments...);
    }
    const CString name = number(0).getAttrNameText(true);
};
