#include "frame/base/VyreDatabaseDataVyreBase.h"

#include "attributes/VyreAttributeBin.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbProxy.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreDbObject.h"
#include "docmanagement/base/StovraSlots.h"
#include "frame/VyreWblockCleanup.h"
#include "frame/base/VyreBaseServices.h"
#include "machine/Files.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingTest.h"

namespace {

using Data = VyreDatabaseDataVyreBase;

class DatabaseDataTest : public DrawingTest {
protected:
    ~DatabaseDataTest() override {
        for (const auto callback : {countCall, fail, refuse, leaveAndAdd})
            while (Data::removeFirstUseCallback(callback) == Quarn::eOk) {
            }
    }

    static std::uint32_t countCall(OxDbDatabase*) { return ++calls, 0; }
    static std::uint32_t fail(OxDbDatabase*) { return 1; }
    static std::uint32_t refuse(OxDbDatabase*) { throw 1; }
    // Removes itself and the next callback, and adds another one.
    static std::uint32_t leaveAndAdd(OxDbDatabase*) {
        EXPECT_EQ(Data::removeFirstUseCallback(leaveAndAdd), Quarn::eOk);
        EXPECT_EQ(Data::removeFirstUseCallback(fail), Quarn::eOk);
        return Data::addFirstUseCallback(countCall);
    }
    static inline int calls = 0;

    Data& data = *Data::of(&drawing);
};

// Records the attribute ids of which it is notified. Throws for the id 13.
class Told : public VyreDbObject, public VyreAttributeBin {
public:
    using VyreDbObject::database;
    bool getAttribute(VyreAttribute&, const Key&) const override { return false; }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }
    Quarn::ErrorStatus audit(OxDbAuditInfo*) override { return Quarn::eOk; }
    Quarn::ErrorStatus prepareForWrite(const KivULongList& ids) override {
        if (ids.found(13)) throw 13;
        assertWriteEnabled();
        told.append(ids);
        return Quarn::eOk;
    }
    static inline KivULongList told;
};

class Upgradable : public VyreDbObject, public IVyreDwgUpgradeObject {
public:
    void upgradeAfterOpen() override { ++upgrades; }
    static inline int upgrades = 0;
};

}  // namespace

TEST_F(DatabaseDataTest, NewIdsAndAnnotationsCannotBeReplaced) {
    EXPECT_EQ(data.findIdRemap(7), 0u);
    EXPECT_EQ(Data::addIdRemapFor(&drawing, 7, 8), 1);
    EXPECT_EQ(data.addIdRemap(7, 9), 0);
    EXPECT_EQ(data.findIdRemap(7), 8u);

    const OpenedObject<OxDbObject> object(add(new VyreDbObject));
    int first, second;
    data.setObjectAnnotation(&first, object.get());
    data.setObjectAnnotation(&second, object.get());
    EXPECT_EQ(data.getObjectAnnotation(object.get()), &first);
    data.removeObjectAnnotation(object.get());
    EXPECT_EQ(data.getObjectAnnotation(object.get()), nullptr);
    EXPECT_EQ(data.getObjectAnnotation(nullptr), nullptr);
}

TEST_F(DatabaseDataTest, RegisteredObjectsAreUpgradedEachTime) {
    const OxDbObjectId erased = add(new Upgradable);
    for (const OxDbObjectId id : {add(new Upgradable), add(new VyreDbObject), erased})
        EXPECT_EQ(getVyreBaseServices()->registerObjectId(id), 1);
    EXPECT_EQ(getVyreBaseServices()->registerObjectId({}), 0);
    OpenedObject<OxDbObject>(erased, OxDb::kForWrite)->erase();
    EXPECT_EQ(data.upgradeRegisteredObjects(), 1);
    EXPECT_EQ(data.upgradeRegisteredObjects(), 1);
    EXPECT_EQ(Upgradable::upgrades, 2);
}

TEST_F(DatabaseDataTest, EntitiesOnLockedLayersAreUpgradedToo) {
    struct Sign : VyreDbEntity, IVyreDwgUpgradeObject {
        void upgradeAfterOpen() override { assertWriteEnabled(); }
        Quarn::ErrorStatus subClose() override {
            isClosedForWrite = isWriteEnabled();
            return VyreDbEntity::subClose();
        }
        bool isClosedForWrite = false;
    };
    auto* const sign = new Sign;
    const OxDbObjectId id = add(sign);
    const OxDbObjectId layer = SmartObject<VyreDbEntity>(id)->layerId();
    SmartObject<OxDbLayerTableRecord>(layer, OxDb::kForWrite)->setIsLocked(true);
    data.registerUpgradeObject(id);
    EXPECT_EQ(data.upgradeRegisteredObjects(), 1);
    EXPECT_TRUE(sign->isClosedForWrite) << "classes finish their changes when an object is closed for write";
}

TEST_F(DatabaseDataTest, EachObjectIsNotifiedOnceOfItsAttributes) {
    const OxDbObjectId refusing = add(new Told), id = add(new Told), plain = add(new VyreDbObject);
    for (const std::uint32_t attribute : {5, 0, 5, 6}) EXPECT_EQ(Data::addToObjectIdListFor(id, attribute), 1);
    EXPECT_EQ(data.addToObjectIdList(refusing, 13), 1);
    EXPECT_EQ(data.addToObjectIdList(plain, 0), 1);
    EXPECT_EQ(data.addToObjectIdList({}, 5), 0);
    EXPECT_EQ(Data::applyIdListsOf(&drawing), 3);
    EXPECT_EQ(Told::told, (KivULongList{5, 6}));
    EXPECT_EQ(data.applyIdLists(), 0);
    EXPECT_EQ(Data::applyIdListsOf(nullptr), 0);
}

TEST_F(DatabaseDataTest, AnUnreadableRootNodeIsTreatedAsNewer) {
    OxDbDatabase newer;
    OxDbObject* const root = OxDbProxy::make(std::make_shared<FiledClass>(), false);
    OxDbObjectId id;
    ASSERT_EQ(OpenedObject<OxDbDictionary>(newer.namedObjectsDictionaryId(), OxDb::kForWrite)->setAt(u"Root", root, id),
              Quarn::eOk);
    root->close();
    EXPECT_EQ(VyreDbTreeNode::getRootNode(&newer, true), id);
    EXPECT_TRUE(Data::of(&newer)->hasNewerObjects());
}

TEST_F(DatabaseDataTest, ClassNodesExistBeforeFirstUseCallbacksRun) {
    OxDbDatabase fresh;
    static OxDbObjectId container;
    constexpr auto look = [](OxDbDatabase* drawing) -> std::uint32_t {
        container = findChildByKey(VyreDbTreeNode::getRootNode(drawing, false), kClassNodesKey);
        return 0;
    };
    Data::addFirstUseCallback(look);
    EXPECT_EQ(Data::initDatabaseDataFor(&fresh), Quarn::eOk);
    Data::removeFirstUseCallback(look);
    EXPECT_FALSE(container.isNull());
}

TEST_F(DatabaseDataTest, FirstUseRunsEachCallbackOnce) {
    calls = 0;
    Data::addFirstUseCallback(countCall);
    Data::addFirstUseCallback(countCall);
    EXPECT_EQ(Data::initDatabaseDataFor(&drawing), Quarn::eOk);
    EXPECT_EQ(Data::initDatabaseDataFor(&drawing), Quarn::eOk);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(Data::initDatabaseDataFor(nullptr), Quarn::eInvalidInput);

    EXPECT_EQ(Data::removeFirstUseCallback(countCall), Quarn::eOk);
    EXPECT_EQ(Data::removeFirstUseCallback(fail), Quarn::eInvalidInput);
    Data::runFirstUseCallbacks(&drawing);
    EXPECT_EQ(calls, 3);
}

TEST_F(DatabaseDataTest, OnlyAnExceptionStopsFirstUseCallbacks) {
    calls = 0;
    Data::addFirstUseCallback(fail);
    Data::addFirstUseCallback(countCall);
    EXPECT_EQ(Data::runFirstUseCallbacks(&drawing), Quarn::eUnknownFailure);
    Data::addFirstUseCallback(refuse);
    Data::addFirstUseCallback(countCall);
    EXPECT_EQ(Data::runFirstUseCallbacks(&drawing), Quarn::eUnknownFailure);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(data.firstUseInit(&drawing), Quarn::eOk);
}

TEST_F(DatabaseDataTest, FirstUseIsPostponedByTheDocumentServer) {
    calls = 0;
    Data::addFirstUseCallback(countCall);
    const auto callsWith = [&](bool suppressed, bool (*connect)()) {
        setSuppressDrawingUpkeep(suppressed);
        stovraSlots.connectSlot = connect;
        EXPECT_EQ(data.firstUseInit(&drawing), Quarn::eOk);
        return calls;
    };
    constexpr auto connect = [] { return true; };
    EXPECT_EQ(callsWith(true, connect), 0);
    EXPECT_EQ(callsWith(false, connect), 1) << "the postponed work must be done now";
    EXPECT_EQ(callsWith(false, nullptr), 1);
}

TEST_F(DatabaseDataTest, FirstUseCallbacksMayAddAndRemoveCallbacks) {
    calls = 0;
    for (const auto callback : {leaveAndAdd, fail, countCall}) Data::addFirstUseCallback(callback);
    EXPECT_EQ(Data::runFirstUseCallbacks(&drawing), Quarn::eOk);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Data::runFirstUseCallbacks(&drawing), Quarn::eOk);
    EXPECT_EQ(calls, 3);
}

TEST_F(DatabaseDataTest, TheScratchDictionaryIsCreatedAgainAfterUndo) {
    undoMark(&drawing);
    const OxDbObjectId id = data.getScratchDictionary();
    EXPECT_TRUE(OpenedObject<OxDbDictionary>(id));
    EXPECT_EQ(data.getScratchDictionary(), id);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(id.isErased());
    EXPECT_TRUE(OpenedObject<OxDbDictionary>(data.getScratchDictionary()));
}

TEST_F(DatabaseDataTest, ADestroyedDrawingIsNoLongerProcessed) {
    VyreBaseServices& services = *getVyreBaseServices();
    {
        OxDbDatabase other;
        services.setProcessingDatabase(&other);
    }
    EXPECT_EQ(services.getProcessingDatabase(), nullptr);
    services.setProcessingDatabase(&drawing);
    {
        OxDbDatabase other;
        services.setProcessingDatabase(&other);
        services.setProcessingDatabase(&drawing);
    }
    EXPECT_EQ(services.getProcessingDatabase(), &drawing);
    services.setProcessingDatabase(nullptr);
    EXPECT_EQ(services.getProcessingDatabase(), nullptr);

    // After a drawing has been read, `getProcessingDatabase` returns the previous drawing again, unless that drawing
    // has been destroyed.
    auto former = std::make_unique<OxDbDatabase>();
    services.setProcessingDatabase(former.get());
    VyreWblockCleanup::instance().dwgFileOpened(&drawing, u"");
    former.reset();
    VyreWblockCleanup::instance().dwgFileOpenFailed(&drawing);
    EXPECT_EQ(services.getProcessingDatabase(), nullptr);
}

TEST(FileTimeCacheTest, AStateIsValidUntilTheFileChanges) {
    const CString path = u"C:\\source.dwg";
    EXPECT_FALSE(Data::recordFileTime(1, path, 7));
    EXPECT_FALSE(Data::isFileUnchanged(1));
    EXPECT_EQ(Data::getFileTimeState(1), 0u);
    Data::setFileTimeState(1, true);
    EXPECT_EQ(Data::getFileTimeState(1), 3u);

    ASSERT_TRUE(writeWholeFile(path, "a"));
    EXPECT_TRUE(Data::recordFileTime(1, path, 7));
    EXPECT_EQ(Data::getFileTimeState(1), 7u);
    EXPECT_TRUE(Data::isFileUnchanged(1));
    ASSERT_TRUE(writeWholeFile(path, "b"));
    EXPECT_FALSE(Data::isFileUnchanged(1));
    Data::removeFileTime(1);
    EXPECT_EQ(Data::getFileTimeState(1), 0u);
}

TEST(DatabaseHooksTest, ReturnDefaultsIfNoFunctionIsSet) {
    EXPECT_FALSE(Data::callWorkingDatabaseHook(nullptr));
    EXPECT_EQ(Data::callFiveArgumentHook(1, 2, 3, 4, true), -1);
    Data::callObjectAccessHook({}, true, {});

    Data::setObjectHook([](std::uint64_t value) {
        Data::setObjectHook({});
        return value == 5;
    });
    EXPECT_TRUE(Data::callObjectHook(5));
    EXPECT_FALSE(Data::callObjectHook(5));

    Data::setObjectHook([calls = 0](std::uint64_t) mutable { return ++calls == 2; });
    EXPECT_FALSE(Data::callObjectHook(5));
    EXPECT_TRUE(Data::callObjectHook(5)) << "the function must not be copied for each call";
    Data::setObjectHook({});
}
