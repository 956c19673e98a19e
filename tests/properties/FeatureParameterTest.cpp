/*
 * Checks feature parameters, named values that an entity lists about itself, on their way to the
 * property palette, to quick select, into drawing records and as XML. The palette tests fill the
 * static list of the test entity and read the rows that a property source makes from it. The other
 * tests work without a palette: they write parameters or choices, read them back and compare. For
 * broken input they check the error code as well as what was read before the fault.
 */
#include "PaletteTest.h"
#include "editor/QuickSelect.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "properties/ParameterEnumXml.h"
#include "properties/PropertyArray.h"
#include "properties/VyreNamedIdList.h"
#include "properties/VyreParameterProperties.h"

namespace {

using Parameters = std::vector<VyreFeatureParameter>;

OwnedVariant real(double value) {
    return variantOf(VT_R8, &VARIANT::dblVal, value);
}
OwnedVariant integer(std::int32_t value) {
    return variantOf(VT_I4, &VARIANT::lVal, value);
}

// Shows a parameter that the entities themselves don't list.
struct LoadSource : ClassPropertySource<LoadSource> {
    static constexpr char16_t namePrefix[] = u"Load_";
    HRESULT GetProperties(IUnknown*, VARIANT* properties) override {
        auto* const load = new VyreParameterDynamicProperty;
        load->setParameter({u"Load", u"Load", *integer(7)});
        PropertyArray listed(1);
        listed.add(load);
        return listed.handOver(*properties);
    }
};

// Adds the source of parameters to the entity class for the length of one test. Registration
// belongs to the class, so without the destructor later palette tests would show parameters too.
struct ParameterTest : PaletteTest {
    ParameterTest() { VyreParameterPropertySource::registerForClass(Post::desc(), {}); }
    ~ParameterTest() override { VyreParameterPropertySource::unregisterForClass(Post::desc()); }
};

}  // namespace

TEST_F(ParameterTest, AreShownAsReadOnlyProperties) {
    constexpr std::int32_t metre = 2;
    VyreFeatureParameter depth(u"Depth", u"Depth in ground", *real(12.5)), kind(u"Kind", u"Kind of wood", *integer(30));
    depth.unitType = metre;
    kind.setEnumSource(VyreEnumMapString({{10, u"Oak"}, {30, u"Larch"}}));
    // The list is static, so the second post added below has the same parameters.
    Post::parameters = {depth, kind};
    show({});
    ASSERT_EQ(palette.rows().size(), 2u);
    // Ten characters cover the number with its six decimals and the space behind it. The unit that
    // follows isn't compared.
    EXPECT_EQ(palette.row(u"Depth in ground")->text().Left(10), u"12.500000 ");
    EXPECT_EQ(palette.row(u"Depth in ground")->uniqueId, u"Depth");
    EXPECT_TRUE(palette.row(u"Depth in ground")->readOnly);
    EXPECT_EQ(palette.choices(*palette.row(u"Kind of wood")), (std::vector<CString>{u"Oak", u"Larch"}))
        << "whatever their numbers";

    palette.select(std::vector{id, add(new Post)});
    EXPECT_EQ(palette.rows().size(), 2u) << "one row for each name";

    // One entity lists the same name twice. The two share a row, and since 1 and 2 differ, it
    // shows no common value.
    Post::parameters = {{u"Part", u"Part", *integer(1)}, {u"Part", u"Part", *integer(2)}};
    show({});
    EXPECT_TRUE(onlyRow().varies) << "both parameters have the same name";
}

TEST_F(ParameterTest, CanBeListedByAnotherSource) {
    LoadSource::registerForClass(Post::desc(), {});
    show({});
    EXPECT_EQ(palette.row(u"Load")->text(), u"7");
    // The fixture removes only its own source, so this one has to be removed here.
    LoadSource::unregisterForClass(Post::desc());
}

TEST_F(ParameterTest, CanBeUsedByQuickSelect) {
    // Lists its depth in one unit and shows it in another. A depth of 20 is listed as 0.2 under
    // "depth", but its property shows 20 under "Depth".
    struct Pile : Post {
        explicit Pile(double depth) : depth(depth) {}
        void getFeatureParameters(Parameters& list) const override {
            list.emplace_back(u"depth", u"Depth", *real(depth / 100));
        }
        // Shows the depth in centimetres, and under another name.
        VyreParameterDynamicProperty* createParameterDynamicProperty(const VyreFeatureParameter&) const override {
            return Post::createParameterDynamicProperty({u"Depth", u"Depth", *real(depth)});
        }
        const double depth;
    };
    const std::vector piles{add(new Pile(5)), add(new Pile(20)), id, add(new Pile(30))};
    // Quick select must compare what the properties show: 20 and 30 exceed 10, 5 doesn't, and the
    // plain post has no depth. The listed values 0.05, 0.2 and 0.3 would give no match.
    EXPECT_EQ(quickSelect(piles, Post::desc(), u"Depth", FilterComparison::Greater, u"10"),
              (std::vector{piles[1], piles[3]}));
}

TEST(FeatureParameter, FilesItsValueByType) {
    VyreFeatureParameter parameter(u"a", u"A", *integer(7));
    // Writes the parameter twice and returns the second copy as it was read. That copy is right
    // only if the first one took exactly its own fields from the record.
    const auto filed = [&](const VARIANT& value) {
        parameter.setValue(value);
        DwgRecord record;
        DwgRecorder recorder(record);
        EXPECT_EQ(VyreFeatureParameter::writeList({parameter, parameter}, &recorder), Quarn::eOk);
        DwgPlayer player(record);
        // The list isn't empty before reading; its old element must be replaced, not kept in front
        // of the two new ones.
        Parameters read{parameter};
        EXPECT_EQ(VyreFeatureParameter::readList(read, &player, 1214), Quarn::eOk);
        EXPECT_EQ(read, (Parameters{parameter, parameter}));
        return read[1].getValue();
    };
    // The type can change on the way: VT_I4 comes back as VT_INT and a float as a double. 2.5 has
    // an exact value in both, so it can be compared directly. A VT_UI4 isn't kept and comes back
    // empty.
    EXPECT_EQ(filed(*integer(7))->vt, VT_INT);
    EXPECT_EQ(filed(*variantOf(VT_R4, &VARIANT::fltVal, 2.5f))->dblVal, 2.5);
    EXPECT_EQ(filed(*variantOf(VT_BOOL, &VARIANT::boolVal, VARIANT_TRUE))->boolVal, VARIANT_TRUE);
    EXPECT_EQ(filed(*variantOf(VT_UI4, &VARIANT::ulVal, 5u))->vt, VT_EMPTY);
}

TEST(FeatureParameter, ADamagedListIsReadUpToTheDamage) {
    DwgRecord record;
    DwgRecorder recorder(record);
    // This is the number of parameters, but only one follows. Reserving memory for the number
    // would fail, so the reader has to go on until the fields run out, then return an error and
    // keep what it has.
    recorder.writeInt64(INT64_MAX);
    VyreFeatureParameter(u"a", u"A", *integer(7)).dwgOutFields(&recorder);
    DwgPlayer player(record);
    Parameters read;
    EXPECT_NE(VyreFeatureParameter::readList(read, &player, 1214), Quarn::eOk);
    EXPECT_EQ(read.size(), 1u);
}

TEST(FeatureParameter, CanBeAssignedToItself) {
    VyreFeatureParameter parameter;
    parameter.setEnumSource(VyreEnumMapString({{1, u"One"}}));
    // The argument is the parameter's own table, so it must be copied before the old one is
    // released.
    parameter.setEnumSource(*parameter.getEnumSource());
    // Going through the address avoids the warning that compilers give for a plain
    // self-assignment.
    parameter = *&parameter;
    EXPECT_EQ(parameter.getEnumSource()->getString(1), u"One");
}

// --- choices as XML ---

TEST(ParameterEnumXml, IsReadAsItWasWritten) {
    XmlDocument document = XmlDocument::create();
    ASSERT_TRUE(document.loadText("<Parameter/>"));
    VyreParameterEnum sides;
    // A missing element is accepted here, as it isn't needed for an empty list. With one choice,
    // the same call fails with E_POINTER.
    EXPECT_EQ(writeXml(sides, {}), S_OK) << "there is nothing to write";
    sides.add(u"Left", u"Left side", 1);
    EXPECT_EQ(writeXml(sides, {}), E_POINTER);
    // Brackets in the displayed text and a negative number must survive the way through XML.
    sides.add(u"Right", u"Right <side>", -2);
    EXPECT_EQ(writeXml(sides, document.rootElement()), S_OK);
    VyreParameterEnum read;
    EXPECT_EQ(readXml(read, document.rootElement()), S_OK);
    EXPECT_EQ(read, sides);
    sides.add(u"no <name>", u"", 3);
    // The name of a choice becomes the name of an XML element, where spaces and brackets aren't
    // allowed. The displayed text is an attribute value, in which they can be escaped.
    EXPECT_EQ(writeXml(sides, document.rootElement()), E_INVALIDARG);
}

TEST(ParameterEnumXml, KeepsTheChoicesBeforeAFault) {
    for (const auto& [text, result] :
         {std::pair("<P><Enum><A DisplayName='a'>1</A><!-- --><B DisplayName='b'>2</B></Enum></P>", S_OK),
          {"<P><Enum><A DisplayName='a'>1</A><B>2</B></Enum></P>", DISP_E_TYPEMISMATCH},
          {"<P><Enum><A DisplayName='a'>1</A><B DisplayName='b'>x</B></Enum></P>", DISP_E_TYPEMISMATCH}}) {
        XmlDocument document = XmlDocument::create();
        ASSERT_TRUE(document.loadText(text));
        VyreParameterEnum read;
        EXPECT_EQ(readXml(read, document.rootElement()), result);
        EXPECT_EQ(read.count(), 1);
    }
}

TEST(NamedIdList, AcceptsAnyNumberOfIds) {
    // The 2 says how many ids follow.
    const VyreNamedIdList list(u"Road", 2, 7u, 8u);
    EXPECT_EQ(list.ids, (std::vector<std::uint32_t>{7, 8}));
    EXPECT_EQ(list.status, S_OK);
}
