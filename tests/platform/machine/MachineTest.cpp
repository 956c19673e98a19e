/*
 * Tests the simulated machine part by part: registry, clock, locale, environment, modules, GUIDs
 * and desktop. Some parts are tested on their own, while tests that need files or functions such
 * as `nowSeconds` first create a `TestMachine`, which becomes the current machine until it is
 * destroyed. Expected values are mostly written out, and conversions are often checked in both
 * directions.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <filesystem>

#include "machine/Clock.h"
#include "machine/Desktop.h"
#include "machine/Environment.h"
#include "machine/Files.h"
#include "machine/Guid.h"
#include "machine/Locale.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/Registry.h"
#include "machine/TestMachine.h"
#include "text/Encodings.h"

namespace {

// Makes failures readable and lets a missing text differ from an empty one.
std::string utf8(const std::optional<CString>& text) {
    return text ? utf8Of(*text) : "(none)";
}

TEST(Registry, ReturnsValuesExactlyAsStored) {
    Registry registry;
    // Doubled and trailing backslashes are ignored, and names match in any case, as the next line
    // shows.
    RegistryKey key = registry.createKey(HKEY_CURRENT_USER, u"Software\\\\Vantoro\\Cloudmere\\");
    EXPECT_TRUE(registry.openKey(HKEY_CURRENT_USER, u"software\\vantoro\\CLOUDMERE"));
    EXPECT_FALSE(registry.openKey(HKEY_LOCAL_MACHINE, u"Software"));

    // A string without a null character, and with an odd number of bytes.
    ASSERT_TRUE(key.setValue(u"Odd", REG_SZ, u"ab", 3));
    EXPECT_EQ(key.querySize(u"ODD"), 3u);
    // The three bytes hold `a` and half of `b`. The incomplete unit is dropped when the value is
    // read as text.
    EXPECT_EQ(utf8(key.text(u"Odd")), "a");

    const CString folders[] = {u"C:\\a", u"D:\\b"};
    ASSERT_TRUE(key.setList(u"Workspaces", folders));
    char16_t buffer[20];
    std::uint32_t type = 0, size = 4;
    EXPECT_FALSE(key.queryValue(u"Workspaces", &type, buffer, size));
    // Two texts of 4 units with their nulls and one final null are 11 units, or 22 bytes. The
    // failed call stores this size, so the second call with the same variable succeeds.
    EXPECT_EQ(size, 22u);
    EXPECT_TRUE(key.queryValue(u"Workspaces", &type, buffer, size));
    EXPECT_EQ(type, REG_MULTI_SZ);
    // The length is given because the text contains nulls.
    EXPECT_EQ(std::u16string_view(buffer, 11), std::u16string_view(u"C:\\a\0D:\\b\0\0", 11));
    EXPECT_FALSE(key.queryValue(u"Missing", &type, buffer, size));

    ASSERT_TRUE(key.setText(u"", u"own"));
    EXPECT_EQ(utf8(registry.text(HKEY_CURRENT_USER, u"Software\\Vantoro\\Cloudmere", u"")), "own");
    // Without `RegistryAccess::All` a key is opened for reading only.
    EXPECT_FALSE(registry.openKey(HKEY_CURRENT_USER, u"Software").setNumber(u"x", 1)) << "opened for reading";

    registry.refuseValues(HKEY_CURRENT_USER, u"Software\\Vantoro\\Cloudmere");
    // The refusal also applies to a key that was opened before it.
    EXPECT_FALSE(key.setText(u"", u"other"));
}

TEST(Registry, ListsKeysInOrderOfCreation) {
    Registry registry;
    RegistryKey parent = registry.createKey(HKEY_LOCAL_MACHINE, u"P");
    // `P\C\below` goes into the existing `P\c`, so it adds no fourth name and doesn't change the
    // order.
    for (const char16_t* name : {u"P\\c", u"P\\a", u"P\\C\\below", u"P\\b"})
        registry.createKey(HKEY_LOCAL_MACHINE, name);
    std::string names;
    for (int index = 0; const auto name = parent.subKey(index); ++index) names += utf8(name);
    EXPECT_EQ(names, "cab");

    RegistryKey below = registry.openKey(HKEY_LOCAL_MACHINE, u"P\\c\\below", RegistryAccess::All);
    // Deletes the key with everything below it. A `RegistryKey` that still refers to a deleted key
    // refuses to write.
    EXPECT_TRUE(parent.deleteKey(u"C"));
    EXPECT_FALSE(parent.hasSubKey(u"c"));
    EXPECT_FALSE(below.setNumber(u"lost", 1));
}

TEST(Registry, IsRestoredFromItsFile) {
    TestMachine machine;
    const CString file = u"C:\\registry.json";
    // Not valid text in two ways: the first two bytes are half a surrogate pair, and the third is
    // half a unit. The file has to keep such bytes exactly.
    const std::array<std::uint8_t, 3> odd{0, 0xD8, 7};
    const CString texts[] = {u"ä", u"", u"b"};
    // Returns the type with exactly the stored bytes, so that comparing two registries also
    // notices a changed type or length.
    const auto valueOf = [](Registry& registry, const char16_t* name) {
        std::string bytes(100, '\0');
        std::uint32_t type = 0, size = 100;
        EXPECT_TRUE(registry.openKey(HKEY_CURRENT_USER, u"A\\b").queryValue(name, &type, bytes.data(), size));
        return std::pair(type, bytes.substr(0, size));
    };

    Registry first;
    first.storeIn(file);
    RegistryKey key = first.createKey(HKEY_CURRENT_USER, u"A\\b");
    EXPECT_TRUE(key.setText(u"Text", u"x \"y\" \U0001F600") && key.setNumber(u"Number", 0xFFFFFFFF));
    EXPECT_TRUE(key.setList(u"List", texts) && key.setValue(u"Odd", 1, odd.data(), 3));
    // Six characters and a null are 14 bytes.
    EXPECT_TRUE(key.setValue(u"Expand", REG_EXPAND_SZ, u"%TEMP%", 14));

    Registry second;
    second.storeIn(file);
    for (const char16_t* name : {u"Text", u"Number", u"List", u"Odd", u"Expand"})
        EXPECT_EQ(valueOf(first, name), valueOf(second, name)) << utf8(CString(name));

    // Two processes use the same file: the changes of both are kept.
    key.setText(u"Text", u"first");
    // `second` read the file before `Text` was changed above. Its own changes must not bring back
    // the older text.
    RegistryKey same = second.openKey(HKEY_CURRENT_USER, u"A\\b", RegistryAccess::All);
    EXPECT_TRUE(same.setNumber(u"Number", 5));
    EXPECT_TRUE(same.deleteValue(u"Odd"));
    EXPECT_TRUE(second.createKey(HKEY_CURRENT_USER, u"A\\c").setText(u"New", u"second"));
    EXPECT_EQ(same.text(u"Text"), u"first");
    // Now the other direction: `first` writes again and must see the number, the deletion and the
    // new key from `second`.
    EXPECT_TRUE(key.setList(u"List", {}));
    EXPECT_EQ(key.number(u"Number"), 5u);
    EXPECT_FALSE(key.querySize(u"Odd"));
    EXPECT_EQ(first.text(HKEY_CURRENT_USER, u"A\\c", u"New"), u"second");

    // A name with half a surrogate pair, and a name that looks like the hexadecimal form in which the file stores such
    // names.
    const CString half(u"x\xD800"), hex(u"\\hex:00");
    for (const CString& name : {half, hex}) EXPECT_TRUE(same.setText(name, name));
    EXPECT_TRUE(second.createKey(HKEY_CURRENT_USER, u"A\\" + half));
    // Reads everything from the file, so names that only survived in memory would be missing here.
    Registry again;
    again.storeIn(file);
    for (const CString& name : {half, hex}) EXPECT_EQ(again.text(HKEY_CURRENT_USER, u"A\\b", name), name);
    EXPECT_TRUE(again.openKey(HKEY_CURRENT_USER, u"A\\" + half));

    // Changes made in one `changeTogether` call are written to the file once.
    const auto before = readWholeFile(file);
    RegistryKey together = again.openKey(HKEY_CURRENT_USER, u"A\\b", RegistryAccess::All);
    EXPECT_TRUE(again.changeTogether([&] {
        for (std::uint32_t i = 0; i < 3; ++i) EXPECT_TRUE(together.setNumber(CString(u"n") + char16_t(u'0' + i), i));
        // Inside the call the file is unchanged, although each `setNumber` has already succeeded.
        EXPECT_EQ(readWholeFile(file), before);
    }));
    Registry other;
    other.storeIn(file);
    EXPECT_EQ(other.number(HKEY_CURRENT_USER, u"A\\b", u"n2"), 2u);

    // A damaged file isn't overwritten by the next change.
    ASSERT_TRUE(writeWholeFile(file, "{\"HKEY_"));
    Registry third;
    third.storeIn(file);
    third.createKey(HKEY_CURRENT_USER, u"A");
    // The first change moves the unreadable contents to a file beside it.
    EXPECT_EQ(readWholeFile(file + u".damaged"), "{\"HKEY_");

    // A change fails if the file can't be written, and succeeds as soon as it can.
    Registry fourth;
    fourth.storeIn(u"C:\\missing\\registry.json");
    EXPECT_FALSE(fourth.createKey(HKEY_CURRENT_USER, u"A"));
    // The failed attempt must not leave the key in memory, or this second one would seem to
    // succeed.
    EXPECT_FALSE(fourth.createKey(HKEY_CURRENT_USER, u"A"));
    ASSERT_TRUE(createFolderTree(u"C:\\missing"));
    EXPECT_TRUE(fourth.createKey(HKEY_CURRENT_USER, u"A"));
}

TEST(Times, AreConvertedByTheTimeZone) {
    TestMachine machine;
    // This is 01:56:07 UTC on January 31, 2023. Tokyo is nine hours ahead, so its local time is
    // 10:56:07.
    machine->clock.fix(1675130167);
    ASSERT_TRUE(machine->clock.setZone(u"Asia/Tokyo"));
    // A refused zone leaves the previous one in place, on which the following lines depend.
    EXPECT_FALSE(machine->clock.setZone(u"Nowhere/Else"));

    const std::tm local = *localTime(nowSeconds());
    EXPECT_EQ(utf8(formatTime(u"%m_%d_%Y-%H_%M_%S", *utcTime(nowSeconds()))), "01_31_2023-01_56_07");
    EXPECT_EQ(utf8(formatTime(u"%m/%d/%y %I:%M:%S %p", local)), "01/31/23 10:56:07 AM");
    EXPECT_EQ(secondsOfLocal(local), nowSeconds());
    EXPECT_EQ(secondsOfUtc(*utcTime(nowSeconds())), nowSeconds());
    EXPECT_EQ(toSystemTime(*toLocalFileTime(nowFileTime()))->hour, 10);

    // The zone decides when daylight saving time applies.
    ASSERT_TRUE(machine->clock.setZone(u"Europe/Berlin"));
    std::tm noon{};
    noon.tm_year = 123, noon.tm_mday = 1;
    // Noon in Berlin is 11:00 UTC in January and 10:00 in July (month 6, counted from 0).
    for (const auto& [month, hour] : {std::pair{0, 11}, {6, 10}}) {
        noon.tm_mon = month, noon.tm_hour = 12;
        EXPECT_EQ(utcTime(*secondsOfLocal(noon))->tm_hour, hour);
    }

    // Valid times run from 0 to 32535215999, the last second of the year 3000 in UTC. `tm_year`
    // counts from 1900, hence 1100 below.
    for (const std::int64_t outside : {std::int64_t{-1}, std::int64_t{32535216000}, INT64_MAX, INT64_MIN}) {
        EXPECT_FALSE(utcTime(outside));
        EXPECT_FALSE(localTime(outside));
    }
    EXPECT_EQ(utcTime(32535215999)->tm_year, 1100);

    // The last and the first valid hour, and the hours just outside the valid range, all in local time.
    std::tm edge{};
    edge.tm_year = 1100, edge.tm_mon = 11, edge.tm_mday = 31, edge.tm_hour = 24;
    // Hour 24 on December 31 is midnight in Berlin and 23:00 UTC, one hour before the end of the
    // range. Hour 25 would be the first second outside.
    EXPECT_EQ(secondsOfLocal(edge), 32535215999 + 1 - 3600);
    edge.tm_hour = 25;
    EXPECT_FALSE(secondsOfLocal(edge));
    edge = {};
    edge.tm_year = 70, edge.tm_mday = 1, edge.tm_hour = 1;
    // Berlin was one hour ahead in 1970 too, so 01:00 local time is second 0 and 00:00 lies before
    // it.
    EXPECT_EQ(secondsOfLocal(edge), 0);
    edge.tm_hour = 0;
    EXPECT_FALSE(secondsOfLocal(edge));
    // The extreme years would overflow an `int` in simple date arithmetic and must still be
    // refused.
    for (const int year : {INT_MIN, -2000, 20000, INT_MAX}) {
        edge.tm_year = year;
        EXPECT_FALSE(secondsOfLocal(edge)) << year;
    }
}

TEST(Times, TreatFractionsOfAutomationDatesAsTimeOfDay) {
    // Day 0 is December 30, 1899. In -1.25 the whole part goes back one day, to the 29th, and the
    // fraction still counts forward from midnight, giving 06:00 rather than 18:00 on the 28th.
    const std::pair<double, SYSTEMTIME> cases[] = {
        {-1.25, {.year = 1899, .month = 12, .dayOfWeek = 5, .day = 29, .hour = 6}},
        {0.5, {.year = 1899, .month = 12, .dayOfWeek = 6, .day = 30, .hour = 12}},
        {44957.25, {.year = 2023, .month = 1, .dayOfWeek = 2, .day = 31, .hour = 6}},
    };
    for (const auto& [date, time] : cases) {
        EXPECT_EQ(toSystemTime(date), time) << date;
        EXPECT_EQ(toAutomationDate(time), date);
        EXPECT_EQ(toSystemTime(*toFileTime(time)), time);
    }
    // Too large, not a number, and a file time beyond the valid range.
    EXPECT_FALSE(toSystemTime(1e300) || toSystemTime(std::nan("")) || toSystemTime(FILETIME{0, 0xFFFFFFFF}));
    // 2023 isn't a leap year.
    EXPECT_FALSE(toFileTime({.year = 2023, .month = 2, .day = 29}));
}

TEST(Locale, WritesAndReadsDates) {
    TestMachine machine;
    const Locale& locale = machine->locale;
    const std::tm time = *utcTime(1675130167);
    // The day of the week isn't set, yet `Tuesday` is expected below: it has to be derived from
    // the date.
    const SYSTEMTIME moment{.year = 2023, .month = 1, .day = 31, .hour = 13, .minute = 45, .second = 7};
    EXPECT_EQ(utf8(formatTime(u"%c", time)), "1/31/2023 1:56:07 AM");
    EXPECT_EQ(utf8(locale.dateText(moment)), "Tuesday, January 31, 2023");
    EXPECT_EQ(utf8(locale.timeText(moment)), "1:45:07 PM");
    // `HH` counts to 24, but `tt` still adds the mark for the afternoon.
    EXPECT_EQ(utf8(locale.timeText(moment, u"HH:mm tt")), "13:45 PM");
    // Quoted text is copied as it is, and two quotes outside it stand for one.
    EXPECT_EQ(utf8(locale.dateText(moment, u"ddd d MMM yy 'day' dd''")), "Tue 31 Jan 23 day 31'");
    EXPECT_FALSE(locale.dateText({.year = 2023, .month = 2, .day = 30}));

    // `full` is `day` plus 49507 / 86400, the fraction for 13:45:07.
    const double day = 44957, full = *toAutomationDate(moment);
    // A time without a date is a fraction of day 0. Minutes need two digits, and an impossible
    // month isn't swapped with the day.
    const std::pair<const char16_t*, std::optional<double>> cases[] = {
        {u"1/31/2023 1:45:07 PM", full},
        {u" 1/31/2023 ", day},
        {u"2023-01-31", day},
        {u"tuesday, january 31, 2023", day},
        {u"Tuesday, January 31, 2023 13:45 PM", day + (13 * 60 + 45) / 1440.0},
        {u"12:00:00 AM", 0.0},
        {u"13:45", (13 * 60 + 45) / 1440.0},
        {u"1/31/2023 13:45", day + (13 * 60 + 45) / 1440.0},
        {u"1:45 PM", (13 * 60 + 45) / 1440.0},
        {u"13:4", {}},
        {u"24:00", {}},
        {u"13/31/2023", {}},
        {u"1/31/2023 x", {}},
        {u"12.5", {}},
        {u"", {}},
    };
    for (const auto& [text, date] : cases) EXPECT_EQ(locale.readDate(text), date) << utf8(CString(text));

    for (const char* name :
         {"en-US", "en-GB", "de-DE", "fr-CA", "ja-JP", "ko-KR", "ar-EG", "th-TH", "zh-TW", "hi-IN"}) {
        // `locale` refers to this same object, so the new language applies to it too.
        machine->locale.setName(name);
        // These seconds are 13:45:07 UTC on the same day, the same time as `moment`. Each language
        // must be able to read back what it writes.
        const CString text = formatTime(u"%c", *utcTime(1675172707));
        EXPECT_EQ(locale.readDate(text), full) << name << ": " << utf8(text);
        EXPECT_EQ(locale.readDate(*locale.dateText(moment)), day) << name << ": " << utf8(locale.dateText(moment));
        EXPECT_EQ(locale.readDate(u"13:45"), (13 * 60 + 45) / 1440.0) << name;
    }
    machine->locale.setName("de-DE");
    // German has no mark for the half of the day, so only the space before it remains.
    EXPECT_EQ(utf8(locale.timeText(moment, u"HH:mm tt")), "13:45 ");
}

TEST(Locale, DistinguishesDatesAndTimesWithFullStops) {
    TestMachine machine;
    // 05:04:03 as a fraction of a day. The Finnish value 37716 is April 5, 2003.
    constexpr double clock = (5 * 3600 + 4 * 60 + 3) / 86400.0;
    // "05.04.03" is a time in Danish. Finnish writes such a time as "5.04.03", so there it is read as a day in April.
    for (const auto& [name, value] : {std::pair{"da-DK", clock}, {"fi-FI", 37716.0}}) {
        machine->locale.setName(name);
        const auto read = [&](const char16_t* text) { return machine->locale.readDate(text); };
        EXPECT_EQ(read(u"31.01.2023"), 44957) << name;
        EXPECT_EQ(read(u"05.04.03"), value) << name;
        // The two-digit year 99 means 1999.
        EXPECT_EQ(read(u"31.12.99"), 36525) << name;  // no time has 31 hours
        // 31 is neither an hour nor a month, so both readings fail.
        EXPECT_FALSE(read(u"31.31.99")) << name;
    }
}

TEST(Locale, ReturnsItemsForEachLanguage) {
    Locale locale;
    // Uses `locale` by reference, so each call shows the language set last.
    const auto items = [&] {
        std::string all;
        for (const LocaleItem item : {LocaleItem::DecimalSymbol, LocaleItem::ThousandsSymbol, LocaleItem::ListSeparator,
                                      LocaleItem::DigitGrouping, LocaleItem::TimeSeparator, LocaleItem::TwentyFourHours,
                                      LocaleItem::LeadingZero, LocaleItem::LongDate})
            all += utf8(locale.item(item)) + " ";
        return all;
    };
    EXPECT_EQ(items(), ". , , 3;0 : 0 0 dddd, MMMM d, yyyy ");
    locale.setName("hi-IN");
    // The last group has three digits and the ones before it two, as in 12,34,567.
    EXPECT_EQ(utf8(locale.item(LocaleItem::DigitGrouping)), "3;2;0");
    locale.setName("fr-CA");
    EXPECT_EQ(locale.item(LocaleItem::TimeSeparator), u" h ");
    locale.setName("de-DE");
    EXPECT_EQ(items(), ", . ; 3;0 : 1 1 dddd, d. MMMM yyyy ");
    // An empty replacement makes the item unavailable instead of returning to the value of the
    // language.
    locale.replaceItem(LocaleItem::DecimalSymbol, {});
    EXPECT_FALSE(locale.item(LocaleItem::DecimalSymbol));
}

TEST(Environment, ExpandsVariables) {
    Environment environment;
    environment.set(u"Name", u"%TWO%");
    environment.set(u"TWO", u"2");
    // An empty optional removes the variable.
    environment.set(u"PATH", {});
    // Names match in any case, and an inserted value isn't expanded again. In `%none%two%` the
    // unknown name is kept without its second percent sign, which then begins `%two%`, so the
    // result is `%none2`.
    const std::pair<const char16_t*, const char*> cases[] = {
        {u"a%NAME%b", "a%TWO%b"}, {u"%none%two%", "%none2"}, {u"100% %two%", "100% 2"}, {u"%%", "%%"},
        {u"%path%", "%path%"},
    };
    for (const auto& [text, expanded] : cases) EXPECT_EQ(utf8(environment.expand(text)), expanded);
    // The removal above concerned one object; a new environment has a path again.
    EXPECT_TRUE(Environment().get(u"path"));
}

TEST(ModuleTable, FindsOnlyLoadedModules) {
    TestMachine machine;
    ModuleTable& modules = machine->modules;
    int symbol = 0;
    // Known to the table but not loaded, so `find` fails until `load` is called.
    Module core{.path = u"C:\\Program Files\\Vantoro\\Quarnix\\oxcore.dll", .loaded = false};
    core.symbols["oxedGetVar"] = &symbol;
    modules.add(core);
    EXPECT_FALSE(modules.find(u"oxcore.dll"));
    // The extension and the case don't matter.
    const ModuleHandle handle = modules.load(u"OXCORE");
    ASSERT_TRUE(handle);
    EXPECT_EQ(modules.find(u"c:/program files/vantoro/quarnix/OxCore.dll"), handle);
    // A full path has to match as a whole, even if the file name is that of a loaded module.
    EXPECT_FALSE(modules.find(u"C:\\Other\\oxcore.dll") || modules.load(u"kernel.dll"));
    EXPECT_EQ(modules.symbol(handle, "oxedGetVar"), &symbol);
    EXPECT_FALSE(modules.symbol(handle, "other"));

    // A null handle stands for the program itself.
    EXPECT_EQ(modules.module(modules.find(u"quarn.exe")), modules.module(nullptr));
    modules.remove(handle);
    // An old handle finds nothing after the removal.
    EXPECT_FALSE(modules.module(handle) || modules.symbol(handle, "oxedGetVar"));
}

TEST(Guid, CanBeParsedAndGenerated) {
    TestMachine machine;
    const GUID guid{0x24DE2741, 0x47F6, 0x4298, {0xB9, 0x1B, 0x73, 0x7E, 0x81, 0x4B, 0xAE, 0x3E}};
    // Braces are optional and digits match in any case, but an opening brace needs its closing
    // one. Damaged text gives the zero GUID.
    EXPECT_EQ(guidOfText(u"{24DE2741-47F6-4298-B91B-737E814BAE3E}"), guid);
    EXPECT_EQ(guidOfText(u"24de2741-47f6-4298-b91b-737e814bae3e"), guid);
    for (const char16_t* damaged : {u"", u"{24DE2741-47F6-4298-B91B-737E814BAE3E",
                                    u"24DE2741-47F6-4298-B91B+737E814BAE3E", u"24DE2741-47F6-4298-B91B-737E814BAE3G"})
        EXPECT_EQ(guidOfText(damaged), GUID());
    // The row is used up first; after that, GUIDs are generated and differ from each other.
    machine->guids.row = {guid};
    EXPECT_EQ(newGuid(), guid);
    EXPECT_NE(newGuid(), newGuid());
    machine->guids.fails = true;
    EXPECT_FALSE(newGuid());
}

TEST(Desktop, RecordsMessageBoxesAndStartedPrograms) {
    TestMachine machine;
    // One prepared answer for two boxes. The second box gets button 1, and the shift key counts as
    // released again.
    machine->desktop.answers = {{.button = 2, .shiftDown = true}};
    EXPECT_EQ(DllMessageBox(nullptr, u"Text", u"Caption", 1), 2);
    EXPECT_TRUE(machine->desktop.isShiftDown());
    EXPECT_EQ(DllMessageBox(nullptr, u"Text", u"Caption", 1), 1);
    EXPECT_FALSE(machine->desktop.isShiftDown());
    EXPECT_EQ(machine->desktop.shown.size(), 2u);

    // Arguments don't pass through a shell, and full paths are converted to machine paths.
    const CString copy[] = {u"C:\\a b", u"C:\\$(c)"};
    ASSERT_TRUE(writeWholeFile(copy[0], "x"));
    EXPECT_TRUE(machine->desktop.run(u"Z:\\bin\\cp", copy));
    // By default `run` reports success without starting anything.
    EXPECT_FALSE(exists(copy[1]));
    machine->desktop.startsPrograms = true;
    EXPECT_TRUE(machine->desktop.run(u"Z:\\bin\\cp", copy, true, 5000));
    // The copy exists as soon as `run` returns.
    EXPECT_EQ(readWholeFile(copy[1]), "x");
    EXPECT_FALSE(machine->desktop.run(u"C:\\none.exe", copy));
}

TEST(Machine, StartsWithAnInstalledProduct) {
    TestMachine machine;
    EXPECT_EQ(
        utf8(machine->registry.text(HKEY_LOCAL_MACHINE,
                                    u"Software\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409\\Directories", u"INSTALLDIR")),
        "C:\\Program Files\\Vantoro\\Quarnix");
    EXPECT_EQ(&Machine::current(), &*machine);
    std::string folder;
    {
        TestMachine inner;
        // Copied, because `inner` no longer exists when the folder is checked.
        folder = inner->dataFolder;
        EXPECT_TRUE(createFolderTree(u"C:\\x"));
    }
    // The end of the inner machine makes the outer one current again and deletes the inner data
    // folder with its contents.
    EXPECT_EQ(&Machine::current(), &*machine);
    EXPECT_FALSE(std::filesystem::exists(folder));
}

}  // namespace
