/*
 * Exercises styles as nodes of a drawing's tree: the attributes they are created with, their
 * components, how they are filed, undone, audited and listed, and when they may be erased. The
 * fixture creates the node that holds the styles, and tests pass object ids around and open a
 * style just where they need it. Tests that undo or save must let go of the style first, which
 * they do with temporaries or an inner block. The erasing tests also install a callback in
 * `stovraSlots`, shared state that they reset at their end.
 */
#include "settings/styles/VyreDbStyle.h"

#include "TreeTest.h"
#include "Utils/VyreStrObjIdList.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbSymbolTable.h"
#include "docmanagement/base/StovraSlots.h"
#include "machine/Times.h"
#include "settings/styles/StyleAttributes.h"
#include "settings/styles/StyleEnumMaps.h"
#include "settings/styles/VyreDbAnnotationFormatStyle.h"

class StyleTest : public TreeTest {
protected:
    // Adds a style below `parent`, or directly below the drawing's node "styles".
    OxDbObjectId addStyle(const char16_t* name, OxDbObjectId parent = {}) {
        return addNode<VyreDbStyle>(parent.isNull() ? styles : parent, name);
    }
    // The returned pointer keeps the style open. Used as a temporary, it lets go at the end of the
    // whole statement, not after the call, so two temporaries in one statement overlap.
    static SmartObject<VyreDbStyle> style(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForWrite) {
        return SmartObject<VyreDbStyle>(id, mode);
    }

    // Needs `drawing` from the base class, which is constructed before this member. The argument
    // `true` creates the node if the drawing has none.
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
};

TEST_F(StyleTest, NewStylesStoreTheirAuthorAndDate) {
    const auto made = style(addStyle(u"Road"));
    // Comparing the two names with each other keeps the test independent of the user who runs it.
    EXPECT_EQ(made->getString(kGeneralCreatedBy), made->getString(kGeneralModifiedBy));
    VyreAttribute created(kGeneralDateCreated), modified(kGeneralDateModified);
    EXPECT_TRUE(made->getAttribute(created) && made->getAttribute(modified));
    EXPECT_GT(created.value<FILETIME>().ticks(), 0u);
    EXPECT_EQ(made->getString(kGeneralNewDefaultName), u"New style");
    EXPECT_EQ(made->updateDateModified(), Quarn::eOk);
    EXPECT_EQ(made->updateLastEditedBy(), Quarn::eOk);

    VyreAttribute supported(kUnclassifiedSupportedAttributes);
    EXPECT_TRUE(made->getAttribute(supported));
    EXPECT_TRUE(supported.value<KivULongList*>()->found(kGeneralNewDefaultName));
    KivULongList ids;
    // This value, with all bits set, is the result for an object without a class.
    EXPECT_EQ(made->getCollectionAttrIds(ids, vyreDefaultAttributeKey, false), 0xFFFFFFFF)
        << "the style belongs to no class";
}

TEST_F(StyleTest, ComponentsAreFoundByKeyInFourSets) {
    const OxDbObjectId id = addStyle(u"Road");
    const auto road = style(id);
    // The second argument selects the set, 0 to 3. Keys are unique within a set, so key 3 can be
    // used in set 0 here and in set 2 below, while a second 3 in set 0 is refused.
    EXPECT_TRUE(road->addComponentA(3, 0));
    EXPECT_FALSE(road->addComponentA(3, 0)) << "the key is taken";
    EXPECT_FALSE(road->addComponentA(3, 4)) << "no such set";
    EXPECT_TRUE(road->addComponentB(3, 2) && road->addComponentB(5, 2));
    // The kinds mark the two components, so that the checks below can tell which one is found
    // under which key.
    road->getComponentB(3, 2)->kind = 30;
    road->getComponentB(5, 2)->kind = 50;
    // Nothing has key 4, so the call returns null and leaves the component under key 5 alone; the
    // next call still finds it there.
    EXPECT_EQ(road->rekeyComponentB(4, 5, 2), nullptr);
    // Moving 3 to the occupied key 5 returns the component that was displaced (kind 50). The moved
    // one (kind 30) is then found under 5, and key 3 is free.
    EXPECT_EQ(road->rekeyComponentB(3, 5, 2)->kind, 50);
    EXPECT_EQ(road->getComponentB(5, 2)->kind, 30);
    EXPECT_EQ(road->getComponentB(3, 2), nullptr);

    EXPECT_FALSE(road->hasAnyDisplayComponents()) << "components without a name aren't listed";
    // The list of names starts with one entry to show that the call appends: 1 + 1 = 2. Set 2 has
    // one component left after the rekeying, hence one in `listed`.
    std::vector<CString> names{u"first"};
    OxArray<KivSecondaryComponent*> listed;
    road->getSecondaryComponents(names, listed, 2);
    EXPECT_EQ(names.size(), 2u);
    EXPECT_EQ(listed.length(), 1);
    EXPECT_TRUE(road->removeComponentA(3, 0));
    EXPECT_FALSE(road->removeComponentA(3, 0));
}

TEST_F(StyleTest, ChangesOfAReturnedComponentCanBeUndone) {
    const OxDbObjectId id = addStyle(u"Road");
    style(id)->addComponentA(1, 0), style(id)->addComponentB(1, 0);
    // The components exist before this mark, so undoing a change below takes back the change and
    // not the components.
    undoMark(&drawing);
    const DwgRecord before = recordOf(id);
    // The changes write through a pointer that the style handed out, and the style isn't told of
    // the write. It must therefore save its state for undo when it returns a component while open
    // for write.
    const std::function<void()> changes[] = {
        [&] { style(id)->getComponentA(1, 0)->color = 5; },
        [&] { style(id)->getComponentB(1, 0)->angle = 1; },
        [&] {
            std::vector<CString> names;
            OxArray<KivSecondaryComponent*> listed;
            const auto road = style(id);
            road->getSecondaryComponents(names, listed, 0);
            listed[0]->scale = 2;
        },
    };
    for (const auto& change : changes) {
        change();
        undoMark(&drawing);
        // Proves that the change reaches the record; otherwise the comparison after the undo would
        // pass without testing anything.
        EXPECT_NE(recordOf(id), before);
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(recordOf(id), before);
    }
    // The last change has just been undone and waits to be redone. A new undo step would discard
    // it, and redo() would fail.
    style(id, OxDb::kForRead)->getComponentA(1, 0);
    EXPECT_TRUE(redo(&drawing)) << "reading a component must not add an undo step";
}

TEST_F(StyleTest, NewComponentsGetTheDefaultsOfTheirDrawing) {
    // Component 1 is added while the style belongs to no drawing, so its layer and linetype can't
    // be known until the style joins the tree. Component 2 is added afterwards, and both must end
    // up with the same defaults.
    auto made = std::make_unique<VyreDbStyle>(key(u"Road"));
    made->addComponentA(1, 0);
    const OxDbObjectId id = VyreDbTreeNode::addNewChildById(styles, std::move(made));
    style(id)->addComponentA(2, 0);
    for (const int component : {1, 2}) {
        EXPECT_EQ(style(id)->getComponentA(component, 0)->layerId(), drawing.layerZero());
        EXPECT_EQ(style(id)->getComponentA(component, 0)->linetypeId(), drawing.continuousLinetype());
    }
    const OxDbObjectId copy = style(id)->copyAsSibling(key(u"Path"), false);
    EXPECT_EQ(style(copy)->getComponentA(1, 0)->database(), &drawing);
}

TEST_F(StyleTest, ComponentsAreSavedAndCanBeUndone) {
    const OxDbObjectId id = addStyle(u"Road");
    // Set after the style was added, so that the undo at the end removes the component and keeps
    // the style.
    undoMark(&drawing);
    {
        const auto road = style(id);
        road->addComponentA(7, 3);
        road->getComponentA(7, 3)->setLayerId(drawing.layerZero());
    }
    const auto again = savedAndRead();
    const auto there = style(in(*again, id), OxDb::kForRead);
    ASSERT_TRUE(there && there->getComponentA(7, 3));
    // Ids belong to one drawing: the layer must be that of the drawing just read, not the one that
    // was set above.
    EXPECT_EQ(there->getComponentA(7, 3)->layerId(), again->layerZero());
    EXPECT_EQ(there->getComponentA(7, 3)->owner(), there.get());
    undo(&drawing);
    EXPECT_EQ(style(id)->getComponentA(7, 3), nullptr);
}

// The components of a style say how objects are drawn, for example on which layer. Older releases stored only two sets
// of components, and they stored dates as strings.
TEST_F(StyleTest, RecordsOfOlderReleasesCanBeRead) {
    VyreDbStyle old(key(u"Road"));
    old.addComponentA(1, 1);
    old.addComponentA(2, 2);
    old.setString(kGeneralDateCreatedDeprecated, u"yesterday");
    DwgRecord record;
    // Writer and reader must be given the same version, since the record itself doesn't tell which
    // format it has. The component in set 1 survives version 148, the one in set 2 doesn't.
    DwgRecorder out(record, OxDbDwgFiler::kCopyFiler, &drawing);
    ASSERT_EQ(old.dwgOutFieldsVersioned(&out, 148), Quarn::eOk);
    DwgPlayer in(record, OxDbDwgFiler::kCopyFiler, &drawing);
    VyreDbStyle read;
    ASSERT_EQ(read.dwgInFieldsVersioned(&in, 148), Quarn::eOk);
    EXPECT_TRUE(read.getComponentA(1, 1));
    EXPECT_FALSE(read.getComponentA(2, 2));
    // After reading, the date attribute is there and the string attribute is gone. The resulting
    // date isn't checked.
    EXPECT_FALSE(read.hasAttribute(kGeneralDateCreatedDeprecated));
    EXPECT_TRUE(read.hasAttribute(kGeneralDateCreated));
}

TEST_F(StyleTest, AuditsRepairTheReferencesOfComponents) {
    const auto road = style(addStyle(u"Road"));
    road->addComponentA(1, 0);
    KivDisplayComponent& component = *road->getComponentA(1, 0);
    // The id of a tree node is no layer, which makes one error. The linetype is valid, so the
    // count below must be exactly 1.
    component.setLayerId(styles);
    component.setLinetypeId(drawing.continuousLinetype());
    OxDbAuditInfo looking, repairing(true);
    // Without the argument `true`, an audit reports the error and leaves the wrong reference in
    // place.
    EXPECT_EQ(road->audit(&looking), Quarn::eNotThatKindOfClass);
    EXPECT_EQ(component.layerId(), styles);
    EXPECT_EQ(road->audit(&repairing), Quarn::eFixedAllErrors);
    EXPECT_EQ(component.layerId(), drawing.layerZero());
    EXPECT_EQ(repairing.numErrors(), 1);
    EXPECT_EQ(road->audit(&repairing), Quarn::eOk);
}

TEST_F(StyleTest, ListsOfStylesAreIndentedByDepth) {
    const OxDbObjectId road = addStyle(u"Road"), hidden = addStyle(u"Hidden", road);
    addStyle(u"Deep", hidden);
    addStyle(u"Path");
    style(hidden)->setBool(kStyleIsHidden, true);
    // Joins the names with semicolons, so that the leading spaces of each entry are part of the
    // comparison.
    const auto listed = [&](bool skipHidden, bool recursive, bool indent) {
        VyreStrObjIdList list;
        EXPECT_EQ(VyreDbStyle::listChildStylesFromTop(&styles, list, skipHidden, recursive, indent), Quarn::eOk);
        CString all, name;
        OxDbObjectId id;
        for (int i = 0; list.get(i, name, id); ++i) all += name + u";";
        return all;
    };
    EXPECT_EQ(listed(false, false, true), u"Road;Path;");
    EXPECT_EQ(listed(false, true, true), u"Road;   Hidden;      Deep;Path;");
    // Skipping a hidden style leaves out its own line but not the styles below it. Deep keeps the
    // indentation of its depth: two levels of three spaces, thus six.
    EXPECT_EQ(listed(true, true, true), u"Road;      Deep;Path;");
    EXPECT_EQ(listed(true, true, false), u"Road;Deep;Path;");

    const VyreEnumListEntityStyleIdToStringDynamic choices(getTreeNodeKey(road).id());
    EXPECT_TRUE(choices.getString(hidden.value()).IsEmpty()) << "not read yet";
    // The choices are read here, not in the constructor. Hidden is skipped and Deep remains, so
    // the count is 1. Depth is counted from Road, which gives Deep three spaces instead of six.
    EXPECT_EQ(choices.getValues(&drawing).get_count(), 1u);
    EXPECT_EQ(OxDbObjectId(choices.getValue(u"   Deep")), findChildByKey(hidden, key(u"Deep")));
}

TEST_F(StyleTest, AStyleInUseCannotBeErased) {
    const OxDbObjectId road = addStyle(u"Road");
    stovraSlots.objectIdCallbackSlot = [](OxDbObjectId) { return true; };
    EXPECT_EQ(VyreDbStyle::eraseStyle(road), 392);
    EXPECT_GT(stylesMemoryUsage(), 0u);
    stovraSlots.objectIdCallbackSlot = nullptr;
    {
        const auto open = read(road);
        EXPECT_EQ(findChildByKey(styles, key(u"Road")), road);
    }
    EXPECT_EQ(VyreDbStyle::eraseStyle(road), Quarn::eOk);
    EXPECT_FALSE(hasChildWithKey(styles, key(u"Road"), true));
    EXPECT_EQ(VyreDbStyle::eraseStyle({}), Quarn::eNullObjectId);
    // The node that holds the styles is not a style itself, so it is refused.
    EXPECT_EQ(VyreDbStyle::eraseStyle(styles), Quarn::eNotThatKindOfClass);
}

// References between the style and the styles below it don't prevent erasing, because all these styles are erased
// together.
TEST_F(StyleTest, AStyleCannotBeErasedIfOneBelowItIsInUse) {
    // purge() takes ids that are still referenced out of the list. An empty list afterwards means
    // that the object is in use.
    stovraSlots.objectIdCallbackSlot = [](OxDbObjectId id) {
        OxArray<OxDbObjectId> unused;
        unused.append(id);
        id.database()->purge(unused);
        return unused.isEmpty();
    };
    const struct {
        const char* users;
        bool isInUse;
    } cases[] = {{"", false}, {"inside", false}, {"outside", true}, {"inside and outside", true}};
    // Shared by all rounds, so its reference has to be written anew in each, as a null id if the
    // case has no outside user.
    const OxDbObjectId outside = addStyle(u"Outside");
    for (const auto& [users, isInUse] : cases) {
        const OxDbObjectId road = addStyle(u"Road"), border = addStyle(u"Border", road),
                           kerb = addStyle(u"Kerb", border);
        const auto use = [&](const char* where, OxDbObjectId user) {
            // Searches the text of the case: "inside and outside" contains both words, while
            // "nowhere" occurs in no case and so clears the reference.
            const bool uses = std::string_view(users).find(where) != std::string_view::npos;
            write(user)->setObjectId(kGeneralObjectHardPointerId, uses ? kerb : OxDbObjectId());
        };
        // Marking lies below Road and is erased with it, so its reference to Kerb doesn't count.
        // Kerb is two levels down, which shows that more than the direct children are checked.
        use("inside", addStyle(u"Marking", road));
        use("outside", outside);
        EXPECT_EQ(VyreDbStyle::eraseStyle(road), isInUse ? Quarn::eObjectIsReferenced : Quarn::eOk) << users;
        EXPECT_EQ(kerb.isEffectivelyErased(), !isInUse) << users;
        if (!isInUse) continue;
        // Once the outside reference is gone, erasing succeeds. This also clears the tree for the
        // next round, which adds styles with the same names.
        use("nowhere", outside);
        EXPECT_EQ(VyreDbStyle::eraseStyle(road), Quarn::eOk) << users;
    }
    stovraSlots.objectIdCallbackSlot = nullptr;
}

TEST_F(StyleTest, AnnotationFormatsHaveAClassIdForOtherPrograms) {
    const VyreDbAnnotationFormatStyle format;
    GUID first{}, second{};
    EXPECT_EQ(format.subGetClassID(first), format.subGetClassID(second));
    // The id has to be the same at each call, or it couldn't identify the class.
    EXPECT_EQ(first, second);
    EXPECT_EQ(getClassID(format, second), format.subGetClassID(first)) << "as the host gets it";
}
