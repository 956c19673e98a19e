#include "framework/KivReferences.h"

#include <gtest/gtest.h>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

TEST(KivCrossReference, FindsItsObjectAgainWhenTheDrawingIsAttached) {
    OxDbDatabase holder, other;
    const OxDbObjectId target = other.layerZero();
    OxDbObjectId attachment;
    {
        const SmartObject<OxDbSymbolTable> blocks(holder.blockTableId(), OxDb::kForWrite);
        auto* const block = new OxDbBlockTableRecord;
        block->setName(u"Other");
        ASSERT_EQ(blocks->add(block, attachment), Quarn::eOk);
        block->setXrefDatabase(&other);
        block->close();
    }
    const auto attach = [&](OxDbDatabase* drawing) {
        SmartObject<OxDbBlockTableRecord>(attachment, OxDb::kForWrite)->setXrefDatabase(drawing);
    };
    const auto saved = [&](const KivCrossReference& reference) {
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &holder);
        EXPECT_EQ(reference.dwgOut(&filer, 1), Quarn::eOk);
        return record;
    };
    const auto read = [&](const DwgRecord& record) {
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &holder);
        KivCrossReference reference;
        EXPECT_EQ(reference.dwgIn(&filer, 1), Quarn::eOk);
        return reference;
    };

    const KivCrossReference reference(target, &holder);
    EXPECT_EQ(reference.objectId(), target);
    EXPECT_EQ(reference.furtherWord(), attachment.handle().value());
    std::vector<OxDbHandle> handles;
    reference.handles(handles);
    EXPECT_EQ(handles, (std::vector{attachment.handle(), target.handle()}));

    attach(nullptr);
    const KivCrossReference unresolved = read(saved(reference));
    EXPECT_TRUE(unresolved.objectId().isNull());
    EXPECT_EQ(unresolved.handle(), target.handle());
    attach(&other);
    EXPECT_EQ(unresolved.objectId(), target);
    EXPECT_TRUE(read(saved(unresolved)).equals(reference));

    const KivCrossReference own(holder.layerZero(), &holder);
    EXPECT_EQ(own.furtherWord(), 0u);
    EXPECT_TRUE(read(saved(own)).equals(own));
}
