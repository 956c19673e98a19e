/*
 * Saves drawings to a file, reads them into another database and compares the two. The fixture
 * fills one database with linked test objects. The tests then change these objects, the file or
 * the hooks that run while a Bolt is read or written, and check the status and what arrives. An id
 * belongs to one database, so objects are matched by their handles. The classes must be registered
 * before objects are made, and the static hooks would outlive a test, so SetUp and TearDown keep a
 * fixed order. The last test limits the file size to interrupt a save.
 */
#include "drawings/DrawingFile.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <map>

#include "Bolt.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbProxy.h"
#include "drawings/DrawingFileFormat.h"
#include "filers/DwgIdCollector.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivObjectLists.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"

OXRX_DEFINE_MEMBERS(Bolt)
OXRX_DEFINE_MEMBERS(BoltEntity)

void loadBoltClasses() {
    newOxRxClass(u"Bolt", u"OxDbObject", 26, 0, 0x81, oxrxCreate<Bolt>, u"BOLT", u"Bolts|for tests");
    newOxRxClass(u"BoltEntity", u"OxDbEntity", 26, 0, 0x80, oxrxCreate<BoltEntity>, u"BOLTENTITY", u"Bolts");
}

void unloadBoltClasses() {
    deleteOxRxClass(BoltEntity::desc());
    deleteOxRxClass(Bolt::desc());
}

namespace {

constexpr char16_t path[] = u"C:\\drawing.dwg";

// After SetUp, ids[0] to ids[9] are the Bolts numbered 0 to 9, and ids[10] is the BoltEntity. Each
// has the object before it as its partner, and the tests of purging count on these links.
class DrawingFile : public testing::Test {
protected:
    void SetUp() override {
        loadBoltClasses();
        // add() reads ids.back() before the new id is pushed, so for i = 4 the partner is ids[3].
        // Bolt 0 finds ids empty and gets no partner.
        for (int i = 0; i < 10; ++i) ids.push_back(add<Bolt>(i));
        ids.push_back(add<BoltEntity>(10));
    }
    void TearDown() override {
        // The hooks may refer to local variables of the test, which no longer exist here, so they
        // are removed first.
        Bolt::onRead = Bolt::onWrite = nullptr;
        EXPECT_EQ(openObjectCount(&drawing), 0);
        unloadBoltClasses();
    }

    template <class T>
    OxDbObjectId add(int number) {
        auto* bolt = new T;
        OxDbObjectId id;
        EXPECT_EQ(drawing.addOxDbObject(id, bolt), 0u);
        bolt->number = number;
        bolt->name.Format(u"Bolt %d", number);
        if (!ids.empty()) bolt->partner = ids.back();
        bolt->neighbour = drawing.namedObjectsDictionaryId();
        bolt->setOwnerId(drawing.namedObjectsDictionaryId());
        bolt->close();
        return id;
    }

    // Returns the fields that a file contains for each object, by handle.
    static std::map<std::uint64_t, DwgRecord> contentOf(OxDbDatabase& of) {
        // The ids are recorded as handles, because an object has a different id in each database
        // but keeps its handle in the file. This makes the maps of two databases comparable.
        std::map<std::uint64_t, DwgRecord> content;
        for (std::size_t i = 0; i < of.objects().size(); ++i) {
            const SmartObject<OxDbObject> object(of.objects().idAt(i));
            // An erased object can't be opened and is skipped, so a drawing can equal its saved
            // copy, which lacks that object.
            if (!object) continue;
            DwgRecord record(DwgRecord::Ids::handles);
            DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, &of);
            EXPECT_EQ(object->dwgOutFields(&recorder), 0u);
            content.emplace(object->handle().value(), record);
        }
        return content;
    }

    // With false, an unknown handle isn't added, and the id stays null. The tests use that to see
    // that an object wasn't saved.
    OxDbObjectId idIn(OxDbDatabase& other, OxDbObjectId id) {
        OxDbObjectId found;
        other.getOxDbObjectId(found, false, id.handle());
        return found;
    }

    // Being declared first, the machine exists before the drawing and is destroyed after it.
    TestMachine machine;
    OxDbDatabase drawing{true};
    std::vector<OxDbObjectId> ids;
};

TEST_F(DrawingFile, MayContainNoObjects) {
    OxDbDatabase empty(false), again(false);
    ASSERT_EQ(writeDrawingFile(empty, path), 0u);
    EXPECT_EQ(readDrawingFile(again, path, false), 0u);
}

TEST_F(DrawingFile, ReadsBackWhatWasWritten) {
    drawing.setLunits(5);
    const OxDbObjectId erased = ids.back();
    // Otherwise the Bolt that is added during the save would get the erased entity as its partner.
    ids.pop_back();
    { OpenedObject<BoltEntity>(erased, OxDb::kForWrite)->erase(); }
    const OpenedObject<Bolt> openForWrite(ids[4], OxDb::kForWrite);
    openForWrite->name = CString(u'x', 1'000'000);  // fills a whole section of the file
    bool hasAdded = false;
    // Adds an object in the middle of the save. The flag limits this to one, since the added Bolt
    // is written too and calls the hook again. The comparison at the end shows whether the late
    // object reached the file.
    Bolt::onWrite = [&](BoltOf<OxDbObject>&) {
        if (!std::exchange(hasAdded, true)) add<Bolt>(11);
        return Quarn::eOk;
    };
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    EXPECT_EQ(openObjectCount(&drawing), 1);

    OxDbDatabase read(false);
    ASSERT_EQ(readDrawingFile(read, path, false), 0u);
    EXPECT_EQ(read.lunits(), 5);
    EXPECT_EQ(read.layerZero().handle(), drawing.layerZero().handle());
    EXPECT_EQ(read.objects().nextHandle(), drawing.objects().nextHandle());
    EXPECT_EQ(openObjectCount(&read), 0);
    EXPECT_TRUE(idIn(read, erased).isNull());
    const OpenedObject<Bolt> bolt(idIn(read, ids[5]));
    EXPECT_EQ(bolt->name, u"Bolt 5");
    EXPECT_EQ(bolt->partner, idIn(read, ids[4]));
    EXPECT_EQ(bolt->ownerId(), read.namedObjectsDictionaryId());
    EXPECT_FALSE(undo(&read));

    // Bolt 4 is still open for write, but SmartObject can open it all the same. If contentOf
    // skipped it, the maps would differ by one object.
    EXPECT_TRUE(contentOf(read) == contentOf(drawing));
}

TEST_F(DrawingFile, CanBeRecoveredIfAnyObjectIsIntact) {
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    const std::string whole = *readWholeFile(path);
    // Without its last 200 bytes the file still has intact objects. The first 200 bytes alone
    // contain none, which is an error even with recovery.
    for (const auto& [size, status] : {std::pair(whole.size() - 200, Quarn::eOk), {200, Quarn::eFileInternalErr}}) {
        ASSERT_TRUE(writeWholeFile(path, whole.substr(0, size)));
        OxDbDatabase recovered(false);
        EXPECT_EQ(readDrawingFile(recovered, path, true), status) << size;
    }
}

TEST_F(DrawingFile, ReportsWhyItCannotBeRead) {
    OxDbDatabase read(false);
    EXPECT_EQ(readDrawingFile(read, u"C:\\missing.dwg", false), 76u);
    ASSERT_TRUE(writeWholeFile(path, "no drawing"));
    EXPECT_EQ(readDrawingFile(read, path, false), 74u);
    EXPECT_EQ(readDrawingFile(read, u"C:\\", true), 74u);

    // A file of another format isn't treated as damaged.
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    std::string older = *readWholeFile(path);
    // This changes a single byte. The objects are intact and recovery is on, so the status shows
    // that the format is judged before anything is recovered.
    older[offsetof(drawing_file::Head, format)] = 1;
    ASSERT_TRUE(writeWholeFile(path, older));
    EXPECT_EQ(readDrawingFile(read, path, true), 9005u);

    // The file is larger than the available memory.
    const std::string huge = toMachinePath(path);
    // truncate can also extend a file: 2^43 bytes are 8 TiB, which take up hardly any space on a
    // file system with sparse files. The head still has the changed format, but the lack of memory
    // is reported first.
    ASSERT_EQ(truncate(huge.c_str(), off_t{1} << 43), 0);
    EXPECT_EQ(readDrawingFile(read, path, false), 6u);
}

TEST(DrawingFileChecksum, DetectsEveryErrorWithinAWord) {
    const std::string digits = "123456789";
    const auto sumOf = [](const std::string& text) { return drawing_file::checksumOf(std::as_bytes(std::span(text))); };
    EXPECT_EQ(sumOf(digits), 0xE3069283u);  // the known CRC-32C of these digits
    std::string record(64, 'x');
    const std::uint32_t sum = sumOf(record);
    // A sum of words modulo 65521 wouldn't detect these differences.
    for (std::uint32_t i = 1; i <= 65000; ++i) {
        // For i = 1 the word is 0x78787878 + 65521 = 0x78797869, where 0x78787878 is the original
        // "xxxx". The largest product, 65000 * 65521 = 4258865000, fits into 32 bits, and the
        // remainder keeps the sum below 2^32 as well. The remainder is never 0, so the word
        // differs from the original each time.
        std::uint32_t word = 0x78787878u + i * 65521 % 0x80000000u;
        std::memcpy(&record[8], &word, sizeof word);
        ASSERT_NE(sumOf(record), sum) << i;
    }
}

TEST_F(DrawingFile, KeepsObjectsWhoseClassIsMissing) {
    const auto content = contentOf(drawing);
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);

    unloadBoltClasses();
    OxDbDatabase without(false);
    ASSERT_EQ(readDrawingFile(without, path, false), 0u);
    const OxDbObjectId proxyId = idIn(without, ids[5]);
    EXPECT_EQ(OpenedObject<OxDbDictionary>(proxyId).status(), 303u);
    {
        const OpenedObject<OxDbProxyObject> proxy(proxyId, OxDb::kForWrite);
        EXPECT_EQ(proxy->originalClass()->dxfName, u"BOLT");
        EXPECT_EQ(proxy->originalClass()->appName, u"Bolts|for tests");
        EXPECT_EQ(proxy->ownerId(), without.namedObjectsDictionaryId());
        EXPECT_EQ(proxy->erase(), 0u);
        // Takes the erasure back, so that the object is saved below.
        EXPECT_EQ(proxy->erase(false), 0u);
        // Other filers get ids instead of handles.
        DwgIdCollector found;
        proxy->dwgOutFields(&found);
        EXPECT_EQ(found.hardPointerIds, std::vector{idIn(without, ids[4])});
        std::unique_ptr<OxRxObject> copy(proxy->clone());
        EXPECT_EQ(dynamic_cast<OxDbProxy&>(*copy).originalClass(), proxy->originalClass());
    }
    const OpenedObject<OxDbProxyEntity> entity(idIn(without, ids[10]), OxDb::kForWrite);
    for (const auto refused : {entity->erase(), entity->setColorIndex(1), entity->setLineWeight(5),
                               entity->setLayer(without.layerZero()), entity->transformBy(OxGeMatrix3d())})
        EXPECT_EQ(refused, 303u);  // not allowed by the flags of the class
    ASSERT_EQ(writeDrawingFile(without, u"C:\\without.dwg"), 0u);
    // The files are equal byte for byte: proxies write their fields and classes as they were read,
    // and neither the reversed erasure nor the refused changes leave a trace.
    EXPECT_TRUE(readWholeFile(u"C:\\without.dwg") == readWholeFile(path));

    // TearDown needs the classes too, because it unloads them once more.
    loadBoltClasses();
    OxDbDatabase with(false);
    ASSERT_EQ(readDrawingFile(with, u"C:\\without.dwg", false), 0u);
    EXPECT_EQ(contentOf(with), content);
    EXPECT_EQ(OpenedObject<Bolt>(idIn(with, ids[5]))->name, u"Bolt 5");
}

TEST_F(DrawingFile, ReadsObjectsOnDemand) {
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    OxDbDatabase read(false);
    OxDbObjectId added;
    int count = 0;
    Bolt::onRead = [&](BoltOf<OxDbObject>& bolt) {
        ++count;
        if (bolt.number != 2) return Quarn::eOk;
        const OxDbObjectId later = idIn(read, ids[7]);
        EXPECT_EQ(later.objectClass(), Bolt::desc());
        EXPECT_EQ(OpenedObject<Bolt>(later, OxDb::kForWrite)->name, u"Bolt 7");
        // An object that is still being read can't be opened in the usual way, but SmartObject
        // gets access to it and finds the name already read.
        EXPECT_EQ(OpenedObject<Bolt>(bolt.objectId()).status(), 83u);
        EXPECT_EQ(SmartObject<Bolt>(bolt.objectId(), OxDb::kForWrite)->name, u"Bolt 2");
        auto* made = new Bolt;
        // The new object must not take the handle of an object that is yet to be read. It gets the
        // next handle of the saved drawing, as is checked below.
        EXPECT_EQ(read.addOxDbObject(added, made), 0u);
        made->close();
        OpenedObject<Bolt>(later, OxDb::kForWrite)->assertWriteEnabled();
        return Quarn::eOk;
    };
    // Reading a drawing isn't a change to it, so even the object that the hook adds and the one
    // that it modifies must cause no notice.
    struct : OxDbDatabaseReactor {
        void objectAppended(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
        void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
        void objectModified(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
        int notices = 0;
    } listener;
    read.addReactor(&listener);
    ASSERT_EQ(readDrawingFile(read, path, false), 0u);
    // Bolt 7 isn't read a second time although the hook requested it early, and the Bolt made by
    // the hook isn't read at all.
    EXPECT_EQ(count, 10);
    read.removeReactor(&listener);
    EXPECT_EQ(listener.notices, 0);
    EXPECT_EQ(added.handle().value(), drawing.objects().nextHandle());
    EXPECT_EQ(openObjectCount(&read), 0);
    EXPECT_FALSE(undo(&read));
}

// Each object accesses the next one while it is read.
TEST_F(DrawingFile, LimitsTheDepthOfReading) {
    // The Bolts 11 to 1099 form a chain of 1089 objects, each of which is opened while the one
    // before it is being read.
    for (int i = 11; i < 1100; ++i) ids.push_back(add<Bolt>(i));
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    OxDbDatabase read(false);
    Bolt::onRead = [&](BoltOf<OxDbObject>& bolt) {
        const OxDbObjectId next = idIn(read, ids[std::min<std::size_t>(bolt.number + 1, ids.size() - 1)]);
        const SmartObject<OxDbObject> opened(next);
        return Quarn::eOk;
    };
    // Reading must end with a status before the nested calls use up the stack.
    EXPECT_EQ(readDrawingFile(read, path, false), 74u);
}

TEST_F(DrawingFile, RespectsTheStatusThatAnObjectReturns) {
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    const auto answer = [](Quarn::ErrorStatus status) {
        return [=](BoltOf<OxDbObject>& bolt) { return bolt.number == 4 ? status : Quarn::eOk; };
    };
    const auto isProxy = [&](OxDbDatabase& read) { return bool(OpenedObject<OxDbProxyObject>(idIn(read, ids[4]))); };

    Bolt::onRead = answer(Quarn::eMakeMeProxy);
    OxDbDatabase asked(false);
    EXPECT_EQ(readDrawingFile(asked, path, false), 0u);
    EXPECT_TRUE(isProxy(asked));

    Bolt::onRead = answer(Quarn::eInvalidInput);
    OxDbDatabase failed(false), recovered(false), again(false);
    OxDbAuditInfo audit;
    // This status ends a normal reading and is passed on. Recovery makes the object a proxy
    // instead and counts one error.
    EXPECT_EQ(readDrawingFile(failed, path, false), 3u);
    EXPECT_EQ(recoverDrawingFile(recovered, path, audit), 0u);
    EXPECT_EQ(audit.numErrors(), 1);
    EXPECT_TRUE(isProxy(recovered));
    // After a recovered drawing has been saved, it can be read without errors.
    ASSERT_EQ(writeDrawingFile(recovered, path), 0u);
    EXPECT_EQ(readDrawingFile(again, path, false), 0u);
    EXPECT_TRUE(isProxy(again));

    // The return type is written out because a lambda that only throws would return void. The
    // exception must not leave readDrawingFile, which turns it into a status.
    Bolt::onRead = [](BoltOf<OxDbObject>&) -> Quarn::ErrorStatus { throw OxDbAccessError(Quarn::eHeldForRead); };
    OxDbDatabase thrown(false);
    EXPECT_EQ(readDrawingFile(thrown, path, false), 9001u);
}

TEST_F(DrawingFile, BreaksRingsOfOwners) {
    const auto own = [&](int object, int owner) {
        OpenedObject<Bolt>(ids[object], OxDb::kForWrite)->setOwnerId(ids[owner]);
    };
    // Bolt 2 is owned by 4, 4 by 6 and 6 by 2, which closes a ring. Bolt 7 is attached to the ring
    // without being part of it, and Bolt 8 owns itself. Removing one owner is enough to break a
    // ring: Bolt 2 loses its owner, while 4, 6 and 7 keep theirs.
    own(2, 4), own(4, 6), own(6, 2), own(7, 6), own(8, 8);
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    OxDbDatabase read(false);
    ASSERT_EQ(readDrawingFile(read, path, false), 0u);
    const auto ownerOf = [&](int object) { return OpenedObject<Bolt>(idIn(read, ids[object]))->ownerId(); };
    EXPECT_TRUE(ownerOf(2).isNull());
    EXPECT_EQ(ownerOf(4), idIn(read, ids[6]));
    EXPECT_EQ(ownerOf(6), idIn(read, ids[2]));
    EXPECT_EQ(ownerOf(7), idIn(read, ids[6]));
    EXPECT_TRUE(ownerOf(8).isNull());
}

TEST_F(DrawingFile, OmitsObjectsOfErasedOwners) {
    const auto own = [&](int object, int owner) {
        OpenedObject<Bolt>(ids[object], OxDb::kForWrite)->setOwnerId(ids[owner]);
    };
    // Bolt 9 belongs to 3, 3 to 1 and 1 to 2. Erasing Bolt 2 thus takes away four of the 11
    // objects and leaves six Bolts and the entity.
    own(1, 2), own(3, 1), own(9, 3);  // an owner may have a higher handle than its objects
    { OpenedObject<Bolt>(ids[2], OxDb::kForWrite)->erase(); }
    const std::size_t all = ids.size();
    EXPECT_EQ(kivObjectsOfClass(&drawing, Bolt::desc()).size() + kivObjectsOfClass(&drawing, BoltEntity::desc()).size(),
              all - 4);
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    OxDbDatabase read(false);
    ASSERT_EQ(readDrawingFile(read, path, false), 0u);
    for (const int gone : {1, 2, 3, 9}) EXPECT_TRUE(idIn(read, ids[gone]).isNull()) << gone;
    EXPECT_FALSE(idIn(read, ids[4]).isNull());
    // Bolt 8 was only used by one of the erased objects.
    OxArray<OxDbObjectId> candidates;
    candidates.append(ids[8]);
    // purge keeps the ids of objects that nothing uses. Bolt 9, whose partner is Bolt 8, doesn't
    // count as a user, because its chain of owners ends at the erased Bolt 2.
    drawing.purge(candidates);
    EXPECT_EQ(candidates.length(), 1);
}

TEST_F(DrawingFile, PurgeFindsUnusedObjects) {
    { OpenedObject<BoltEntity>(ids[10], OxDb::kForWrite)->erase(); }  // the only user of bolt 9
    OxArray<OxDbObjectId> candidates;
    // Bolt 3 is the partner of Bolt 4, and a drawing can't do without the last two, so Bolt 9
    // alone remains.
    for (const OxDbObjectId& id : {ids[3], ids[9], drawing.layerZero(), drawing.namedObjectsDictionaryId()})
        candidates.append(id);
    drawing.purge(candidates);
    ASSERT_EQ(candidates.length(), 1);
    EXPECT_EQ(candidates[0], ids[9]);
}

TEST_F(DrawingFile, CannotContainObjectsOfUnregisteredClasses) {
    struct Unregistered : OxDbObject {
        OxRxClass* isA() const override { return nullptr; }
    };
    OxDbObjectId id;
    auto* const object = new Unregistered;
    ASSERT_EQ(drawing.addOxDbObject(id, object), 0u);
    object->close();
    EXPECT_EQ(writeDrawingFile(drawing, path), Quarn::eNotThatKindOfClass);
}

// After any failed save, the old file must be unchanged, and its folder must contain no other file.
TEST_F(DrawingFile, SurvivesAFailedSave) {
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    const auto before = readWholeFile(path);
    const auto expectUntouched = [&](const char* what) {
        EXPECT_TRUE(readWholeFile(path) == before) << what;
        const std::filesystem::directory_iterator files(machine->dataFolder + "/C");
        EXPECT_EQ(std::distance(begin(files), end(files)), 1) << what;
    };
    // With so many objects, the new file exceeds the size limit that is set below.
    for (int i = 11; i < 1000; ++i) ids.push_back(add<Bolt>(i));

    Bolt::onWrite = [&](BoltOf<OxDbObject>& bolt) { return bolt.number == 999 ? Quarn::eInvalidInput : Quarn::eOk; };
    EXPECT_EQ(writeDrawingFile(drawing, path), 3u);
    expectUntouched("an object can't be written");
    Bolt::onWrite = nullptr;

    EXPECT_EQ(writeDrawingFile(drawing, u"C:\\no folder\\drawing.dwg"), 9004u);

    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // A file may grow to 4096 bytes more than the old one has, so the save fails partway. The hard
    // limit stays as it is, since a process without privileges couldn't raise it again.
    const rlimit full{before->size() + 4096, limit.rlim_max};
    // By default this signal ends a process that exceeds the limit. If it is ignored, write
    // returns an error instead, as on a full disk.
    const auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_EQ(writeDrawingFile(drawing, path), 9004u);
    setrlimit(RLIMIT_FSIZE, &limit);
    expectUntouched("the disk is full");

    // The process ends while it is writing the file.
    if (const pid_t child = fork(); child == 0) {
        signal(SIGXFSZ, SIG_DFL);
        setrlimit(RLIMIT_FSIZE, &full);
        // _exit keeps the child, a copy of the test program, from running exit handlers or further
        // tests.
        _exit(writeDrawingFile(drawing, path));
    } else {
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status));
    }
    signal(SIGXFSZ, handler);
    // The files aren't counted here, because a killed process can't remove an unfinished file.
    EXPECT_TRUE(readWholeFile(path) == before);
}

}  // namespace
