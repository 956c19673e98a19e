/*
 * Checks the event log: how it stamps and counts the entries it is given, when it tells an
 * observer about them, and how they are visited, exported as text, saved and read back. The
 * fixture works on the log of the working drawing. Messages about the success or failure of file
 * operations end up there too, so the tests call `lastMessage` after a read or write to see what
 * was reported. The damaged-file and failed-write tests also check what remains of the old entries
 * or of the old file.
 */
#include "Utils/messages/VyreEventLog.h"

#include "Utils/VyreUsageCounters.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/CFile.h"
#include "machine/Clock.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "support/PrintText.h"
#include "support/SettingsTest.h"

namespace {

using Entry = VyreEventLogEntry;

constexpr char16_t logFile[] = u"C:\\events.log", textFile[] = u"C:\\events.txt";

class VyreEventLogTest : public SettingsTest {
protected:
    // The observer and the predicate are static and outlive the fixture, so without this reset
    // they would still be called for events of later tests.
    ~VyreEventLogTest() override {
        VyreEventLog::setEventLogObserver(nullptr);
        VyreEventLog::setEventViewerPredicate(nullptr);
    }

    // The log must not be empty, because `back()` is undefined for an empty container.
    CString lastMessage() const { return log.entries().back()->message; }

    // The log of the working drawing, which also receives the events about files.
    VyreEventLog& log = *VyreEventLog::getDatabaseEventLog();
};

std::vector<CString> messagesOf(const VyreEventLog& log) {
    std::vector<CString> messages;
    for (const auto& entry : log.entries()) messages.push_back(entry->message);
    return messages;
}

// The observer captures nothing and reports through this object instead. An index of -1 means that
// it hasn't been called yet.
struct Heard {
    OxDbDatabase* drawing = nullptr;
    CString message;
    int index = -1;
} heard;

}  // namespace

TEST_F(VyreEventLogTest, SetsTheTimeOfAddedEntriesAndCountsCodes) {
    Entry entry(Entry::warning, u"Road", u"is late", 17, 3);
    // Keeps the time of construction and puts 5 in its place. The added entry must have a time no
    // earlier than `made`, so a log that kept the 5 would fail.
    const std::int64_t made = std::exchange(entry.time, 5);
    EXPECT_TRUE(log.addEventLogEntry(entry));
    const Entry& added = *log.entries().back();
    EXPECT_GE(added.time, made);
    EXPECT_EQ(added.userName, *Machine::current().userName);
    EXPECT_EQ(added.data, 17u);

    log.clear();
    EXPECT_TRUE(log.entries().empty());
    // Clearing removes the entries but not the counts of their codes.
    EXPECT_EQ(log.countOfCode(3), 1);
}

TEST_F(VyreEventLogTest, CountsOnlyTheMostSeriousSeverity) {
    auto& counters = VyreUsageCounters::getUsageCounters();
    counters.start();
    // 0 to 4 are valid severities and 6 is not, but an event with severity 6 is logged all the
    // same.
    for (const std::uint32_t severity : {0, 1, 2, 3, 4, 6}) {
        EXPECT_TRUE(VyreEventLog::logObjectEvent(severity, u"", u"", 0, &drawing));
        EXPECT_EQ(VyreEventLog::isValidSeverity(severity), severity < 5);
    }
    OxDbHostApplicationServices& services = *oxdbHostApplicationServices();
    // Without a working drawing there is no log that could receive the entry, so posting fails.
    services.setWorkingDatabase(nullptr);
    EXPECT_FALSE(VyreEventLog::postEventLogEntry(Entry(Entry::error, u"", u"")));
    services.setWorkingDatabase(&drawing);
    EXPECT_EQ(counters.value(0), 2);
    EXPECT_EQ(counters.value(1), 2);
    EXPECT_EQ(counters.value(2), 1);
    counters.stop();
}

TEST_F(VyreEventLogTest, NotifiesTheObserverIfAViewerNeedsIt) {
    VyreEventLog::setEventLogObserver([](OxDbDatabase* drawing, Entry* entry, int index) {
        heard = {drawing, entry->message, index};
    });
    // This entry gets index 0, but neither the setting nor a predicate asks for a notification, so
    // `heard` keeps its -1.
    log.addEventLogEntry(Entry(1, u"", u"no viewer"));
    EXPECT_EQ(heard.index, -1);
    settings.setBool(kSettingsPopUpEventViewer, true);
    log.addEventLogEntry(Entry(1, u"", u"pops up"));
    // The index is the entry's place in the log, where the unheard entry counts as well.
    EXPECT_EQ(heard.index, 1);
    settings.setBool(kSettingsPopUpEventViewer, false);
    log.addEventLogEntry(Entry(1, u"", u"doesn't"));
    EXPECT_EQ(heard.index, 1);
    // The predicate is enough by itself; the setting is still off here.
    VyreEventLog::setEventViewerPredicate([](OxDbDatabase*) { return true; });
    log.addEventLogEntry(Entry(1, u"", u"open"));
    EXPECT_EQ(heard.drawing, &drawing);
    EXPECT_EQ(heard.message, u"open");
}

TEST_F(VyreEventLogTest, VisitsEntriesInBothDirections) {
    std::vector<Entry*> seen;
    // Returning false ends the visit, and `forEach` then returns false too.
    const auto untilB = [](Entry* entry, void* list) {
        static_cast<std::vector<Entry*>*>(list)->push_back(entry);
        return entry->message != u"b";
    };
    // The log is still empty, so nothing is visited and the visit counts as complete.
    EXPECT_TRUE(log.forEach(untilB, &seen));
    for (const char16_t* message : {u"a", u"b", u"c"}) log.addEventLogEntry(Entry(1, u"", message));
    EXPECT_TRUE(log.forEach(nullptr, nullptr));
    EXPECT_FALSE(log.forEach(untilB, &seen));
    EXPECT_FALSE(log.forEachReverse(untilB, &seen));
    std::vector<Entry*> all;
    log.getEntries(all);
    // Forwards the visit sees a and b and stops; backwards it sees c and b and stops. That gives
    // the places 0, 1, 2, 1.
    EXPECT_EQ(seen, (std::vector{all[0], all[1], all[2], all[1]}));
}

TEST_F(VyreEventLogTest, IsExportedAsText) {
    log.addEventLogEntry(Entry(Entry::error, u"Road", u"lost, found"));
    // Severity 3 has no name in the text, so its first column stays empty. The message must come
    // out literally and not be taken for a format.
    log.addEventLogEntry(Entry(3, u"Pipe", u"%s"));
    std::vector<Entry*> chosen;
    log.getEntries(chosen);
    // A null pointer among the chosen entries is skipped and leaves no empty line.
    chosen.insert(chosen.begin() + 1, nullptr);
    const CString user = chosen[0]->userName;
    Machine::current().clock.setZone(u"UTC");
    // This is 1:56:07 AM on January 31, 2023 in UTC: 6967 seconds after midnight are 1 hour, 56
    // minutes and 7 seconds.
    for (const auto& entry : log.entries()) entry->time = 1675130167;

    // Skips the two bytes in front of the UTF-16 text. The file must have at least these two,
    // because `substr` throws if it starts beyond the end.
    const auto content = [] {
        const std::string bytes = readWholeFile(textFile).value_or("");
        return textOfUtf16(bytes.substr(2));
    };
    // Format 2 separates the columns with commas and format 1 with tabs. The comma within a
    // message isn't quoted.
    EXPECT_TRUE(log.exportText(textFile, 2, &chosen));
    EXPECT_EQ(content(), u"Error,Tuesday, January 31, 2023 1:56:07 AM,Road," + user + u",lost, found\r\n" +
                             u",Tuesday, January 31, 2023 1:56:07 AM,Pipe," + user + u",%s\r\n");
    EXPECT_TRUE(log.exportText(textFile, 1));
    EXPECT_EQ(content().Find(u"Error\tTuesday"), 0);
    // An unknown format counts as success but writes no entries.
    EXPECT_TRUE(log.exportText(textFile, 5));
    EXPECT_EQ(content(), u"");
}

TEST_F(VyreEventLogTest, IsSavedAndReadBack) {
    log.addEventLogEntry(Entry(Entry::error, u"Stra\u00DFe", u"", 17, 3));
    // A negative time must survive the file unchanged.
    log.entries()[0]->time = -5;
    EXPECT_TRUE(log.writeBinary(logFile));
    EXPECT_EQ(lastMessage(), u"The log was written to C:\\events.log.");
    EXPECT_EQ(log.entries().size(), 2u);

    const auto saved = messagesOf(log);
    VyreEventLog again;
    EXPECT_TRUE(again.readBinary(logFile));
    // The entry about the writing is itself in the file, so both logs have the same two messages.
    EXPECT_EQ(messagesOf(again), saved);
    const Entry& first = *again.entries()[0];
    EXPECT_EQ(first.source, u"Stra\u00DFe");
    EXPECT_EQ(first.severity, Entry::error);
    EXPECT_EQ(first.time, -5);
    // The code isn't kept in the file. It is read as 0, and reading doesn't count it either.
    EXPECT_EQ(first.code, 0u);
    EXPECT_EQ(again.countOfCode(0), 0);
    EXPECT_EQ(lastMessage(), u"The log was read from C:\\events.log.");
}

TEST_F(VyreEventLogTest, ReadsOnlyCompleteRecordsOfDamagedFiles) {
    VyreEventLog written;
    for (const char16_t* message : {u"one", u"two"}) written.addEventLogEntry(Entry(1, u"", message));
    ASSERT_TRUE(written.writeBinary(logFile));
    const std::string whole = *readWholeFile(logFile);
    // The number of entries follows the byte 1A and takes 4 bytes. The length of the first text
    // comes 4 + 8 bytes after it.
    const std::size_t count = whole.find('\x1A') + 1, firstText = count + 4 + 4 + 8;
    const auto with = [&](std::size_t at, std::uint32_t number) {
        return std::string(whole).replace(at, 4, reinterpret_cast<const char*>(&number), 4);
    };
    using Messages = std::vector<CString>;
    const Messages kept{u"kept"}, all{u"one", u"two", u"The log was written to C:\\events.log."};
    // Status 2 stands for a file that ends before the count is complete, and 4 for foreign
    // content; both leave the log as it was. Otherwise the old entries are replaced by the records
    // that are complete, whatever the count claims. Without its last byte, the file loses only its
    // third entry. If the first text claims to be longer than the file, no record is complete, but
    // reading still succeeds.
    struct {
        const char* what;
        std::string content;
        std::uint32_t status;
        Messages messages;
    } const cases[] = {
        {"nothing in it", "", 2, kept},
        {"another file", std::string(100, 'x'), 4, kept},
        {"no count", whole.substr(0, count + 3), 2, kept},
        {"cut short", whole.substr(0, whole.size() - 1), 0, {u"one", u"two"}},
        {"claims four billion entries", with(count, ~0u), 0, all},
        {"claims a text of 4 GB", with(firstText, ~0u), 0, {}},
    };
    for (const auto& [what, content, status, messages] : cases) {
        ASSERT_TRUE(writeWholeFile(logFile, content));
        VyreEventLog read;
        read.addEventLogEntry(Entry(1, u"", u"kept"));
        EXPECT_EQ(read.readBinary(logFile), status == 0) << what;
        EXPECT_EQ(read.readStatus(), status) << what;
        EXPECT_EQ(messagesOf(read), messages) << what;
    }
    VyreEventLog read;
    EXPECT_FALSE(read.readBinary(u"C:\\missing.log"));
    EXPECT_EQ(read.readStatus(), VyreEventLog::kNotOpened);
    EXPECT_EQ(lastMessage(), u"The log file C:\\missing.log can't be opened.");
}

TEST_F(VyreEventLogTest, ReportsIfAFileCannotBeWritten) {
    ASSERT_TRUE(writeWholeFile(logFile, "before"));
    const struct {
        const char* what;
        void (*disturb)();
    } cases[] = {{"a write", [] { CFile::failWriteAt(2); }}, {"the close", CFile::failNextClose}};
    log.addEventLogEntry(Entry(1, u"", u""));
    for (const auto& [what, disturb] : cases)
        for (const bool binary : {false, true}) {
            // Each attempt needs its failure set up anew.
            disturb();
            EXPECT_FALSE(binary ? log.writeBinary(logFile) : log.exportText(logFile, 1)) << what << binary;
            EXPECT_EQ(log.writeStatus(), VyreEventLog::kNotWritten);
            EXPECT_EQ(lastMessage(), u"The log file C:\\events.log can't be written.");
            // A failed write must leave the previous file untouched, even if it fails only at the
            // close.
            EXPECT_EQ(*readWholeFile(logFile), "before");
        }
    EXPECT_FALSE(log.exportText(u"C:\\", 1));
    EXPECT_EQ(lastMessage(), u"The text file C:\\ can't be opened.");
    EXPECT_FALSE(log.writeBinary(u"C:\\missing\\events.log"));
    EXPECT_EQ(log.writeStatus(), VyreEventLog::kNotOpened);
}
