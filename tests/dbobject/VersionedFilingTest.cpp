/*
 * Checks that a versioned object files a class version with its fields and judges that version
 * when it is read. The public filing functions pass an accepted version on to the overrides of
 * Road, which store it for the tests. The drawing tests record an object, replace the version in
 * the record and play it back, then compare the status and the notes kept for the drawing. These
 * notes accumulate, so the order of reads matters.
 */
#include "dbobject/base/VersionedFiling.h"

#include "database/OxDbAuditInfo.h"
#include "dbobject/base/VyreDbObject.h"
#include "dbobject/base/VyreImpObj.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "filers/DxfRecord.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivDrawingState.h"
#include "support/DrawingTest.h"

namespace {

// Must be a constant expression: current - 1 and current + 1 have type int, and putting them into
// the int16 fields in braces would otherwise be a narrowing error.
constexpr std::int16_t current = vyreCurrentObjectVersion();

// A product object that stores the version with which its fields were read.
class Road : public VyreDbObject {
public:
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        readVersion = version;
        return filer->readInt32(lanes);
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const override {
        return filer->writeInt32(lanes);
    }
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override {
        readVersion = version;
        resbuf lane;
        const auto status = filer->readItem(lane);
        lanes = lane.resval.rlong;
        return status;
    }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const override {
        return filer->writeItem(90, lanes);
    }

    std::int32_t lanes = 2;
    // Stays 0 until a reading override runs, which shows that a rejected version never got that
    // far.
    int readVersion = 0;
};

class VersionedFilingTest : public DrawingTest {
protected:
    // The order of these members matters: the object gets its id, is opened for writing through
    // it, and is then bound as a Road. It stays open for the whole test.
    const OxDbObjectId id = add(new Road);
    OpenedObject<VyreDbObject> opened{id, OxDb::kForWrite};
    Road& road = dynamic_cast<Road&>(*opened);
    VyreDatabaseDataVyreBase& data = *VyreDatabaseDataVyreBase::of(&drawing);

    // Returns the object's record, in which the class version is replaced by `version`.
    template <class Object>
    static DwgRecord recordWith(std::int16_t version, const Object& object,
                                OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler) {
        DwgRecord record;
        DwgRecorder recorder(record, type);
        EXPECT_EQ(object.dwgOutFields(&recorder), Quarn::eOk);
        auto values = record.values();
        // The version is located by its value, not its position: the first recorded value equal to
        // the current version is taken for it.
        const auto found = std::ranges::find(values, DwgValue(vyreCurrentObjectVersion()));
        EXPECT_NE(found, values.end());
        *found = version;
        return DwgRecord(values);
    }
};

// older and newer are the notes expected after reading. Of the rejected versions, only current + 1
// leaves a note; 126 and -5 leave neither.
const struct {
    std::int16_t version;
    Quarn::ErrorStatus status;
    bool older, newer;
} versions[] = {
    {126, Quarn::eMakeMeProxy, false, false},        {127, Quarn::eOk, true, false},
    {current - 1, Quarn::eOk, true, false},          {current, Quarn::eOk, false, false},
    {current + 1, Quarn::eMakeMeProxy, false, true}, {-5, Quarn::eMakeMeProxy, false, false},
};

}  // namespace

TEST_F(VersionedFilingTest, ReadsOldVersionsAndNotesThemForTheDrawing) {
    for (const auto& c : versions) {
        SCOPED_TRACE(c.version);
        // Each case needs its own database, because the highest version and the notes would carry
        // over to the next case.
        OxDbDatabase other;
        const OxDbObjectId there = addTo(other, new Road);
        auto& met = *VyreDatabaseDataVyreBase::of(&other);
        const OpenedObject<VyreDbObject> object(there, OxDb::kForWrite);
        // The copy has to come first: for version 127, the highest version must still be 0 after
        // the copy and becomes 127 with the file. In reverse order, the 127 would already be
        // there.
        for (const auto type : {OxDbDwgFiler::kCopyFiler, OxDbDwgFiler::kFileFiler}) {
            const DwgRecord record = recordWith(c.version, road, type);
            DwgPlayer player(record, type, &other);
            EXPECT_EQ(object->dwgInFields(&player), c.status);
            // The highest version found in files is recorded for each drawing. It includes versions that can't be read,
            // but not those of copied objects.
            EXPECT_EQ(met.highestVersion(), type == OxDbDwgFiler::kFileFiler ? std::max<int>(c.version, 0) : 0);
        }
        EXPECT_EQ(met.hasOlderObjects(), c.older);
        EXPECT_EQ(met.hasNewerObjects(), c.newer);
        EXPECT_EQ(dynamic_cast<Road&>(*object).readVersion, c.status ? 0 : c.version);
    }
}

TEST_F(VersionedFilingTest, AcceptsTheSameVersionsForImplementations) {
    for (const auto& c : versions) {
        VyreImpObj implementation;
        const DwgRecord record = recordWith(c.version, implementation);
        DwgPlayer player(record);
        EXPECT_EQ(implementation.dwgInFields(&player), c.status) << c.version;
    }
}

TEST_F(VersionedFilingTest, NotesThatTheDrawingIsReadForRecovery) {
    OxDbAuditInfo audit;
    const DwgRecord record = recordWith(current, road);
    DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing, &audit);
    EXPECT_FALSE(data.isAuditing());
    EXPECT_EQ(road.dwgInFields(&player), Quarn::eOk);
    EXPECT_TRUE(data.isAuditing());
    EXPECT_TRUE(KivDrawingState::of(&drawing)->isAudited());
}

TEST_F(VersionedFilingTest, SupportsDxfGroupsButNotDxfFiles) {
    road.lanes = 3;
    DxfRecord bag, groups, file;
    DxfRecordFiler toBag(bag), toGroups(groups, OxDbDxfFiler::kOtherFiler), toFile(file, OxDbDxfFiler::kFileFiler);
    EXPECT_EQ(road.dxfOutFields(&toBag), Quarn::eOk);
    EXPECT_EQ(bag.toText(), "100 \"VyreDbObject\"\n90 3\n");
    EXPECT_EQ(road.dxfOutFields(&toGroups), Quarn::eOk);
    EXPECT_EQ(groups.toText(), "100 \"VyreDbObject\"\n170 " + std::to_string(current) + "\n90 3\n");
    EXPECT_EQ(road.dxfOutFields(&toFile), Quarn::eNotImplementedYet);
    EXPECT_TRUE(file.groups.empty());

    // The same list is accepted below with kOtherFiler, so the error comes from the type of the
    // filer and not from the groups.
    DxfRecordFiler fromFile(groups, OxDbDxfFiler::kFileFiler);
    EXPECT_EQ(road.dxfInFields(&fromFile), Quarn::eBadDxfSequence);
    EXPECT_FALSE(fromFile.errorText().IsEmpty());

    // Lists of DXF groups can be read if they were written with an older version. If a list contains no version, the
    // current one is used.
    const struct {
        DxfRecord record;
        Quarn::ErrorStatus status;
        int version;
    } cases[] = {
        {bag, Quarn::eOk, current},
        {groups, Quarn::eOk, current},
        {{{{100, u"VyreDbObject"}, {170, 5}, {90, 3}}}, Quarn::eOk, 5},
        {{{{100, u"VyreDbObject"}, {170, current + 1}, {90, 3}}}, Quarn::eMakeMeProxy, 0},
        {{{{100, u"VyreDbStyle"}, {90, 3}}}, Quarn::eBadDxfSequence, 0},
    };
    for (const auto& c : cases) {
        DxfRecord record = c.record;
        DxfRecordFiler reader(record, OxDbDxfFiler::kOtherFiler, &drawing);
        // Without this, a rejected list would be compared with the 3 lanes read in an earlier
        // case.
        road.lanes = road.readVersion = 0;
        EXPECT_EQ(road.dxfInFields(&reader), c.status) << record.toText();
        EXPECT_EQ(road.readVersion, c.version);
        EXPECT_EQ(road.lanes, c.status ? 0 : 3);
    }
    // The rejected current + 1 causes this note. Version 5 was accepted from a list, yet it isn't
    // noted as older, unlike old versions in drawing records.
    EXPECT_TRUE(data.hasNewerObjects());
    EXPECT_FALSE(data.hasOlderObjects());
}
