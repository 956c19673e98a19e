/*
 * Checks the nodes that store the attributes of each class of objects, from their place in the
 * tree to saving, undo, copying, moving and audits. Most tests define an attribute on `classNode`,
 * change something and compare places that must agree: the value in the class node, the definition
 * node below a classification, and the type info registered for the drawing. `savedAndRead`
 * returns a second drawing, in which `in` and `classNodeIn` find the counterparts of known nodes.
 * Calls of `undoMark` divide changes into groups, and one `undo` takes back the latest group.
 */
#include "ClassNodeTest.h"

#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreDbGeo.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/TypeInfoClasses.h"

using Classification = VyreDbUserDefinedAttributeClassification;

// Stands for the class of survey points, which another module defines. It has the same name as that class, because the
// code under test treats the class with this name specially.
class VyreDbCogoPoint : public VyreDbEntity {
    VYRE_DECLARE_CLASS(VyreDbCogoPoint);
};
// Both tests that use this class call `rxInit` first, so a second call in the same process must do
// no harm.
VYRE_DEFINE_CLASS(VyreDbCogoPoint, VyreDbEntity, .creator = oxrxCreate<VyreDbCogoPoint>, .dxfName = u"COGO_POINT")

TEST_F(ClassNodeTest, EachClassOfObjectsHasOneNode) {
    EXPECT_EQ(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc()), classNode);
    EXPECT_EQ(findClassNode(&drawing, VyreDbEntity::desc()), classNode);
    EXPECT_EQ(nodeOf(classNode)->getRxClass(), VyreDbEntity::desc());
    // Follows the path in the tree by hand: the root, the container of class nodes, then the node
    // whose key is the name of the class.
    EXPECT_EQ(findChildByKey(findChildByKey(root, kClassNodesKey), VyreAtom::findOrCreate(u"VyreDbEntity", {})),
              classNode);
    KivULongList keys;
    nodeOf(classNode)->getClassificationKeys(keys);
    // A new class node has just one classification, the one for attributes that aren't classified.
    EXPECT_EQ(keys, KivULongList{Classification::unclassified});

    // These two classes get no node even though the last argument asks for one to be created.
    for (const OxRxClass* const none : {VyreDbTreeNode::desc(), OxDbObject::desc()})
        EXPECT_TRUE(VyreDbClassNode::getClassNode(&drawing, none, true).isNull());
    EXPECT_TRUE(VyreDbClassNode::getClassNode(nullptr, VyreDbEntity::desc(), true).isNull());
    EXPECT_TRUE(VyreDbClassNode::desc()->isDerivedFrom(oxrxFindOxRxClass(u"VyreDbXTreeNode")));

    // If the node that stores the attributes of a class is erased, `createClassNodes` creates a new one.
    erase(classNode);
    EXPECT_TRUE(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc()).isNull());
    VyreDbClassNode::createClassNodes(&drawing);
    EXPECT_FALSE(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc()).isNull());
}

TEST_F(ClassNodeTest, ObjectsInheritTheValuesOfTheirClass) {
    const std::uint32_t owner = defineText(u"Owner");
    const OxDbObjectId first = addEntity(), second = addEntity();
    EXPECT_EQ(textOf(first, owner), u"");
    // `first` has no value of its own, so it now reads "City" from the class node. `second` has
    // its own value, which takes precedence over the one of the class.
    nodeOf(classNode)->setString(owner, u"City");
    setText(second, owner, u"County");
    EXPECT_EQ(textOf(first, owner), u"City");
    EXPECT_EQ(textOf(second, owner), u"County");

    KivULongList ids;
    SmartObject<VyreDbEntity>(first)->getAttrIds(ids);
    EXPECT_TRUE(ids.found(owner));
    EXPECT_TRUE(ids.found(kGeneralName));
    ids = nodeOf(classNode)->getULongList(kUnclassifiedPropertyFields);
    EXPECT_TRUE(ids.found(owner));
    EXPECT_TRUE(nodeOf(classNode)->getULongList(kUnclassifiedSupportedNameTemplateAttributes).found(owner));
    CString shown;
    ASSERT_TRUE(getClassDisplayName(nodeOf(classNode)->getRxClass(), shown));
    for (const std::uint32_t kind : {A::kSTRING, A::kMTEXTWITHPROPERTIES}) {
        // The low 24 bits say which attribute is meant, and the bits above them are replaced by
        // `kind`. The display name is thus requested once as plain text and once as text with
        // properties, and both must give the same name.
        VyreAttribute name(kind | (kGeneralDisplayName & 0xFFFFFF));
        EXPECT_TRUE(nodeOf(classNode)->getAttribute(name));
        CString text;
        name.getString(text);
        EXPECT_EQ(text, shown);
        // The name is derived from the class, so it can be read but not set.
        EXPECT_FALSE(nodeOf(classNode)->setAttribute(name));
    }

    // After `setUserAttribute(false)`, objects don't inherit the value "City" of their class any more. The class still
    // stores this value, but it can be read only with `classValueKey`.
    A::lookupTypeInfo(owner, &drawing)->setUserAttribute(false);
    EXPECT_FALSE(SmartObject<VyreDbEntity>(first)->hasAttribute(owner));
    EXPECT_EQ(nodeOf(classNode)->getString(owner, nullptr, VyreDbClassNode::classValueKey), u"City");
}

TEST_F(ClassNodeTest, LabelsFormatLengthsByTheDrawingSettings) {
    const std::uint32_t gap = define(u"Gap", VyreAttributeTypeInfoDistance(), A::kDOUBLE);
    const SmartObject<VyreDbEntity> entity(addEntity(), OxDb::kForWrite);
    entity->setDouble(gap, 2.5);
    CString label;
    // Writes a reference to the attribute into `label`, not its value. `resolveFieldText` then
    // puts in the value of the given entity, so the stored 2.5 appears as "2.500", with three
    // decimals.
    VyreFormatInfo::makeFieldCode(label, gap, {}, false);
    EXPECT_EQ(VyreAttributeBin::resolveFieldText(*entity.get(), label, {}), CString(u"2.500"));
}

TEST_F(ClassNodeTest, FormulasUseTheValuesOfEachObject) {
    const std::uint32_t twice = define(u"Twice", VyreAttributeTypeInfoExpression(), A::kEXPRESSION);
    // Only the class stores the formula. It is evaluated with the values of the object that is
    // asked, so an entity whose `GeneralDouble` is 21 yields 21 * 2 = 42.
    nodeOf(classNode)->setAttribute(VyreAttributeExpr::makeAttribute(twice, u"GeneralDouble * 2"));
    const OxDbObjectId entity = addEntity();
    SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->setDouble(kGeneralDouble, 21);
    // The qualified name selects the function of `VyreAttributeBin` itself, without virtual
    // dispatch to an override in a derived class.
    EXPECT_EQ(SmartObject<VyreDbEntity>(entity)->VyreAttributeBin::getDouble(twice), 42);

    // The formula must still work after reading, when both the definition and its type info have
    // been rebuilt from the file.
    const auto again = savedAndRead();
    const OxDbObjectId there = in(*again, entity);
    EXPECT_EQ(SmartObject<VyreDbEntity>(there)->VyreAttributeBin::getDouble(twice), 42);
    KivULongList ids;
    SmartObject<VyreDbEntity>(there)->getAttrIds(ids);
    EXPECT_TRUE(ids.found(twice));
}

// --- definitions ---

TEST_F(ClassNodeTest, DefinitionsAreSavedAndRead) {
    // Each of the three type infos sets different optional parts: a list of choices with a
    // category and a display name, a description with the read-only flag, and nothing beyond the
    // defaults.
    VyreAttributeTypeInfoUserDefinedEnum choice;
    choice.setEnumMap(std::make_unique<VyreEnumMapUserDefined>(std::vector<CString>{u"Steel", u"Wood"}));
    choice.setCategory(VyreAtom::findOrCreate(u"Materials", {}).id());
    choice.setDisplayName(u"Post");
    VyreAttributeTypeInfoInt number;
    const VyreAttribute smallest(A::kINT);
    number.setDescription(u"How many there are");
    number.setReadOnly(true);
    const VyreAttributeTypeInfoBoolNoYes truth;
    const std::pair<const VyreAttributeTypeInfo*, A::Kind> kinds[] = {
        {&choice, A::kENUM}, {&number, A::kINT}, {&truth, A::kBOOL}};
    std::vector<std::uint32_t> ids;
    for (const auto& [info, kind] : kinds) ids.push_back(define(u"Kept", *info, kind));

    const auto again = savedAndRead();
    for (const std::uint32_t id : ids) {
        const auto* const info = A::lookupTypeInfo(id, again.get());
        ASSERT_TRUE(info);
        const OxDbObjectId definition = nodeOf(classNodeIn(*again))->findDefinition(id);
        // The type info of the new drawing must refer to the definition in that drawing, not to
        // the one it was saved from.
        EXPECT_EQ(info->getDefinitionNodeId(), definition);
        UserAttributeRecord here(id, *A::lookupTypeInfo(id, &drawing), &drawing), there(id, *info, again.get());
        // Ids of objects in two drawings always differ, so they are cleared before the records are
        // compared. Every other field that the comparison covers must have survived the file.
        here.definition = there.definition = OxDbObjectId();
        EXPECT_EQ(here, there);
    }
    // Choices are counted from 0, so 1 is the second entry, "Wood" here and "Yes" for the truth
    // value.
    EXPECT_EQ(A::lookupTypeInfo(ids[0], again.get())->getEnumMap()->getString(1), u"Wood");
    EXPECT_EQ(A::lookupTypeInfo(ids[2], again.get())->getEnumMap()->getString(1), u"Yes");
    EXPECT_EQ(CString(VyreAtom(A::lookupTypeInfo(ids[0], again.get())->getCategory()).name(true)), u"Materials");
}

TEST_F(ClassNodeTest, ValuesAreFormattedTheSameAfterReading) {
    // Each pair holds a kind and a value of that kind. The value goes straight to both type infos
    // instead of being read from a drawing, so the test compares how the type infos format it, not
    // how values are stored.
    const std::pair<A::Kind, VyreAttribute> values[] = {
        {A::kCOLOR, VyreAttribute(A::kCOLOR)},
        {A::kEXPRESSIONDEF, VyreAttributeExpr::makeAttribute(A::kEXPRESSIONDEF, u"1 + 2")},
    };
    std::vector<std::uint32_t> ids;
    for (const auto& [kind, value] : values) ids.push_back(define(u"Shown", *A::getTypeInfo(kind, nullptr), kind));
    const auto again = savedAndRead();
    for (std::size_t i = 0; i < ids.size(); ++i) {
        const VyreAttribute& value = values[i].second;
        EXPECT_EQ(A::getTypeInfo(ids[i], again.get())->formatValue(value, {}, again.get()),
                  A::getTypeInfo(ids[i], &drawing)->formatValue(value, {}, &drawing));
    }
}

TEST_F(ClassNodeTest, DefinitionsFromAnotherProcessAreFoundByName) {
    // An id consists of a flag for user-defined attributes, the kind and a number. The number
    // depends on the process that registered the name, so this one stands for an id that has no
    // meaning here.
    constexpr std::uint32_t foreign = A::kUserDefined | A::kSTRING | 0xABCDE;
    // The full name starts with 32 hexadecimal digits, and the part that users read follows them.
    const char16_t* const name = u"fedcba9876543210fedcba9876543210Arrived";
    DwgRecord record;
    // The fields are written by hand, in exactly the order in which `dwgInFieldsVersioned` reads
    // them. If the stored format changes, this sequence must change with it.
    DwgRecorder filer(record, OxDbDwgFiler::kFileFiler);
    // A reference to an attribute is stored as its number and its name, so that a reader can find
    // it by the name.
    const auto writeId = [&] { filer.writeUInt32(foreign), filer.writeText(name); };
    writeId(), filer.writeText(u"");               // key and name of the node
    filer.writeUInt32(0), filer.writeUInt32(0);    // no children
    filer.writeBool(false), filer.writeUInt32(0);  // no attributes and no watchers
    writeId(), filer.writeText(u"value");          // the value of the attribute in the class node
    writeId(), filer.writeText(u"VyreAttributeTypeInfoString");
    filer.writeBool(true), filer.writeBool(false);  // objects can inherit the value of their class; no range
    filer.writeHardPointerId({}), filer.writeBool(false);
    filer.writeText(u"As users see it"), filer.writeText(u"");
    filer.writeUInt32(Classification::unclassified), filer.writeUInt32(0);

    // The node starts with only the kind as its key. Its real attribute id comes from the fields
    // that are read into it.
    const OxDbObjectId id = VyreDbTreeNode::addNewChildById(findChildByKey(classNode, Classification::unclassified),
                                                            std::make_unique<Definition>(VyreAtom(A::kSTRING)));
    const SmartObject<Definition> definition(id, OxDb::kForWrite);
    DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(definition->dwgInFieldsVersioned(&player, 1214), Quarn::eOk);
    // Nothing may be left over, since that would mean that the reader and the written format
    // disagree about the fields.
    EXPECT_EQ(player.remaining(), 0u);
    const std::uint32_t here = VyreAtom::findOrCreate(name, {}).id();
    // The name gets a number of this process. If the definition kept the foreign number, it would
    // refer to an unrelated attribute or to none.
    EXPECT_NE(here, foreign);
    EXPECT_EQ(definition->attributeId(), here);
    ASSERT_TRUE(A::lookupTypeInfo(here, &drawing));
    EXPECT_EQ(A::lookupTypeInfo(here, &drawing)->getDisplayName(), u"As users see it");
}

// An attribute's kind (number, text, choice …) determines which fields its stored definition contains. When the
// definition is read, its name may already belong to an attribute of another kind.
TEST_F(ClassNodeTest, DefinitionsAreReadCompletelyEvenIfTheirNameHasAnotherKind) {
    const CString here = u"fedcba9876543210fedcba9876543210Number", there = u"fedcba9876543210fedcba9876543210Choice";
    // Reserves the first name for a decimal number. The choice below is first written under the
    // second name, so at that time the two don't collide.
    VyreAtom::findOrCreate(here, VyreAtom(A::kDOUBLE));
    UserAttributeRecord choice;
    choice.id = VyreAtom::findOrCreate(there, VyreAtom(A::kENUM));
    choice.typeInfoClass = u"ForeignTypeInfo";
    choice.valueNames = {u"Wood", u"Steel"};
    choice.displayName = u"Material";
    DwgRecord record;
    DwgRecorder writer(record, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(choice.dwgOut(&writer, 1214), Quarn::eOk);
    // Replaces one name by the other in the recorded fields. The record now describes a choice,
    // with its value names, under a name that this process knows as a number.
    auto fields = record.values();
    std::ranges::replace(fields, DwgValue(there), DwgValue(here));

    const DwgRecord foreign(fields);
    DwgPlayer player(foreign, OxDbDwgFiler::kFileFiler, &drawing);
    UserAttributeRecord read;
    ASSERT_EQ(read.dwgIn(&player, 1214), Quarn::eOk);
    // The reader must follow the kind that was written. If it went by the kind of the existing
    // name, it would not expect the names "Wood" and "Steel", and every field after them, such as
    // the display name, would be read from the wrong place.
    EXPECT_EQ(player.remaining(), 0u);
    EXPECT_EQ(read.displayName, choice.displayName);
}

TEST_F(ClassNodeTest, DefinitionsAreKeptIfTheModuleOfTheirTypeInfoIsMissing) {
    UserAttributeRecord record;
    record.id = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefForeign", VyreAtom(A::kSTRING));
    // No class of this name is registered, so no type info can be created from the record.
    record.typeInfoClass = u"ForeignTypeInfo";
    record.displayName = u"Foreign";
    record.category = Classification::unclassified;
    // Adds the definition directly as a child, because `createUserDefinedAttribute` needs a type
    // info, which can't be had here.
    VyreDbTreeNode::addNewChildById(nodeOf(classNode)->getClassification(Classification::unclassified),
                                    std::make_unique<Definition>(record));
    nodeOf(classNode)->setString(record.id.id(), u"value");
    const auto again = savedAndRead();
    const OxDbObjectId there = classNodeIn(*again);
    // The audit may repair things, and it removes values whose definition is lost. A definition
    // whose type info class is unknown isn't lost, so both the definition and its value must
    // remain.
    OxDbAuditInfo audit(true);
    audit.setPass(2);
    nodeOf(there)->audit(&audit);
    const SmartObject<Definition> definition(nodeOf(there)->findDefinition(record.id.id()));
    ASSERT_TRUE(definition);
    EXPECT_EQ(definition->record().typeInfoClass, record.typeInfoClass);
    EXPECT_EQ(definition->record().displayName, record.displayName);
    EXPECT_EQ(nodeOf(there)->getString(record.id.id()), u"value");
}

TEST_F(ClassNodeTest, FormulasKeepTheirResultTypeIfItsModuleIsMissing) {
    UserAttributeRecord record;
    record.id = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefLoad", VyreAtom(A::kEXPRESSION));
    record.typeInfoClass = u"VyreAttributeTypeInfoExpression";
    // Here the type info of the formula itself is available and only the type of its result is
    // missing. The attribute must therefore be usable, while the record keeps the unknown name so
    // that saving again doesn't lose it.
    record.resultClass = u"ForeignLoadTypeInfo";
    VyreDbTreeNode::addNewChildById(nodeOf(classNode)->getClassification(Classification::unclassified),
                                    std::make_unique<Definition>(record));
    const auto again = savedAndRead();
    const SmartObject<Definition> definition(nodeOf(classNodeIn(*again))->findDefinition(record.id.id()));
    ASSERT_TRUE(definition && A::lookupTypeInfo(record.id.id(), again.get()));
    EXPECT_EQ(definition->record().resultClass, record.resultClass);
}

TEST_F(ClassNodeTest, TheUseCountOfAnAttributeIncludesAllValues) {
    const std::uint32_t owner = defineText(u"Owner");
    EXPECT_EQ(usesOf(owner), 1);  // only the class has a value
    auto* const entity = new VyreDbEntity;
    // The value is set while the entity belongs to no drawing, so it can be counted only when the
    // entity is added.
    entity->setString(owner, u"before it was added");
    const OxDbObjectId first = add(entity), second = addEntity();
    setText(second, owner, u"County");
    // One value in the class, one in `first` and one in `second` make 3.
    EXPECT_EQ(usesOf(owner), 3);
    undoMark(&drawing);

    EXPECT_TRUE(nodeOf(classNode)->removeUserDefinedAttribute(owner));
    // A count of -1 means that the drawing has no such attribute any more, in contrast to 0, an
    // attribute without values. The entities keep their values, so undo can arrive at 3 again.
    EXPECT_EQ(usesOf(owner), -1);
    EXPECT_EQ(textOf(first, owner), u"before it was added");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(usesOf(owner), 3);
    EXPECT_FALSE(nodeOf(classNode)->findDefinition(owner).isNull());
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(usesOf(owner), -1);
    // Takes back the removal once more, because the attribute must exist in the drawing that is
    // saved next.
    EXPECT_TRUE(undo(&drawing));

    const auto again = savedAndRead();
    EXPECT_EQ(A::lookupTypeInfo(owner, again.get())->getUseCount(), 3);
}

TEST_F(ClassNodeTest, TheSameNameAndGuidGiveTheSameAttribute) {
    const GUID guid = guidOfText(u"{01234567-89AB-CDEF-0123-456789ABCDEF}");
    const auto node = nodeOf(classNode);
    const VyreAttributeTypeInfoString info;
    const std::uint32_t id = node->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Depth", guid, &info);
    const OxDbObjectId definition = node->findDefinition(id);
    EXPECT_EQ(A::getAttrNameText(id, true), std::u16string_view(u"Depth"));
    // The second call finds the existing attribute: the id is the same, and the definition node is
    // neither replaced nor duplicated.
    EXPECT_EQ(node->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Depth", guid, &info), id);
    EXPECT_EQ(node->findDefinition(id), definition);
    EXPECT_EQ(A::lookupTypeInfo(id, &drawing)->getDefinitionNodeId(), definition);

    // An id of 0 reports failure, here for an empty name and next for a class that isn't a type
    // info.
    EXPECT_EQ(node->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"", guid, &info), 0u);
    EXPECT_EQ(node->createUserDefinedAttributeFromClass(VyreAtom(A::kSTRING), u"Depth", guid, OxDbObject::desc()), 0u);
    EXPECT_NE(node->createUserDefinedAttributeFromClass(VyreAtom(A::kSTRING), u"Other", guid,
                                                        VyreAttributeTypeInfoString::desc()),
              0u);
    // On a class node this removes the definition and the type info along with the value.
    EXPECT_TRUE(node->removeAttribute(id));
    EXPECT_TRUE(node->findDefinition(id).isNull());
    EXPECT_FALSE(A::lookupTypeInfo(id, &drawing));
}

// An attribute that is an integer in one release of a module may be a decimal number in the next. Drawings of both
// releases may be open at the same time.
TEST_F(ClassNodeTest, AttributesOfAnotherKindDontReplaceExistingValues) {
    const GUID guid = guidOfText(u"{11234567-89AB-CDEF-0123-456789ABCDEF}");
    const auto define = [&](A::Kind kind) {
        const VyreAttributeTypeInfo* const info = A::getTypeInfo(kind, nullptr);
        return nodeOf(classNode)->createUserDefinedAttribute(VyreAtom(kind), u"Lanes", guid, info);
    };
    // The name and the GUID are equal, but the kind is part of an id, so the second call must
    // yield a different attribute. With one shared id, 2.5 would replace the 3 that is stored
    // below. Defining the decimal number again gives `decimal`, not a third attribute.
    const std::uint32_t whole = define(A::kINT), decimal = define(A::kDOUBLE);
    EXPECT_EQ(define(A::kDOUBLE), decimal);
    EXPECT_EQ(nodeOf(classNode)->setInt(whole, 3), Quarn::eOk);
    EXPECT_EQ(nodeOf(classNode)->setDouble(decimal, 2.5), Quarn::eOk);
    const auto again = savedAndRead();
    const SmartObject<VyreDbClassNode> node(in(*again, classNode));
    EXPECT_EQ(node->getInt(whole), 3);
    EXPECT_EQ(node->getDouble(decimal), 2.5);
    for (const std::uint32_t id : {whole, decimal}) EXPECT_FALSE(node->findDefinition(id).isNull());
}

// Covers two cases: an aborted transaction between undo and redo, and the redefinition of an
// attribute that exists.
TEST_F(ClassNodeTest, UndoRestoresTheTypeInfoOfARedefinedAttribute) {
    const GUID guid = guidOfText(u"{21234567-89AB-CDEF-0123-456789ABCDEF}");
    const auto define = [&](const char16_t* displayName) {
        VyreAttributeTypeInfoString info;
        info.setDisplayName(displayName);
        return nodeOf(classNode)->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Again", guid, &info);
    };
    const auto displayName = [&](std::uint32_t id) {
        return SmartObject<Definition>(nodeOf(classNode)->findDefinition(id))->record().displayName;
    };
    undoMark(&drawing);
    const std::uint32_t id = define(u"First");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    // The definition "First" has been undone and waits for redo. The aborted "Second" must leave
    // no trace, neither in the type info nor by discarding what can be redone.
    drawing.transactions().startTransaction();
    define(u"Second");
    drawing.transactions().abortTransaction();
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(displayName(id), u"First");

    // The attribute exists now, so this changes its definition in place. Undo must bring back the
    // display name "First" instead of removing the attribute.
    define(u"Third");
    undoMark(&drawing);
    EXPECT_EQ(displayName(id), u"Third");
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(displayName(id), u"First");
}

// Classes that have the same attribute share its type info, for example the list of choices. But each class has its own
// value for the attribute, and can show it in another category.
TEST_F(ClassNodeTest, TwoClassesCanShareAnAttribute) {
    VyreDbCogoPoint::rxInit();
    const OxDbObjectId points = VyreDbClassNode::getClassNode(&drawing, VyreDbCogoPoint::desc(), true);
    const GUID guid = guidOfText(u"{11234567-89AB-CDEF-0123-456789ABCDEF}");
    // Defines the attribute "Material" with the same GUID in the given class node. Only the
    // choices and the category vary between calls.
    const auto add = [&](OxDbObjectId to, std::vector<CString> choices, const char16_t* category) {
        VyreAttributeTypeInfoUserDefinedEnum info;
        info.setEnumMap(std::make_unique<VyreEnumMapUserDefined>(choices));
        info.setCategory(key(category).id());
        return nodeOf(to)->createUserDefinedAttribute(VyreAtom(A::kENUM), u"Material", guid, &info);
    };
    const std::uint32_t id = add(classNode, {u"Wood"}, u"Roads");
    // Asks for the second choice, as counting starts at 0. A list with a single entry gives an
    // empty text.
    const auto lastChoice = [&](OxDbDatabase& in) { return A::lookupTypeInfo(id, &in)->getEnumMap()->getString(1); };
    const auto placeIn = [&](OxDbObjectId node) {
        // The parent of a definition is its classification, whose key is the category in which
        // this class shows the attribute.
        return getTreeNodeKey(getTreeParentId(nodeOf(node)->findDefinition(id)));
    };
    undoMark(&drawing);
    // The id is the same as for the first class, and the longer list now applies to both, so the
    // second choice becomes "Steel".
    EXPECT_EQ(add(points, {u"Wood", u"Steel"}, u"Walls"), id);
    // Runs the same checks on the open drawing and on a copy read from the saved file. `release`
    // hands over the ownership of the copy, which is why the loop deletes it but not `drawing`.
    for (OxDbDatabase* const each : {&drawing, savedAndRead().release()}) {
        EXPECT_EQ(auditDatabase(*each, true).numErrors(), 0);
        EXPECT_EQ(lastChoice(*each), u"Steel");
        if (each != &drawing) delete each;
    }
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    // The shared list is back to {"Wood"}, which has no second entry.
    EXPECT_EQ(lastChoice(drawing), u"");
    EXPECT_TRUE(redo(&drawing));

    // Changes the shared list for both classes but moves only the definition of this class. The
    // other one stays in "Walls".
    add(classNode, {u"Wood", u"Iron"}, u"Fences");
    EXPECT_EQ(placeIn(classNode), key(u"Fences"));
    EXPECT_EQ(placeIn(points), key(u"Walls"));
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
    nodeOf(classNode)->removeAttribute(id);
    EXPECT_EQ(lastChoice(drawing), u"Iron") << "the other class still has the attribute";
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);

    // Two classes have the attribute in the category "Fences". If it is removed from one of them, its type info must
    // keep this category.
    const OxDbObjectId placed = VyreDbClassNode::getClassNode(&drawing, VyreDbGeo::desc(), true);
    for (const OxDbObjectId node : {classNode, placed}) add(node, {u"Wood"}, u"Fences");
    nodeOf(classNode)->removeAttribute(id);
    EXPECT_EQ(VyreAtom(A::lookupTypeInfo(id, &drawing)->getCategory()), key(u"Fences"));
}

TEST_F(ClassNodeTest, UsersCanAddClassifications) {
    const VyreAtom roads = VyreAtom::findOrCreate(u"Roads", {});
    const auto node = nodeOf(classNode);
    // Setting this attribute acts as a command that creates a classification. Spaces around the
    // name are dropped, so "  Roads " gives the key "Roads", and the second attempt below fails
    // because that classification exists.
    EXPECT_EQ(node->setAtom(kUnclassifiedUserDefinedAttrClassification, VyreAtom::findOrCreate(u"  Roads ", {})),
              Quarn::eOk);
    EXPECT_FALSE(findChildByKey(classNode, roads).isNull());
    EXPECT_NE(node->setAtom(kUnclassifiedUserDefinedAttrClassification, roads), Quarn::eOk);
    // The list has the predefined classification first and the new one after it.
    EXPECT_EQ(node->getULongList(kUnclassifiedUserDefinedAttrClassificationList),
              (KivULongList{Classification::unclassified, roads.id()}));
}

TEST_F(ClassNodeTest, AttributesCanBeDefinedAgainAfterErasing) {
    const VyreAttributeTypeInfoString info;
    // A fixed GUID, so that each call of `define` means the same attribute.
    const GUID always{7, 0, 0, {}};
    const auto define = [&] {
        return nodeOf(classNode)->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Owner", always, &info);
    };
    const std::uint32_t owner = define();
    // The first round erases only the definition. The second erases the classification above it
    // and then the definition, so `define` has to restore both levels.
    for (const bool withClassification : {false, true}) {
        nodeOf(classNode)->setString(owner, u"City");
        const OxDbObjectId definition = nodeOf(classNode)->findDefinition(owner);
        erase(withClassification ? getTreeParentId(definition) : definition);
        if (withClassification) erase(definition);
        // The name and the GUID haven't changed, so the id must not change either. Otherwise the
        // values that are already stored would lose their attribute.
        EXPECT_EQ(define(), owner);
        EXPECT_EQ(definitionValueOf(nodeOf(classNode)->findDefinition(owner)), u"City")
            << "the class still has the value";
        const auto again = savedAndRead();
        EXPECT_FALSE(nodeOf(in(*again, classNode))->findDefinition(owner).isNull());
    }
}

TEST_F(ClassNodeTest, RedoRestoresTheTypeInfoOfADefinition) {
    VyreAttributeTypeInfoString info;
    const auto define = [&](const char16_t* category) {
        info.setCategory(key(category).id());
        return nodeOf(classNode)->createUserDefinedAttribute(
            VyreAtom(A::kSTRING), u"Owner of the road", guidOfText(u"{21234567-89AB-CDEF-0123-456789ABCDEF}"), &info);
    };
    const std::uint32_t id = define(u"Roads");
    // Takes away the classification "Roads" before the mark, so undoing the second definition
    // returns to a state in which the attribute's place is erased. Redo must still end with the
    // category "Walls".
    SmartObject<VyreDbTreeNode>(getTreeParentId(nodeOf(classNode)->findDefinition(id)), OxDb::kForWrite)->erase();
    undoMark(&drawing);
    define(u"Walls");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(VyreAtom(A::lookupTypeInfo(id, &drawing)->getCategory()), key(u"Walls"));
}

// Makes an attribute's definition and its classification each other's parents, as in a damaged drawing.
TEST_F(ClassNodeTest, SearchesEndEvenIfOwnersFormARing) {
    const OxDbObjectId definition = nodeOf(classNode)->findDefinition(defineText(u"Owner"));
    const OxDbObjectId classification = getTreeParentId(definition);
    // The definition is still below the classification, so a walk up the owners goes back and
    // forth between the two and never meets a class node.
    write(classification)->setOwnerId(definition);
    EXPECT_TRUE(SmartObject<Definition>(definition)->findClassNode().isNull());
    // This call and the save have no result to check. They only have to end despite the ring.
    read(definition)->dumpPath();
    savedAndRead();
    // Repairs the owner before the second part, which makes a ring in the other direction.
    write(classification)->setOwnerId(classNode);

    // The class node gets its own parent as a child. A walk down the children would return to the
    // class node again and again, so the refresh must notice nodes that it has already visited.
    EXPECT_TRUE(nodeOf(classNode)->addChildReferenceEx(getTreeParentId(classNode), true));
    nodeOf(classNode)->refreshExpressionAttributes();
}

// --- moving and copying ---

TEST_F(ClassNodeTest, AnEntityIsNeverUsedAsAClassNode) {
    const OxDbObjectId entity = addEntity(), container = findChildByKey(root, kClassNodesKey);
    const VyreAtom key = VyreAtom::findOrCreate(u"VyreDbEntity", {});
    // Put the entity in the place of the node that stores the attributes of its class, as in a damaged drawing.
    write(container)->removeChildByKey(key);
    // The container only refers to the entity and doesn't become its owner.
    write(container)->addChildEntry(entity, false, key, VyreDbTreeNode::Ownership::Referenced);
    // The key matches the name of the class, so the lookup must also check what kind of object it
    // has found.
    EXPECT_TRUE(classNodeIn(drawing).isNull());
    KivULongList ids;
    SmartObject<VyreDbEntity>(entity)->getAttrIds(ids);
    // Without a usable class node, an entity still lists attributes instead of failing.
    EXPECT_FALSE(ids.empty());
}

TEST_F(ClassNodeTest, DefinitionsCanMoveToAnotherClassification) {
    const std::uint32_t owner = defineText(u"Owner");
    nodeOf(classNode)->setString(owner, u"City");
    const OxDbObjectId definition = nodeOf(classNode)->findDefinition(owner);
    undoMark(&drawing);
    {
        const auto node = nodeOf(classNode);
        const auto from = write(getTreeParentId(definition));
        const auto to = write(node->getClassification(key(u"Roads")));
        EXPECT_TRUE(node->moveUserDefinedAttribute(owner, from.get(), to.get(), node.get()));
        // The definition isn't in `from` any more, so a repeated move fails.
        EXPECT_FALSE(node->moveUserDefinedAttribute(owner, from.get(), to.get(), node.get()));
    }
    EXPECT_EQ(nodeOf(classNode)->findDefinition(owner), definition);
    nodeOf(classNode)->setString(owner, u"County");
    // The definition must follow the value of the class node in its new place as well.
    EXPECT_EQ(definitionValueOf(definition), u"County");

    // Neither pass may treat the new place as an error and move the definition back, which the
    // check for "Roads" after the loop confirms.
    for (const int pass : {1, 2}) {
        OxDbAuditInfo audit(true);
        audit.setPass(pass);
        EXPECT_EQ(SmartObject<Definition>(definition, OxDb::kForWrite)->audit(&audit), Quarn::eOk);
        EXPECT_EQ(nodeOf(classNode)->audit(&audit), Quarn::eOk);
    }
    EXPECT_EQ(getTreeNodeKey(getTreeParentId(definition)), key(u"Roads"));
    undo(&drawing);
    // Compares the category of the type info with the actual place of the definition, since these
    // two must agree after undo.
    EXPECT_EQ(VyreAtom(A::lookupTypeInfo(owner, &drawing)->getCategory()), getTreeNodeKey(getTreeParentId(definition)));
}

TEST_F(ClassNodeTest, AttributesStayInARenamedClassification) {
    VyreAttributeTypeInfoString info;
    info.setCategory(key(u"Roads").id());
    const std::uint32_t owner = define(u"Owner", info, A::kSTRING);
    const OxDbObjectId classification = findChildByKey(classNode, key(u"Roads"));
    const auto category = [&] { return VyreAtom(A::lookupTypeInfo(owner, &drawing)->getCategory()); };
    undoMark(&drawing);
    // Only the key of the classification changes. The type info names its category by that key, so
    // it must be updated too, and undo and redo must do the same. The audit confirms that nothing
    // disagrees.
    EXPECT_TRUE(setTreeNodeKey(classification, key(u"Streets")));
    EXPECT_EQ(category(), key(u"Streets"));
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(category(), key(u"Roads"));
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(category(), key(u"Streets"));
}

TEST_F(ClassNodeTest, DefinitionsAreNotifiedAgainAfterUndoOfAMove) {
    const std::uint32_t owner = defineText(u"Owner");
    // A second class node, whose key is not the name of a class, serves as the target of the move.
    const OxDbObjectId target = VyreDbTreeNode::addNewChildById(
        findChildByKey(root, kClassNodesKey), std::make_unique<VyreDbClassNode>(key(u"Another class")));
    undoMark(&drawing);
    const VyreAtom category = getTreeNodeKey(getTreeParentId(nodeOf(classNode)->findDefinition(owner)));
    // Moves the classification together with the definition in it. Undo must also restore the link
    // by which the definition learns of new values in `classNode`, so a value is set afterwards
    // and an audit looks for differences.
    EXPECT_TRUE(nodeOf(classNode)->moveClassificationTo(category, *nodeOf(target)));
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    nodeOf(classNode)->setString(owner, u"City");
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
    EXPECT_EQ(nodeOf(classNode)->getString(owner), u"City");
}

TEST_F(ClassNodeTest, OnlyMissingAttributesAreCopiedToAnotherDrawing) {
    const std::uint32_t owner = defineText(u"Owner"), height = defineText(u"Height");
    nodeOf(classNode)->setString(owner, u"City");
    // The qualified name calls the function of the base class, which removes the value but leaves
    // the definition.
    nodeOf(classNode)->VyreDbTreeNode::removeAttribute(height);  // a definition must be copied even if it has no value
    const std::uint32_t hidden = defineText(u"Hidden");
    // Objects no longer inherit this attribute, but it must be copied like the others.
    A::lookupTypeInfo(hidden, &drawing)->setUserAttribute(false);
    const std::uint32_t layer = define(u"Layer", *A::getTypeInfo(A::kHARDPOINTER, nullptr), A::kHARDPOINTER);
    // An object id is valid only in its own drawing, so this value must not be copied along with
    // the definition.
    nodeOf(classNode)->setObjectId(layer, drawing.layerZero());
    const auto other = std::make_unique<OxDbDatabase>();
    const OxDbObjectId target = classNodeIn(*other);
    nodeOf(target)->OnCopyUserAttributes(nodeOf(classNode).get());
    EXPECT_EQ(nodeOf(target)->getString(owner), u"City");
    EXPECT_FALSE(nodeOf(target)->findDefinition(height).isNull());
    EXPECT_TRUE(nodeOf(target)->hasAttribute(hidden)) << "needed so that objects list the attribute";
    EXPECT_TRUE(nodeOf(target)->getObjectId(layer).isNull()) << "the layer belongs to the other drawing";
    // Each drawing has its own type info object, so a change in one drawing can't affect the
    // other.
    EXPECT_NE(A::lookupTypeInfo(owner, other.get()), A::lookupTypeInfo(owner, &drawing));

    // Copying a second time must not overwrite a value that the target already has.
    nodeOf(target)->setString(owner, u"its own");
    nodeOf(target)->OnCopyUserAttributes(nodeOf(classNode).get());
    EXPECT_EQ(nodeOf(target)->getString(owner), u"its own");
}

TEST_F(ClassNodeTest, CopiedObjectsKeepTheirChoice) {
    std::uint32_t id = 0;
    const auto define = [&](OxDbDatabase& in, std::vector<CString> choices) {
        VyreAttributeTypeInfoUserDefinedEnum info;
        info.setEnumMap(std::make_unique<VyreEnumMapUserDefined>(choices));
        // The same GUID and name give the attribute the same id in both drawings, so the captured
        // `id` is valid for either.
        const GUID guid{3, 0, 0, {}};
        id = nodeOf(classNodeIn(in))->createUserDefinedAttribute(VyreAtom(A::kENUM), u"Material", guid, &info);
    };
    define(drawing, {u"Wood", u"Steel", u"Iron"});
    OxArray<OxDbObjectId> entities;
    // In this drawing 1 means "Steel" and 2 means "Iron".
    for (const int choice : {1, 2}) {
        entities.append(addEntity());
        SmartObject<VyreDbEntity>(entities.last(), OxDb::kForWrite)->setInt(id, choice);
    }
    OxDbDatabase other;
    // This drawing lacks "Steel", and "Iron" has the number 1 here instead of 2. If the numbers
    // were copied unchanged, the first entity would turn from "Steel" into "Iron", and the second
    // would have no choice at all.
    define(other, {u"Wood", u"Iron"});
    undoMark(&other);
    OxDbIdMapping map;
    // Cloning must match choices by their text: "Iron" changes from 2 to 1, and "Steel" is added
    // to the list of the target.
    EXPECT_EQ(drawing.wblockCloneObjects(entities, other.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    for (const auto& [source, choice] : {std::pair(entities[0], u"Steel"), {entities[1], u"Iron"}}) {
        OxDbIdPair pair{source, {}};
        // Looks up the clone of `source` and stores its id in `pair`.
        EXPECT_TRUE(map.compute(pair));
        VyreAttribute value(id);
        SmartObject<VyreDbEntity>(pair.target)->getAttribute(value);
        EXPECT_EQ(A::lookupTypeInfo(id, &other)->formatValue(value, {}, &other), choice);
    }
    undoMark(&other);
    EXPECT_TRUE(undo(&other));
    // Undo also takes back the extension of the list, which is {"Wood", "Iron"} again and has no
    // entry 2.
    EXPECT_EQ(A::lookupTypeInfo(id, &other)->getEnumMap()->getString(2), u"") << "no Steel";
}

TEST_F(ClassNodeTest, AllAttributesCanBeMovedToAnotherClassNode) {
    const std::uint32_t owner = defineText(u"Owner"), height = defineText(u"Height");
    nodeOf(classNode)->setString(owner, u"City");
    const OxDbObjectId target = VyreDbTreeNode::addNewChildById(
        findChildByKey(root, kClassNodesKey), std::make_unique<VyreDbClassNode>(key(u"Another class")));
    // The result is greater than 0 if something was moved.
    EXPECT_GT(nodeOf(classNode)->mergeUserAttributesInto(*nodeOf(target)), 0u);
    for (const std::uint32_t id : {owner, height}) {
        // The attributes are moved, not copied, so the old node has no definitions left. `height`
        // has no text set by the test, but it must move too.
        EXPECT_FALSE(nodeOf(target)->findDefinition(id).isNull());
        EXPECT_TRUE(nodeOf(classNode)->findDefinition(id).isNull());
    }
    // Shows that the moved definition now follows the values of its new class node.
    nodeOf(target)->setString(owner, u"County");
    EXPECT_EQ(definitionValueOf(nodeOf(target)->findDefinition(owner)), u"County");
}

// --- upkeep ---

TEST_F(ClassNodeTest, AuditsRepairMisplacedAndIncompleteDefinitions) {
    const std::uint32_t owner = defineText(u"Owner");
    const OxDbObjectId definition = nodeOf(classNode)->findDefinition(owner), place = getTreeParentId(definition);
    {
        const auto node = nodeOf(classNode);
        // Puts the definition directly below the class node, outside any classification. The key
        // of a definition is the id of its attribute.
        EXPECT_TRUE(write(place)->moveChildTo(owner, node.get()));
    }
    // Audits only the class node and returns the number of errors found and the number repaired.
    const auto audited = [&](bool fix, int pass) {
        OxDbAuditInfo info(fix);
        info.setPass(pass);
        nodeOf(classNode)->audit(&info);
        return std::pair(info.numErrors(), info.numFixes());
    };
    // Without permission to repair, the error is counted but stays. The repairing run then counts
    // 2 errors and 2 repairs, so the totals of the two runs needn't match.
    EXPECT_EQ(audited(false, 1), std::pair(1, 0));
    EXPECT_EQ(audited(true, 1), std::pair(2, 2));
    EXPECT_EQ(getTreeParentId(definition), place);
    // The second pass finds nothing left to do.
    EXPECT_EQ(audited(true, 2), std::pair(0, 0));

    // If an attribute's type info is lost, an audit restores it from the attribute's definition. If the definition is
    // lost, an audit removes the attribute's value.
    A::unregisterTypeInfo(owner, &drawing);
    EXPECT_GT(audited(true, 2).second, 0);
    EXPECT_TRUE(A::lookupTypeInfo(owner, &drawing));
    erase(definition);
    // One error and one repair: the value without a definition is removed.
    EXPECT_EQ(audited(true, 2), std::pair(1, 1));
    EXPECT_FALSE(nodeOf(classNode)->hasAttribute(owner));
}

TEST_F(ClassNodeTest, TheDefaultLayersOfAClassCannotBePurged) {
    OxDbObjectId used, unused;
    {
        const SmartObject<OxDbSymbolTable> layers(drawing.layerTableId(), OxDb::kForWrite);
        // Each name comes with a pointer to the variable that receives the id of its layer.
        for (auto [name, id] : {std::pair(u"Signs", &used), {u"Others", &unused}}) {
            auto* const layer = new OxDbLayerTableRecord;
            layer->setName(name);
            ASSERT_EQ(layers->add(layer, *id), Quarn::eOk);
            // A record stays open after it has been added to a table, so it must be closed here.
            layer->close();
        }
    }
    // The class refers to its layers by name, not by id, so no object reference keeps the layer
    // "Signs" from being purged.
    nodeOf(classNode)->setString(kFeatureLayerNameDefault, u"Signs");
    nodeOf(classNode)->setString(kFeatureLabelingLayerNameDefault, u"0");
    OxArray<OxDbObjectId> ids;
    ids.append(used), ids.append(unused);
    // `purge` takes the ids that must stay out of the list. Of the two layers only `unused` is
    // left in it, as the one that may be erased.
    drawing.purge(ids);
    ASSERT_EQ(ids.length(), 1);
    EXPECT_EQ(ids[0], unused);
}

TEST_F(ClassNodeTest, TheNodeForPointGroupsReplacesTheNodeForPoints) {
    VyreDbCogoPoint::rxInit();
    const OxDbObjectId points = VyreDbClassNode::getClassNode(&drawing, VyreDbCogoPoint::desc(), true);
    const VyreAttributeTypeInfoString text;
    const std::uint32_t owner = nodeOf(points)->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Owner", {}, &text);
    nodeOf(points)->setString(owner, u"City");
    // Builds a node with the key and the class name of point groups beside the existing node for
    // points.
    const OxDbObjectId groups = VyreDbTreeNode::addNewChildById(
        findChildByKey(root, kClassNodesKey),
        std::make_unique<VyreDbClassNode>(VyreAtom::findOrCreate(u"VyreDbPointGroup", {}), u"VyreDbPointGroup"));
    nodeOf(groups)->upgradeAfterOpen();  // a new node has no version yet, so it is upgraded

    // The upgrade moves the attributes into the new node and erases the old one. From then on, a
    // lookup for the class of points finds the node for point groups.
    EXPECT_TRUE(points.isErased());
    EXPECT_EQ(VyreDbClassNode::getClassNode(&drawing, VyreDbCogoPoint::desc()), groups);
    EXPECT_EQ(nodeOf(groups)->getString(owner), u"City");
    // The type info must refer to the definition in the new node, since the old node is erased.
    EXPECT_EQ(A::lookupTypeInfo(owner, &drawing)->getDefinitionNodeId(), nodeOf(groups)->findDefinition(owner));
    OxDbAuditInfo audit(true);
    nodeOf(groups)->audit(&audit);
    EXPECT_EQ(audit.numFixes(), 1);
    // The node was created for `VyreDbPointGroup`, but after the audit it stands for the class of
    // points.
    EXPECT_EQ(nodeOf(groups)->getRxClass(), VyreDbCogoPoint::desc());

    // The list from which users choose a classification, that is, a group of attributes. It contains the
    // classifications of the class for points, and also "none" and "all".
    const VyreEnumMapUDPClassification map;
    constexpr std::uint32_t none = 87, all = 3751, general = 3073;
    KivULongPtrList expected;
    // The order matters: "none" comes first and "all" last, with the classifications between them.
    for (const std::uint32_t value : {none, std::uint32_t{Classification::unclassified}, general, all})
        expected.add_tail(value);
    EXPECT_EQ(map.getValues(&drawing), expected);
    // A text from the list must lead back to the value it was made from.
    EXPECT_EQ(map.getValue(map.getString(all)), all);
    VyreAttribute choice(A::kATOM);
    // No atom has been set yet, so there is no choice to accept. With a classification from the
    // list, the same call succeeds.
    EXPECT_FALSE(map.validate(choice, groups, nullptr));
    choice.setValue<VyreAtom>(VyreAtom(general));
    EXPECT_TRUE(map.validate(choice, groups, nullptr));
}
