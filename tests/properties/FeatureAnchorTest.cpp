/*
 * Checks how feature anchor definitions are ordered, written to a drawing and read back. Most
 * tests build definitions with a small helper, send them through a recorder into a record of
 * fields and play that record into another definition, which must then compare equal. Since
 * comparing looks only at registered attributes, the tests register an attribute when its value is
 * meant to count. Further tests change or forge the record between writing and reading, to imitate
 * another process or damage.
 */
#include "atoms/VyreAtom.h"
#include "database/OxDbBlockTableRecord.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "properties/VyreFeatureAnchorDefinition.h"
#include "support/DrawingTest.h"

namespace {

using Definition = VyreFeatureAnchorDefinition;
// An id joins the type of the value with a number, so both are integers and kA sorts before kB.
constexpr std::uint32_t kA = VyreAttribute::kINT | 1, kB = VyreAttribute::kINT | 2;

// Makes a definition of the feature type 7 without an object. The registered ids take part in
// comparisons; the held ones get the value 1, whether they are registered or not.
Definition with(std::set<std::uint32_t> registered, std::initializer_list<std::uint32_t> held = {}) {
    Definition made(7, {});
    made.registerAttributesForCompare(registered);
    for (const std::uint32_t id : held) made.setInt(id, 1);
    return made;
}

// Checks both directions and equality, as an order that contradicts itself could pass a single
// comparison.
void expectOrder(const Definition& less, const Definition& more) {
    EXPECT_TRUE(less < more);
    EXPECT_FALSE(more < less || less == more);
}

}  // namespace

TEST(FeatureAnchor, IsComparedByItsRegisteredAttributes) {
    // The feature type counts: 1 is less than the 7 of the helper.
    expectOrder(Definition(1, {}), with({}));
    // A registered attribute without a value sorts before the same attribute with one.
    expectOrder(with({kA}), with({kA}, {kA}));
    // Neither holds a value, so the registered ids themselves make the difference.
    expectOrder(with({kA}), with({kB}));
    Definition larger = with({kA}, {kA});
    larger.setInt(kA, 2);
    expectOrder(with({kA}, {kA}), larger);
    EXPECT_TRUE(with({}, {kA}) == with({}, {kB})) << "neither is registered";
    Definition parent = with({});
    // Children take part in the comparison: without any, a definition sorts before one that is
    // otherwise alike.
    parent.addChild(with({kA}));
    expectOrder(with({}), parent);
    std::uint32_t type = 0;
    EXPECT_FALSE(Definition().getFeatureType(type));
    const bool on = true;
    parent.setSecondFlag(&on);
    // The second flag isn't copied along with the definition.
    EXPECT_FALSE(Definition(parent).getSecondFlag());
}

TEST(FeatureAnchor, HasATransitiveOrder) {
    // Compare 27 definitions with three attributes, each of which is missing or has one of two values. The third
    // attribute is a vector, whose only element is the attribute `kA` or `kB`.
    constexpr std::uint32_t kVector = VyreAttribute::kATTRIBUTEVECTOR | 3;
    std::vector<Definition> all;
    for (int i = 0; i < 27; ++i) {
        // The digits of i in base 3 choose the values, and 0 leaves an attribute out. For i = 14
        // they are 2, 1 and 1: kA is 2, kB is 1 and the vector holds kA.
        Definition made = with({kA, kB, kVector});
        if (i % 3) made.setInt(kA, i % 3);
        if (i / 3 % 3) made.setInt(kB, i / 3 % 3);
        if (i / 9) {
            VyreAttribute inside(i / 9 == 1 ? kA : kB), vector(kVector);
            inside.setValue<std::int32_t>(1);
            vector.value<std::vector<VyreAttribute>*>()->push_back(inside);
            made.setAttribute(vector);
        }
        all.push_back(made);
    }
    for (const Definition& a : all)
        for (const Definition& b : all) {
            // The three results add up as numbers, so exactly one of them must be true. This
            // includes comparing a definition with itself.
            EXPECT_EQ((a < b) + (b < a) + (a == b), 1);
            // Sorted containers rely on this: if a < b and b < c, then a < c.
            for (const Definition& c : all) EXPECT_FALSE(a < b && b < c && !(a < c));
        }
}

TEST_F(DrawingTest, FeatureAnchorsInTwoDrawingsDiffer) {
    OxDbDatabase other;
    const OxDbObjectId id = drawing.layerZero(), there = other.layerZero();
    // Handles are unique only within one drawing. Both layers have the same one, so comparing
    // handles alone would make the two anchors equal.
    ASSERT_EQ(id.handle(), there.handle());
    const Definition a(1, id), b(1, there);
    // One of them must be less, but the test leaves open which.
    EXPECT_NE(a < b, b < a);
}

TEST(FeatureAnchor, IsReadAsItWasWritten) {
    Definition parent = with({kA, kB}, {kA});
    parent.addChild(with({kB}, {kB}));
    DwgRecord record;
    DwgRecorder recorder(record);
    ASSERT_EQ(parent.dwgOutFields(&recorder, 1214), Quarn::eOk);
    // Each player has its own position in the record, so the second one starts at the first field
    // again.
    DwgPlayer player(record), older(record);
    // The record registers kB but has no value for it, so reading must remove this one instead of
    // adding to what is there.
    Definition read = with({}, {kB});
    EXPECT_EQ(read.dwgInFields(&player, 1214), Quarn::eOk);
    EXPECT_TRUE(read == parent);
    EXPECT_FALSE(read.hasAttribute(kB)) << "the former value was removed";
    // With 700 in place of 1214, the same record is read without children. The child from the
    // first reading must go as well.
    EXPECT_EQ(read.dwgInFields(&older, 700), Quarn::eOk);
    EXPECT_EQ(read.numChildren(), 0u);
}

TEST_F(DrawingTest, FeatureAnchorsCanReferToAnAttachedDrawing) {
    OxDbObjectId block;
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    ASSERT_EQ(drawing.attachXref(u"C:\\site.dwg", u"Site", block), Quarn::eOk);
    // The layer belongs to the database of the attached drawing, not to the one that the filers
    // are given below.
    const OxDbObjectId feature = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase()->layerZero();
    const Definition anchor(7, feature);
    for (const auto type : {OxDbDwgFiler::kFileFiler, OxDbDwgFiler::kUndoFiler}) {
        const bool isFile = type == OxDbDwgFiler::kFileFiler;
        // A file outlives the session and can hold only handles, while an undo record can keep the
        // ids of the running session. The reference must survive both ways.
        DwgRecord record(isFile ? DwgRecord::Ids::handles : DwgRecord::Ids::session);
        DwgRecorder recorder(record, type, &drawing);
        ASSERT_EQ(anchor.dwgOutFields(&recorder, 1214), Quarn::eOk);
        DwgPlayer player(record, type, &drawing);
        Definition read;
        ASSERT_EQ(read.dwgInFields(&player, 1214), Quarn::eOk);
        EXPECT_TRUE(read == anchor);
        KivCrossReference origin;
        read.getOriginatingObject(origin);
        // The layer in the attached drawing must be found again, not the one with the same handle
        // in the host drawing.
        EXPECT_EQ(origin.objectId(), feature);
    }
}

// A user-defined attribute can have another id in each process. The test changes the ids in a record, as if another
// process had written it.
TEST_F(DrawingTest, FeatureAnchorsFindUserDefinedAttributesAfterReading) {
    constexpr std::uint32_t otherProcess = 0x100000;
    const std::uint32_t width = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefWidth", kA).id();
    const std::uint32_t height = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefHeight", kA).id();
    // The height is registered but has no value, so its id also occurs in the record with the null
    // flag set.
    const Definition anchor = with({kA, width, height}, {kA, width});
    DwgRecord record;
    DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(anchor.dwgOutFields(&recorder, 1214), Quarn::eOk);
    auto fields = record.values();
    for (DwgValue& field : fields)
        if (field == DwgValue(width) || field == DwgValue(height))
            field = field.as<std::uint32_t>() + otherProcess;
        else if (field == DwgValue(height | VyreAttribute::kNULLVALUE))
            field = (height + otherProcess) | VyreAttribute::kNULLVALUE;

    const DwgRecord foreign(fields);
    DwgPlayer player(foreign, OxDbDwgFiler::kFileFiler, &drawing);
    Definition read;
    ASSERT_EQ(read.dwgInFields(&player, 1214), Quarn::eOk);
    EXPECT_TRUE(read == anchor);
    DwgRecord again;
    DwgRecorder next(again, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(read.dwgOutFields(&next, 1214), Quarn::eOk);
    // Writing turns the ids of this process back into those that the record had, so reading and
    // saving a drawing doesn't renumber its attributes.
    EXPECT_EQ(again, foreign) << "the drawing keeps its numbers";

    // In this drawing, the record's id for the width is already used for the height. The definition must still be read
    // correctly.
    OxDbDatabase mixed;
    VyreDatabaseDataVyreBase::addIdRemapFor(&mixed, width + otherProcess, height);
    DwgPlayer copy(foreign, OxDbDwgFiler::kFileFiler, &mixed);
    ASSERT_EQ(read.dwgInFields(&copy, 1214), Quarn::eOk);
    EXPECT_TRUE(read == anchor);
}

TEST(FeatureAnchor, RefusesDamagedAndEndlesslyNestedRecords) {
    Definition nested = with({});
    // Each round wraps a copy of the former definition, which gives 301 levels in the end.
    for (int depth = 0; depth < 300; ++depth) {
        Definition parent = with({});
        parent.addChild(nested);
        nested = parent;
    }
    DwgRecord record;
    DwgRecorder recorder(record);
    // Writing accepts this depth. It is reading that sets a limit and returns an error, instead of
    // recursing as deep as a record asks for.
    ASSERT_EQ(nested.dwgOutFields(&recorder, 1214), Quarn::eOk);
    DwgPlayer player(record);
    EXPECT_EQ(Definition().dwgInFields(&player, 1214), Quarn::eInvalidInput);

    DwgRecord damaged;
    DwgRecorder writer(damaged);
    VyreAttributeBucket().dwgOut(&writer, 1214);
    KivCrossReference().dwgOut(&writer, 1);
    writer.writeBool(true);
    writer.writeUInt32(7);
    // The record ends right after this number, so a reader that relies on it finds no more fields
    // and has to report an error.
    writer.writeUInt32(0xFFFFFFFF);
    DwgPlayer reader(damaged);
    EXPECT_NE(Definition().dwgInFields(&reader, 1214), Quarn::eOk);
}
