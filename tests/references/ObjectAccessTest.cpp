// Callers may keep an object access while users attach and detach drawings.
#include "projects/VyreObjectAccess.h"

#include "ReferenceTest.h"

namespace {

class ObjectAccessTest : public ReferenceTest {
protected:
    ObjectAccessTest() { drawing = host().newDocument(); }

    OxDbObjectId attachSource() {
        OxDbObjectId block;
        EXPECT_EQ(drawing->attachXref(sourceFile, u"Source", block), Quarn::eOk);
        return block;
    }
    // The cast gives null if openObject left the pointer null or opened another class. The text is
    // then empty, which none of the expected texts is.
    static CString textOf(VyreObjectAccess& access) {
        OxDbObject* source = nullptr;
        EXPECT_EQ(access.openObject(source), Quarn::eOk);
        const auto* const sign = dynamic_cast<const VyreDbRoadSign*>(source);
        return sign ? sign->getString(kSignText) : CString();
    }
};

}  // namespace

TEST_F(ObjectAccessTest, ReadsTheFileOnceItsAttachedSourceIsGone) {
    // Detaching comes first, because closing the document leaves drawing null and attachSource
    // needs it.
    for (const bool isDocumentClosed : {false, true}) {
        const OxDbObjectId block = attachSource();
        VyreObjectAccess access(sourceFile, published.handle());
        access.setUseXRefDb(true);
        const std::size_t before = filesRead();
        EXPECT_EQ(textOf(access), u"Stop");
        EXPECT_EQ(filesRead(), before) << "the attached drawing has the same data";
        // std::exchange clears drawing, so the destructor of the fixture doesn't close the
        // document a second time.
        if (isDocumentClosed)
            host().closeDocument(std::exchange(drawing, nullptr));
        else
            EXPECT_EQ(drawing->detachXref(block), Quarn::eOk);
        // The attached drawing is gone, so the same access must now turn to the file.
        EXPECT_EQ(textOf(access), u"Stop");
        EXPECT_EQ(access.sourceDrawing()->originalFileName(), sourceFile);
    }
}

TEST_F(ObjectAccessTest, FindsNewlyAttachedDrawingsWhileAnotherAccessIsKept) {
    // Made before the attachment and kept to the end, so the new accesses below must not take over
    // its answer.
    VyreObjectAccess kept(sourceFile, published.handle());
    EXPECT_FALSE(kept.isXRefed());
    const OxDbObjectId block = attachSource();
    EXPECT_TRUE(VyreObjectAccess(sourceFile, published.handle()).isXRefed());
    EXPECT_EQ(drawing->detachXref(block), Quarn::eOk);
    EXPECT_FALSE(VyreObjectAccess(sourceFile, published.handle()).isXRefed());
}

TEST_F(ObjectAccessTest, MarksReferencesAsProcessedUntilTheLastAccessEnds) {
    // Both accesses exist before the first one ends, so the mark must not disappear with the
    // first.
    auto first = std::make_unique<VyreObjectAccess>(), second = std::make_unique<VyreObjectAccess>();
    first.reset();
    EXPECT_TRUE(VyreDataReferences::isProcessing());
    second.reset();
    EXPECT_FALSE(VyreDataReferences::isProcessing());
}

TEST_F(ObjectAccessTest, OpensTheSourceOfEachKey) {
    const OxDbObjectId other = addSign(source, u"Go");
    ASSERT_EQ(source.saveAs(sourceFile), Quarn::eOk);
    // One access serves both keys, so the second key has to replace the object found for the
    // first.
    VyreObjectAccess access;
    for (const auto& [sign, text] : {std::pair{published, u"Stop"}, {other, u"Go"}}) {
        // Both keys name the same file, and the handle tells the signs apart.
        const VyreDataShortcutKey key = signKey(text, {sourceFile, sign.handle().value()});
        VyreDataShortcutValue value;
        value.setSourceFileName(sourceFile);
        value.setHandle(sign.handle());
        VyreDataShortcuts::getDataShortcuts(drawing)->addShortcut(key, value);
        access.setDataShortcutKey(key);
        EXPECT_EQ(textOf(access), text);
    }
}
