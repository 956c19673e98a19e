/*
 * Checks what type infos have in common: their names and copies, enum maps, format settings, host
 * callbacks, the registry that maps attribute ids to them, their classes, and the functions for
 * plain numbers. `Sample` is the type info used for most of this, and its object count shows when
 * the registry deletes something. Callback tables, finders and hooks are shared by the whole
 * process, so a test that replaces one must not leave its own version behind for the next test.
 */
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/OxRxDictionary.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/MTextEscape.h"
#include "typeinfo/SignRuleTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/TypeInfoClasses.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/TypeInfoServices.h"
#include "typeinfo/TypeInfoTest.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"
#include "units/FormatCodes.h"

using A = VyreAttribute;
using Codes = std::vector<std::uint32_t>;

namespace {

// A type info with the format settings of a length. `alive` is the number of its objects, which shows whether they are
// deleted.
class Sample : public VyreAttributeTypeInfoUnimplemented {
    VYRE_TYPE_INFO(Sample);

    explicit Sample(std::uint32_t group = kDistanceSettings) {
        setUp({.editor = kUnitEditor, .settingsGroup = group, .unitSettingId = A::kENUM | group});
        ++alive;
    }
    // Copies have to be counted too. With the implicit copy constructor, `duplicate()` wouldn't
    // raise `alive`, but the destructor of the copy would still lower it.
    Sample(const Sample& other) : VyreAttributeTypeInfoUnimplemented(other) { ++alive; }
    ~Sample() override { --alive; }
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override {
        return cachedMap(kComponentList, {kSignComponent, kUnitComponent, kPrecisionComponent, kIncludeUnitComponent,
                                          kOutputComponent});
    }
    const VyreEnumMap* getUnitEnumMap() const override { return cachedMap(kUnitList, {kMetre, kFoot, kMillimetre}); }

    static inline int alive = 0;
};

Codes codesIn(const KivULongList& codes) {
    return {codes.begin(), codes.end()};
}
// A missing map gives an empty list, so that tests can compare both cases in the same way.
Codes codesOf(const VyreEnumMap* map) {
    if (!map) return {};
    const KivULongPtrList values = map->getValues(nullptr);
    return {values.begin(), values.end()};
}

// Destroyed at the same time as the static objects of other modules, which may show values while the process ends.
struct AtExit {
    ~AtExit() {
        // `info` is null in a normal run, and then nothing happens here. Otherwise the exit code
        // tells whether the map still has the three units of `Sample`. `_Exit` ends the process at
        // once and replaces the code given to `std::exit`.
        if (info) std::_Exit(codesOf(info->getUnitEnumMap()).size() == 3 ? 0 : 1);
    }
    std::unique_ptr<Sample> info;
} atExit;

}  // namespace

class TypeInfoBaseTest : public TypeInfoTest {};
class TypeInfoRegistryTest : public TypeInfoTest {};

TEST_F(TypeInfoBaseTest, CanBeUsedWhileTheProcessEnds) {
    const auto end = [] {
        atExit.info = std::make_unique<Sample>();
        // The map is requested once before the end. A static object first made at this point would
        // be destroyed before `atExit`, whose destructor asks for the map again, so the map must
        // not depend on such an object.
        atExit.info->getUnitEnumMap();
        std::exit(2);
    };
    // `end` runs in a child process, so the test program itself continues. Code 0 can only come
    // from `~AtExit`: a wrong map gives 1, and 2 would mean that the destructor hadn't stepped in.
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

// --- presentation ---

TEST_F(TypeInfoBaseTest, LoadsItsStringsFromModules) {
    Sample info;
    EXPECT_EQ(info.getDisplayName(), u"");
    EXPECT_EQ(info.getCategoryName(), VyreAtom(0).name(true));
    info.setCategory(3073);
    EXPECT_EQ(info.getCategoryName(), u"General");
    // An id alone gives no text. The display name is looked up in its own module and the
    // description in the resource module, so each stays empty until the right module is set. A
    // name set as text later replaces the one found by id.
    info.setDisplayNameId(20461);
    info.setDescriptionId(20459);
    EXPECT_EQ(info.getDisplayName(), u"");
    info.setDisplayNameModule(u"VyrevBase130");
    EXPECT_EQ(info.getDisplayName(), u"Text");
    EXPECT_EQ(info.getDescription(), u"");
    info.setResourceModule(u"VyrevBase130");
    EXPECT_EQ(info.getDescription(), u"Real");
    info.setDisplayName(u"Width");
    EXPECT_EQ(info.getDisplayName(), u"Width");
}

TEST_F(TypeInfoBaseTest, CopiesAreNewObjectsWithTheSamePresentation) {
    // The copy keeps the description, the read-only flag, both maps and the settings group.
    // Everything that ties the original to its place starts afresh: category name, editable and
    // extra flags, definition node, use count, references and registration number.
    Sample info;
    info.setEnumMap(std::make_unique<VyreEnumMapUserDefined>(std::vector<CString>{u"A"}));
    info.setValueMap({{1, u"one"}});
    info.setCategoryName(u"Mine");
    info.setDescription(u"Its width");
    info.setEditable(false);
    info.setExtraFlag(true);
    info.setReadOnly(true);
    info.setDefinitionNodeId(object);
    info.incrementUseCount();
    info.addReference();
    info.setRegistrationNumber(5);

    const auto copy = info.duplicate();
    EXPECT_TRUE(dynamic_cast<Sample*>(copy.get()));
    EXPECT_EQ(copy->getDescription(), u"Its width");
    EXPECT_TRUE(copy->isReadOnly(0, object));
    // The copy has an enum map of its own with the same content, so neither object depends on the
    // lifetime of the other.
    EXPECT_NE(copy->getEnumMap(), info.getEnumMap());
    EXPECT_EQ(copy->getEnumMap()->getString(0), u"A");
    EXPECT_EQ(copy->getValueMap()->at(1), u"one");
    EXPECT_EQ(copy->getSettingsGroupId(), 0x34080u);
    EXPECT_NE(copy->getCategoryName(), u"Mine");
    EXPECT_TRUE(copy->isEditable());
    EXPECT_FALSE(copy->getExtraFlag());
    EXPECT_TRUE(copy->getDefinitionNodeId().isNull());
    EXPECT_EQ(copy->getUseCount(), 0);
    EXPECT_EQ(copy->getRegistrationNumber(), 0u);
    // The reference count of the copy starts at 0. Had it taken over the count of 1 from the
    // original, 1 + 1 - 1 would leave 1 here.
    copy->addReference();
    EXPECT_EQ(copy->releaseReference(), 0);
}

TEST_F(TypeInfoBaseTest, HasOneEnumMap) {
    const auto names = [](std::vector<CString> list) { return std::make_unique<VyreEnumMapUserDefined>(list); };
    Sample info;
    // The 9 is there to show that old content is replaced: the result below is a single 2, the
    // size of the only map, and not 9 and 2.
    std::vector<std::uint32_t> sizes = {9};
    EXPECT_EQ(info.getEnumMapSizes(sizes, &drawing), 0);
    info.setEnumMap(names({u"A", u"B"}));
    EXPECT_EQ(info.getEnumMapSizes(sizes, &drawing), 1);
    EXPECT_EQ(sizes, Codes{2});
    // Asking for a list of maps has no effect. The one map stays, as the clone below shows.
    info.resetEnumMapList(true);
    EXPECT_FALSE(info.usesEnumMapList());

    std::unique_ptr<VyreEnumMap> map;
    info.cloneEnumMap(map);
    EXPECT_EQ(map->getString(1), u"B");
    info.setEnumMap(nullptr);
    EXPECT_FALSE(info.getEnumMap());
    // There is no map left to clone, but `map` isn't cleared: it was filled by the earlier call
    // and is still set.
    info.cloneEnumMapAt(0, map);
    EXPECT_TRUE(map);
}

TEST_F(TypeInfoBaseTest, NotifiesListenersWhenSharingBeginsOrEnds) {
    struct Listener : VyreTypeInfoUseListener {
        void sharedChanged(const bool& shared) override { heard += shared ? '+' : '-'; }
        std::string heard;
    } listener;
    Sample info;
    info.addUseListener(listener);
    // The count doesn't fall below 0. Otherwise the three increments below would start from -1.
    EXPECT_EQ(info.decrementUseCount(), 0);
    // Counting 1, 2, 3 is reported once, when sharing begins, and not for each further use. The
    // way back to 0 is also reported once, and so are the steps from 0 to 2 to 4.
    for (int i = 0; i < 3; ++i) info.incrementUseCount();
    EXPECT_EQ(listener.heard, "+");
    for (int i = 0; i < 3; ++i) info.decrementUseCount();
    EXPECT_EQ(listener.heard, "+-");
    info.addToUseCount(2);
    info.addToUseCount(2);
    EXPECT_EQ(listener.heard, "+-+");
    info.removeUseListener(listener);
    // This ends the sharing again, but the listener has been removed and hears nothing.
    info.addToUseCount(-4);
    EXPECT_EQ(listener.heard, "+-+");
}

// --- numbers that are shown as words ---

TEST_F(TypeInfoBaseTest, ShowsTheValuesOfOneIdAsWords) {
    constexpr std::uint32_t id = A::kENUM | 3;
    Sample info;
    info.setEnumMap(std::make_unique<VyreEnumMapString>(VyreEnumMapString::Table{{4, u"four"}}));
    const VyreAttribute four = valueOf<std::int32_t>(id, 4);
    VyreAttribute value(id);
    CString shown = u"-";
    EXPECT_FALSE(info.formatValueByEnumMap(shown, four, object));
    EXPECT_FALSE(info.parseValueByEnumMap(u"four", value));
    // The words apply to one attribute id only. Before it is set, and later for `id + 1`,
    // formatting returns false although the map has a word for 4.
    info.setEnumValueId(id);
    EXPECT_TRUE(info.formatValueByEnumMap(shown, four, object));
    EXPECT_EQ(shown, u"four");
    VyreFormatInfo upper;
    upper.setCaseCode(caseUpper);
    EXPECT_TRUE(info.formatValueByEnumMap(shown, four, upper, &drawing));
    EXPECT_EQ(shown, u"FOUR");
    // Without an object the function fails, even though id and value match.
    EXPECT_FALSE(info.formatValueByEnumMap(shown, four, OxDbObjectId()));
    EXPECT_FALSE(info.formatValueByEnumMap(shown, valueOf<std::int32_t>(id + 1, 4), object));
    EXPECT_TRUE(info.parseValueByEnumMap(u"four", value));
    EXPECT_TRUE(value == four);
    EXPECT_FALSE(info.parseValueByEnumMap(u"4", value));  // this enum map only accepts words
    EXPECT_TRUE(info.validateValueByEnumMap(value, object, nullptr, Sample::noTyping));
    // A new attribute doesn't hold 4, the only value in the map, so it is refused.
    EXPECT_FALSE(info.validateValueByEnumMap(A(id), object, nullptr, Sample::noTyping));
}

TEST(MTextEscape, EscapesTheSpecialCharactersOfMultilineText) {
    // Braces and backslashes are escaped unless they already belong to a format code. A caret
    // before a brace keeps the brace as it is and disappears itself, while other carets stay. A
    // line feed becomes \P. \U+ is only left alone if the digits of a character follow, so the one
    // at the end gets a second backslash.
    const std::pair<CString, CString> cases[] = {
        {u"{a}", u"\\{a\\}"},
        {u"^{a^}", u"{a}"},
        {u"a^b^", u"a^b^"},
        {u"1\\P2\n3", u"1\\P2\\P3"},
        {u"C:\\temp\\", u"C:\\\\temp\\\\"},
        {u"45\\U+00B0 \\U+", u"45\\U+00B0 \\\\U+"},
    };
    for (const auto& [text, escaped] : cases) EXPECT_EQ(escapeMText(text), escaped);
}

// --- format settings ---

TEST_F(TypeInfoBaseTest, ReadsAnObjectsFormatSettings) {
    const Sample info;
    // If the settings contain no format, the codes stand for no unit, no decimals and the whole text.
    EXPECT_EQ(codesIn(info.getFormatSettings(object)),
              (Codes{findUnit(kUnitNone)->settingsCode, kNoDecimals, kWholeText}));
    useFormat(kDistanceSettings, kMillimetre, 3);
    settings.setInt(kDistanceSettings | VyreFormatPart::Sign, kParentheses);
    // Codes come in the order unit, decimals, sign, output, which isn't the order in `Sample`. The
    // number of decimals is added to `kNoDecimals`. The component for including the unit has the
    // value 0 here and is left out of the list.
    EXPECT_EQ(codesIn(info.getFormatSettings(object)),
              (Codes{findUnit(kMillimetre)->settingsCode, kNoDecimals + 3, kParentheses, kWholeText}));
    const VyreFormatInfo format = info.getFormatInfo(object);
    EXPECT_EQ(format.getUnit(), static_cast<int>(kMillimetre));
    EXPECT_EQ(format.getPrecision(), 3);
    EXPECT_EQ(format.getSignFormat(), kParentheses);

    settings.setInt(kDistanceSettings | VyreFormatPart::MinimumDisplayWidth, 12);
    // Single components can be requested even if `Sample` doesn't list them, such as the width and
    // the grouping symbol. A width of 12 is added to the code for no width.
    EXPECT_EQ(info.getFormatValueForObject(kMinimumWidthComponent, object), std::uint32_t{kNoStationWidth + 12});
    EXPECT_EQ(info.getFormatValueForObject(kGroupingSymbolComponent, object), std::uint32_t{kGroupingComma});
    EXPECT_EQ(info.getFormatValueForObject(kIncludeUnitComponent, object), 0u);
    EXPECT_EQ(info.getFormatValueForObject(2067, object), 0u);
    // Without an object, or with settings group 0, the list is empty. It isn't filled with the
    // default codes expected at the start of this test.
    EXPECT_EQ(info.getFormatSettings(OxDbObjectId()).get_count(), 0u);
    EXPECT_EQ(Sample(0).getFormatSettings(object).get_count(), 0u);
}

TEST_F(TypeInfoBaseTest, OffersCodesForEachFormatSetting) {
    const Sample info;
    // The units are sorted differently than in the list of `Sample`.
    EXPECT_EQ(codesOf(info.getUnitEnumMap()), (Codes{findUnit(kFoot)->settingsCode, findUnit(kMetre)->settingsCode,
                                                     findUnit(kMillimetre)->settingsCode}));
    // Both calls must return the same object, since callers get a plain pointer that they don't
    // own.
    EXPECT_EQ(info.getUnitEnumMap(), info.getUnitEnumMap());
    EXPECT_NE(info.getAttributeEnumMap()->getValues(nullptr).get_count(), 0u);
    EXPECT_FALSE(VyreAttributeTypeInfoUnimplemented().getAttributeEnumMap());
    EXPECT_EQ(codesOf(info.getPrecisionEnumMap(kDmsDecimal)).size(), 17u);
    EXPECT_EQ(codesOf(info.getPrecisionEnumMap(kDecimalForm)).size(), 9u);
    // The same code has another meaning for each form: no decimals means whole degrees if the
    // angle is shown in degrees, minutes and seconds.
    EXPECT_EQ(info.getPrecisionEnumMap(kDmsDecimal)->getString(kNoDecimals), u"1 degree");
    const std::pair<const VyreEnumMap*, std::size_t> lists[] = {
        {info.getRoundingEnumMap(), 3},   {info.getFormatEnumMap2449(), 4},       {info.getAngleFormatEnumMap(), 13},
        {info.getFormatEnumMap2593(), 7}, {info.getFormatEnumMap2785(), 3},       {info.getFormatEnumMap2657(), 3},
        {info.getFormatEnumMap2801(), 4}, {info.getFormatEnumMap2817(), 5},       {info.getBaseCharEnumMap(), 8},
        {info.getFormatEnumMap2673(), 5}, {info.getFormatEnumMap2705(), 2},       {info.getFormatEnumMap2707(), 2},
        {info.getUnitFormatEnumMap(), 0}, {info.getMinDisplayWidthEnumMap(), 33}, {info.getFormatEnumMap2609(), 0},
    };
    // A count of 0 also covers functions that return no map. Each code that is offered needs a
    // text, or a user would see an empty entry.
    for (const auto& [map, count] : lists) {
        const Codes codes = codesOf(map);
        EXPECT_EQ(codes.size(), count);
        for (const std::uint32_t code : codes) EXPECT_NE(map->getString(code), u"") << code;
    }
}

TEST(FormatEnumerations, ListOnlyTheCodesInTheirTable) {
    // If no code is left, the result is null and not an empty map, so callers have to check it.
    EXPECT_FALSE(createSignEnumMap({}));
    EXPECT_FALSE(createStaticEnumMap({1}, u"VyrevBase130", {}));
    // The code for a blank has no entry among the signs and is dropped without an error.
    EXPECT_EQ(codesOf(createSignEnumMap({kStationPlus, kStationBlank, kStationK}).get()),
              (Codes{kStationPlus, kStationK}));
    EXPECT_EQ(createUnitEnumMap({kInch, kFoot, kMetre}, false)->table(),
              (VyreEnumMapStatic::Table{{kMetre, 20960}, {kFoot, 20931}, {kInch, 20946}}));
    // With both flags false, the map holds plain numbers of decimals, and the code for 13 is
    // dropped. With both flags true, as in the next check, the codes stay as they are and 13 is
    // kept.
    EXPECT_EQ(codesOf(createPrecisionEnumMap({kNoDecimals, kNoDecimals + 2, kNoDecimals + 13}, false, false).get()),
              (Codes{0, 2}));
    EXPECT_EQ(codesOf(createPrecisionEnumMap({kNoDecimals, kNoDecimals + 13}, true, true).get()),
              (Codes{kNoDecimals, kNoDecimals + 13}));
    // A metre isn't a unit of time, so only the hour remains.
    EXPECT_EQ(codesOf(createTimeUnitEnumMap({kHour, kMetre}).get()), (Codes{kHour}));
    EXPECT_EQ(codesOf(getUnitListForSetting(kGradeSlopeSettings | VyreFormatPart::Unit).get()), (Codes{kUnitNone}));
    EXPECT_FALSE(getUnitListForSetting(0x0D034241));
}

TEST_F(TypeInfoBaseTest, FindsTheSettingsOfADrawing) {
    EXPECT_EQ(getAmbientSettingsNodeId(nullptr), drawing.layerZero());
    EXPECT_EQ(getAmbientSettingsNodeId(&drawing), drawing.layerZero());

    // `side` isn't the working drawing and has no settings. The first call creates settings for it. While a drawing is
    // being saved, no settings can be created, so those of the working drawing are used.
    OxDbDatabase* const side = host().newDocument();
    // The working drawing is set explicitly, because the fallback tested below depends on it.
    oxdbHostApplicationServices()->setWorkingDatabase(&drawing);
    // This finder returns a node only if it may create one, like a drawing that has no settings
    // yet.
    settingsFinders().rootNode = [](OxDbDatabase* of, bool create) {
        return create ? of->layerZero() : OxDbObjectId();
    };
    EXPECT_EQ(getAmbientSettingsNodeId(side), side->layerZero());
    getVyreBaseServices()->setSaving(side, true);
    EXPECT_EQ(getAmbientSettingsNodeId(side), drawing.layerZero());
    host().closeDocument(side);
    // A yard is replaced with a metre, while a centimetre is kept.
    EXPECT_EQ(normalizeDrawingUnit(kYard), static_cast<int>(kMetre));
    EXPECT_EQ(normalizeDrawingUnit(kCentimetre), static_cast<int>(kCentimetre));
}

// --- host callbacks ---

TEST(HostCallbacks, CallTheHookAtTheSamePosition) {
    const VyreHostCallbackTable& callbacks = VyreAttributeTypeInfo::callbackTable();
    EXPECT_EQ(std::ranges::count(callbacks, nullptr), 13);
    for (const auto index : {20, 40, 55, 56, 63}) EXPECT_FALSE(callbacks[index]) << index;

    VyreAttributeTypeInfoUnimplemented info;
    EXPECT_FALSE(info.invokeCallback(&info));
    // The entry of the table can be called, but it returns false as long as no hook is installed
    // at its position.
    info.setCallback(callbacks[kChooseLayer]);
    EXPECT_FALSE(info.invokeCallback(&info));
    VyreHostCallbackTable hooks{};
    hooks[kChooseLayer] = [](void* edit) { return edit != nullptr; };
    hooks[kChooseColor] = [](void*) -> bool { throw 1; };
    // The hooks are looked up at the time of the call, so the callback that `info` already holds
    // now reaches the new hook.
    VyreAttributeTypeInfo::setSecondCallbackTable(hooks);
    EXPECT_TRUE(info.invokeCallback(&info));
    // The hook throws, but the callback must catch this and return false, so that no exception
    // gets into the host.
    EXPECT_FALSE(callbacks[kChooseColor](&info));
    // The table is static. Without this, later tests would still call these hooks.
    VyreAttributeTypeInfo::setSecondCallbackTable({});
}

// --- the registry ---

TEST_F(TypeInfoRegistryTest, KeepsTypeInfosAsLongAsAnIdUsesThem) {
    constexpr std::uint32_t a = A::kDECIMAL | 0x1001, b = a + 1;
    // The counts below are only meaningful if no `Sample` is left from an earlier test.
    ASSERT_EQ(Sample::alive, 0);
    EXPECT_FALSE(registerAttributeTypeInfo(a, nullptr));
    EXPECT_FALSE(A::lookupTypeInfo(a, &drawing));
    // `lookupTypeInfo` finds only what was registered for the id itself, while `getTypeInfo` falls
    // back to the type info of the data kind.
    EXPECT_EQ(A::getTypeInfo(a, &drawing), A::getTypeInfo(A::kDECIMAL, nullptr));

    registerAttributeTypeInfo(a, std::make_unique<Sample>());
    VyreAttributeTypeInfo& info = *A::getTypeInfo(a, &drawing);
    const std::uint32_t first = info.getRegistrationNumber();
    registerAttributeTypeInfo(a, info);
    const std::uint64_t memory = typeInfoMemoryUsage();
    registerAttributeTypeInfo(b, info);
    // The memory is counted for each id: the second one adds 24 bytes and the size of the type
    // info, although both share one object.
    EXPECT_EQ(typeInfoMemoryUsage(), memory + 24 + info.getMemorySize(true));
    // Each registration takes the next number, even a repeated one for the same id: `a` again
    // gives `first` + 1, then `b` gives `first` + 2.
    EXPECT_EQ(info.getRegistrationNumber(), first + 2);
    EXPECT_EQ(VyreAttributeTypeInfo::getRegistrationCounter(), first + 2);
    registerAttributeTypeInfo(a, std::make_unique<VyreAttributeTypeInfoUnimplemented>());
    EXPECT_EQ(Sample::alive, 1);
    // `b` was the last id that used the sample. It is deleted here, so `info` must not be used any
    // more.
    registerAttributeTypeInfo(b, std::make_unique<VyreAttributeTypeInfoUnimplemented>());
    EXPECT_EQ(Sample::alive, 0);
}

TEST_F(TypeInfoRegistryTest, RestoresReplacedTypeInfosWhenAModuleIsUnloaded) {
    constexpr std::uint32_t id = A::kDECIMAL | 0x1003;
    // Only the addresses matter: each one identifies a module.
    const int modules[3] = {};
    VyreAttributeTypeInfo* infos[3];
    for (int i = 0; i < 3; ++i) {
        registerAttributeTypeInfo(id, std::make_unique<Sample>(), nullptr, &modules[i]);
        infos[i] = A::lookupTypeInfo(id, nullptr);
    }
    // A type info from another module covers the former one but doesn't delete it.
    EXPECT_EQ(Sample::alive, 3);
    // The middle one is removed without a visible change, as the third still covers it. When the
    // third goes too, the lookup must return to the first and not to the deleted second.
    releaseTypeInfosOf(&modules[1]);
    EXPECT_EQ(A::lookupTypeInfo(id, nullptr), infos[2]);
    releaseTypeInfosOf(&modules[2]);
    EXPECT_EQ(A::lookupTypeInfo(id, nullptr), infos[0]);
    releaseTypeInfosOf(&modules[0]);
    EXPECT_FALSE(A::lookupTypeInfo(id, nullptr));
    EXPECT_EQ(Sample::alive, 0);
}

TEST_F(TypeInfoRegistryTest, KeepsUserDefinedTypeInfosInTheirDrawing) {
    constexpr std::uint32_t id = A::kUserDefined | A::kDECIMAL | 0x1001;
    OxDbDatabase* const other = host().newDocument();
    registerAttributeTypeInfo(id, std::make_unique<Sample>(), other);
    registerAttributeTypeInfo(id + 1, std::make_unique<Sample>(), other);
    EXPECT_TRUE(A::lookupTypeInfo(id, other));
    EXPECT_FALSE(A::lookupTypeInfo(id, &drawing));
    EXPECT_EQ(A::getTypeInfo(id, &drawing), A::getTypeInfo(A::kDECIMAL, nullptr));
    // A user-defined id has to be removed from the drawing it was registered in. Neither null nor
    // another drawing finds it.
    EXPECT_FALSE(A::unregisterTypeInfo(id, nullptr));
    EXPECT_FALSE(A::unregisterTypeInfo(id, &drawing));
    EXPECT_TRUE(A::unregisterTypeInfo(id, other));
    EXPECT_EQ(Sample::alive, 1);
    // The type info of `id + 1` is still registered and is deleted together with its drawing.
    host().closeDocument(other);
    EXPECT_EQ(Sample::alive, 0);
}

TEST_F(TypeInfoRegistryTest, FindsTheRemainingTypeInfosAfterRemovals) {
    const std::uint32_t first = A::kUserDefined | A::kDECIMAL | 0x1001;
    // Squares give ids with uneven gaps, from 0 to 249001 above the first. After every third one
    // is removed, a lookup must neither stop at the places left empty nor find a removed id.
    for (std::uint32_t i = 0; i < 500; ++i)
        registerAttributeTypeInfo(first + i * i, std::make_unique<Sample>(), &drawing);
    for (std::uint32_t i = 0; i < 500; i += 3) EXPECT_TRUE(A::unregisterTypeInfo(first + i * i, &drawing));
    for (std::uint32_t i = 0; i < 500; ++i)
        EXPECT_EQ(A::lookupTypeInfo(first + i * i, &drawing) != nullptr, i % 3 != 0) << i;
}

// --- classes ---

TEST(TypeInfoClasses, CanBeFoundByKindCodeAndBaseClass) {
    EXPECT_EQ(getTypeInfoClassName(A::kENUM), u"VyreAttributeTypeInfoUserDefinedEnum");
    EXPECT_EQ(getTypeInfoClassName(A::kTRANSIENTID), u"");
    for (const auto& [kind, name] : getTypeInfoClassNames()) EXPECT_TRUE(oxrxFindOxRxClass(name)) << kind;
    EXPECT_EQ(getTypeInfoCategory(nullptr), 0u);
    EXPECT_EQ(getTypeInfoCategory(A::getTypeInfo(A::kDECIMAL, nullptr)), 0u);
    EXPECT_EQ(getTypeInfoCategory(A::getTypeInfo(A::kINT, nullptr)), 30u);
    EXPECT_EQ(getTypeInfoCategory(std::make_unique<VyreAttributeTypeInfoDistance>().get()), 16u);
    EXPECT_EQ(getTypeInfoCategory(std::make_unique<VyreAttributeTypeInfoNonNegativeDouble>().get()), 1u);

    std::vector<OxRxClass*> classes;
    getDerivedClasses(VyreAttributeTypeInfo::desc(), classes);
    // A class that is derived over several levels must be listed only once.
    EXPECT_EQ(std::ranges::count(classes, VyreAttributeTypeInfoDimension::desc()), 1);
    for (const OxRxClass* const made : classes) {
        CString name;
        EXPECT_TRUE(getClassDisplayName(made, name));
        EXPECT_NE(name, u"") << utf8Of(made->name());
        const std::unique_ptr<OxRxObject> object(made->create());
        // Only the base class may be unable to create an object. Any other class must create one
        // of exactly its own type, not of its parent.
        EXPECT_EQ(object ? object->isA() : VyreAttributeTypeInfo::desc(), made);
    }
    EXPECT_TRUE(VyreAttributeTypeInfoDimension::desc()->isDerivedFrom(VyreAttributeTypeInfoDistance::desc()));
    EXPECT_FALSE(VyreAttributeTypeInfoCoordinate::desc()->isDerivedFrom(VyreAttributeTypeInfoDistance::desc()));
}

TEST(DataKinds, HaveNames) {
    EXPECT_EQ(CString(VyreAtom(A::kDOUBLE).name(false)), u"DOUBLE");
    EXPECT_EQ(CString(VyreAtom(A::kDOUBLE).name(true)), u"Real");
    VyreAtom found;
    // The kind has this name, but it can't be looked up by it.
    EXPECT_FALSE(VyreAtom::lookup(u"DOUBLE", found));
}

// --- functions for callers with plain numbers ---

TEST_F(TypeInfoBaseTest, ShowsAndReadsPlainNumbers) {
    constexpr std::uint32_t count = A::kINT | 7, length = A::kDOUBLE | 0x1007;
    registerAttributeTypeInfo(length, std::make_unique<VyreAttributeTypeInfoDistance>());
    useFormat(kDistanceSettings, kMetre, 1);
    EXPECT_EQ(formatIntForObject(object, 12, count), u"12");
    // The function must suit the data kind of the id: a whole number with the id of a length gives
    // an empty text.
    EXPECT_EQ(formatIntForObject(object, 12, length), u"");
    // Lengths are stored in millimetres, so 2500 is shown as 2.5m, and a typed 3 is read as 3000
    // below.
    EXPECT_EQ(formatDoubleForObject(object, 2500, length), u"2.5m");
    EXPECT_EQ(formatDoubleForObject(OxDbObjectId(), 2500, length), u"");

    std::int32_t whole = 1;
    double real = 1;
    CString message;
    EXPECT_TRUE(parseIntForObject(object, u"34", whole, &message, count));
    EXPECT_EQ(whole, 34);
    EXPECT_FALSE(parseIntForObject(object, u"x", whole, nullptr, count));
    EXPECT_FALSE(parseIntForObject(object, u"34", whole, nullptr, length));
    EXPECT_TRUE(parseDoubleForObject(object, u"3", real, &message, length, nullptr));
    EXPECT_EQ(real, 3000);
    EXPECT_FALSE(parseDoubleForObject(object, u"3x", real, &message, length, nullptr));
    EXPECT_NE(message, u"");

    // A typed station is only accepted if its alignment has this station.
    constexpr std::uint32_t station = 0x02004006;
    registerAttributeTypeInfo(station, std::make_unique<VyreAttributeTypeInfoStation>());
    useFormat(kStationSettings, kMetre, 1);
    EXPECT_TRUE(parseDoubleForObject(object, u"3", real, nullptr, station, &object));
    const auto former = getStationCheckHook();
    // This hook accepts a station only if no alignment is given, so the same text is first refused
    // and then accepted.
    setStationCheckHook([](const OxDbObjectId& source, double&, std::uint64_t&, const OxDbObjectId&, std::uintptr_t,
                           const OxDbObjectId&) { return source.isNull(); });
    EXPECT_FALSE(parseDoubleForObject(object, u"3", real, nullptr, station, &object));
    EXPECT_TRUE(parseDoubleForObject(object, u"3", real, nullptr, station, nullptr));
    setStationCheckHook(former);
}

TEST_F(TypeInfoBaseTest, ListsTheBlocksOfADrawing) {
    // The question mark must be gone afterwards. If it stayed, there would be one name more than
    // ids. The equal counts also show that null means the current drawing.
    std::vector<CString> names = {u"?"};
    KivULongPtrList ids;
    EXPECT_EQ(getBlockNames(nullptr, names), Quarn::eOk);
    EXPECT_EQ(getBlockIds(&drawing, ids), Quarn::eOk);
    // A drawing has at least the blocks of model space and paper space.
    EXPECT_GE(names.size(), 2u);
    EXPECT_EQ(names.size(), ids.size());
}
