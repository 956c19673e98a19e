/*
 * Writes attributes as lines of text, reads such lines back, and compares both with the form
 * expected for a version. Most tests go through `filed` and `attributeOf`; those that expect an
 * error use a `Replay` directly, because `attributeOf` demands success. Ids made at run time are
 * matched by the filed name, and the drawing remembers which filed id became which id here. The
 * remaining tests cover conversions of old values and damaged input.
 */
#include "attributes/AttributeFiling.h"

#include "attributes/ObjectByClassName.h"
#include "attributes/Samples.h"
#include "dbobject/base/VyreDbObject.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "support/DrawingTest.h"

using A = VyreAttribute;
using Attributes = std::vector<VyreAttribute>;

namespace {

// Stands before the short name in the names of these atoms. Version 307 files the name with it,
// version 306 without it.
const CString guid = u"00112233445566778899aabbccddeeff";

class AttributeFilingTest : public DrawingTest {
protected:
    static std::uint32_t idOf(const char16_t* name, std::uint32_t kind) {
        return VyreAtom::findOrCreate(guid + name, kind).id();
    }
    // The id comes first in the filed form of an attribute, in all versions tested here.
    static std::string line(std::uint32_t id) { return "UInt32 " + std::to_string(id) + "\n"; }
    // Returns the id that replaced a filed one while reading into this drawing, or 0 if none was
    // recorded.
    std::uint32_t newIdOf(std::uint32_t filed) { return VyreDatabaseDataVyreBase::of(&drawing)->findIdRemap(filed); }
};

// An object that is filed by the name of its class, like an expression, but isn't one.
class Other : public VyreSerializableRxObject {
public:
    OXRX_DECLARE_MEMBERS(Other);
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int&) override {
        std::int32_t value;
        // The number is dropped, but it must be read: `attributeOf` expects that no field remains.
        return filer->readInt32(value);
    }
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int&) const override { return filer->writeInt32(5); }
};
OXRX_DEFINE_MEMBERS(Other)

}  // namespace

TEST_F(AttributeFilingTest, WritesAndReadsTheFormOfEachVersion) {
    const std::uint32_t width = idOf(u"Width", A::kDOUBLE);
    const auto widthOf2 = plain<double>(width, 2);
    const std::string wholeName = "Text \"00112233445566778899aabbccddeeffWidth\"\n";
    // The pairs of versions lie on both sides of a change. Up to 413, text is filed with one byte
    // for each character: "Aé" and the final zero make 3 bytes. From 414 on, a character here
    // takes two bytes, so two characters and the zero make 6. An atom changes from a signed to an
    // unsigned number at 578. An empty expression has an empty class name and no content.
    const struct {
        VyreAttribute value;
        int version;
        std::string fields;
    } cases[] = {
        {text(A::kMTEXTWITHPROPERTIES, u"Aé"), 413, "UInt16 3\nBytes 41 E9 00\n"},
        {text(A::kMTEXTWITHPROPERTIES, u"A\x3A9"), 414, "UInt32 6\nBytes 41 00 A9 03 00 00\n"},
        {plain<VyreAtom>(A::kATOM, 31), 577, "Int32 31\n"},
        {plain<VyreAtom>(A::kATOM, 31), 578, "UInt32 31\n"},
        {expression(A::kEXPRESSION, 2), 469, "Text \"FixedExpression\"\nDouble 2\n"},
        {A(A::kEXPRESSION), 469, "Text \"\"\n"},
        {widthOf2, 242, "Double 2\n"},
        {widthOf2, 307, wholeName + "Double 2\n"},
    };
    for (const auto& [value, version, fields] : cases) {
        EXPECT_EQ(filed(value, version), line(value.id()) + fields) << version;
        // Reads the old form and compares both attributes by what they write for version 1214, so
        // no case needs a comparison of its own.
        EXPECT_EQ(filed(attributeOf(line(value.id()) + fields, version), 1214), filed(value, 1214)) << version;
    }
    EXPECT_EQ(filed(widthOf2, 306), line(width) + "Text \"Width\"\nDouble 2\n");

    KivULongPtrList pointers;
    pointers.add_tail(7);
    pointers.add_tail(8);
    // A pointer or a transient id means something only while the program runs, so these values
    // pass through an undo filer and not a file filer.
    for (const A& each : {plain<void*>(A::kVOIDPOINTER, this), plain<OxDbObjectId>(A::kTRANSIENTID, OxDbObjectId(7)),
                          owning<KivULongPtrList>(A::kULONGPTRLIST, pointers)})
        EXPECT_TRUE(attributeOf(filed(each, 1214, OxDbDwgFiler::kUndoFiler), 1214, OxDbDwgFiler::kUndoFiler) == each);

    const auto vector = owning<Attributes>(A::kATTRIBUTEVECTOR, {A(A::kINT)});
    // The last argument sets the bit 0x00400000 in the id, for the vector and for the element
    // within it. The 1 between them is the number of elements.
    EXPECT_EQ(filedBy([&](OxDbDwgFiler* filer) { return vector.dwgOut(filer, 1214, true); }),
              line(0x19400000) + line(1) + line(0x01400000) + "Int32 0\n");

    // Without an attribute, only the id is written, and the bit 0x40000000 says that no value
    // follows. With the flag, `kINT | 5` becomes 0x41400005. Reading removes both bits again and
    // returns the flag separately.
    const auto flagOnly = [&](OxDbDwgFiler* filer) { return writeAttribute(nullptr, filer, 1214, A::kINT | 5, true); };
    EXPECT_EQ(filedBy(flagOnly), line(0x41400005));
    Replay replay(line(0x41400005));
    std::uint32_t id = 0;
    bool flag = false;
    std::unique_ptr<VyreAttribute> none;
    EXPECT_EQ(readAttribute(&replay.filer, 1214, id, flag, none), Quarn::eOk);
    EXPECT_TRUE(id == (A::kINT | 5) && flag && !none);
}

TEST_F(AttributeFilingTest, IdentifiesRunTimeIdsByName) {
    // `filedId` stands for the id that the same name had in another process. The kind agrees, only
    // the low digits differ.
    const std::uint32_t length = idOf(u"Length", A::kDOUBLE), filedId = A::kUserDefined | A::kDOUBLE | 0x9999;
    const std::string name = "Text \"00112233445566778899aabbccddeeffLength\"\n";
    EXPECT_TRUE(attributeOf(line(filedId) + name + "Double 2\n", 1214) == plain<double>(length, 2));
    EXPECT_EQ(newIdOf(filedId), length);
    // Version 577 files an atom as a signed number without its name. It can be resolved only
    // because reading the attribute above has recorded the new id, so the order of these steps
    // matters.
    const std::string withoutName =
        line(A::kATOM) + "Int32 " + std::to_string(static_cast<std::int32_t>(filedId)) + "\n";
    EXPECT_TRUE(attributeOf(withoutName, 577) == plain<VyreAtom>(A::kATOM, length));
    attributeOf(line(length) + name + "Double 2\n", 1214);
    // An id that is already right isn't recorded.
    EXPECT_EQ(newIdOf(length), 0u);

    // In this process, the name belongs to a number, but in the file it belongs to a string. Both keep their values.
    const std::uint32_t asText = A::kUserDefined | A::kSTRING | 0x9999;
    const VyreAttribute other = attributeOf(line(asText) + name + "Text \"long\"\n", 1214);
    EXPECT_TRUE(other == text(VyreAtom::findOrCreate(VyreAtom(length).name(true), A::kSTRING).id(), u"long"));
}

TEST_F(AttributeFilingTest, ConvertsOldUserDefinedValuesToStrings) {
    const std::uint32_t filedId = A::kUserDefined | A::kDOUBLE | 0x7777;
    // At version 300 the name has no prefix. The number 2.5 becomes the text "2.5" under a new id,
    // which is also recorded for the filed one.
    const std::string old = line(filedId) + "Text \"Width\"\nDouble 2.5\n";
    const VyreAttribute value = attributeOf(old, 300);
    CString shown, name;
    EXPECT_EQ(value.getString(shown), Quarn::eOk);
    EXPECT_EQ(shown, u"2.5");
    EXPECT_TRUE(value.getAttrName(name, true));
    EXPECT_EQ(name, u"Width");
    // This number becomes an empty text, not digits.
    EXPECT_TRUE(attributeOf(line(filedId) + "Text \"Width\"\nDouble -1e20\n", 300) == text(value.id(), u""));
    // All values of the attribute get the same id.
    EXPECT_EQ(attributeOf(old, 300).id(), value.id());
    EXPECT_EQ(newIdOf(filedId), value.id());
}

TEST_F(AttributeFilingTest, ConvertsAnOldNumberToAList) {
    // The upper byte of the id changes from 02 to 0B and the rest stays. The 3.5 is read, so that
    // the next field would be found, but the list starts empty.
    EXPECT_TRUE(attributeOf(line(0x02001081) + "Double 3.5\n", 1214) == A(0x0B001081));
}

TEST_F(AttributeFilingTest, StopsReadingIfAClassIsUnknown) {
    // Must come first, since the reader finds the class by this name. `Other` is read to its end
    // and then dropped, because it isn't an expression; the attribute is left without one.
    newOxRxClass(u"Other", u"VyreSerializableRxObject", 0, oxrxCreate<Other>);
    const std::string start = line(A::kEXPRESSION);
    const VyreAttribute none = attributeOf(start + "Text \"Other\"\nInt32 5\n", 1214);
    EXPECT_EQ(none.value<A::Expr*>(), nullptr);

    // The content has no length of its own, so the reader can't skip an object that it can't
    // create. It has to stop, or it would take the content for the next attribute.
    for (const char* name : {"Missing", "VyreDbObject"}) {
        Replay replay(start + "Text \"" + name + "\"\nInt32 5\n");
        EXPECT_EQ(VyreAttribute().dwgIn(&replay.filer, 1214), Quarn::eMakeMeProxy) << name;
    }
    // Version 469 files a class name here. In version 468, text in this place must be refused.
    Replay old(start + "Text \"a + b\"\n");
    EXPECT_NE(VyreAttribute().dwgIn(&old.filer, 468), Quarn::eOk);
}

TEST_F(AttributeFilingTest, StopsReadingIfACountIsWrongOrVectorsAreTooDeep) {
    // `four` is a count of 4294967295, far more than the fields that follow. A reader that
    // reserved memory for all of them at once would ask for billions of elements.
    const std::string four = line(0xFFFFFFFF), one = line(A::kINT) + "Int32 1\n";
    for (const auto& [lines, whole] : {std::pair{line(A::kATTRIBUTEVECTOR) + four + one + one, 2},
                                       {line(A::kPOINT3DLIST) + four, 0},
                                       {line(A::kDOUBLEARRAY) + four + "Double 1\n", 0},
                                       {line(A::kULONGLIST) + four, 0},
                                       {line(A::kMTEXTWITHPROPERTIES) + four + "Bytes 41 00\n", 0}}) {
        Replay replay(lines);
        VyreAttribute attribute;
        EXPECT_NE(attribute.dwgIn(&replay.filer, 1214), Quarn::eOk) << lines;
        // Only the vector is examined for what remains: the two elements that were read whole are
        // kept.
        const bool isVector = attribute.kind() == A::kATTRIBUTEVECTOR;
        EXPECT_EQ(isVector ? std::ssize(*attribute.value<Attributes*>()) : 0, whole);
    }

    std::string nested;
    // Each vector holds one further vector. A reader that called itself for each level without a
    // limit would run out of stack.
    for (int depth = 0; depth < 100000; ++depth) nested += line(A::kATTRIBUTEVECTOR) + line(1);
    Replay replay(nested);
    EXPECT_EQ(VyreAttribute().dwgIn(&replay.filer, 1214), Quarn::eFileInternalErr);
}
