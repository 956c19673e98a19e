/*
 * Checks how entities answer, store, lock and announce their attributes. A request goes to the
 * entity first, which computes general attributes such as the layer name, holds others as stored
 * values, and falls back to the class node for values that it lacks. The fixture steers this
 * fallback through replaced finder functions, so that a plain entity plays the settings. A large
 * part deals with finding entities by name, where the result must stay right through undo, redo,
 * open entities, nested look-ups and failures. The rest covers watchers, registered type infos,
 * default values and records that hold an id.
 */
#include "SampleEntity.h"
#include "Utils/KivULongList.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "dbobject/DefaultMText.h"
#include "dbobject/VyreDbObjectIdNotificationData.h"
#include "dbobject/VyreOwnAttributes.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/FailingAllocations.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

namespace {

VyreAtom atomOf(const char16_t* name) {
    // The same text gives the same atom, so the tests can compare names with ==.
    return VyreAtom::findOrCreate(name, VyreAttribute::kATOM);
}

class EntityAttributesTest : public EntityTest {
protected:
    // `settings` is a second entity. The tests use it as the root of the drawing's settings, and as the class node of
    // pipes, which contains the settings of their class.
    EntityAttributesTest() {
        // The member initializers have run by now: the entity is in the drawing, and `former_`
        // holds the finders that are about to be replaced.
        settingsId_ = settings;
        settingsFinders().rootNode = [](OxDbDatabase*, bool) { return settingsId_; };
        settingsFinders().classNode = [](OxDbDatabase*, const OxRxClass* of, bool) {
            // Other classes get a null id, which means that there are no settings for them.
            return of == Pipe::desc() ? settingsId_ : OxDbObjectId();
        };
    }
    // The finders are shared by the whole program, so later tests would look for an entity of a
    // closed drawing if they weren't put back.
    ~EntityAttributesTest() override { settingsFinders() = former_; }

    // Copies the ids to a vector in the order in which the bin lists them, so that tests can
    // compare both content and order.
    static std::vector<std::uint32_t> idsOf(const IVyreAttributeBin& bin) {
        KivULongList ids;
        bin.getAttrIds(ids);
        return {ids.begin(), ids.end()};
    }

    const OxDbObjectId settings = add(new VyreDbEntity);

private:
    const VyreSettingsFinders former_ = settingsFinders();
    // The finders are lambdas without captures, so they can reach the id only through a static
    // member.
    static inline OxDbObjectId settingsId_;
};

}  // namespace

TEST_F(EntityAttributesTest, AreAccessibleThroughTheProtocolExtension) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    IVyreAttributeBin* const bin = vyreGetAttributeBin(pipe.get());
    // The bin is the entity itself, seen through another base class. Changes through either
    // pointer therefore affect the same values.
    EXPECT_EQ(bin, static_cast<VyreITreeoidObject*>(pipe.get()));
    EXPECT_EQ(vyreGetAttributeBin(static_cast<OxDbObject*>(nullptr)), nullptr);

    OxDbLine line;
    // A line has no attributes, and neither does null. Callers get null in both cases and have to
    // check for it.
    EXPECT_EQ(vyreGetAttributeBin(&line), nullptr);
    CString name = u"as before";
    // A failed call must not touch the text that the caller passed.
    EXPECT_FALSE(VyreBaseProtocols::of(&line)->getDisplayName(&line, name));
    EXPECT_EQ(name, u"as before");
    pipe->setName(atomOf(u"Main"));
    VyreBaseProtocols& protocols = *VyreBaseProtocols::of(pipe.get());
    EXPECT_TRUE(protocols.getDisplayName(pipe.get(), name));
    EXPECT_EQ(name, u"Main");

    // These calls get null or an object of the wrong class.
    EXPECT_EQ(protocols.copyProjectDataFrom(nullptr, pipe.get()), Quarn::eNullEntityPointer);
    // Each kind of bad argument has its own error code, and neither may reach a cast to an entity
    // with attributes.
    EXPECT_EQ(protocols.copyProjectDataFrom(pipe.get(), &line), Quarn::eWrongObjectType);
    bool capable = false;
    // The answer doesn't depend on the object, so even null gets one.
    EXPECT_TRUE(protocols.queryCapability(nullptr, nullptr, capable) && capable);
    EXPECT_TRUE(protocols.wantsClassNode());
    EXPECT_FALSE(VyreBaseProtocols::of(&line)->wantsClassNode());
}

TEST_F(EntityAttributesTest, IncludeTheGeneralAttributes) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    EXPECT_EQ(pipe->prepareForWrite({}), Quarn::eOk);
    EXPECT_FALSE(pipe->isModified()) << "prepareForWrite only asserts access";
    // None of these has been set. The entity derives them from its class, its layer and its
    // graphical properties at the time of the request.
    EXPECT_EQ(pipe->getString(kGeneralObjectType), u"Pipe");
    EXPECT_EQ(pipe->getString(kGeneralLayerName), u"0");
    EXPECT_EQ(pipe->getObjectId(kGeneralLayerId), drawing.layerZero());
    EXPECT_EQ(pipe->getString(kGeneralLineType), pipe->linetype());
    EXPECT_EQ(pipe->getString(kGeneralColor), pipe->color().colorNameForDisplay());
    for (const std::uint32_t missing : {kGeneralName, kGeneralStyleId, kGeneralStyleName, kGeneralParentId})
        EXPECT_FALSE(pipe->hasAttribute(missing)) << missing;

    // The display name drops what stands before the bar, so `07|Main` becomes `Main`. If nothing
    // stands there, as in `|Main`, the name is left alone.
    for (const auto& [name, shown] : {std::pair{u"07|Main", u"Main"}, {u"|Main", u"|Main"}, {u"Main", u"Main"}}) {
        EXPECT_EQ(pipe->setAtom(kGeneralName, atomOf(name)), Quarn::eOk);
        EXPECT_EQ(pipe->getString(kGeneralDisplayName), shown);
    }
    // The attribute is another way to reach the entity's project version, so the method below must
    // see the change.
    EXPECT_EQ(pipe->setInt(kGeneralProjectVersion, 3), Quarn::eOk);
    EXPECT_EQ(pipe->projectVersion(), 3);
    // An attribute that is computed can be set only if the entity is able to act on it. There is
    // no such layer, no style and no parent here.
    EXPECT_NE(pipe->setString(kGeneralLayerName, u"no such layer"), Quarn::eOk);
    EXPECT_NE(pipe->setObjectId(kGeneralStyleId, id), Quarn::eOk) << "pipes have no styles";
    EXPECT_NE(pipe->setAtom(kGeneralParentName, atomOf(u"Main")), Quarn::eOk);

    struct : Pipe {
        OxDbObjectId getParentId() const override { return parent; }
        OxDbObjectId parent;
    } branch;
    branch.parent = add(new VyreDbTreeNode(atomOf(u"Pipes")));
    // The name isn't stored with the child. It is read from the parent each time, here from the
    // tree node named `Pipes`.
    EXPECT_EQ(branch.getAtom(kGeneralParentName), atomOf(u"Pipes"));

    VyreAttribute descendants(kGeneralDescendents);
    // The 7 stands for the remains of an earlier request. A pipe without descendants must return
    // an empty list, not one with the 7 in it.
    descendants.value<KivULongPtrList*>()->add_tail(7);
    EXPECT_TRUE(pipe->getAttribute(descendants));
    EXPECT_TRUE(descendants.value<KivULongPtrList*>()->empty()) << "old contents of the list are removed";

    // A table key selects a value in an attribute table. Attributes that are stored with the entity have only one
    // value, which can't be accessed with such a key.
    const VyreAttributeTableKey row(1);
    pipe->setDouble(kWidth, 2);
    // The width is 2, but with a row it counts as not found, and a number that isn't found reads
    // as 0.
    EXPECT_EQ(pipe->getDouble(kWidth, nullptr, row), 0);
    // This value comes from the entity's project version and not from its stored values, so the
    // row makes no difference.
    EXPECT_EQ(pipe->getInt(kGeneralProjectVersion, nullptr, row), 3);
    EXPECT_NE(pipe->setDouble(kWidth, 3, row), Quarn::eOk);
}

TEST_F(EntityAttributesTest, MostlyCannotBeChangedIfTheEntityIsLocked) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    pipe->setDouble(kWidth, 1);
    pipe->setDescription(u"before");
    // The values above have to be set before this line, since the lock would refuse or ignore
    // them.
    pipe->setBool(kGeneralIsLocked, true);

    EXPECT_NE(pipe->setDouble(kWidth, 2), Quarn::eOk);
    EXPECT_FALSE(pipe->removeAttribute(kWidth));
    EXPECT_NE(pipe->setAtom(kGeneralName, atomOf(u"Other")), Quarn::eOk);
    EXPECT_NE(pipe->setBool(kGeneralIsProjectObject, true), Quarn::eOk);
    // The description reports success although it keeps its value. After eOk, a caller therefore
    // can't conclude that the new text is stored.
    EXPECT_EQ(pipe->setString(kGeneralDescription, u"after"), Quarn::eOk);
    EXPECT_EQ(pipe->getString(kGeneralDescription), u"before") << "accepted without a change";
    // Tooltips are exempt from the lock.
    EXPECT_EQ(pipe->setBool(kSettingsShowTooltips, false), Quarn::eOk);
    EXPECT_FALSE(pipe->showsTooltips());
    // The lock itself has to remain changeable, as nothing could release the entity otherwise.
    EXPECT_EQ(pipe->setBool(kGeneralIsLocked, false), Quarn::eOk);
    EXPECT_EQ(pipe->setDouble(kWidth, 2), Quarn::eOk);
}

TEST_F(EntityAttributesTest, HaveDefaultsInTheClassNode) {
    constexpr std::uint32_t material = 0x840F0007;
    // The value is written to the class node of pipes, not to the pipe.
    EXPECT_EQ(SmartObject<VyreDbEntity>(settings, OxDb::kForWrite)->setString(material, u"Steel"), Quarn::eOk);
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    // The pipe has no value of its own yet, so the request continues to the class node.
    EXPECT_EQ(pipe->getString(material), u"Steel");
    // A value of its own hides the default from now on. The class node keeps `Steel`.
    pipe->setString(material, u"Clay");
    EXPECT_EQ(pipe->getString(material), u"Clay");

    // If there are no settings for its class, an entity lists the default attributes and those that are stored with it.
    KivULongList expected;
    VyreDbEntity::getDefaultAttributeIds(expected);
    // Stored attributes follow the default ones, and the comparison below depends on this order.
    expected.add_tail(material);
    // This entity isn't a pipe, so the finder returns no class node for it and the case described
    // above applies.
    EXPECT_EQ(idsOf(*SmartObject<VyreDbEntity>(settings)),
              std::vector<std::uint32_t>(expected.begin(), expected.end()));
}

TEST_F(EntityAttributesTest, AnswerQuestionsOfThePropertyPalette) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    VyreBaseProtocols& protocols = *VyreBaseProtocols::of(pipe.get());
    const VyreAttributeTableKey none, row(1);
    pipe->setDouble(kWidth, 1);
    EXPECT_TRUE(protocols.isPropertyEnabled(pipe.get(), kWidth, none));
    EXPECT_FALSE(protocols.isPropertyUnspecified(pipe.get(), kWidth, none));
    // The label has no value, so it counts as unspecified. With a row the answer is false, because
    // the entity has no such cell that could lack a value.
    EXPECT_TRUE(protocols.isPropertyUnspecified(pipe.get(), kLabel, none));
    EXPECT_FALSE(protocols.isPropertyUnspecified(pipe.get(), kLabel, row));
    EXPECT_FALSE(protocols.isPropertyReadOnly(pipe.get(), kWidth, none));
    // An attribute becomes unspecified by removing its value, not by storing an empty one.
    EXPECT_TRUE(protocols.setPropertyUnspecified(pipe.get(), kWidth, none));
    EXPECT_FALSE(pipe->hasAttribute(kWidth));
    std::uint32_t place = 0, category = 0;
    // General attributes have a fixed place and category in the palette. Other ones such as the
    // width have no category, and the call tells so by returning false.
    EXPECT_TRUE(protocols.getPropertyWeight(pipe.get(), kGeneralIsLocked, place));
    EXPECT_TRUE(protocols.getPropertyCategory(pipe.get(), kGeneralIsLocked, category));
    EXPECT_EQ((std::pair{place, category}), (std::pair{784u, 3103u}));
    EXPECT_FALSE(protocols.getPropertyCategory(pipe.get(), kWidth, category));

    // The text for a missing value comes from the attribute's type info, which describes how to display its values. If
    // users have defined the attribute, its type info belongs to the drawing.
    constexpr std::uint32_t isOpen = 0x830F0009;
    // Nothing describes this attribute yet, so there is no text to show. This isn't an error.
    EXPECT_EQ(protocols.getUnspecifiedText(pipe.get(), isOpen, row), u"");
    // The registry takes over the type info. For a yes-or-no attribute, a missing value is then
    // displayed like false.
    registerAttributeTypeInfo(isOpen, std::make_unique<VyreAttributeTypeInfoBoolNoYes>(), &drawing);
    EXPECT_EQ(protocols.getUnspecifiedText(pipe.get(), isOpen, none), u"No");
}

// --- names ---

TEST_F(EntityAttributesTest, IncludeANameThatIsUniqueInItsClass) {
    const OxDbObjectId other = add(new Pipe);
    // `setName` stores a name without a check, so it can produce duplicates. `setKey` checks the
    // name first and returns 1 if it was set and 0 if it was refused.
    SmartObject<Pipe>(other, OxDb::kForWrite)->setName(atomOf(u"Main"));
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Main", &drawing), other);
    // Unlike the codes of coordinate systems, names of entities are case-sensitive.
    EXPECT_TRUE(VyreDbEntity::findEntityByName(Pipe::desc(), u"MAIN", &drawing).isNull());
    EXPECT_FALSE(pipe->isValidName(u"Main"));
    EXPECT_FALSE(pipe->isValidName(u"a/b"));
    EXPECT_EQ(pipe->setKey(atomOf(u"Main")), 0);
    // A refused name must leave the old one, which is still null here.
    EXPECT_TRUE(pipe->impForRead()->name().isNull());
    // An entity of another class may have the same name.
    EXPECT_EQ(SmartObject<VyreDbEntity>(settings, OxDb::kForWrite)->setKey(atomOf(u"Main")), 1);
    EXPECT_TRUE(pipe->isValidName(u"Side"));
    EXPECT_EQ(pipe->setKey(atomOf(u"Side")), 1);
    EXPECT_TRUE(pipe->isValidName(u"Side")) << "the name that it already has";
    // Any number of entities may have no name.
    SmartObject<Pipe>(other, OxDb::kForWrite)->setKey({});
    EXPECT_EQ(pipe->setKey({}), 1);
    // `Main` was refused for the pipe above while this entity had it. The name became free when
    // the entity gave it up, so it can be taken again.
    EXPECT_EQ(SmartObject<Pipe>(other, OxDb::kForWrite)->setKey(atomOf(u"Main")), 1);
    EXPECT_EQ(VyreDbEntity::getAtomAttribute(other, kGeneralName), atomOf(u"Main"));
    Quarn::ErrorStatus status = Quarn::eOk;
    // A layer isn't an entity with attributes. The null atom alone could also mean an entity
    // without a name, so the status tells the two cases apart.
    EXPECT_TRUE(VyreDbEntity::getAtomAttribute(drawing.layerZero(), kGeneralName, &status).isNull());
    EXPECT_EQ(status, Quarn::eNotThatKindOfClass);
}

TEST_F(EntityAttributesTest, UpdateTheListOfAParentOnALockedLayer) {
    struct Main : Pipe {
        // Stands in for a parent that keeps its own list of children, here just one child and its
        // name.
        bool findChildByKey(VyreAtom key, OxDbObjectId& child, bool) const override {
            child = branch;
            return key == name;
        }
        // Opens the parent, as other entities do that need its data.
        bool hasChildWithKey(VyreAtom, bool) const override { return !OpenedObject<Pipe>(objectId()); }
        int rekeyChild(VyreAtom, VyreAtom newKey) override {
            // Fails unless the parent is open for write, so `setKey` has to open it, even on a
            // locked layer. It must do so after it has called `hasChildWithKey`, because that
            // method couldn't open the parent for read any more and would claim that the name is
            // taken.
            assertWriteEnabled();
            // By returning 0 a parent refuses the name, and the child must then keep its old one.
            if (newKey == atomOf(u"Main")) return 0;
            name = newKey;
            return 1;
        }
        OxDbObjectId branch;
        VyreAtom name;
    };
    struct Branch : Pipe {
        OxDbObjectId getParentId() const override { return parent; }
        OxDbObjectId parent;
    };
    auto* const main = new Main;
    auto* const branch = new Branch;
    // Each needs the id of the other. The parent is added first, so its id is known before the
    // branch is added.
    branch->parent = add(main);
    main->branch = add(branch);
    const OpenedObject<Pipe> open(main->branch, OxDb::kForWrite);
    // The layer is locked only after the branch has been opened, since an entity on a locked layer
    // normally can't be opened for write.
    OpenedObject<OxDbLayerTableRecord>(drawing.layerZero(), OxDb::kForWrite)->setIsLocked(true);
    EXPECT_TRUE(open->setKey(atomOf(u"Side")));
    EXPECT_EQ(main->name, atomOf(u"Side"));
    EXPECT_FALSE(open->setKey(atomOf(u"Main"))) << "the parent refuses this name";
    // The child and the list of its parent must not differ, so neither of them has changed.
    EXPECT_EQ(open->getAtom(kGeneralName), atomOf(u"Side"));
}

// If several entities have the same name, the first one in the drawing is found.
TEST_F(EntityAttributesTest, CanBeUsedToFindAnEntityByNameAfterAnyChange) {
    const auto found = [&] { return VyreDbEntity::findEntityByName(Pipe::desc(), u"Main", &drawing); };
    // The entity is closed again at the end of the statement, before the look-up that follows.
    const auto rename = [&](OxDbObjectId pipe, const char16_t* name) {
        SmartObject<Pipe>(pipe, OxDb::kForWrite)->setName(atomOf(name));
    };
    EXPECT_TRUE(found().isNull());
    // Each mark begins a new undo step. The steps are: add both pipes, name the third, name the
    // second, erase the second.
    undoMark(&drawing);
    const OxDbObjectId second = add(new Pipe), third = add(new Pipe);
    undoMark(&drawing);
    rename(third, u"Main");
    EXPECT_EQ(found(), third);
    undoMark(&drawing);
    rename(second, u"Main");
    // Both have the name now. The second was added earlier, so it comes before the third.
    EXPECT_EQ(found(), second);
    undoMark(&drawing);
    { OpenedObject<Pipe>(second, OxDb::kForWrite)->erase(); }
    EXPECT_EQ(found(), third);
    // Takes back the erasure, so the second pipe is found again. The next undo takes back its
    // name.
    undo(&drawing);
    EXPECT_EQ(found(), second);
    undo(&drawing);
    EXPECT_EQ(found(), third);
    // These take back the name of the third pipe and then the creation of both pipes.
    undo(&drawing), undo(&drawing);
    EXPECT_TRUE(found().isNull());
    // Redo runs in the order of the changes: the pipes return without names, and then the third
    // one gets its name back.
    redo(&drawing), redo(&drawing);
    EXPECT_EQ(found(), third);
    rename(third, u"Side");
    EXPECT_TRUE(found().isNull());

    // An entity can also get the name before it is added to the drawing, when it swaps its id with another entity, or
    // when the data of another entity are copied to it.
    auto* const named = new Pipe;
    // The pipe isn't in a drawing yet, so the drawing can learn of this name only when the pipe is
    // added.
    named->setName(atomOf(u"Main"));
    const OxDbObjectId fourth = add(named);
    EXPECT_EQ(found(), fourth);
    {
        const OpenedObject<Pipe> from(fourth, OxDb::kForWrite);
        // The named object moves to the id `second`, and the unnamed one gets the id `fourth`.
        // Neither name has been changed by this, yet the look-up must return another id.
        EXPECT_EQ(from->swapIdWith(second), Quarn::eOk);
    }
    EXPECT_EQ(found(), second);
    {
        const OpenedObject<Pipe> source(second), copy(id, OxDb::kForWrite);
        EXPECT_EQ(copy->copyFrom(source.get()), Quarn::eOk);
    }
    // The source still has the name too, but `id` comes first in the drawing.
    EXPECT_EQ(found(), id);
    const auto again = savedAndRead();
    // The copy has been read from a file, where no name was set by a call. `in` translates the id
    // to that drawing.
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Main", again.get()), in(*again, id));
}

TEST_F(EntityAttributesTest, CanBeUsedToFindAnEntityByAComputedName) {
    // A local class can't use local variables of the test unless they are static.
    static int computed = 0;
    // Has no stored name. It computes one from the number of lanes: `Narrow` for 0 or no value,
    // `Wide` for more, and none if the number is negative. A look-up therefore can't rely on
    // changes of the name attribute.
    struct Numbered : Pipe {
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            if (attribute.id() != kGeneralName) return Pipe::getAttribute(attribute, key);
            ++computed;
            const int lanes = getInt(kLanes);
            attribute.setValue<VyreAtom>(lanes < 0 ? VyreAtom() : atomOf(lanes ? u"Wide" : u"Narrow"));
            return true;
        }
    };
    const OxDbObjectId numbered = add(new Numbered);
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Narrow", &drawing), numbered);
    // Changes the lanes, not the name. The entity must still be found by its new name and no
    // longer by the old one.
    SmartObject<Pipe>(numbered, OxDb::kForWrite)->setInt(kLanes, 2);
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing), numbered);
    EXPECT_TRUE(VyreDbEntity::findEntityByName(Pipe::desc(), u"Narrow", &drawing).isNull());
    // The name of this entity depends on its number of lanes. If the number is negative, the entity has no name.
    SmartObject<Pipe>(numbered, OxDb::kForWrite)->setInt(kLanes, -1);
    EXPECT_TRUE(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing).isNull());
    undoMark(&drawing);
    SmartObject<Pipe>(numbered, OxDb::kForWrite)->setInt(kLanes, 2);
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing), numbered);
    // The lanes go back to -1, so the entity loses its name without any call that sets a name.
    undo(&drawing);
    EXPECT_TRUE(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing).isNull());
    redo(&drawing);
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing), numbered);
    {
        const SmartObject<Pipe> open(numbered, OxDb::kForWrite);
        // The entity stays open for write during all four changes. A look-up must see the present
        // value and can't wait until the entity is closed.
        for (const int lanes : {0, 2, 0, 2}) {
            open->setInt(kLanes, lanes);
            EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), lanes ? u"Wide" : u"Narrow", &drawing), numbered);
        }
    }
    // Listeners are notified only of the first change while a transaction holds the entity.
    drawing.transactions().startTransaction();
    OxDbObject* held = nullptr;
    // The transaction holds the entity from here to `endTransaction`, so the temporary pointers
    // below don't really close it.
    ASSERT_EQ(drawing.transactions().getObject(held, numbered, OxDb::kForRead), Quarn::eOk);
    for (const int lanes : {0, 2, 0, 2}) {
        SmartObject<Pipe>(numbered, OxDb::kForWrite)->setInt(kLanes, lanes);
        EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), lanes ? u"Wide" : u"Narrow", &drawing), numbered);
        // The former name must be gone as well. An outdated entry would still lead to this entity.
        EXPECT_TRUE(VyreDbEntity::findEntityByName(Pipe::desc(), lanes ? u"Narrow" : u"Wide", &drawing).isNull());
    }
    drawing.transactions().endTransaction();
    // This entity has already changed when it is first looked up.
    {
        const SmartObject<Pipe> added(add(new Numbered), OxDb::kForWrite);
        added->setInt(kLanes, 2);
        // Both entities are called `Wide` at this moment, and `numbered` comes first.
        EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing), numbered);
        added->setInt(kLanes, 0);
        // `numbered` still has 2 lanes, so the added entity is the only one called `Narrow`.
        EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Narrow", &drawing), added->objectId());
    }

    for (int i = 0; i < 100; ++i) add(new Numbered);
    // This look-up may compute the names of the hundred new entities. The counter starts after it,
    // so that the next one is measured alone.
    EXPECT_FALSE(VyreDbEntity::findEntityByName(Pipe::desc(), u"Narrow", &drawing).isNull());
    computed = 0;
    EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), u"Wide", &drawing), numbered);
    EXPECT_LT(computed, 10) << "a look-up must not compute the names of all entities";
}

TEST_F(EntityAttributesTest, CanBeComputedByLookingUpAnotherName) {
    struct Branch : Pipe {
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            if (attribute.id() != kGeneralName) return Pipe::getAttribute(attribute, key);
            // Starts a second look-up, for another class, while the first one is still asking for
            // this name. Look-ups must therefore be able to nest without disturbing each other's
            // data.
            const bool isFree = findEntityByName(VyreDbEntity::desc(), u"Main", databaseOrWorking()).isNull();
            attribute.setValue<VyreAtom>(atomOf(isFree ? u"Main" : u"Side"));
            return true;
        }
    };
    const auto found = [&](const char16_t* name) {
        return VyreDbEntity::findEntityByName(Pipe::desc(), name, &drawing);
    };
    EXPECT_TRUE(found(u"Main").isNull());
    undoMark(&drawing);
    const OxDbObjectId branch = add(new Branch);
    // The branch disappears and returns without a look-up in between, so its name has to be
    // computed anew after the redo.
    undo(&drawing), redo(&drawing);
    EXPECT_EQ(found(u"Main"), branch);
    // Makes `Main` unavailable. The branch itself isn't modified, and nothing is reported for it,
    // but its name changes to `Side`.
    SmartObject<VyreDbEntity>(settings, OxDb::kForWrite)->setName(atomOf(u"Main"));
    undoMark(&drawing);
    EXPECT_EQ(found(u"Side"), branch);
}

TEST_F(EntityAttributesTest, CanDependOnAnotherNameOfTheSameClass) {
    // The end of the chain of names: it is `Main` without lanes and `Wide` with them.
    struct Road : Pipe {
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            if (attribute.id() != kGeneralName) return Pipe::getAttribute(attribute, key);
            attribute.setValue<VyreAtom>(atomOf(getInt(kLanes) ? u"Wide" : u"Main"));
            return true;
        }
    };
    // Takes the name `ifFound` if some pipe is called `wanted`, and `otherwise` if not. The nested
    // look-up searches the same class, so it can come upon entities whose names are just being
    // computed, including this one.
    struct Branch : Pipe {
        Branch(const char16_t* wanted, const char16_t* ifFound, const char16_t* otherwise)
            : wanted(wanted), ifFound(ifFound), otherwise(otherwise) {}
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            if (attribute.id() != kGeneralName) return Pipe::getAttribute(attribute, key);
            const bool isFree = findEntityByName(Pipe::desc(), wanted, databaseOrWorking()).isNull();
            attribute.setValue<VyreAtom>(atomOf(isFree ? otherwise : ifFound));
            return true;
        }
        const char16_t *const wanted, *const ifFound, *const otherwise;
    };
    // The twig depends on the branch, and the branch on a pipe called `Main`. The twig is added
    // first, so a search in the order of the drawing meets it before the name that it needs is
    // known.
    const OxDbObjectId twig = add(new Branch(u"Side", u"Twig", u"Stick"));
    const OxDbObjectId branch = add(new Branch(u"Main", u"Side", u"Alone"));
    const auto expectNames = [&](const char16_t* ofTwig, const char16_t* ofBranch) {
        EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), ofTwig, &drawing), twig);
        EXPECT_EQ(VyreDbEntity::findEntityByName(Pipe::desc(), ofBranch, &drawing), branch);
    };
    undoMark(&drawing);
    // The road is called `Main`, so the branch becomes `Side`, and for this reason the twig
    // becomes `Twig`.
    const OxDbObjectId road = add(new Road);
    expectNames(u"Twig", u"Side");
    undo(&drawing);
    // Without the road, the branch is `Alone`. No pipe is called `Side` then, which makes the twig
    // a `Stick`.
    expectNames(u"Stick", u"Alone");
    redo(&drawing);
    expectNames(u"Twig", u"Side");
    undoMark(&drawing);
    // The road is now `Wide`, which has the same effect on the others as its removal.
    SmartObject<Pipe>(road, OxDb::kForWrite)->setInt(kLanes, 2);
    expectNames(u"Stick", u"Alone");
    // All of them change in the same undo step.
    SmartObject<Pipe>(road, OxDb::kForWrite)->setInt(kLanes, 0);
    // The lanes don't affect the names of these two. Setting them just marks both as changed, so
    // all three names are in question at once.
    for (const OxDbObjectId id : {twig, branch}) SmartObject<Pipe>(id, OxDb::kForWrite)->setInt(kLanes, 1);
    expectNames(u"Twig", u"Side");
}

TEST_F(EntityAttributesTest, AreFoundAfterALookUpThatFailed) {
    static VyreAtom name;
    struct Renamed : Pipe {
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            if (attribute.id() != kGeneralName) return Pipe::getAttribute(attribute, key);
            // Lets a test make any look-up fail that needs the name of such an entity.
            if (name.isNull()) throw std::runtime_error("There is no name.");
            attribute.setValue<VyreAtom>(name);
            return true;
        }
    };
    const auto found = [&](VyreAtom wanted) {
        return VyreDbEntity::findEntityByName(Pipe::desc(), wanted.name(true), &drawing);
    };
    const OxDbObjectId renamed = add(new Renamed);
    char16_t text[] = u"A";
    name = atomOf(text);
    EXPECT_EQ(found(name), renamed);
    failEachAllocation([&](auto&& fail) {
        // Each round uses a new name, B after A and so on. An old name could be found with data
        // from an earlier round, which would hide a failure.
        ++text[0];
        name = atomOf(text);
        undoMark(&drawing);
        // The look-up may break off at any allocation. It must not leave half-updated data behind,
        // as the next call has to find the entity under its new name.
        fail([&] { found(name); });
        EXPECT_EQ(found(name), renamed);
    });

    undoMark(&drawing);
    add(new Renamed);
    auto* const main = new Pipe;
    main->setName(atomOf(u"Main"));
    const OxDbObjectId added = add(main);
    // Removes the second `Renamed` and the pipe together. The redo brings both back, so the next
    // look-up has to deal with both.
    undo(&drawing);
    EXPECT_TRUE(found(atomOf(u"Main")).isNull());
    redo(&drawing);
    // Without a name, the computation throws. The look-up therefore stops while it may not have
    // got to the pipe yet.
    const VyreAtom former = std::exchange(name, VyreAtom());
    EXPECT_THROW(found(former), std::runtime_error);
    name = former;
    // The pipe must be found although the look-up before was aborted. What that one left undone
    // has to be done now.
    EXPECT_EQ(found(atomOf(u"Main")), added);
}

namespace {

// An entity class with two attributes of its own, one of which selects the style. The base class
// template reads both constants from here.
struct Sign : VyreOwnAttributes<Sign, VyreDbEntity> {
    static constexpr std::uint32_t ownAttributes[] = {kLabel, kGeneralStyleId}, styleAttribute = kGeneralStyleId;
};

}  // namespace

TEST_F(EntityAttributesTest, OfReferencesAreLockedExceptForTheStyle) {
    Sign sign;
    sign.setDataReferenceFlags(true, false, false);
    EXPECT_TRUE(sign.isLocked(kLabel, {}));
    // The data of a reference belong to its source, so the label is locked. The style concerns the
    // appearance in this drawing and stays free.
    EXPECT_FALSE(sign.isLocked(kGeneralStyleId, {}));
}

TEST_F(EntityAttributesTest, CanBeInsertedInNameTemplates) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    pipe->setDescription(u"north");
    CString text;
    // The placeholder contains the internal name of the attribute, not the one for display. The
    // result is returned in `text` and also becomes the name of the entity.
    pipe->applyNameTemplate(text, u"Pipe <[GeneralDescription]>", true);
    EXPECT_EQ(text, u"Pipe north");
    EXPECT_EQ(pipe->getString(kGeneralName), u"Pipe north");
}

// --- objects that watch an attribute ---

namespace {

class Watcher : public VyreDbEntity {
public:
    void attributeChanged(const VyreAttributeChange& change) override {
        changes.push_back(change);
        // Removes itself from the list of watchers while the source is still going through it. The
        // source must neither skip the next watcher nor use the removed entry.
        if (const SmartObject<VyreDbEntity> source(change.object); source && leavesAtOnce)
            source->removeWatcher(kWidth, objectId());
    }
    std::vector<VyreAttributeChange> changes;
    bool leavesAtOnce = false;
};

}  // namespace

TEST_F(EntityAttributesTest, NotifyTheirWatchers) {
    Watcher& first = *new Watcher;
    Watcher& second = *new Watcher;
    const OxDbObjectId ids[] = {add(&first), add(&second)};
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    // Each watcher is added twice but must be registered once, or the counts below would be
    // higher.
    for (int i = 0; i < 2; ++i)
        for (const OxDbObjectId watcher : ids) pipe->addWatcher(kWidth, watcher);
    first.leavesAtOnce = true;

    // Has an id but no value, as the tests don't check what is passed as the old value.
    VyreAttribute former(kWidth);
    pipe->setDouble(kWidth, 4);
    pipe->notifyAttributeChanged(former, {});
    pipe->notifyAttributeChanged(former, VyreAttribute(kWidth));
    // Nobody watches the lanes. The two messages about the width both reach `second`, but `first`
    // has left after the one that it got.
    pipe->notifyAttributeChanged(VyreAttribute(kLanes), {});
    ASSERT_EQ(first.changes.size(), 1u);
    ASSERT_EQ(second.changes.size(), 2u);
    EXPECT_EQ(first.changes[0].object, id);
    EXPECT_EQ(first.changes[0].newValue.value<double>(), 4) << "watchers get the present value if none is passed";
}

TEST_F(EntityAttributesTest, UpdateWhatDependsOnARemovedValue) {
    struct Updated : Sign {
        void updateImplementation() override { ++updates; }
        int updates = 0;
    };
    Watcher& watcher = *new Watcher;
    Updated& sign = *new Updated;
    // The label is set before the watcher is registered and before the updates are counted, so it
    // doesn't affect the results.
    sign.setString(kLabel, u"Stop");
    const OxDbObjectId watching = add(&watcher), signId = add(&sign);
    sign.addWatcher(kLabel, watching);
    // Adding the entity may already have caused updates, so the test counts from here.
    const int before = sign.updates;
    // The first round removes the label, which gives one message and one update. The second finds
    // nothing to remove, returns false, and must leave both counts as they are.
    for (const bool isThere : {true, false}) {
        EXPECT_EQ(OpenedObject<VyreDbEntity>(signId, OxDb::kForWrite)->removeAttribute(kLabel), isThere);
        EXPECT_EQ(watcher.changes.size(), 1u);
        EXPECT_EQ(sign.updates, before + 1);
    }
}

TEST_F(EntityAttributesTest, RedrawTheEntityWhenTheDrawingScaleChanges) {
    struct ShownByOthers : Pipe {
        // The entity is its own source of settings. It thereby depends on two objects, itself and
        // the root of the drawing's settings.
        OxDbObjectId getDrawingSettings() const override { return objectId(); }
    };
    const OxDbObjectId shown = add(new ShownByOthers);
    {
        const OpenedObject<Pipe> pipe(shown, OxDb::kForWrite);
        pipe->subscribeToDrawingSettings();
    }
    const OpenedObject<VyreDbEntity> node(settings, OxDb::kForWrite);
    // The first round calls `erase(false)`, which leaves the entity in place. An erased entity has
    // nothing to show and must not be marked for redrawing.
    for (const bool erased : {false, true}) {
        const OpenedObject<Pipe> pipe(shown, OxDb::kForWrite);
        EXPECT_EQ(pipe->erase(erased), Quarn::eOk);
        // A change of the scale must arrive from either source, and the entity is open for write
        // both times.
        for (VyreDbEntity* const changed : {node.get(), static_cast<VyreDbEntity*>(pipe.get())}) {
            // Clears the mark, so that the check below sees just the effect of the next message.
            pipe->recordGraphicsModified(false);
            changed->notifyAttributeChanged(VyreAttribute(kSettingsDrawingScale), {});
            EXPECT_EQ(pipe->isModifiedGraphics(), !erased);
        }
    }
}

// --- names, type infos and default values of the general attributes ---

TEST_F(EntityAttributesTest, HaveRegisteredNamesAndTypeInfos) {
    EXPECT_EQ(CString(VyreAtom(kGeneralName).name(false)), u"GeneralName");
    // True asks for the name that is displayed and false for the internal one.
    EXPECT_EQ(CString(VyreAtom(kGeneralName).name(true)), u"Name");
    EXPECT_EQ(CString(VyreAtom(kGeneralDateCreated).name(true)), VyreAtom(kGeneralDateCreatedDeprecated).name(true));
    VyreAtom found;
    // Two attributes share this display name. The look-up must return the current one and not the
    // deprecated one.
    EXPECT_TRUE(VyreAtom::lookup(VyreAtom(kGeneralDateCreated).name(true), found));
    EXPECT_EQ(found, VyreAtom(kGeneralDateCreated));

    const auto* const name = VyreAttribute::lookupTypeInfo(kGeneralName, nullptr);
    const auto* const description = VyreAttribute::lookupTypeInfo(kGeneralDescription, nullptr);
    ASSERT_TRUE(name && description);
    // The numbers show the order of registration, so name and description must be registered
    // before the attribute that is checked below.
    EXPECT_EQ(name->getRegistrationNumber(), 2u);
    EXPECT_EQ(description->getRegistrationNumber(), 3u);
    EXPECT_GT(VyreAttribute::lookupTypeInfo(0x300102A, nullptr)->getRegistrationNumber(), 3u);
    for (const std::uint32_t id : {kGeneralUnknown, kGeneralCollector, kDriveAvailablePath})
        EXPECT_EQ(VyreAttribute::lookupTypeInfo(id, nullptr), nullptr);
    VyreAttribute text(kGeneralLayerName);
    // A layer name must have 1 to 255 characters. The four lengths lie on both sides of these
    // limits.
    for (const auto& [length, isGood] : {std::pair{0, false}, {1, true}, {255, true}, {256, false}}) {
        text.setString(CString(u'x', length));
        EXPECT_EQ(VyreAttribute::getTypeInfo(kGeneralLayerName, nullptr)
                      ->validateValue(text, {}, nullptr, VyreAttributeTypeInfo::noTyping),
                  isGood)
            << length;
    }
}

TEST_F(EntityAttributesTest, GetDefaultsInANewClassNode) {
    const OpenedObject<VyreDbEntity> prototype(settings, OxDb::kForWrite);
    // A node of version 100 is left as it is. One of version 99 gets 5 attributes, among them the
    // default layer name `0`.
    for (const int version : {100, 99}) {
        VyreAttributeBucket node;
        prototype->initGeneralAttributes(node, Pipe::desc(), version);
        EXPECT_EQ(node.numAttributes(), version < 100 ? 5u : 0u);
        EXPECT_EQ(node.getString(kFeatureLayerNameDefault), version < 100 ? u"0" : u"");
    }
    VyreAttributeBucket node;
    // The node already has one of the three texts. The call must add the other two and keep the
    // user's own text.
    node.setString(kGeneralAnnotationLeft, u"mine");
    prototype->initGeneralAttributeDisplayNames(node, 0);
    EXPECT_EQ(node.numAttributes(), 3u);
    EXPECT_EQ(node.getString(kGeneralAnnotationLeft), u"mine");
}

// The font escape is the code that selects the font. Users can change it, so it may contain anything, even the
// placeholders of format strings.
TEST(DefaultMText, DoesNotUseTheFontEscapeAsAFormatString) {
    const CString escape = u"{\\fMine;%1!s! %2 %1!d! %s}";
    // The text replaces just the first placeholder, `%1!s!`. The later ones stay as they are, and
    // the line break becomes \P.
    EXPECT_EQ(formatDefaultMText(u"45\\U+00B0\nleft", escape), u"{\\fMine;45\\U+00B0\\Pleft %2 %1!d! %s}");
    // The placeholder may also be written without a format.
    EXPECT_EQ(formatDefaultMText(u"45\\U+00B0", u"<%1>"), u"<45\\U+00B0>");
    // This text contains no \U+ code, so it needs no special font and the escape isn't used.
    EXPECT_EQ(formatDefaultMText(u"plain\ntext", escape), u"plain\\Ptext");
    EXPECT_EQ(formatDefaultMText(u"45\\U+00B0"), u"{\\fTahoma|b0|i0|c0|p34;45\\U+00B0}");
}

// --- records that contain a single id ---

TEST_F(EntityAttributesTest, CanStoreAnIdInANotificationRecord) {
    VyreDbObjectIdNotificationData record;
    record.setFirstFlag(true);
    // The record already holds a null id, so this call stores what is there and must not reset the
    // flag.
    EXPECT_EQ(record.setObjectId({}), Quarn::eOk);
    EXPECT_TRUE(record.firstFlag()) << "nothing has changed";
    EXPECT_EQ(record.setObjectId(id), Quarn::eOk);
    // A different id makes the flag of the former one obsolete.
    EXPECT_FALSE(record.firstFlag());
    record.setSecondFlag(true);
    const VyreDbObjectIdNotificationData copy(record);
    EXPECT_TRUE(copy.objectId() == id && copy.secondFlag());
    // Neither is less than the other, so ordered containers treat the copy as equal.
    EXPECT_FALSE(copy < record || record < copy);

    KivDbObjectIdNotificationData ids;
    EXPECT_EQ(SmartObject<Pipe>(id)->fillObjectIdNotification(ids), Quarn::eOk);
    // An entity reports its own id here.
    EXPECT_EQ(ids.furtherIds(), std::vector{id});

    // The id must be that of an entity. An audit that fixes errors removes any other id.
    OxDbAuditInfo report, repair(true);
    EXPECT_EQ(record.auditObjectId(&report, OxDb::kForRead), Quarn::eOk);
    // The dictionary is a valid object of the drawing but not an entity.
    record.setObjectId(drawing.namedObjectsDictionaryId());
    EXPECT_EQ(record.auditObjectId(&report, OxDb::kForRead), Quarn::eInvalidInput);
    EXPECT_EQ(std::pair(report.numErrors(), report.numFixes()), std::pair(1, 0));
    // The audit has removed the id, and the status tells the caller that the record refers to
    // nothing any more.
    EXPECT_EQ(record.auditObjectId(&repair, OxDb::kForRead), Quarn::eNotApplicable);
    EXPECT_EQ(std::pair(repair.numErrors(), repair.numFixes()), std::pair(1, 1));
    // A null id is allowed, so the repaired record passes and the number of errors stays at 1.
    EXPECT_EQ(record.auditObjectId(&repair, OxDb::kForRead), Quarn::eOk);
    EXPECT_EQ(repair.numErrors(), 1);
}
