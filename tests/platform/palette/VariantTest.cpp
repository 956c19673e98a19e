/*
 * Checks the conversion, copying and clearing of variants and the comparison of decimals. Value
 * and Counted are helpers that make ownership visible: Value clears itself and reports failure,
 * Counted exposes its reference count. Conversions run through a table whose results are converted
 * once more to text, so that one column can describe values of every type. The ownership test
 * compares the numbers of living strings and arrays before and after a block, so everything it
 * creates must be destroyed within that block.
 */
#include "palette/Variant.h"

#include <gtest/gtest.h>

#include "machine/TestMachine.h"
#include "palette/Decimal.h"
#include "palette/OwnedVariant.h"
#include "text/CString.h"
#include "text/Encodings.h"

namespace {

// A variant that clears itself.
struct Value : VARIANT {
    Value() : VARIANT{} {}
    Value(VARTYPE type, int bits) : VARIANT{} {
        // The number fills all 64 bits of the value, extended with its sign, and smaller types
        // read their low bytes from it on a little-endian machine. So -1 gives a VT_BOOL with all
        // bits set, which is its value for true.
        vt = type;
        llVal = bits;
    }
    Value(VARTYPE type, double value) : VARIANT{} {
        // A date is stored as a double too, so only VT_R4 needs a different member.
        vt = type;
        if (type == VT_R4)
            fltVal = static_cast<float>(value);
        else
            dblVal = value;
    }
    Value(const char16_t* text) : VARIANT{} {
        vt = VT_BSTR;
        bstrVal = SysAllocString(text);
    }
    // A copy would share the string pointer, and both destructors would free it.
    Value(const Value&) = delete;
    ~Value() { EXPECT_EQ(VariantClear(this), S_OK); }
};

// The count starts at 0 and Release never deletes, so the object can live on the stack and its
// count can still be read after the last reference is gone.
struct Counted : IUnknown {
    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    std::uint32_t AddRef() override { return ++references; }
    std::uint32_t Release() override { return --references; }
    std::uint32_t references = 0;
};

}  // namespace

TEST(Variant, ConvertsBetweenTypes) {
    const TestMachine machine;
    // Halves are rounded to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. Text must be a
    // number as a whole, apart from spaces around it: "12 m" is a type mismatch, while "70000" is
    // a number but too large for VT_I2. An empty variant converts to "" or 0, but VT_NULL is
    // refused. Numbers as text switch to exponents at 1e15.
    const struct {
        Value from;
        VARTYPE type;
        HRESULT result;
        const char* text;  // the converted value as text
    } cases[] = {
        {{u" 12 "}, VT_I4, S_OK, "12"},
        {{u"1e3"}, VT_I2, S_OK, "1000"},
        {{u""}, VT_I4, DISP_E_TYPEMISMATCH, ""},
        {{u"12 m"}, VT_R8, DISP_E_TYPEMISMATCH, ""},
        {{u"70000"}, VT_I2, DISP_E_OVERFLOW, ""},
        {{u"18446744073709551615"}, VT_UI8, S_OK, "18446744073709551615"},
        {{u"1e19"}, VT_UI8, S_OK, "10000000000000000000"},
        {{u"1e400"}, VT_R8, DISP_E_OVERFLOW, ""},
        {{VT_DATE, 1e8}, VT_BSTR, DISP_E_OVERFLOW, ""},
        {{VT_DATE, std::numeric_limits<double>::quiet_NaN()}, VT_BSTR, DISP_E_OVERFLOW, ""},
        {{u"True"}, VT_BOOL, S_OK, "-1"},
        {{u"0"}, VT_BOOL, S_OK, "0"},
        {{u"yes"}, VT_BOOL, DISP_E_TYPEMISMATCH, ""},
        {{VT_R8, 2.5}, VT_I4, S_OK, "2"},
        {{VT_R8, 3.5}, VT_I4, S_OK, "4"},
        {{VT_R8, 1e30}, VT_I8, DISP_E_OVERFLOW, ""},
        {{VT_R8, 0.1}, VT_BSTR, S_OK, "0.1"},
        {{VT_R4, 0.1}, VT_BSTR, S_OK, "0.1"},
        {{VT_R8, 1e14}, VT_BSTR, S_OK, "100000000000000"},
        {{VT_R8, 1e15}, VT_BSTR, S_OK, "1e+15"},
        {{VT_R8, 1.5}, VT_CY, S_OK, "1.5"},
        {{VT_BOOL, -1}, VT_I4, S_OK, "-1"},
        {{VT_UI1, 255}, VT_I1, DISP_E_OVERFLOW, ""},
        {{VT_DATE, 44957.25}, VT_R8, S_OK, "44957.25"},
        {{u"2023-01-31"}, VT_DATE, S_OK, "1/31/2023"},
        {{}, VT_BSTR, S_OK, ""},
        {{}, VT_I4, S_OK, "0"},
        {{VT_NULL, 0}, VT_BSTR, DISP_E_TYPEMISMATCH, ""},
    };
    for (const auto& [from, type, result, text] : cases) {
        // The target starts with a string, so that a failure can be seen to leave its type alone
        // and a success has to release the old string.
        Value converted(u"as before"), read;
        EXPECT_EQ(VariantChangeType(&converted, &from, 0, type), result) << text;
        if (result) {
            EXPECT_EQ(converted.vt, VT_BSTR);
            continue;
        }
        EXPECT_EQ(converted.vt, type);
        ASSERT_EQ(VariantChangeType(&read, &converted, 0, VT_BSTR), S_OK);
        EXPECT_EQ(utf8Of(viewOfBstr(read.bstrVal)), text);
    }
    Value date(VT_DATE, 44957.25), again;
    // Source and target are the same variant, so the old value must not be overwritten before it
    // has been read. The way back shows that the text keeps the time: the .25 is 6:00 on the day
    // 44957.
    ASSERT_EQ(VariantChangeType(&date, &date, 0, VT_BSTR), S_OK);
    ASSERT_EQ(VariantChangeType(&again, &date, 0, VT_DATE), S_OK);
    EXPECT_EQ(again.dblVal, 44957.25);
}

TEST(Variant, OwnsStringsObjectsAndArrays) {
    const int texts = livingBstrs(), arrays = SafeArray::living();
    Counted object;
    {
        Value text, copy;
        text.vt = VT_BSTR;
        // Three bytes with a null character inside are neither whole UTF-16 units nor a text that
        // ends at the null, so the copy is correct only if it goes by the stored byte length.
        text.bstrVal = SysAllocStringByteLen("a\0b", 3);
        EXPECT_EQ(VariantCopy(&copy, &text), S_OK);
        EXPECT_EQ(SysStringByteLen(copy.bstrVal), 3u);
        // Makes the next string allocation fail. The target must still be a string afterwards.
        failBstrAt(1);
        EXPECT_EQ(VariantCopy(&copy, &text), E_OUTOFMEMORY);
        EXPECT_EQ(copy.vt, VT_BSTR);

        Value array;
        array.vt = VT_ARRAY | VT_UNKNOWN;
        array.parray = SafeArray::create(VT_UNKNOWN, 2);
        IUnknown* const element = &object;
        EXPECT_EQ(array.parray->put(1, &element), S_OK);
        // The array has two elements with the indexes 0 and 1, so 2 is just outside.
        EXPECT_EQ(array.parray->put(2, &element), E_INVALIDARG);
        EXPECT_EQ(VariantCopy(&copy, &array), S_OK);
        // One reference belongs to the array and one to its copy; the local pointer doesn't hold
        // any.
        EXPECT_EQ(object.references, 2u);
        copy.parray->access();
        // An array can't be destroyed while it is being accessed. Access has to end before the
        // block does, because the destructor of the variant expects clearing to succeed.
        EXPECT_EQ(VariantClear(&copy), E_FAIL);
        EXPECT_EQ(copy.parray->unaccess(), S_OK);

        // A plain VARIANT, since Value would call VariantClear for this type in its destructor.
        VARIANT unknown{};
        unknown.vt = VT_DECIMAL;
        EXPECT_EQ(VariantCopy(&copy, &unknown), DISP_E_BADVARTYPE);

        // If the value can't be copied completely, the constructor throws.
        failBstrAt(1);
        // The exception depends on the cause: std::bad_alloc for lack of memory, COleException for
        // a type that can't be copied.
        EXPECT_THROW(OwnedVariant{text}, std::bad_alloc);
        EXPECT_THROW(OwnedVariant{unknown}, COleException);
    }
    EXPECT_EQ(object.references, 0u);
    EXPECT_EQ(livingBstrs(), texts);
    EXPECT_EQ(SafeArray::living(), arrays);
}

TEST(Decimal, ComparesByValue) {
    // The fields are reserved, scale, sign, high 32 bits and low 64 bits. The value is the 96-bit
    // integer divided by 10 to the power of the scale, so 5 with scale 1 and 500 with scale 3 are
    // both 0.5. The sign 0x80 means negative.
    const DECIMAL half{0, 1, 0, 0, 5}, halfToo{0, 3, 0, 0, 500}, minusHalf{0, 1, 0x80, 0, 5},
        minusZero{0, 0, 0x80, 0, 0};
    const DECIMAL most{0, 0, 0, 0xFFFFFFFF, ~0ull}, least{0, 28, 0, 0, 1}, damaged{0, 255, 0, 0, 1};
    EXPECT_EQ(VarDecCmp(half, halfToo), VARCMP_EQ);
    EXPECT_EQ(VarDecCmp(minusHalf, half), VARCMP_LT);
    EXPECT_EQ(VarDecCmp(minusHalf, minusZero), VARCMP_LT);
    EXPECT_EQ(VarDecCmp(minusZero, DECIMAL()), VARCMP_EQ);
    // Bringing both numbers to scale 28 would multiply the largest 96-bit integer by 10^28, so the
    // comparison can't be done in 96 bits.
    EXPECT_EQ(VarDecCmp(most, least), VARCMP_GT);
    // A scale of 255 is beyond the largest valid one, 28, and compares here like 28.
    EXPECT_EQ(VarDecCmp(least, damaged), VARCMP_EQ);
}
