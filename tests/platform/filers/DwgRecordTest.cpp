/*
 * Checks a record that stores a sequence of typed values, and the filers that write and read it.
 * DwgRecorder appends values to a DwgRecord, and DwgPlayer reads them in the same order; a record
 * can also be turned into a list or a text and back. Sample has a field of each kind and uses one
 * method for both directions. Both filers keep their first error, so it is enough to check the
 * status after the last field. Other tests read cut, damaged or mistyped records, which must give
 * a status.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "filers/DwgIdCollector.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

namespace {

// A class with a field of each kind.
struct Sample {
    bool flag = true;
    std::uint8_t byte = 200;
    std::int16_t small = -2;
    std::uint16_t usmall = 65535;
    std::int32_t number = -3;
    std::uint32_t unumber = 4000000000;
    std::int64_t large = std::numeric_limits<std::int64_t>::min();
    std::uint64_t ularge = std::numeric_limits<std::uint64_t>::max();
    double real = 0.1;
    OxGePoint2d point2d{1, 2};
    OxGeVector2d vector2d{3, 4};
    OxGePoint3d point3d{5, 6, 7};
    OxGeVector3d vector3d{8, 9, 10};
    // The length of 10 is given because the text contains a zero character, at which a plain
    // literal would end. The last character is half of a surrogate pair, so the text isn't valid
    // UTF-16 but must survive unchanged.
    CString text = std::u16string(u"Road\0\"1\"\\\xD800", 10);
    OxDbSoftPointerId softPointer{OxDbObjectId(11)};
    OxDbHardPointerId hardPointer{OxDbObjectId(12)};
    OxDbSoftOwnershipId softOwnership{OxDbObjectId(13)};
    OxDbHardOwnershipId hardOwnership;

    // Reads with a FieldReader and writes with a FieldWriter, so both directions have the same
    // order, which sampleText must follow too. The calls go on after a failed value, and status()
    // returns the first error.
    template <class Fields>
    Quarn::ErrorStatus fields(Fields record) {
        record.value(flag), record.value(byte), record.value(small), record.value(usmall);
        record.value(number), record.value(unumber), record.value(large), record.value(ularge);
        record.value(real), record.value(point2d), record.value(vector2d), record.value(point3d);
        record.value(vector3d), record.value(text), record.value(softPointer), record.value(hardPointer);
        record.value(softOwnership), record.value(hardOwnership);
        return record.status();
    }
};
// Must equal the number of values in fields(), so that the test with failAt reaches each call.
constexpr int sampleFields = 18;

DwgRecord sampleRecord() {
    DwgRecord record;
    DwgRecorder recorder(record);
    EXPECT_EQ(Sample().fields(FieldWriter(&recorder)), 0u);
    return record;
}

const char sampleText[] = R"(Bool 1
UInt8 200
Int16 -2
UInt16 65535
Int32 -3
UInt32 4000000000
Int64 -9223372036854775808
UInt64 18446744073709551615
Double 0.1
Point2d 1 2
Vector2d 3 4
Point3d 5 6 7
Vector3d 8 9 10
Text "Road\u0000\"1\"\\\uD800"
SoftPointerId 11
HardPointerId 12
SoftOwnershipId 13
HardOwnershipId 0
)";

TEST(DwgRecord, StoresEveryKindOfValueForEveryFilerType) {
    for (const auto type :
         {OxDbDwgFiler::kFileFiler, OxDbDwgFiler::kCopyFiler, OxDbDwgFiler::kUndoFiler, OxDbDwgFiler::kIdXlateFiler,
          OxDbDwgFiler::kDeepCloneFiler, OxDbDwgFiler::kPurgeFiler, OxDbDwgFiler::kWblockCloneFiler}) {
        DwgRecord record;
        DwgRecorder recorder(record, type);
        Sample().fields(FieldWriter(&recorder));
        EXPECT_EQ(record.toText(), sampleText);

        // Each field differs from the sample, so a value that isn't read shows up in the second
        // record. The last id is 1 because the sample has a null id there.
        Sample blank{false, 0, 0, 0, 0, 0, 0, 0, 0, {}, {}, {}, {}, {}, {}, {}, {}, OxDbObjectId(1)};
        DwgPlayer player(record, type);
        EXPECT_EQ(blank.fields(FieldReader(&player)), 0u);
        EXPECT_EQ(player.remaining(), 0u);
        DwgRecord again;
        DwgRecorder second(again, type);
        blank.fields(FieldWriter(&second));
        EXPECT_EQ(again, record);
    }
}

TEST(DwgRecord, CanBeEditedAsAListOrAsText) {
    const DwgRecord record = sampleRecord();
    EXPECT_EQ(DwgRecord(record.values()), record);
    EXPECT_EQ(*DwgRecord::fromText(sampleText), record);

    // The type of each value chooses its kind, so 1214 needs the cast to become an Int16.
    auto list = DwgRecord{std::int16_t{1214}, u"Road 1", OxDbHardPointerId(), true}.values();
    list[0] = std::int16_t{1213};
    // Removes the null id. The insertion at index 1 then moves the text to index 2, where it is
    // checked below.
    list.erase(list.begin() + 2);
    list.insert(list.begin() + 1, DwgValue(DwgKind::Bytes, "\x01\xFF", 2));
    EXPECT_EQ(DwgRecord(list).toText(), "Int16 1213\nBytes 01 FF\nText \"Road 1\"\nBool 1\n");
    EXPECT_EQ(list[2].as<CString>(), u"Road 1");

    // These are an unknown kind, a missing or surplus value, a number beyond the range, values of
    // the wrong form, texts without quotes or with a broken escape, and incomplete or invalid hex
    // digits.
    for (const char* bad : {"Int17 1", "Int16", "Int16 1 2", "Int16 70000", "Bool x", "Point2d 1", "Text \"a", "Text a",
                            "Text \"\\u12", "Bytes 1", "Bytes 0G"})
        EXPECT_FALSE(DwgRecord::fromText(bad)) << bad;
}

TEST(DwgRecord, CanBeWrittenToAnyFiler) {
    DwgRecord record = sampleRecord();
    // The ids 11, 12 and 13 become 22, 24 and 26, while the null id stays null.
    record.changeIds([](DwgKind, OxDbObjectId id) { return OxDbObjectId(id.value() * 2); });

    DwgIdCollector ids;
    EXPECT_EQ(record.writeTo(&ids), 0u);
    EXPECT_EQ(ids.softPointerIds, std::vector{OxDbObjectId(22)});
    EXPECT_EQ(ids.hardPointerIds, std::vector{OxDbObjectId(24)});
    EXPECT_EQ(ids.softOwnershipIds, std::vector{OxDbObjectId(26)});
    EXPECT_TRUE(ids.hardOwnershipIds.empty());  // null ids are left out
    std::int32_t untouched = -1;
    // The collector can't be read from. It refuses the call without keeping an error, so its own
    // status remains 0.
    EXPECT_EQ(ids.readInt32(untouched), 1u);
    EXPECT_EQ(ids.filerStatus(), 0u);

    // If the other record stores ids in a different form, each value is written separately.
    DwgRecord handles(DwgRecord::Ids::handles);
    DwgRecorder recorder(handles);
    EXPECT_EQ(record.writeTo(&recorder), 0u);
    EXPECT_EQ(handles.values().size(), std::size_t{sampleFields});
    // Index 13 is the text, which is the same whatever form the ids have. Index 14 is the soft
    // pointer.
    EXPECT_EQ(handles.values()[13], record.values()[13]);
    EXPECT_EQ(handles.values()[14].as<std::uint64_t>(), 0u);  // the id is in no drawing
}

// The kinds within a group can be read as each other.
TEST(DwgPlayer, RefusesToReadAValueAsAnotherKind) {
    const std::vector<std::vector<std::string>> groups{
        {"Bool"},
        {"UInt8"},
        {"Int16", "UInt16"},
        {"Int32", "UInt32"},
        {"Int64", "UInt64"},
        {"Double"},
        {"Point2d"},
        {"Vector2d"},
        {"Point3d"},
        {"Vector3d"},
        {"Text"},
        {"SoftPointerId", "HardPointerId", "SoftOwnershipId", "HardOwnershipId"}};
    const auto groupOf = [&](const std::string& kind) {
        for (std::size_t i = 0; i < groups.size(); ++i)
            if (std::ranges::find(groups[i], kind) != groups[i].end()) return i;
        return groups.size();
    };
    const auto record = sampleRecord();
    for (const DwgValue& value : record.values()) {
        const DwgRecord one{value};
        const std::string written = one.toText().substr(0, one.toText().find(' '));
// Tries to read one value as each kind. Each attempt needs a new player, because a player that has
// refused once also fails afterwards. An Int16, for example, gives 0 as UInt16 but 74 as Int32.
#define READ(Type, Name)                                                                  \
    {                                                                                     \
        DwgPlayer player(one);                                                            \
        DwgVariable<Type> read{};                                                         \
        EXPECT_EQ(player.read##Name(read), groupOf(written) == groupOf(#Name) ? 0u : 74u) \
            << written << " read as " << #Name;                                           \
    }
        OXDB_FIELD_TYPES(READ)
#undef READ
    }
}

TEST(DwgPlayer, SharesRepeatedStrings) {
    // The two long texts have the same length and differ in one character, so the comparison below
    // would notice if they were mixed up.
    const DwgRecord record{u"Road", u"", u"C-ROAD-1-EDGE", u"C-ROAD-2-EDGE", u"Road", u"C-ROAD-1-EDGE"};
    RepeatedTexts texts;
    DwgPlayer player(record.bytes(), record.ids(), OxDbDwgFiler::kFileFiler, nullptr, nullptr, &texts);
    std::vector<CString> read(6);
    for (CString& text : read) EXPECT_EQ(player.readText(text), Quarn::eOk);
    EXPECT_EQ(read,
              (std::vector<CString>{u"Road", u"", u"C-ROAD-1-EDGE", u"C-ROAD-2-EDGE", u"Road", u"C-ROAD-1-EDGE"}));
    // Compares the addresses of the characters: both strings must share one buffer.
    EXPECT_EQ(read[0].GetString(), read[4].GetString());
}

TEST(DwgPlayer, KeepsTheFirstErrorAndTheCallersVariable) {
    DwgRecord record{std::int32_t{7}, true, std::int32_t{8}};
    DwgPlayer player(record);
    std::int32_t number = -1;
    CString text = u"kept";
    OxDbObjectId id(5);
    EXPECT_EQ(player.readInt32(number), 0u);
    EXPECT_EQ(player.readText(text), 74u);
    EXPECT_EQ(player.readInt32(number), 74u);
    EXPECT_EQ(player.readSoftPointerId(id), 74u);
    // A later status doesn't replace the first one.
    player.setFilerStatus(41);
    EXPECT_EQ(player.filerStatus(), 74u);
    EXPECT_EQ(number, 7);
    EXPECT_EQ(text, u"kept");
    EXPECT_EQ(id, OxDbObjectId(5));

    record.cutTo(record.size() - 1);  // ends in the middle of the last value
    DwgPlayer cut(record);
    bool flag;
    EXPECT_EQ(cut.readInt32(number), 0u);
    EXPECT_EQ(cut.readBool(flag), 0u);
    // The kind is right but the data ends too early, which gives 41. A value of another kind gave
    // 74 above.
    EXPECT_EQ(cut.readInt32(number), 41u);
    // With parentheses instead of braces, this would declare a function.
    DwgPlayer empty{DwgRecord()};
    EXPECT_EQ(empty.readBool(flag), 41u);
}

TEST(DwgPlayer, JoinsConsecutiveBlocks) {
    DwgRecord record;
    DwgRecorder recorder(record);
    recorder.writeBytes("0123456789abcdef", 16);
    recorder.writeBytes("gh", 2);
    recorder.writeBytes("", 0);
    recorder.writeUInt8(1);

    // readBytes adds no terminator, so the zeros end the strings that are compared below.
    char block[17] = {};
    std::uint8_t byte = 0;
    DwgPlayer player(record);
    EXPECT_EQ(player.readBytes(block, 8), 0u);
    EXPECT_STREQ(block, "01234567");
    // Takes the remaining 8 bytes of the first block and both bytes of the second.
    EXPECT_EQ(player.readBytes(block, 10), 0u);
    EXPECT_STREQ(block, "89abcdefgh");
    EXPECT_EQ(player.readUInt8(byte), 0u);  // skips the empty block

    DwgPlayer tooFar(record);
    block[0] = 'x';
    // The blocks have 16 + 2 + 0 = 18 bytes together. The length is checked before anything is
    // copied, so the 'x' remains.
    EXPECT_EQ(tooFar.readBytes(block, 19), 74u);
    EXPECT_EQ(block[0], 'x');
    DwgPlayer amidst(record);
    EXPECT_EQ(amidst.readBytes(block, 1), 0u);
    // A block that was read in part must be finished before a value of another kind can follow.
    EXPECT_EQ(amidst.readUInt8(byte), 74u);
}

TEST(DwgPlayer, CanBeMadeToFailAtAnyCall) {
    const DwgRecord record = sampleRecord();
    for (int n = 1; n <= sampleFields; ++n) {
        DwgPlayer player(record);
        player.failAt(n, 6);
        EXPECT_EQ(Sample().fields(FieldReader(&player)), 6u);
        DwgRecord written;
        DwgRecorder recorder(written);
        recorder.failAt(n, 6);
        EXPECT_EQ(Sample().fields(FieldWriter(&recorder)), 6u);
        // The calls before n have stored n - 1 values, and the calls after it store nothing,
        // because the error remains.
        EXPECT_EQ(written.values().size(), std::size_t(n - 1));
    }
}

TEST(DwgPlayer, AcceptsPointersOnlyForUndo) {
    int place = 0;
    DwgRecord record;
    void* address = nullptr;
    // The refused call must leave the record empty, because the undo player below expects the
    // address as its first value.
    EXPECT_EQ(DwgRecorder(record, OxDbDwgFiler::kCopyFiler).writeAddress(&place), 1u);
    EXPECT_EQ(DwgRecorder(record, OxDbDwgFiler::kUndoFiler).writeAddress(&place), 0u);
    EXPECT_EQ(DwgPlayer(record, OxDbDwgFiler::kFileFiler).readAddress(address), 1u);
    EXPECT_EQ(DwgPlayer(record, OxDbDwgFiler::kUndoFiler).readAddress(address), 0u);
    EXPECT_EQ(address, &place);
}

// A count in a damaged record must not determine how much memory is allocated or skipped.
TEST(DwgPlayer, StopsAtDamagedValues) {
    for (const char* tag : {"\x21", "\x20", "\x06", "\x7F", "\x00"}) {
        // The tag is followed by four bytes that form the number 2^31 - 1 in little-endian order,
        // but only three more bytes exist. The length of 1 is given because the tag "\x00" would
        // otherwise become an empty string.
        const std::string bytes = std::string(tag, 1) + "\xFF\xFF\xFF\x7Fxyz";
        const DwgRecord record({reinterpret_cast<const std::byte*>(bytes.data()), bytes.size()},
                               DwgRecord::Ids::session);
        CString text;
        char block[8];
        const auto status = DwgPlayer(record).readText(text);
        EXPECT_TRUE(status == 41 || status == 74) << status;
        EXPECT_NE(DwgPlayer(record).readBytes(block, 8), 0u);

        DwgPlayer player(record);
        EXPECT_LE(player.readRest().values().size(), 1u);
    }
}

}  // namespace
