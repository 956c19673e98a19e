/*
 * Tests how atoms get their numbers and names, how a name leads back to its atom, and how atoms
 * are filed in drawings. The top byte of a number tells the kind, and its highest bit marks atoms
 * made at run time. That bit also decides the filed form: such atoms are written with their name,
 * because another process may have given the same number to a different one. The filing tests
 * write an atom into a record and read it back, or read a record made by hand.
 */
#include "atoms/VyreAtom.h"

#include "atoms/AtomTable.h"
#include "editor/CommandLine.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivSettings.h"
#include "machine/Desktop.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

namespace {

// Passed as the kind of new atoms. Their numbers begin with 0x82, which is this top byte with the
// highest bit set.
constexpr VyreAtom anyDouble = 0x02000000;

CString nameOf(VyreAtom atom, bool localized = false) {
    return atom.name(localized);
}

// Returns 0 if no atom has this name.
std::uint32_t found(const char16_t* name) {
    VyreAtom atom = 77;
    const bool known = VyreAtom::lookup(name, atom);
    EXPECT_TRUE(known || atom == VyreAtom(77)) << "must be left unchanged";
    return known ? atom.id() : 0;
}

class AtomFilingTest : public DrawingTest {
protected:
    static DwgRecord written(VyreAtom atom) {
        DwgRecord record;
        DwgRecorder filer(record);
        EXPECT_EQ(atom.dwgOut(&filer, 1214), Quarn::eOk);
        return record;
    }
    static VyreAtom read(const DwgRecord& record, int version = 1214) {
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler);
        VyreAtom atom;
        EXPECT_EQ(atom.dwgIn(&filer, version), Quarn::eOk);
        return atom;
    }
    // Builds the record of an atom made at run time, its number and then its name, so that a
    // number can be paired with a name it doesn't have in this process.
    static VyreAtom read(std::uint32_t id, const char16_t* name) { return read(DwgRecord({id, CString(name)})); }
};

}  // namespace

TEST(VyreAtomTest, NewNamesGetAnAtomOfTheGivenKind) {
    const VyreAtom first = VyreAtom::findOrCreate(u"first width", anyDouble);
    EXPECT_EQ(first.id() & 0xFF000000, 0x82000000);
    // A kind that already has the highest bit set is the same kind, so both atoms take their
    // numbers from one sequence.
    EXPECT_EQ(VyreAtom::findOrCreate(u"second width", VyreAtom(0x82000000)).id(), first.id() + 1);
    EXPECT_EQ(VyreAtom::findOrCreate(u"first width", VyreAtom(0x01000000)), first) << "even if the kind differs";
    EXPECT_EQ(VyreAtom::findOrCreate(u"", anyDouble), VyreAtom());
    // The explicit length keeps the text after the null character. Without it the string would be
    // empty, and this would repeat the case above.
    EXPECT_EQ(VyreAtom::findOrCreate(CString(u"\0width", 6), anyDouble), VyreAtom())
        << "the name begins with a null character";
    EXPECT_EQ(found(u"first width"), first.id());
    EXPECT_EQ(nameOf(first, true), u"first width");
    EXPECT_EQ(found(u"First width"), 0) << "names are case-sensitive";
    EXPECT_EQ(found(u"no such name"), 0);
    EXPECT_EQ(nameOf(0x7F000001), u"");
}

// The setting that shows conflicts on the command line is read only once, at the first conflict. No other test in this
// program may cause one.
TEST(VyreAtomTest, RegisteredNamesAreNeverReplacedAndConflictsAreReported) {
    Machine::current()
        .registry.createKey(HKEY_CURRENT_USER, KivSettings::keyOf(u"VyreAtom"))
        .setNumber(u"DisplayReverseLookupErrors", 1);
    // The sink captures nothing, so the list that it fills has to be static.
    static std::vector<CString> printed;
    const CommandLineSink before = setCommandLineSink([](const CString& text) { printed.push_back(text); });
    auto& reports = Machine::current().desktop.debugOutput;
    reports.clear();

    const VyreAtom width = 0x0200F001, height = 0x0200F002;
    width.registerName(u"test.width", u"Test %s", true);
    // Registering an atom again is no conflict. It keeps its first names, and "Test wide" becomes
    // one more name by which it can be found.
    width.registerName(u"test.wide", u"Test wide", true);
    EXPECT_TRUE(reports.empty());
    EXPECT_EQ(nameOf(width, true), u"Test %s");
    EXPECT_EQ(found(u"Test wide"), width.id());

    // The first call collides on the global name and the second on the localized one, which gives
    // one report each. A taken name keeps its atom, but the free name "Test height" is still
    // entered. The last two calls, with an empty global name and with the null atom, are ignored
    // without a report.
    height.registerName(u"test.width", u"Test height", true);
    height.registerName(u"test.height", u"Test wide", true);
    height.registerName(u"", u"Nothing", true);
    VyreAtom().registerName(u"test.none", u"None", true);
    EXPECT_EQ(CString(VyreAtom().name(true)), u"");
    EXPECT_EQ(found(u"test.width"), width.id());
    EXPECT_EQ(found(u"Test height"), height.id());
    EXPECT_EQ(found(u"Nothing"), 0);

    // The comparison is exact. The two texts also differ in the colon after "found", and the "%s"
    // must appear unchanged, so a name can't serve as a format string.
    const std::vector<CString> expected = {
        u"\r\n**********\r\nReverse lookup found {0x0200F001,'test.width','Test %s'}.\r\n"
        u"{0x0200F002,'test.width','Test height'} global must be unique.\r\n**********\r\n",
        u"\r\n**********\r\nReverse lookup found: {0x0200F001,'test.width','Test %s'}.\r\n"
        u"{0x0200F002,'test.height','Test wide'} local must be unique.\r\n**********\r\n"};
    EXPECT_EQ(std::vector(reports.begin(), reports.end()), expected);
    EXPECT_EQ(printed, expected);
    setCommandLineSink(before);
}

TEST(VyreAtomTest, NamesWithoutReverseLookupCanGetAnotherAtom) {
    const VyreAtom shown = 0x0200F003;
    // The last argument keeps the name out of the lookup. findOrCreate therefore doesn't see it
    // and makes a new atom, to which the name leads from then on.
    shown.registerName(u"test.unlisted", u"Unlisted", false);
    EXPECT_EQ(found(u"test.unlisted"), 0);
    const VyreAtom other = VyreAtom::findOrCreate(u"test.unlisted", anyDouble);
    EXPECT_NE(other, shown);
    EXPECT_EQ(found(u"test.unlisted"), other.id());
}

// Names of user-defined attributes begin with a GUID, and have a separate atom for each kind of value. Some names of
// objects begin with a GUID too, but such a name has only one atom.
TEST(VyreAtomTest, UserDefinedAttributesHaveAnAtomForEachKindOfValue) {
    // Both names begin with the same 32 digits, so the rest decides: "Lanes" gets an atom for each
    // kind, ".png" a single one.
    const CString guid = u"0123456789abcdef0123456789abcdef", lanes = guid + u"Lanes", picture = guid + u".png";
    const VyreAtom whole = VyreAtom::findOrCreate(lanes, VyreAtom(0x01000000));
    const VyreAtom decimal = VyreAtom::findOrCreate(lanes, anyDouble);
    EXPECT_EQ(decimal.id() >> 24, 0x82u);
    EXPECT_EQ(decimal.name(true), lanes);
    EXPECT_EQ(VyreAtom::findOrCreate(lanes, anyDouble), decimal);
    // A lookup by name alone has no kind to go by. Here it gives the atom that was made first.
    EXPECT_EQ(found(lanes), whole.id());
    EXPECT_EQ(VyreAtom::findOrCreate(picture, {}), VyreAtom::findOrCreate(picture, anyDouble));
}

TEST(VyreAtomTest, NoAtomIsCreatedIfItsKindHasNoNumbersLeft) {
    // The argument limits the numbers of each kind. With 2, the third request gets the null atom
    // and leaves no entry for "c", so that name can still be used with another kind.
    AtomTable table(2);
    EXPECT_EQ(table.create(u"a", anyDouble), VyreAtom(0x82000001));
    EXPECT_EQ(table.create(u"b", anyDouble), VyreAtom(0x82000002));
    EXPECT_EQ(table.create(u"c", anyDouble), VyreAtom());
    EXPECT_EQ(table.find(u"c"), nullptr);
    EXPECT_EQ(table.create(u"c", VyreAtom()), VyreAtom(0x80000001)) << "another kind has its own numbers";
}

TEST(VyreAtomTest, AtomsAreSortedByTheCharactersOfTheirLocalizedNames) {
    const VyreAtom root = 1, parcels = 2, unnamed = 0x0200FFFF;  // "Root", "Parcels"
    const VyreAtom small = VyreAtom::findOrCreate(u"a small letter", anyDouble);
    // The expected order is the empty name, "Parcels", "Root", "a small letter". Capitals have
    // lower character codes than small letters; if case were ignored, the last name would come
    // before "Parcels".
    for (const auto& [a, b] : {std::pair{unnamed, parcels}, {parcels, root}, {root, small}}) {
        EXPECT_EQ(compareAtomNames(a, b), -1);
        EXPECT_EQ(compareAtomNames(b, a), 1);
        EXPECT_EQ(compareAtomNames(a, a), 0);
    }
}

TEST(VyreAtomTest, MemoryUsageIncludesEveryCopyOfAName) {
    const CString name = u"memory";
    const std::uint64_t before = atomTableMemoryUsage(), text = sizeof name + 2 * name.GetAllocLength();
    // The name must be new, or findOrCreate would return the existing atom and the usage wouldn't
    // grow. Three copies of the text are expected, each with two bytes for every allocated
    // character.
    VyreAtom::findOrCreate(name, anyDouble);
    EXPECT_EQ(atomTableMemoryUsage() - before, 24 + 16 + 2 * text + 16 + text);
}

TEST_F(AtomFilingTest, OnlyAtomsCreatedAtRunTimeAreFiledWithTheirName) {
    EXPECT_EQ(written(2), DwgRecord({std::uint32_t{2}}));
    EXPECT_EQ(read(written(4242)), VyreAtom(4242)) << "even if there is no such atom";

    const VyreAtom atom = VyreAtom::findOrCreate(u"filed width", anyDouble);
    EXPECT_EQ(written(atom), DwgRecord({atom.id(), CString(u"filed width")}));
    EXPECT_EQ(read(written(atom)), atom);
    // The highest bit says that a name must identify the atom. Without a name it is read as the
    // null atom, while 4242 above is kept by its number alone.
    EXPECT_EQ(read(written(0x82FFFFFF)), VyreAtom()) << "the atom has no name";
}

TEST_F(AtomFilingTest, TypedNamesOfOtherModulesAtomsAreFiledAsText) {
    const VyreAtom gauge = 0x041F5001, unnamed = 0x041F5002;
    gauge.registerName(u"test.gauge", u"Gauge", true);
    const auto typed = [](VyreAtom atom) {
        DwgRecord record;
        DwgRecorder filer(record);
        EXPECT_EQ(atom.dwgOutTyped(&filer, 1214), Quarn::eOk);
        return record;
    };
    // The highest bit gives the atom the filed form of one made at run time: 0x041F5001 is written
    // as 0x841F5001, followed by the localized name. Reading finds "Gauge" and returns the
    // original number.
    EXPECT_EQ(typed(gauge), DwgRecord({gauge.id() | 0x80000000, u"Gauge"}))
        << "the atom's module may not be loaded next time";
    EXPECT_EQ(read(typed(gauge)), gauge);
    // A built-in atom, an atom without a name and an atom made at run time are written just as
    // dwgOut does it.
    for (const VyreAtom atom : {VyreAtom(2), unnamed, VyreAtom::findOrCreate(u"typed", {})})
        EXPECT_EQ(typed(atom), written(atom));
}

TEST_F(AtomFilingTest, TheNumbersOfTwoStylesAreExchangedInOldVersions) {
    // 175 and 229 are the first and last versions in which 99 is read as 100; 174 and 230 lie just
    // outside. The exchange happens while reading, since the record is the same each time.
    for (auto [version, id] : {std::pair{174, 99}, {175, 100}, {229, 100}, {230, 99}})
        EXPECT_EQ(read(written(99), version), VyreAtom(std::uint32_t(id))) << version;
    EXPECT_EQ(read(written(100), 200), VyreAtom(99));
}

// If a number was assigned by another process, its atom is found by name, and the drawing remembers the new number.
TEST_F(AtomFilingTest, AtomsOfAnotherProcessAreFoundByName) {
    // The new numbers are stored in the drawing set here, so this must come before the first read.
    // It is reset at the end, or it would still point to the drawing of a finished test.
    getVyreBaseServices()->setProcessingDatabase(&drawing);
    const VyreAtom depth = VyreAtom::findOrCreate(u"depth", anyDouble);
    EXPECT_EQ(read(0x82777777, u"depth"), depth);
    // The number is the same as before but the name is unknown, so a new atom is made, with the
    // kind taken from the number's top byte.
    EXPECT_EQ(read(0x82777777, u"another depth").id() & 0xFF000000, 0x82000000);
    const VyreAtom fresh = read(0x84777777, u"fresh");
    EXPECT_EQ(fresh.id() & 0xFF000000, 0x84000000);
    EXPECT_EQ(found(u"fresh"), fresh.id());

    const auto& data = *VyreDatabaseDataVyreBase::of(&drawing);
    EXPECT_EQ(data.findIdRemap(0x82777777), depth.id()) << "the first number is kept";
    EXPECT_EQ(data.findIdRemap(0x84777777), fresh.id());
    getVyreBaseServices()->setProcessingDatabase(nullptr);
}
