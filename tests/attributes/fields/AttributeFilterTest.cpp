/*
 * Checks the filters that decide by an attribute's id whether it is accepted, and the lists built
 * on them. Some filters look at the bits of the id or at a list of ids; others look up the type
 * info registered for the id and judge its category, so a test has to describe such ids before it
 * asks. Most tables go through check, which asks each filter about ids it must accept and ids it
 * must refuse. The last two tests cover lists that ignore refused ids and lists that collect the
 * categories of their members.
 */
#include "attributes/fields/VyreAttributeFilter.h"

#include "atoms/VyreAtom.h"
#include "attributes/Samples.h"
#include "attributes/VyreAttributeBucket.h"
#include "attributes/fields/KivULongFilterList.h"
#include "support/SettingsTest.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

using A = VyreAttribute;

namespace {

// The top byte of an id is its kind, and the low bits tell attributes of one kind apart. So width
// and depth differ in their number alone, while userDouble and userExpression below share the
// number 0x900 and differ in their kind.
constexpr std::uint32_t width = A::kDOUBLE | 0xF0001, depth = A::kDOUBLE | 0xF0002, name = 0x0A001003;
constexpr std::uint32_t userDouble = A::kUserDefined | A::kDOUBLE | 0x900,
                        userExpression = A::kUserDefined | A::kEXPRESSION | 0x900;

class AttributeFilterTest : public SettingsTest {
protected:
    // Registers type info with these categories for the test's drawing. The registry takes over
    // the pointer, but the object stays where it is, so the returned reference can still be used
    // to change it, for example to hide the attribute.
    VyreAttributeTypeInfo& describe(std::uint32_t id, std::uint32_t category, std::uint32_t subCategory = 0) {
        auto info = std::make_unique<VyreAttributeTypeInfoUnimplemented>();
        VyreAttributeTypeInfo& described = *info;
        described.setCategory(category);
        described.setSubCategory(subCategory);
        registerAttributeTypeInfo(id, std::move(info), &drawing);
        return described;
    }
};

// The filter is held by a unique_ptr, so a Choice can be moved but not copied. That is why the
// tests fill their vectors with push_back: a braced list of choices would have to copy them.
struct Choice {
    const char* what;
    std::unique_ptr<VyreAttributeFilter> filter;
    std::vector<std::uint32_t> accepted, refused;
};
template <class Filter>
std::unique_ptr<VyreAttributeFilter> listing(Filter filter, std::initializer_list<std::uint32_t> ids) {
    // The ids are added before the clone is made, so a clone that loses the list fails the checks.
    filter.Add(ids);
    return filter.clone();
}
void check(const std::vector<Choice>& choices) {
    for (const auto& [what, filter, accepted, refused] : choices) {
        for (const auto id : accepted) EXPECT_TRUE(filter->accept(id)) << what << std::hex << " " << id;
        for (const auto id : refused) EXPECT_FALSE(filter->accept(id)) << what << std::hex << " " << id;
    }
}

}  // namespace

TEST_F(AttributeFilterTest, SelectsAttributesByTheirIds) {
    constexpr std::uint32_t plainText = A::kSTRING | 0xF0003, fieldText = A::kSTRING | 0xF0004;
    // This list is static and outlives the test, so the id is taken out again below; otherwise
    // later tests would find it there. Without the entry, fieldText would be a text like
    // plainText, which the filter refuses.
    A::s_PropertyTextAttrList.add_tail(fieldText);
    std::vector<Choice> choices;
    const auto add = [&](const char* what, std::unique_ptr<VyreAttributeFilter> filter,
                         std::vector<std::uint32_t> accepted, std::vector<std::uint32_t> refused) {
        choices.push_back({what, std::move(filter), std::move(accepted), std::move(refused)});
    };
    add("user-defined", VyreAttributeUDPFilter().clone(), {userDouble}, {width});
    add("no GUID", VyreAttributeDynamicAttributesFilter().clone(), {width}, {width | A::kGuidInName});
    add("texts", VyreAttributeTextWithPropertiesFilter().clone(), {A::kMTEXTWITHPROPERTIES | 1, fieldText},
        {plainText, width});
    add("tags", VyreAttributeTagFilter().clone(), {name, 0x0100D508}, {width});
    add("in", listing(VyreAttributeFilterIn(), {width}), {width}, {depth});
    add("out", listing(VyreAttributeFilterOut(), {width}), {depth}, {width});
    VyreAttributeAttrTypeFilter doubles;
    doubles.Add(A::kDOUBLE);
    add("kinds", doubles.clone(), {width, userDouble}, {name});
    add("points", VyreAttributePointGroupFilter().clone(), {width}, {0x02005026, 0x0500101F});
    // Add extends what the pipe filter refuses: 0x0205A110 wasn't added here and is refused as
    // well.
    add("pipes", listing(VyreAttributePipeRulesFilter(), {0x0205A10D}), {0x0205A10C}, {0x0205A110, 0x0205A10D});
    add("structures", VyreAttributeStructureRulesFilter().clone(), {0x0305B131}, {0x0205A10C});
    check(choices);
    A::s_PropertyTextAttrList.rem_by_value(fieldText);

    // This filter lists what it refuses, so Remove makes an id acceptable and Clear accepts the
    // remaining ones too. Removing width, which is accepted anyway, does no harm.
    VyreAttributePointGroupFilter points;
    points.Remove(0x02005026);
    EXPECT_TRUE(points.accept(0x02005026));
    points.Remove(KivULongList{0x02005027, width});
    EXPECT_TRUE(points.accept(0x02005027));
    EXPECT_FALSE(points.accept(0x0500101F));
    points.Clear();
    EXPECT_TRUE(points.accept(0x0500101F));
}

TEST_F(AttributeFilterTest, SelectsAttributesByTheirCategories) {
    constexpr std::uint32_t display3d = 3185, legend = 3187, surfaceLod = 3216, label = 81, leader = 3077,
                            general = 3073;
    // The category is also used as the number of the attribute, so each id shows which category it
    // was described with.
    constexpr std::uint32_t ids = A::kUserDefined | A::kINT;
    for (const std::uint32_t category : {display3d, legend, surfaceLod, label, leader, 3808u})
        describe(ids | category, category);
    constexpr std::uint32_t unknown = A::kUserDefined | 5;  // it has no kind, so it has no type info

    const VyreAttributeBucket bin(&drawing);
    // The second round passes a null bin, and the same choices must come out.
    for (const IVyreAttributeBin* const asked : {static_cast<const IVyreAttributeBin*>(&bin), {}}) {
        const auto surface = [&](std::uint32_t page) { return VyreAttributeSurfaceStyleFilter(page, asked).clone(); };
        const auto labels = [&](std::uint32_t page) { return VyreAttributeLSCFilter(page, asked).clone(); };
        const auto id = [](std::uint32_t category) { return ids | category; };
        std::vector<Choice> choices;
        choices.push_back({"contours", surface(1), {id(display3d), id(legend), unknown}, {id(surfaceLod), id(label)}});
        choices.push_back({"triangles", surface(4), {id(display3d)}, {id(legend)}});
        choices.push_back({"all but one", surface(7), {id(label)}, {id(surfaceLod)}});
        // A page that doesn't exist refuses ids that have a category, but an id without type info
        // still passes. The label filter differs: its page 3 accepts none of the ids asked here.
        choices.push_back({"no such page", surface(8), {unknown}, {id(display3d)}});
        choices.push_back({"labels", labels(0), {id(label), unknown}, {id(leader)}});
        choices.push_back({"dragged labels", labels(1), {id(leader)}, {id(label)}});
        choices.push_back({"all of labels", labels(2), {id(display3d)}, {}});
        choices.push_back({"no such page", labels(3), {}, {id(label)}});
        choices.push_back({"listed", listing(VyreAttributeLSCFilter(2, asked), {id(label)}), {}, {id(label)}});
        check(choices);
    }
    std::vector<Choice> choices;
    // Unlike the surface filters, this one refuses an id without type info.
    choices.push_back(
        {"abbreviations", VyreAttributeAbbreviationsFilter(&drawing).clone(), {ids | 3808}, {ids | label, unknown}});
    choices.push_back({"in",
                       listing(VyreAttributeCategoryFilterIn(&drawing), {label, general}),
                       {ids | label},
                       {ids | legend, width, 0}});
    // Without a drawing, even an id of the listed category is refused.
    choices.push_back({"no drawing", listing(VyreAttributeCategoryFilterIn(nullptr), {label}), {}, {ids | label}});
    check(choices);
}

TEST_F(AttributeFilterTest, SelectsTheAttributesOfAnEntity) {
    // The group is the part of the number above its last three hexadecimal digits: 0x4001 is in
    // group 4 and 0x9001 in group 9.
    constexpr std::uint32_t inGroup4 = A::kDOUBLE | 0x4001, inGroup5 = A::kDOUBLE | 0x5001, inGroup9 = 0x02009001;
    constexpr std::uint32_t classification = 4000;
    VyreAttributeEntityFilter filter(&drawing);
    EXPECT_TRUE(filter.accept(A::kDOUBLE | 0x1001));
    EXPECT_TRUE(filter.accept(A::kUserDefined | A::kDOUBLE | 0x1001));
    EXPECT_FALSE(filter.accept(userDouble));
    filter.addGroup(4);
    EXPECT_TRUE(filter.accept(inGroup4));
    EXPECT_FALSE(filter.accept(inGroup5));
    filter.removeGroup(4);
    // Adding group 7 has no effect: hasGroup still denies it below.
    filter.addGroup(7);
    EXPECT_FALSE(filter.accept(inGroup4));
    EXPECT_TRUE(filter.hasGroup(0));
    EXPECT_FALSE(filter.hasGroup(7));

    VyreAttributeEntityFilter users(6, &drawing);
    EXPECT_TRUE(users.accept(userDouble));
    EXPECT_FALSE(users.accept(inGroup9));
    describe(userDouble, classification);
    describe(userExpression, 0, 0x0F00B544);
    users.setClassification(classification);
    EXPECT_TRUE(users.accept(userDouble));
    EXPECT_FALSE(users.accept(userExpression));
    // userDouble has the category 4000, so it passed with the classification 4000 and fails with
    // 3750. userExpression has no category but a subcategory, and that is what lets it pass now.
    // The loop below keeps 3750 and changes the entity kind alone.
    users.setClassification(3750);
    EXPECT_FALSE(users.accept(userDouble));
    EXPECT_TRUE(users.accept(userExpression));
    for (const auto& [kind, accepted] : {std::pair{1025u, true}, {1026u, false}, {5u, false}, {0x0F06600Au, true}}) {
        users.setEntityKind(kind);
        EXPECT_EQ(users.accept(userExpression), accepted) << kind;
    }
}

TEST_F(AttributeFilterTest, RefusesAttributesThatSettingsDialogsDontShow) {
    constexpr std::uint32_t coordinateZone = 3144;
    describe(userDouble, coordinateZone);
    VyreAttributeSettingsNodeFilter filter(&drawing);
    EXPECT_TRUE(filter.accept(width));
    EXPECT_FALSE(filter.accept(name));
    EXPECT_FALSE(filter.accept(userDouble));
    EXPECT_FALSE(filter.accept(A::kUserDefined | 5));
    filter.RemoveCategory(coordinateZone);
    filter.Remove(name);
    EXPECT_TRUE(filter.accept(userDouble) && filter.accept(name));
    // Initialize brings back the refusals that the two removals took away.
    filter.Initialize();
    EXPECT_FALSE(filter.accept(userDouble) || filter.accept(name));

    settings.setInt(A::kINT | 7, 1);
    constexpr std::uint32_t footToMetres = 0x02044000;
    const auto exclusion = VyreAttributeRootSettingsNodeExclusionFilter(&drawing).clone();
    const auto landXml = VyreAttributeLandXMLSettingsNodeExclusionFilter(&drawing).clone();
    EXPECT_TRUE(exclusion->accept(name) && exclusion->accept(userDouble) && exclusion->accept(footToMetres));
    // Both filters refuse the id that was just given a value in the settings. The factor
    // 0x02044000 tells them apart, since only the LandXML filter refuses it.
    EXPECT_FALSE(exclusion->accept(A::kINT | 7) || landXml->accept(A::kINT | 7) || landXml->accept(footToMetres));
}

TEST_F(AttributeFilterTest, ListsIgnoreIdsThatTheirFilterRefuses) {
    const VyreAttributeUDPFilter userDefined;
    KivULongFilterList list(userDefined);
    // Of the three ids only userDouble is kept. The insertions of width below change nothing
    // either, and the one that reports a position returns 0, against 1 for the accepted id.
    list.append(KivULongList{width, userDouble, depth});
    list.add_head(width);
    EXPECT_EQ(list.add_after_index(0, width), 0);
    EXPECT_EQ(list.add_before_value(userDouble, userExpression), 1);
    EXPECT_TRUE(list == (KivULongList{userExpression, userDouble}));

    // A copied list starts empty and takes a filter of its own, not the pointer of the source. It
    // still refuses width.
    KivULongFilterList copy(list);
    EXPECT_TRUE(copy.empty() && copy != list);
    EXPECT_NE(copy.getFilter(), list.getFilter());
    copy.add_tail(width);
    EXPECT_TRUE(copy.empty());
    // The list is given the very filter it already owns, so it must not free the old one before it
    // has taken the new one.
    copy.setFilter(copy.getFilter());
    copy.add_tail(userDouble);
    EXPECT_EQ(copy.get_count(), 1u);
    // Assignment takes over the filter and not the ids: userDouble stays, and with no filter left
    // width can be added.
    copy = KivULongFilterList();
    copy.add_tail(width);
    EXPECT_TRUE(copy == (KivULongList{userDouble, width}));
}

TEST_F(AttributeFilterTest, ListsCollectCategoriesInDisplayOrder) {
    constexpr std::uint32_t information = 3103, general = 3073, data = 3105, withoutRank = 4213;
    constexpr std::uint32_t ids = A::kUserDefined | A::kINT;
    for (const std::uint32_t category : {information, general, data, withoutRank}) describe(ids | category, category);
    describe(ids | 1, information).setHidden(true);

    KivULongCategoryList list(nullptr, nullptr);
    // All five ids stay in the list, but just two categories come out: the first id is hidden,
    // 4213 has no rank, and data occurs twice. general comes first although data was added before
    // it.
    for (const std::uint32_t id : {1u, data, general, withoutRank, data}) list.add_tail(ids | id);
    EXPECT_EQ(list.get_count(), 5u);
    EXPECT_TRUE(list.getCategories() == (KivULongList{general, data}));
    // A visible id of the category now brings it in. The order doesn't follow the numbers: 3103
    // comes before 3073 and 3105.
    list.add_before_index(0, ids | information);
    EXPECT_TRUE(list.getCategories() == (KivULongList{information, general, data}));
}
