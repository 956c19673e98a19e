#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDbEntityWarningData.h"
#include "framework/KivImpEnt.h"
#include "runtime/OxHeap.h"

namespace {

// An implementation with its own data. `copyFrom` copies `value`, but not `identity`.
class Length : public KivImpEnt {
public:
    Length() { ++alive; }
    ~Length() override { --alive; }

    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        value = dynamic_cast<const Length&>(*other).value;
        return Quarn::eOk;
    }
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        filer->writeDouble(value);
        return filer->writeInt32(identity);
    }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        filer->readDouble(value);
        return filer->readInt32(identity);
    }

    double value = 0;
    std::int32_t identity = 0;
    static inline int alive = 0;
};

struct Pipe : KivDbEntity {
    Pipe() : KivDbEntity(true) { attach(new Length); }
    Length& length() const { return static_cast<Length&>(*impForRead()); }
};

void file(const Pipe& from, Pipe& to, OxDbDwgFiler::Type type) {
    DwgRecord record;
    DwgRecorder out(record, type, nullptr);
    ASSERT_EQ(from.dwgOutFields(&out), Quarn::eOk);
    DwgPlayer in(record, type, nullptr);
    ASSERT_EQ(to.dwgInFields(&in), Quarn::eOk);
}

}  // namespace

TEST(KivDbEntity, FilesAndCopiesBothHalves) {
    {
        Pipe pipe;
        pipe.setLinetypeScale(2);
        pipe.length().value = 12.5;
        pipe.length().identity = 7;
        for (const auto type : {OxDbDwgFiler::kFileFiler, OxDbDwgFiler::kUndoFiler}) {
            Pipe read;
            file(pipe, read, type);
            EXPECT_EQ(read.linetypeScale(), 2);
            EXPECT_EQ(read.length().value, 12.5);
            EXPECT_EQ(read.length().identity, 7);
        }
        Pipe copy;
        ASSERT_EQ(copy.copyFrom(&pipe), Quarn::eOk);
        EXPECT_EQ(copy.linetypeScale(), 2);
        EXPECT_EQ(copy.length().value, 12.5);
        EXPECT_EQ(copy.length().identity, 0);

        copy.attach(new Length);
        EXPECT_EQ(copy.length().dbObject(), &copy);
        EXPECT_EQ(Length::alive, 2);
    }
    EXPECT_EQ(Length::alive, 0);
}

TEST(KivDbEntity, RecordWithoutAnImplementationForItIsKeptAsProxy) {
    const Pipe pipe;
    KivDbEntity bare(true);
    DwgRecord record;
    DwgRecorder out(record, OxDbDwgFiler::kFileFiler, nullptr);
    pipe.dwgOutFields(&out);
    DwgPlayer in(record, OxDbDwgFiler::kFileFiler, nullptr);
    EXPECT_EQ(bare.dwgInFields(&in), Quarn::eMakeMeProxy);

    // If there isn't enough memory for the implementation, the constructor throws. An entity without one couldn't read
    // its record.
    oxHeapFailAt(1);
    EXPECT_THROW(static_cast<void>(KivDbEntity()), std::bad_alloc);
    oxHeapFailAt(0);
}

TEST(KivDbEntity, OwnsItsWarningsUnlessItIsErased) {
    OxDbDatabase drawing;
    auto* const entity = new KivDbEntity;
    OxDbObjectId id;
    ASSERT_EQ(drawing.addOxDbObject(id, entity), Quarn::eOk);
    auto* const warning = new KivDbEntityWarningData;
    EXPECT_EQ(entity->addWarning(warning), Quarn::eOk);
    EXPECT_EQ(entity->warnings().front().get(), warning);
    EXPECT_EQ(warning->database, &drawing);
    EXPECT_EQ(entity->addWarning(nullptr), Quarn::eNullObjectPointer);
    entity->erase();
    KivDbEntityWarningData refused;
    EXPECT_EQ(entity->addWarning(&refused), Quarn::eWasErased);
    entity->close();
}
