/*
 * Checks how attribute values of the sampled kinds are stored, copied, compared, filed and read
 * back. The table of samples drives the first test: an entry gives a value, a second value to
 * compare it with, the text that filing must produce and how far the kind supports all this. The
 * later tests cover what the table doesn't show: ties in the order, ownership of nested content,
 * typed access, names that begin with a GUID, and conversion from VARIANT.
 */
#include "attributes/VyreAttribute.h"

#include "Utils/KivULongList.h"
#include "attributes/Samples.h"
#include "graphics/OxCmColor.h"
#include "machine/Times.h"
#include "palette/Decimal.h"
#include "palette/Variant.h"

using A = VyreAttribute;
using Attributes = std::vector<VyreAttribute>;
using Points = std::vector<OxGePoint3d>;

namespace {

OxCmColor color(std::uint16_t index) {
    OxCmColor result;
    result.setColorIndex(index);
    return result;
}
VyreAttribute doubles(std::initializer_list<double> values) {
    OxArray<double> array;
    for (const double value : values) array.append(value);
    VyreAttribute attribute(A::kDOUBLEARRAY);
    attribute.setDoubleArray(array);
    return attribute;
}

// Full samples equal their copies, sort below the second value and survive filing. For Backwards
// the second value sorts first: the bool sample must differ from a fresh one, so it is 1, which
// leaves 0 as the other. Unfiled kinds write their id alone, so reading gives a fresh value.
// Incomparable ones don't even equal their own copy, and neither of the two values is less.
enum Behaviour { Full, Backwards, Unfiled, Incomparable };
struct Sample {
    VyreAttribute value, larger;
    const char* filed;  // after the id
    Behaviour behaviour = Full;
};
template <class T>
Sample sample(std::uint32_t kind, T value, T larger, const char* filed, Behaviour behaviour = Full) {
    // Types that can be copied as bytes go through plain, the others through owning. OxCmColor is
    // excluded by name, so it takes owning whatever its traits are.
    if constexpr (std::is_trivially_copyable_v<T> && !std::is_same_v<T, OxCmColor>)
        return {plain<T>(kind, value), plain<T>(kind, larger), filed, behaviour};
    else
        return {owning<T>(kind, value), owning<T>(kind, larger), filed, behaviour};
}

// These constants must stay above the table: objects of one file are initialised in the order of
// their definitions, and the table copies these.
const OxDbObjectId seven(7), eight(8);
const KivCrossReference toSeven(seven), toEight(eight);

// Numbers are filed with the lowest byte first: 258 is 0x102 and gives 02 01, the currency 15000
// is 0x3A98 and gives 98 3A. The text Ab takes 6 bytes, two for each character and two for the
// final zero. Lists of numbers file their count first, and the shorter list sorts lower, so {9}
// comes before {1, 2}. In a vector of attributes the first element decides before the count, so
// {4, a} comes before {5}. Geometric vectors sort by length first, so (1, 2) comes before (0, 3).
const Sample samples[] = {
    sample<int>(A::kINT, -7, 3, "Int32 -7\n"),
    sample<double>(A::kDOUBLE, 0.1, 0.1000001, "Double 0.1\n"),
    sample<int>(A::kBOOL, 1, 0, "UInt8 1\n", Backwards),
    {text(A::kSTRING, u"Road"), text(A::kSTRING, u"Way"), "Text \"Road\"\n"},
    sample<OxDbObjectId>(A::kTRANSIENTID, seven, eight, "", Unfiled),
    sample<OxGePoint2d>(A::k2DPOINT, {1, 2}, {2, 3}, "Point2d 1 2\n"),
    sample<OxGeVector2d>(A::k2DVECTOR, {1, 2}, {0, 3}, "Vector2d 1 2\n"),
    sample<OxGePoint3d>(A::k3DPOINT, {1, 2, 3}, {2, 3, 4}, "Point3d 1 2 3\n"),
    sample<OxGeVector3d>(A::k3DVECTOR, {1, 2, 3}, {0, 0, 9}, "Vector3d 1 2 3\n"),
    sample<VyreAtom>(A::kATOM, 31, 38, "UInt32 31\n"),
    sample<KivULongList>(A::kULONGLIST, listOf<KivULongList>({9}), listOf<KivULongList>({1, 2}),
                         "UInt32 1\nUInt32 9\n"),
    {doubles({2.5}), doubles({1, 2}), "UInt32 1\nDouble 2.5\n"},
    sample<int>(A::kENUM, 2, 30, "Int32 2\n"),
    sample<OxCmColor>(A::kCOLOR, color(1), color(7), "UInt32 3271557121\n"),
    sample<OxDbSoftPointerId>(A::kSOFTPOINTER, seven, eight, "SoftPointerId 7\n"),
    sample<OxDbHardPointerId>(A::kHARDPOINTER, seven, eight, "HardPointerId 7\n"),
    sample<OxDbSoftOwnershipId>(A::kSOFTOWNER, seven, eight, "SoftOwnershipId 7\n"),
    sample<OxDbHardOwnershipId>(A::kHARDOWNER, seven, eight, "HardOwnershipId 7\n"),
    sample<std::int64_t>(A::kINT64, 258, 1LL << 40, "Bytes 02 01 00 00 00 00 00 00\n"),
    sample<DECIMAL>(A::kDECIMAL, {0, 1, 0, 0, 5}, {0, 2, 0, 0, 100},
                    "Bytes 00 00 01 00 00 00 00 00 05 00 00 00 00 00 00 00\n"),
    sample<GUID>(A::kGUID, {1, 2, 3, {4}}, {1, 2, 3, {5}}, "Bytes 01 00 00 00 02 00 03 00 04 00 00 00 00 00 00 00\n"),
    // The later time has the smaller lower half, so comparing only this half would fail.
    sample<FILETIME>(A::kFILETIME, {9, 1}, {0, 2}, "Bytes 09 00 00 00 01 00 00 00\n"),
    sample<CY>(A::kCURRENCY, {15000}, {20000}, "Bytes 98 3A 00 00 00 00 00 00\n"),
    {text(A::kMTEXTWITHPROPERTIES, u"Ab"), text(A::kMTEXTWITHPROPERTIES, u"B"), "UInt32 6\nBytes 41 00 62 00 00 00\n"},
    sample<Attributes>(A::kATTRIBUTEVECTOR, {plain<int>(A::kINT, 4), text(A::kSTRING, u"a")}, {plain<int>(A::kINT, 5)},
                       "UInt32 2\nUInt32 16777216\nInt32 4\nUInt32 67108864\nText \"a\"\n"),
    sample<KivCrossReference>(A::kSOFTPOINTERXREF, toSeven, toEight, "SoftPointerId 7\nUInt64 0\nUInt64 0\n"),
    sample<KivCrossReference>(A::kHARDPOINTERXREF, toSeven, toEight, "HardPointerId 7\nUInt64 0\nUInt64 0\n"),
    sample<KivCrossReference>(A::kSOFTOWNERXREF, toSeven, toEight, "SoftOwnershipId 7\nUInt64 0\nUInt64 0\n"),
    sample<KivCrossReference>(A::kHARDOWNERXREF, toSeven, toEight, "HardOwnershipId 7\nUInt64 0\nUInt64 0\n"),
    {expression(A::kEXPRESSION, 2.5), expression(A::kEXPRESSION, 3), "Text \"FixedExpression\"\nDouble 2.5\n",
     Incomparable},
    sample<KivULongPtrList>(A::kULONGPTRLIST, listOf<KivULongPtrList>({9}), listOf<KivULongPtrList>({1, 2}), "",
                            Unfiled),
    sample<void*>(A::kVOIDPOINTER, reinterpret_cast<void*>(16), reinterpret_cast<void*>(17), "", Unfiled),
    sample<Points>(A::kPOINT3DLIST, {{1, 0, 0}}, {{1, 0, 0}, {0, 0, 0}},
                   "UInt32 1\nBytes 00 00 00 00 00 00 F0 3F 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00\n"),
    {expression(A::kEXPRESSIONDEF, 2.5), expression(A::kEXPRESSIONDEF, 3), "Text \"FixedExpression\"\nDouble 2.5\n",
     Incomparable},
};

}  // namespace

TEST(VyreAttribute, StoresCopiesComparesAndFilesEveryKind) {
    EXPECT_EQ(std::size(samples), 34u);
    for (const auto& [value, larger, fields, behaviour] : samples) {
        // The kind is in the top byte of the id, so an int, 16777216, is traced as 1.
        SCOPED_TRACE(value.kind() >> 24);
        const bool comparable = behaviour != Incomparable;
        const VyreAttribute fresh(value.id()), copy(value);
        EXPECT_EQ(fresh == A(value.id()), comparable);
        EXPECT_EQ(copy == value, comparable);
        EXPECT_FALSE(value == fresh || value == larger);
        EXPECT_EQ(value < larger, comparable && behaviour != Backwards);
        EXPECT_EQ(larger < value, behaviour == Backwards);
        EXPECT_FALSE(value < copy);
        EXPECT_EQ(value.checksum(), copy.checksum());

        const std::string lines = "UInt32 " + std::to_string(value.id()) + "\n" + fields;
        EXPECT_EQ(filed(value, 1214), lines);
        const VyreAttribute again = attributeOf(lines, 1214);
        // Comparing the filed text also covers the kinds that operator== can't compare, for which
        // the next line can only expect false.
        EXPECT_EQ(filed(again, 1214), lines);
        EXPECT_EQ(again == (behaviour == Unfiled ? fresh : value), comparable);

        // The target already holds a text of its own, so the assignment has to give up old content
        // before it keeps the new one.
        VyreAttribute other = text(A::kSTRING, u"held before");
        other = value;
        EXPECT_EQ(filed(other, 1214), lines);
        other.changeAttrIdTo(A::kSTRING);
        EXPECT_TRUE(other == A(A::kSTRING));
    }
}

// Apart from the bools, each pair ties in what is compared first or has a later coordinate that
// points the other way. (0, 1) and (1, 0) have the same length, so x decides; {1, 2} and {1, 3}
// have the same count, so the last number decides.
TEST(VyreAttribute, OrdersAllDifferentValues) {
    for (const auto& [less, more] : std::initializer_list<std::pair<A, A>>{
             {plain<OxGePoint2d>(A::k2DPOINT, {1, 9}), plain<OxGePoint2d>(A::k2DPOINT, {2, 0})},
             {plain<OxGePoint3d>(A::k3DPOINT, {1, 5, 0}), plain<OxGePoint3d>(A::k3DPOINT, {1, 5, 3})},
             {plain<OxGeVector2d>(A::k2DVECTOR, {0, 1}), plain<OxGeVector2d>(A::k2DVECTOR, {1, 0})},
             {plain<OxGeVector3d>(A::k3DVECTOR, {0, 0, 1}), plain<OxGeVector3d>(A::k3DVECTOR, {0, 1, 0})},
             {plain<int>(A::kBOOL, 0), plain<int>(A::kBOOL, 1)},
             {doubles({1, 2}), doubles({1, 3})},
             {owning<KivULongList>(A::kULONGLIST, listOf<KivULongList>({1, 2})),
              owning<KivULongList>(A::kULONGLIST, listOf<KivULongList>({1, 3}))},
             {owning<OxCmColor>(A::kCOLOR, OxCmColor(OxCmEntityColor(1, 2, 3))),
              owning<OxCmColor>(A::kCOLOR, OxCmColor(OxCmEntityColor(1, 2, 4)))}}) {
        SCOPED_TRACE(less.kind() >> 24);
        EXPECT_TRUE(less < more);
        EXPECT_FALSE(more < less);
    }
}

TEST(VyreAttribute, OwnsItsContent) {
    // The samples above hold expressions for the whole run, so the test compares with the count at
    // its start and not with zero.
    const int before = FixedExpression::alive;
    {
        const Attributes inner{text(A::kSTRING, u"a"), expression(A::kEXPRESSION, 1)};
        const VyreAttribute vector = owning<Attributes>(A::kATTRIBUTEVECTOR, inner);
        VyreAttribute copy = vector;
        copy.value<Attributes*>()->front().setString(u"b");
        EXPECT_TRUE(vector.value<Attributes*>()->front() == inner[0]);
        // Three expressions were added: one in inner, one in the content of vector and one in that
        // of copy.
        EXPECT_EQ(FixedExpression::alive, before + 3);
        // The element has to be copied before the old vector is freed, or the source would be gone
        // while it is read.
        copy = copy.value<Attributes*>()->front();  // the new value is a part of the old one
        EXPECT_TRUE(copy == text(A::kSTRING, u"b"));
    }
    EXPECT_EQ(FixedExpression::alive, before);
}

// Nonzero bools are equal, so 5 equals -1. Doubles need the same value: the next double after 1 is
// about 2.2e-16 away, so 1 + 1e-15 differs. Points accept a difference of 1e-12. A default
// attribute doesn't even equal another one, and the same number under two kinds isn't equal.
TEST(VyreAttribute, ComparesDoublesExactlyAndPointsWithATolerance) {
    EXPECT_TRUE(plain<int>(A::kBOOL, 5) == plain<int>(A::kBOOL, -1));
    EXPECT_FALSE(plain<double>(A::kDOUBLE, 1) == plain<double>(A::kDOUBLE, 1 + 1e-15));
    EXPECT_TRUE(plain<OxGePoint3d>(A::k3DPOINT, {1, 2, 3}) == plain<OxGePoint3d>(A::k3DPOINT, {1, 2, 3 + 1e-12}));
    EXPECT_FALSE(A() == A());
    EXPECT_FALSE(plain<int>(A::kINT, 1) == plain<int>(A::kENUM, 1));
}

TEST(VyreAttribute, ProvidesTypedAccessToItsValue) {
    CString read = u"unchanged";
    VyreAtom atom;
    VyreAttribute road = plain<VyreAtom>(A::kATOM, VyreAtom::findOrCreate(u"Main road", 0));
    EXPECT_EQ(road.getString(read), Quarn::eOk);
    EXPECT_EQ(read, u"Main road");
    EXPECT_EQ(road.getAtom(atom), Quarn::eOk);
    EXPECT_EQ(atom, road.value<VyreAtom>());
    // A setter for the wrong kind gives eInvalidArgument, while reading text from an int gives
    // eNotApplicable.
    EXPECT_EQ(road.setString(u"x"), Quarn::eInvalidArgument);
    EXPECT_EQ(A(A::kINT).getString(read), Quarn::eNotApplicable);
    EXPECT_EQ(A(A::k3DVECTOR).setPoint3d({}), Quarn::eInvalidArgument);

    EXPECT_EQ(*plain<double>(A::kDOUBLE, 2.5).getDouble(), 2.5);
    EXPECT_EQ(*expression(A::kEXPRESSION, 2.5).getDouble(), 2.5);
    EXPECT_EQ(*expression(A::kEXPRESSION, 2.5, true).getDouble(), -1e20);
    // Even without an expression getDouble returns a pointer that can be dereferenced; it leads to
    // -1e20.
    EXPECT_EQ(*A(A::kEXPRESSION).getDouble(), -1e20);
    // In a vector of attributes, the content is aligned to 4 bytes, not 8.
    Attributes array(3, plain<double>(A::kDOUBLE, 0.1));
    // The pointer leads to the stored number itself, so this changes the element. Doubling is
    // exact in binary, so the result can be compared without a tolerance.
    for (VyreAttribute& each : array) *each.getDouble() *= 2;
    EXPECT_EQ(array[1].value<double>(), 0.2);
}

TEST(VyreAttribute, HidesTheGuidAtTheStartOfItsName) {
    const GUID guid{0x1234ABCD, 0x12, 0xFFFF, {1, 2, 3, 4, 5, 6, 7, 8}};
    CString digits, name = u"unchanged";
    EXPECT_FALSE(A::guidToString({}, digits));
    ASSERT_TRUE(A::guidToString(guid, digits));
    // The last eight bytes are written as two 32-bit numbers: 1 2 3 4 gives 04030201 and 5 6 7 8
    // gives 08070605. The 16-bit parts are padded to four digits, so the text has 32 digits.
    EXPECT_EQ(digits, u"1234abcd0012ffff0403020108070605");

    const auto idOf = [](const CString& text) { return VyreAtom::findOrCreate(text, A::kINT).id(); };
    const std::uint32_t width = idOf(digits + u"Width"), nameless = idOf(digits);
    GUID read;
    EXPECT_TRUE(A::guidFromName(width, read));
    EXPECT_EQ(read, guid);
    EXPECT_EQ(CString(A::getAttrNameText(width, false)), u"Width");
    EXPECT_FALSE(A::getAttrName(nameless, name, true));
    EXPECT_FALSE(A::guidFromName(nameless, read));
    EXPECT_TRUE(A::getAttrName(width, name, true));
    EXPECT_EQ(name, u"Width");
}

TEST(VyreAttribute, ConvertsValuesOfOtherModules) {
    VyreAttribute attribute;
    VARIANT variant{};
    // Sets the widest member; the narrower members of the union share its low bytes, so 0xFFFE
    // read as VT_I2 is -2.
    const auto taken = [&](VARTYPE type, std::int64_t bits) {
        variant.vt = type;
        variant.llVal = bits;
        EXPECT_TRUE(A::fromVariant(variant, attribute));
        return attribute;
    };
    EXPECT_TRUE(taken(VT_I2, 0xFFFE) == plain<int>(A::kINT, -2));
    EXPECT_TRUE(taken(VT_INT, 70000) == plain<int>(A::kINT, 70000));
    EXPECT_TRUE(taken(VT_I8, 1LL << 40) == plain<std::int64_t>(A::kINT64, 1LL << 40));
    EXPECT_TRUE(taken(VT_R4, std::bit_cast<std::int32_t>(0.5f)) == plain<double>(A::kDOUBLE, 0.5));
    EXPECT_EQ(taken(VT_BOOL, 0xFFFF).value<std::int32_t>(), -1);
    // A date also reports success but leaves the attribute alone, so the id is still that of the
    // bool taken one line above. The order of these lines matters.
    EXPECT_EQ(taken(VT_DATE, 0).id(), A::kBOOL);  // unchanged

    for (const auto& [type, kind] :
         {std::pair{0, A::kINT}, {1, A::kDOUBLE}, {2, A::kSTRING}, {3, A::kBOOL}, {4, A::kINT}}) {
        EXPECT_TRUE(A::fromPropertyDataType(type, attribute));
        EXPECT_TRUE(attribute == A(kind)) << type;
    }
    EXPECT_FALSE(A::fromPropertyDataType(5, attribute));
}
