#include "Utils/AuditHelpers.h"
#include "Utils/BlockHelpers.h"
#include "Utils/GraphicsModifiedGuard.h"
#include "Utils/NamedObjects.h"
#include "Utils/TransactionHelpers.h"
#include "Utils/messages/Messages.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "database/OxTransactionManager.h"
#include "frame/base/SubEntServices.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivReferences.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"
#include "utilities/SubEntServicesStandIn.h"

namespace {

class DrawingHelpersTest : public DrawingTest {
protected:
    OxDbObjectId newBlock(const char16_t* name) {
        auto* block = new OxDbBlockTableRecord;
        block->setName(name);
        OxDbObjectId id;
        const SmartObject<OxDbSymbolTable> table(drawing.blockTableId(), OxDb::kForWrite);
        EXPECT_EQ(table->add(block, id), Quarn::eOk);
        block->close();
        return id;
    }
    OxDbObjectId append(OxDbObjectId block, OxDbEntity* entity) {
        const SmartObject<OxDbBlockTableRecord> record(block, OxDb::kForWrite);
        OxDbObjectId id;
        EXPECT_EQ(record->appendEntity(id, entity), Quarn::eOk);
        entity->close();
        return id;
    }
};

}  // namespace

TEST_F(DrawingHelpersTest, NewObjectsAreAddedToTheTransaction) {
    OxDbObjectId plain, held;
    auto* line = new OxDbLine;
    EXPECT_EQ(transAddToModelSpace(plain, line, &drawing), Quarn::eOk);
    EXPECT_FALSE(line->isTransactionResident());
    EXPECT_EQ(line->blockId(), drawing.modelSpaceId());
    line->close();

    auto& transactions = drawing.transactions();
    transactions.startTransaction();
    auto* other = new OxDbLine;
    EXPECT_EQ(transAddToModelSpace(held, other, &drawing), Quarn::eOk);
    EXPECT_EQ(transAddToDatabase(new OxDbObject, &drawing), Quarn::eOk);
    EXPECT_TRUE(other->isTransactionResident());
    transactions.abortTransaction();
    EXPECT_TRUE(held.isErased());
    EXPECT_FALSE(plain.isErased());

    EXPECT_EQ(transAddToDatabase(nullptr, &drawing), Quarn::eNullHandle);
    EXPECT_EQ(transAddToModelSpace(held, nullptr, &drawing), Quarn::eNullHandle);
}

TEST_F(DrawingHelpersTest, WriteAccessAloneCausesNoRedraw) {
    const OxDbObjectId id = append(drawing.modelSpaceId(), new OxDbLine);
    const OpenedObject<OxDbLine> line(id, OxDb::kForWrite);
    assertWriteEnabledKeepGraphics(line.get());
    EXPECT_FALSE(line->isModifiedGraphics());
    line->recordGraphicsModified();
    assertWriteEnabledKeepGraphics(line.get());
    EXPECT_TRUE(line->isModifiedGraphics());
    const VyreGraphicsModifiedGuard none(nullptr);
    line->recordGraphicsModified(false);
    {
        VyreGraphicsModifiedGuard dismissed(line.get());
        line->recordGraphicsModified();
        dismissed.dismiss();
    }
    EXPECT_TRUE(line->isModifiedGraphics());
}

TEST_F(DrawingHelpersTest, NestedBlockTransformsAreCombined) {
    const OxDbObjectId inner = newBlock(u"Inner"), outer = newBlock(u"Outer");
    const OxDbObjectId line = append(inner, new OxDbLine);
    const OxDbObjectId inOuter = append(outer, new OxDbBlockReference({1, 0, 0}, inner));
    auto* turned = new OxDbBlockReference({10, 0, 0}, outer);
    turned->setScaleFactors({2, 2, 2});
    const OxDbObjectId inModel = append(drawing.modelSpaceId(), turned);

    OxGeMatrix3d transform;
    EXPECT_TRUE(getNestedBlockTransform(KivObjectReference(line, {inModel, inOuter}), transform));
    EXPECT_EQ(transform * OxGePoint3d(1, 0, 0), OxGePoint3d(14, 0, 0));
    EXPECT_FALSE(getNestedBlockTransform(KivObjectReference(line), transform));
    EXPECT_FALSE(getNestedBlockTransform(KivObjectReference(), transform));
    EXPECT_FALSE(blockHasFrameworkEntity(inner));

    OxArray<OxDbObjectId> ids;
    for (const OxDbObjectId id : {line, inModel, drawing.modelSpaceId(), inOuter}) ids.append(id);
    OxArray<OxDbObjectId> kept = ids;
    keepLayoutEntities(kept);
    ASSERT_EQ(kept.length(), 1);
    EXPECT_EQ(kept[0], inModel);
    keepLayoutEntities(ids, true);
    EXPECT_EQ(ids.length(), 2);
}

TEST_F(DrawingHelpersTest, AttachedDrawingsAreListedForEachReference) {
    OxDbDatabase other;
    other.setFileName(u"C:\\Site.dwg", true);
    for (const char16_t* name : {u"Site", u"Again"}) {
        const OxDbObjectId block = newBlock(name);
        const SmartObject<OxDbBlockTableRecord> record(block, OxDb::kForWrite);
        record->setXrefPath(u"C:\\Site.dwg");
        record->setXrefDatabase(&other);
        for (int i = 0; i < 3; ++i) append(drawing.modelSpaceId(), new OxDbBlockReference({}, block));
    }
    newBlock(u"Plain");
    OxArray<OxDbDatabase*> attached;
    OxArray<OxDbObjectId> references;
    collectXrefDatabases(nullptr, attached, references);
    collectXrefDatabases(&drawing, attached, references);
    EXPECT_EQ(attached.length(), 3);
    EXPECT_EQ(references.length(), 3);
}

TEST(BlockHelpers, ReversePolylines) {
    const struct {
        bool closed;
        std::vector<std::array<double, 5>> before, after;  // x, y, bulge, start width, end width
    } cases[] = {
        {false,
         {{0, 0, 1, 2, 3}, {5, 0, 0, 0, 0}, {9, 0, 7, 7, 7}},
         {{9, 0, 0, 0, 0}, {5, 0, -1, 3, 2}, {0, 0, 0, 0, 0}}},
        {true,
         {{0, 0, 1, 2, 3}, {5, 0, 0, 0, 0}, {5, 5, 4, 5, 6}},
         {{0, 0, -4, 6, 5}, {5, 5, 0, 0, 0}, {5, 0, -1, 3, 2}}},
    };
    for (const auto& c : cases) {
        OxDbPolyline polyline;
        polyline.setClosed(c.closed);
        for (const auto& [x, y, bulge, start, end] : c.before)
            polyline.addVertexAt(polyline.numVerts(), {x, y}, bulge, start, end);
        EXPECT_EQ(reversePolyline(&polyline), Quarn::eOk);
        EXPECT_EQ(polyline.isClosed(), c.closed);
        ASSERT_EQ(polyline.numVerts(), c.after.size());
        for (unsigned int i = 0; i < polyline.numVerts(); ++i) {
            OxGePoint2d point;
            double bulge = 0, start = 0, end = 0;
            polyline.getPointAt(i, point);
            polyline.getBulgeAt(i, bulge);
            polyline.getWidthsAt(i, start, end);
            EXPECT_EQ((std::array{point.x, point.y, bulge + 0.0, start, end}), c.after[i]) << i;
        }
    }
    OxDbPolyline single;
    single.addVertexAt(0, {0, 0});
    EXPECT_EQ(reversePolyline(&single), Quarn::eInvalidInput);
}

TEST_F(DrawingHelpersTest, AuditsRepairInvalidIds) {
    const SmartObject<OxDbObject> owner(drawing.namedObjectsDictionaryId());
    const OxDbObjectId line = append(drawing.modelSpaceId(), new OxDbLine);
    OxDbAuditInfo look(false), fix(true);
    OxDbObjectId id;
    EXPECT_EQ(auditPlotSettingsId(&look, owner.get(), id), Quarn::eOk);
    id = line;
    EXPECT_EQ(auditPlotSettingsId(&look, owner.get(), id), Quarn::eNotThatKindOfClass);
    EXPECT_EQ(id, line);
    EXPECT_EQ(look.numErrors(), 1);
    EXPECT_EQ(auditPlotSettingsId(&fix, owner.get(), id), Quarn::eFixedAllErrors);
    EXPECT_TRUE(id.isNull());
    id = line;
    EXPECT_EQ(auditTextStyleId(&fix, owner.get(), id), Quarn::eFixedAllErrors);
    EXPECT_EQ(id, drawing.textstyle());
    EXPECT_EQ(auditTextStyleId(&fix, owner.get(), id), Quarn::eOk);
    EXPECT_EQ(fix.numFixes(), 2);
    EXPECT_EQ(fix.printed().size(), 2u);
}

TEST_F(DrawingHelpersTest, NamedObjectsAreListed) {
    newBlock(u"Kerb");
    std::vector<OxDbObjectId> ids;
    EXPECT_EQ(collectNamedObjectIds(OxDbBlockTableRecord::desc(), ids), Quarn::eOk);
    CString last;
    std::size_t count = 0;
    visitNamedObjects(OxDbBlockTableRecord::desc(), [&](const CString& name, OxDbObjectId id) {
        EXPECT_EQ(id, ids[count++]);
        last = name;
    });
    EXPECT_EQ(count, ids.size());
    EXPECT_EQ(last, u"Kerb");
}

TEST_F(DrawingHelpersTest, MessagesAndSubEntitiesUseOtherModules) {
    EXPECT_TRUE(isSubEntityServiceTrue({}));
    SubEntServicesStandIn services;
    services.notServed.insert(drawing.modelSpaceId());
    EXPECT_FALSE(isSubEntityServiceTrue(drawing.modelSpaceId()));

    EXPECT_EQ(showErrorMessage(u"lost"), 1u);
    getVyreBaseServices()->setHook(
        [](const char16_t*, const char16_t* caption, std::uint32_t style) { return caption ? 0 : style; });
    EXPECT_EQ(showErrorMessage(u"lost"), 16u);
    EXPECT_EQ(showInformationMessage(u"done"), 64u);
    getVyreBaseServices()->setHook(nullptr);
}
