#pragma once

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoTest.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Text that a user types, the number that is stored, and the text that is shown for this number.
struct TypedNumber {
    CString typed;
    double kept;
    CString shown;
};

// Functions that test a type info for numbers by examples of typed text and values.
class TypedNumbersTest : public TypeInfoTest {
protected:
    // Sets the unit and the number of decimals in the format settings that the type info uses.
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

    // Returns the message that `validateValue` sets for a value, or an empty string if there is none. `passes` says
    // whether the value must be accepted.
    CString reasonAgainst(const VyreAttributeTypeInfo& info, const VyreAttribute& value, bool passes = false) {
        CString message;
        EXPECT_EQ(info.validateValue(value, object, &message, info.noTyping), passes) << value.getNumber();
        return message;
    }
    void expectValid(const VyreAttributeTypeInfo& info, std::initializer_list<double> numbers) {
        for (const double one : numbers) EXPECT_EQ(reasonAgainst(info, number(one), true), u"");
    }

    // Returns a string of the resource module with its placeholders filled in. To name the tested attribute in the
    // string, pass `name`.
    template <class... T>
    static CString text(std::uint32_t id, const T&... arguments) {
        return vyreFormattedText(id, arguments...);
    }
    const CString name = number(0).getAttrNameText(true);
};
