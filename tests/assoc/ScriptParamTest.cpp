/*
 * Tests a single script parameter: a value of one kind together with texts, flags, choices and an
 * optional link. The first tests file it in the layout of each tested version, and the records are
 * spelled out so that a change of layout is noticed. Later ones cover damaged records, the rules
 * for changing a value, links that take the value from another object, and text typed by or shown
 * to the user. A linked parameter keeps its own value and falls back on it when the link can't be
 * used.
 */
#include "ScriptParamTest.h"

#include "assoc/VyreRondalScriptParamMap.h"
#include "attributes/VyreAttributeBin.h"
#include "database/OxDbXrecord.h"
#include "dbobject/VyreDbObjectIdNotificationData.h"
#include "resources/KivResMgr.h"
#include "settings/tree/VyreDbSettingsNode.h"

using Param = VyreRondalScriptParam;
using Ids = std::vector<OxDbObjectId>;

namespace {

class ScriptParamValueTest : public ScriptParamTest {
protected:
    // Returns the values that the framework files for a reference to the object.
    std::vector<DwgValue> referenceTo(OxDbObjectId id) {
        // Letting the framework write the reference keeps its own layout out of the expected
        // records.
        VyreDbObjectIdNotificationData data;
        data.setObjectIdInDatabase(id, {}, &drawing);
        DwgRecord record;
        DwgRecorder recorder(record);
        data.dwgOutFields(&recorder);
        return record.values();
    }

    static std::vector<DwgValue> join(std::vector<std::vector<DwgValue>> parts) {
        std::vector<DwgValue> all;
        for (const auto& part : parts) all.insert(all.end(), part.begin(), part.end());
        return all;
    }
};

constexpr std::int32_t one = 1, seven = 7;

}  // namespace

// The record of an integer parameter got new fields over time. Every version of the record can be read, and is written
// in its old form.
TEST_F(ScriptParamValueTest, ReadsAndWritesEveryVersion) {
    // The texts get the indexes 0, 1 and 2, which the records of versions 809 and 816 contain in
    // their place.
    addPool(drawing, {u"Width", u"In metres", u"Extra"});
    // The lowest hexadecimal digit is the kind, here 2 for an integer, and the next one is the
    // group, here 1. Older records file the two as separate numbers.
    constexpr std::uint32_t flags = 0x1012;
    constexpr std::uint16_t tag = 9;
    const CString none, name = u"Width", about = u"In metres", extra = u"Extra";
    // Neighbouring versions such as 177 and 178 lie on both sides of a change. Texts, display
    // type, tag and read-only state are added one after another. From 805 on, kind, group and
    // read-only state share one number, with the read-only state in bit 31.
    const struct {
        int version;
        DwgRecord record;
    } steps[] = {
        {127, {2, one, none, seven}},
        {177, {2, one, none, seven}},
        {178, {2, one, none, name, about, seven}},
        {179, {2, one, name, about, seven, false}},
        {185, {2, one, name, about, seven, false, false}},
        {224, {2, one, name, about, seven, false, false, tag}},
        {328, {2, one, name, about, extra, 3, seven, false, false, tag}},
        {428, {2, one, name, about, extra, 3, seven, false, false, tag, true}},
        {804, {2, one, name, about, extra, 3, seven, false, false, tag, true}},
        {805, {flags | 1u << 31, name, about, extra, 3, seven, false, false, tag}},
        {809, {flags | 1u << 31, 0, 1, 2, 3, seven, false, false, tag}},
        {816, {flags | 1u << 31, 0, 1, 2, 3, seven, false, false, tag}},
        {817, {flags | 1u << 31, name, about, extra, 3, seven, false, false, tag}},
        {1214, {flags | 1u << 31, name, about, extra, 3, seven, false, false, tag}},
    };
    for (const auto& [version, record] : steps) {
        SCOPED_TRACE(version);
        Param param;
        ASSERT_EQ(read(param, record, version), Quarn::eOk);
        std::int32_t value = 0;
        EXPECT_TRUE(param.getValue(value));
        EXPECT_EQ(value, 7);
        EXPECT_EQ(param.group(), 1u);
        EXPECT_EQ(param.rangeMode(), 1u);
        // A field that the version doesn't have yet must be left at its default.
        EXPECT_EQ(param.displayName(), version >= 178 ? name : none);
        EXPECT_EQ(param.description(), version >= 178 ? about : none);
        EXPECT_EQ(param.extraText(), version >= 328 ? extra : none);
        EXPECT_EQ(param.displayType(), version >= 328 ? 3 : 0);
        EXPECT_EQ(param.tag(), version >= 224 ? tag : 0);
        EXPECT_EQ(param.readOnly(), version >= 428);
        // Writing the parameter back in the same version has to give the same record, value for
        // value.
        EXPECT_EQ(written(param, version), record);
    }
}

TEST_F(ScriptParamValueTest, ReadsAndWritesEveryVersionOfReferences) {
    const OxDbObjectId id = add(new OxDbXrecord), other = add(new OxDbXrecord);
    const CString none, source = u"Height";
    // Flags of an object parameter, and of an object list whose `listMode` is 2.
    const std::uint32_t five = 0x1015, list = 0x1217;
    // Both stand for defaults: three empty texts with display type 0, and the end of a record
    // whose first `false` says that there is no link.
    const std::vector<DwgValue> texts = {none, none, none, 0}, noLink = {false, false, std::uint16_t{0}};
    // With a link, `true` is followed by the target and the name of the attribute.
    const auto link = [&](const std::vector<DwgValue>& to) {
        return join({{true}, to, {source, false, false, std::uint16_t{0}}});
    };
    // References are plain pointers up to version 537 and use the framework's form from 538 on.
    // The target of a link only changes in 904. A list is filed as a count and its references,
    // followed from 746 on by the list mode.
    const struct {
        int version;
        std::vector<DwgValue> record;
    } steps[] = {
        {428, join({{5, one}, texts, {OxDbHardPointerId(id)}, noLink, {false}})},
        {537, join({{5, one}, texts, {OxDbHardPointerId(id)}, noLink, {false}})},
        {538, join({{5, one}, texts, referenceTo(id), noLink, {false}})},
        {903, join({{five}, texts, referenceTo(id), link({OxDbSoftPointerId(other)})})},
        {904, join({{five}, texts, referenceTo(id), link(referenceTo(other))})},
        {745, join({{7, one}, texts, {2}, referenceTo(id), referenceTo(other), noLink, {false}})},
        {746, join({{7, one}, texts, {2}, referenceTo(id), referenceTo(other), {2}, noLink, {false}})},
        {1214, join({{list}, texts, {2}, referenceTo(id), referenceTo(other), {2}, noLink})},
    };
    for (const auto& [version, values] : steps) {
        SCOPED_TRACE(version);
        Param param;
        const DwgRecord record(values);
        ASSERT_EQ(read(param, record, version), Quarn::eOk);
        OxDbObjectId single;
        Ids several;
        // A list can't be read as a single object, so this call also tells the two kinds apart.
        // The link is ignored because the filed value is wanted.
        if (param.getValue(single, true))
            EXPECT_EQ(single, id);
        else
            EXPECT_TRUE(param.getValue(several));
        EXPECT_EQ(several, param.isKind(Param::kObjectList) ? Ids({id, other}) : Ids());
        EXPECT_EQ(param.listMode(), version == 746 || version == 1214 ? 2u : 0u);
        if (param.hasLink()) {
            EXPECT_EQ(param.link()->objectId, other);
            EXPECT_FALSE(param.link()->isLinked);
        }
        EXPECT_EQ(written(param, version), record);
    }
}

TEST_F(ScriptParamValueTest, WritesAShortRecordByDefault) {
    const CString none;
    // A parameter without a kind has no value to file, so the display type 0 is directly followed
    // by the closing fields.
    EXPECT_EQ(written(Param(), 1214),
              (DwgRecord{std::uint32_t{0x1010}, none, none, none, 0, false, false, std::uint16_t{0}}));
    // A new list has no value until one is set. The temporary only provides something to write to.
    EXPECT_FALSE(Param(Param::kObjectList).getValue(*std::make_unique<Ids>()));
}

TEST_F(ScriptParamValueTest, RestoresValuesOfAllKindsWithTheirChoices) {
    const OxDbObjectId id = add(new OxDbXrecord);
    // The last parameter has no kind, so filing has to work without a value too.
    for (Param param : {Param(true), Param(seven), Param(2.5), Param(u"Left"), Param(id), Param(OxGePoint3d(1, 2, 3)),
                        Param(Ids{id, id}), Param()}) {
        SCOPED_TRACE(param.kind());
        param.setDisplayName(u"Side");
        param.setRangeMode(3);
        param.setInvertedFlag(false);
        param.makeEnumList().add(u"L", u"Left side", 1);
        param.makeEnumList().add(u"R", u"Right side", 2);
        param.setReadOnly(true);
        // Starts with a number, so reading has to replace the kind and not just the value.
        Param again(12.0);
        EXPECT_EQ(read(again, written(param, 1214), 1214), Quarn::eOk);
        EXPECT_EQ(again, param);
        // Setting a range mode has also switched it on, and both have to survive filing.
        EXPECT_TRUE(again.rangeModeSet());
        EXPECT_FALSE(again.invertedFlag());
        EXPECT_TRUE(Param(again).readOnly());
        again.makeEnumList().setTextsByValue(2, u"R", u"Right");
        EXPECT_NE(again, param);  // the copy has its own choices
    }
}

TEST_F(ScriptParamValueTest, StopsReadingDamagedRecords) {
    const CString none;
    // The count is negative, or larger than the number of values in the record.
    for (const std::int32_t count : {0x7FFFFFFF, -1}) {
        Param param;
        const auto status = read(param, {std::uint32_t{0x1017}, none, none, none, 0, count}, 1214);
        EXPECT_NE(status, Quarn::eOk);
        Ids ids;
        // Whether a value is returned doesn't matter, only that the list hasn't grown to the
        // claimed size.
        param.getValue(ids);
        EXPECT_LE(ids.size(), 1u);
    }
    VyreRondalScriptParamIntMap map;
    EXPECT_NE(read(map, {std::uint32_t{0xFFFFFFFF}, CString(u"a")}, 1214), Quarn::eOk);
    // The only parameter in the record breaks off after its name, so it must not be added.
    EXPECT_EQ(map.size(), 0u);
    VyreRondalScriptParamEnumList list;
    EXPECT_NE(read(list, {std::uint32_t{0xFFFFFFFF}}, 1214), Quarn::eOk);
    VyreDbScriptStringPool pool;
    EXPECT_NE(([&] {
                  const DwgRecord record{0x7FFFFFFF, CString(u"a")};
                  DwgPlayer player(record);
                  return pool.dwgInFieldsVersioned(&player, 1214);
              }()),
              Quarn::eOk);

    // In old records, only the lowest bits of the kind and the group are used. A parameter of an unknown kind has no
    // value.
    Param old;
    // The lowest digit counts in each number: 0x7F000012 gives kind 2, an integer, and 0x7F000025
    // gives group 5. The other bits must not end up in the list mode.
    EXPECT_EQ(read(old, {0x7F000012, 0x7F000025, none, none, seven, false, false, std::uint16_t{0}}, 300), Quarn::eOk);
    EXPECT_EQ(old.kind(), Param::kInt);
    EXPECT_EQ(old.group(), 5u);
    EXPECT_EQ(old.listMode(), 0u);
    Param unknown;
    // The last digit, C, is kind 12. Such a record is still read and written back unchanged, so
    // filing doesn't lose the parameter.
    const DwgRecord record{std::uint32_t{0x101C}, none, none, none, 0, false, false, std::uint16_t{0}};
    EXPECT_EQ(read(unknown, record, 1214), Quarn::eOk);
    EXPECT_EQ(unknown.kind(), 12);
    EXPECT_FALSE(unknown.setValue(seven));
    EXPECT_EQ(written(unknown, 1214), record);
}

TEST_F(ScriptParamValueTest, CannotBeSetToAValueOfAnotherKind) {
    Param width(2.5);
    EXPECT_TRUE(width.setValue(3.5));
    // Nothing is converted: neither an integer nor a text is accepted by a parameter that holds a
    // double.
    EXPECT_FALSE(width.setValue(seven));
    EXPECT_FALSE(width.setValue(u"3"));
    width.setReadOnly(true);
    EXPECT_FALSE(width.setValue(4.5));
    double value = 0;
    EXPECT_TRUE(width.getValue(value));
    EXPECT_EQ(value, 3.5);
    std::int32_t number = 5;
    EXPECT_FALSE(width.getValue(number));
    // A failed read leaves the caller's variable alone, so it can hold a default beforehand.
    EXPECT_EQ(number, 5);

    // If the kind changes, the old value is dropped and not reinterpreted.
    width.setKind(Param::kText);
    CString text = u"?";
    EXPECT_TRUE(width.getValue(text));
    // After the change to text there is an empty value, and reading it succeeds. A new point,
    // further down, has no value at all.
    EXPECT_EQ(text, u"");

    EXPECT_TRUE(width.setDisplayType(std::uint16_t{4}));
    Param point(Param::kPoint);
    // The type of the argument selects the overload. A point refuses the 16-bit one and accepts
    // the 32-bit one, which doesn't change `displayType()`.
    EXPECT_FALSE(point.setDisplayType(std::uint16_t{4}));
    EXPECT_TRUE(point.setDisplayType(std::uint32_t{4}));
    EXPECT_EQ(point.displayType(), 0);
    OxGePoint3d place;
    EXPECT_FALSE(point.getValue(place));
    // The list mode is ignored by a parameter that isn't a list.
    point.setListMode(5);
    EXPECT_EQ(point.listMode(), 0u);
}

// --- links ---

namespace {

// An object that provides the values of parameters as attributes, by name.
class Part : public OxDbXrecord, public VyreAttributeBin {
public:
    // Looks up the parameter by the name in the key and reads it with its link in effect. A
    // request can therefore travel on to another object, or in a circle, which the end of the next
    // test relies on.
    bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
        const auto found = params.find(key.asText());
        if (found == params.end()) return false;
        const Param& param = found->second;
        double number = 0;
        OxDbObjectId id;
        if (attribute.id() == 0x05001045 && key.word2 == 7 && param.getValue(id)) {
            attribute.setValue<OxDbObjectId>(id);
            return true;
        }
        // Apart from object ids, only numbers are provided. Refusing a request makes the linked
        // parameter use its own value.
        if (attribute.kind() != VyreAttribute::kDOUBLE || !param.getValue(number)) return false;
        attribute.setValue<double>(number);
        return true;
    }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }

    std::map<CString, Param> params;
};

}  // namespace

TEST_F(ScriptParamValueTest, ReturnsTheValueOfALinkedParameter) {
    auto* const part = new Part;
    part->params[u"Width"] = Param(2.5);
    part->params[u"Target"] = Param(drawing.layerZero());
    const OxDbObjectId id = add(part);
    settingsFinders() = {};

    Param follower(1.0);
    // Returns 0 if there is no value. The parameter's own value is 1, so a failed read can't be
    // mistaken for the fallback.
    const auto value = [&](bool ignoreLink = false) {
        double number = 0;
        follower.getValue(number, ignoreLink);
        return number;
    };
    follower.setLink({.objectId = id, .attributeName = u"Width"});
    EXPECT_EQ(value(), 2.5);
    // The link only hides the parameter's own value and doesn't overwrite it.
    EXPECT_EQ(value(true), 1);
    EXPECT_NE(follower, Param(2.5));  // only `follower` has a link
    Param other = follower;
    EXPECT_EQ(other, follower);
    other.setLink({.objectId = id, .attributeName = u"Height"});
    EXPECT_NE(other, follower);  // the link leads nowhere, so `other` has its own value

    // The link is kept but switched off.
    follower.setLink({.objectId = id, .attributeName = u"Width", .isLinked = false});
    EXPECT_EQ(value(), 1);
    // Here the link leads to the object by pointer, without an id.
    follower.setLink({.provider = part, .attributeName = u"Width", .useProvider = true});
    EXPECT_EQ(value(), 2.5);
    // With `useProvider` set, the id isn't used as a substitute for the missing provider.
    follower.setLink({.objectId = id, .attributeName = u"Width", .useProvider = true});
    EXPECT_EQ(value(), 1);

    Param target{OxDbObjectId()};
    target.setLink({.objectId = id, .attributeName = u"Target"});
    OxDbObjectId found;
    EXPECT_TRUE(target.getValue(found));
    EXPECT_EQ(found, drawing.layerZero());

    // Parameters that are linked to each other return their own values.
    auto* const second = new Part;
    const OxDbObjectId secondId = add(second);
    second->params[u"Width"] = Param(7.0);
    second->params[u"Width"].setLink({.objectId = id, .attributeName = u"Width"});
    // Now the two widths wait for each other. Reading `follower` enters this circle at `part`, and
    // has to end with that parameter's own 2.5, not with the 7 of `second`.
    part->params[u"Width"].setLink({.objectId = secondId, .attributeName = u"Width"});
    follower.setLink({.objectId = id, .attributeName = u"Width"});
    EXPECT_EQ(value(), 2.5);
}

// --- strings ---

TEST_F(ScriptParamValueTest, ResolvesStringsFromResources) {
    KivResMgr::setText(u"VyrevBase130", 12, u"Breite");
    Param param(1.0);
    param.setDisplayName(u"12a");
    CString text;
    // The resources have a text with number 12, but a name that merely starts with digits is used
    // as it stands.
    EXPECT_EQ(param.resolveResourceText(nullptr), u"12a");
    EXPECT_EQ(param.getDisplayName(text, u""), u"12a");
    KivResMgr::setFolder({});

    // Equal strings share their memory.
    Param other(2.0);
    // The string is put together at run time, so it has its own memory at first. The equal
    // pointers show that the setter replaced it with the shared one.
    other.setDisplayName(CString(u"12") + u"a");
    EXPECT_EQ(other.displayName().GetString(), param.displayName().GetString());
    other.setDescription(u"12a");
    // Descriptions aren't shared with display names, even if the text is the same.
    EXPECT_NE(other.description().GetString(), param.displayName().GetString());
}

TEST_F(ScriptParamValueTest, IsParsedAndFormattedByItsDisplayType) {
    const OxDbObjectId context = drawing.layerZero();
    // The display type decides which input is valid: `-12` is refused by an integer of type 2 but
    // accepted with type 0. A parameter that holds text refuses typed input altogether.
    const struct {
        Param param;
        std::uint16_t displayType;
        const char16_t *typed, *shown;  // `shown` is null if the text is refused
    } cases[] = {
        {Param(false), 6, u"On", u"On"},         {Param(false), 1, u"Yes", u"Yes"}, {Param(seven), 2, u"12", u"12"},
        {Param(seven), 2, u"-12", nullptr},      {Param(seven), 0, u"-12", u"-12"}, {Param(2.5), 1, u"-1", nullptr},
        {Param(Param::kText), 0, u"a", nullptr},
    };
    for (const auto& [before, displayType, typed, shown] : cases) {
        SCOPED_TRACE(utf8Of(typed));
        Param param = before;
        param.setReadOnly(true);  // only prevents changes by programs, not by the user
        param.setDisplayType(displayType);
        // Taken after the display type is set, so it shows whether refused text has changed
        // anything.
        Param untouched = param;
        CString message, text;
        EXPECT_EQ(param.setParamValueFromText(typed, context, &message), shown != nullptr) << utf8Of(message);
        if (shown)
            EXPECT_EQ(param.formatValue(text, context), shown);
        else
            EXPECT_EQ(param, untouched);
    }

    Param percent(0.0);
    percent.setDisplayType(std::uint16_t{25});
    EXPECT_TRUE(percent.setParamValueFromText(u"5", context));
    double value = 0;
    percent.getValue(value);
    // Typing 5 stores about 5, not 0.05; the tolerance only allows for rounding.
    EXPECT_NEAR(value, 5, 1e-12);
    CString text;
    // Compares just the first digit, as the rest of the text depends on how the number is
    // formatted.
    EXPECT_EQ(percent.formatValue(text, context).Left(1), u"5");

    // The range mode is only used while `rangeModeSet` is true.
    Param number(1.0);
    // Mode 3 refuses -2 and accepts 2. Once the mode is switched off, -2 is accepted as well.
    number.setRangeMode(3);
    EXPECT_FALSE(number.setParamValueFromText(u"-2", context));
    EXPECT_TRUE(number.setParamValueFromText(u"2", context));
    number.setRangeModeSet(false);
    EXPECT_TRUE(number.setParamValueFromText(u"-2", context));
}

// If the caller doesn't specify an object, the drawing's subassembly settings are used.
class SubassemblySettingsTest : public DrawingTest {};
TEST_F(SubassemblySettingsTest, AreCreatedWhenAValueIsFormatted) {
    Param param(seven);
    // Searches again on each call, so it notices when the settings have been created.
    const auto node = [&] { return VyreDbSettingsNode::findSettingsNodeByPath(&drawing, u"VyreSubAssembly"); };
    CString text;
    Param name(u"Left");
    // Text is turned down before any settings are needed. This has to be checked first, because
    // formatting the number below creates the node.
    EXPECT_EQ(name.formatValue(text, {}), u"");
    EXPECT_FALSE(name.setParamValueFromText(u"Right", {}));
    EXPECT_TRUE(node().isNull());
    EXPECT_EQ(param.formatValue(text, {}), u"7");
    EXPECT_FALSE(node().isNull());
    EXPECT_TRUE(param.setParamValueFromText(u"12", {}));
    EXPECT_EQ(param.formatValue(text, {}), u"12");
}
