#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

class DataKindTypeInfosTest : public TypeInfoTest {};

TEST_F(DataKindTypeInfosTest, AcceptValuesOfTheirKind) {
    // The type infos of these kinds refuse the values in this test. An expression is only valid if it has a formula.
    // Values of the other kinds can't be edited by users.
    const std::set<std::uint32_t> closed = {A::kENUM,        A::kDECIMAL,     A::kGUID,
                                            A::kCURRENCY,    A::kPOINT3DLIST, A::kATTRIBUTEVECTOR,
                                            A::kVOIDPOINTER, A::kEXPRESSION,  A::kEXPRESSIONDEF};
    for (std::uint32_t kind = A::kINT; kind <= A::kEXPRESSIONDEF; kind += A::kINT) {
        if (kind > A::kHARDOWNERXREF && kind < A::kEXPRESSION) continue;  // there are no kinds with these numbers
        const VyreAttributeTypeInfo* const info = A::getTypeInfo(kind | 0xFFFF, nullptr);
        ASSERT_TRUE(info) << std::hex << kind;
        EXPECT_TRUE(info->isHidden() && info->isReadOnly(kind, object)) << std::hex << kind;
        EXPECT_EQ(info->validateValue(A(kind), object, nullptr, info->noTyping), !closed.contains(kind))
            << std::hex << kind;
    }
}
