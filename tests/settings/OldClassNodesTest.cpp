// Tests for class nodes that were written by older releases. A class node stores the attributes that all objects of a
// class share.
#include "ClassNodeTest.h"
#include "attributes/fields/KivULongFilterList.h"
#include "database/OxDbAuditInfo.h"
#include "dbobject/VyreDbGeo.h"
#include "support/OnAllocation.h"
#include "typeinfo/TypeInfoClasses.h"

using Classification = VyreDbUserDefinedAttributeClassification;
using OldClassNodeTest = ClassNodeTest;

namespace {

// A version of the program, and what its records of class nodes contain: the definition of an attribute, and the
// classification "Roads of old", which is the group to which the attribute belongs.
struct FormerNode {
    int version;
    bool hasDefinition, hasClassification;
};

const std::uint32_t roads = VyreAtom::findOrCreate(u"Roads of old", {}).id();

// Writes the fields in the order that the given version used. From 461 to 468 the groups and
// definitions come before the fields of the tree node, before that they follow the class name, and
// from 469 on there are none.
DwgRecord recordOfRelease(const FormerNode& former, VyreAtom id) {
    DwgRecord record;
    DwgRecorder filer(record, OxDbDwgFiler::kFileFiler);
    const int version = former.version;
    const auto writeKeys = [&] {
        filer.writeUInt32(1);
        VyreAtom(roads).dwgOut(&filer, version);
    };
    const auto writeDefinition = [&] {
        UserAttributeRecord definition;
        definition.id = id;
        definition.typeInfoClass = u"VyreAttributeTypeInfoString";
        definition.category = roads;
        filer.writeUInt32(1);
        definition.dwgOut(&filer, version);
    };
    if (version >= 461 && version < 469) writeKeys(), writeDefinition();
    VyreDbTreeNode(VyreAtom::findOrCreate(u"VyreDbEntity", {})).dwgOutFieldsVersioned(&filer, version);
    filer.writeText(u"VyreDbEntity");
    if (version >= 320 && version < 461) writeKeys();
    if (version >= 315 && version < 461) writeDefinition();
    // These versions stored just the id and the type info's class name instead of a full
    // definition.
    if (version >= 307 && version < 315) {
        filer.writeUInt32(1);
        id.dwgOut(&filer, version);
        filer.writeText(u"VyreAttributeTypeInfoString");
    }
    // Version 319 put the groups after the definitions, while 320 to 460 put them before. Version
    // 318 has no list of groups; only the definition's category names the group.
    if (version == 319) writeKeys();
    return record;
}

}  // namespace

TEST_F(OldClassNodeTest, RecordsOfAllReleasesCanBeRead) {
    // These versions reach every branch of recordOfRelease. Records of 300 and 499 end with the
    // class name.
    for (const FormerNode& former : {FormerNode{300, false, false},
                                     {310, true, false},
                                     {318, true, true},
                                     {319, true, true},
                                     {400, true, true},
                                     {465, true, true},
                                     {499, false, false}}) {
        SCOPED_TRACE(former.version);
        // The first 32 characters are an identifier, and the rest is the name that users see.
        const VyreAtom id = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefOf old", VyreAtom(A::kSTRING));
        const DwgRecord record = recordOfRelease(former, id);
        const auto node = nodeOf(classNode);
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        ASSERT_EQ(node->dwgInFieldsVersioned(&filer, former.version), Quarn::eOk);
        // Leftover data would mean that a field was skipped or read with the wrong size.
        EXPECT_EQ(filer.remaining(), 0u);
        node->upgradeAfterOpen();
        EXPECT_EQ(node->getRxClass(), VyreDbEntity::desc());
        EXPECT_EQ(!node->findDefinition(id.id()).isNull(), former.hasDefinition);
        // This group must exist after every upgrade, even if the record had no definition.
        EXPECT_FALSE(findChildByKey(classNode, Classification::unclassified).isNull());
        // All versions are read into the same node, so the definition must go before the next one.
        node->removeUserDefinedAttribute(id.id());
    }
}

TEST_F(OldClassNodeTest, AFailedUpgradeCanBeRepeated) {
    const VyreAtom id = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefOf old", VyreAtom(A::kSTRING));
    const DwgRecord record = recordOfRelease({400, true, true}, id);
    const auto node = nodeOf(classNode);
    bool hasFailed = true;
    // Lets the first allocation fail, then the second and so on, until an upgrade finishes without
    // reaching the failing one.
    for (int call = 1; hasFailed; ++call) {
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        // Reading again gives the upgrade its old data for each round.
        ASSERT_EQ(node->dwgInFieldsVersioned(&filer, 400), Quarn::eOk);
        hasFailed = runWithFailingAllocation({call}, [&] { node->upgradeFromPreviousVersion(); }).hasFailed;
        // Repeats the upgrade on the half-finished node. In the last round the first upgrade was
        // complete, so a repetition must do no harm either.
        node->upgradeFromPreviousVersion();
        ASSERT_FALSE(node->findDefinition(id.id()).isNull()) << "allocation " << call;
        node->removeUserDefinedAttribute(id.id());
    }
}

TEST_F(OldClassNodeTest, PlainNodesAreReplacedByClassifications) {
    // A plain tree node stands where a classification with this key belongs.
    const OxDbObjectId plain = VyreDbTreeNode::addNewChildById(classNode, std::make_unique<VyreDbTreeNode>(roads));
    const std::uint32_t owner = defineText(u"Owner");
    // Moves the definition from its present group below the plain node, to show that children
    // survive the replacement.
    write(getTreeParentId(nodeOf(classNode)->findDefinition(owner)))->moveChildTo(owner, write(plain).get());
    DwgRecord record;
    const auto node = nodeOf(classNode);
    {
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        // Names the base class to write only the tree node's part. The class name follows by hand,
        // which completes the record of a class node.
        node->VyreDbTreeNode::dwgOutFieldsVersioned(&filer, 499);
        filer.writeText(u"VyreDbEntity");
    }
    DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(node->dwgInFieldsVersioned(&filer, 499), Quarn::eOk);
    node->upgradeFromPreviousVersion();
    const OxDbObjectId classification = findChildByKey(classNode, roads);
    EXPECT_EQ(classification.objectClass(), Classification::desc());
    EXPECT_FALSE(findChildByKey(classification, owner).isNull());
    EXPECT_TRUE(plain.isErased());
}

// Three attributes have values in the record of VyreDbGeo. One is defined for VyreDbEntity only,
// one has no description at all, and one is described with a type info class that isn't available.
// Each must get a definition in the node of VyreDbGeo.
TEST_F(OldClassNodeTest, AttributesThatOnlyHaveAValueGetADefinition) {
    const std::uint32_t ofAnotherClass = defineText(u"Owner");
    const VyreAtom undescribed = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefAge", VyreAtom(A::kSTRING));
    UserAttributeRecord described;
    described.id = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefLoad", VyreAtom(A::kSTRING));
    described.typeInfoClass = u"ForeignTypeInfo";

    VyreDbTreeNode former(VyreAtom::findOrCreate(u"VyreDbGeo", {}));
    const std::uint32_t ids[] = {ofAnotherClass, undescribed.id(), described.id.id()};
    for (const std::uint32_t id : ids) former.setString(id, u"value");
    DwgRecord record;
    DwgRecorder writer(record, OxDbDwgFiler::kFileFiler);
    writer.writeUInt32(0);  // classifications
    writer.writeUInt32(1);  // definitions
    described.dwgOut(&writer, 468);
    former.dwgOutFieldsVersioned(&writer, 468);
    writer.writeText(u"VyreDbGeo");

    const auto node = nodeOf(VyreDbClassNode::getClassNode(&drawing, VyreDbGeo::desc(), true));
    DwgPlayer reader(record, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(node->dwgInFieldsVersioned(&reader, 468), Quarn::eOk);
    node->upgradeFromPreviousVersion();
    for (const std::uint32_t id : ids) EXPECT_FALSE(node->findDefinition(id).isNull());
    const SmartObject<Definition> definition(node->findDefinition(described.id.id()));
    EXPECT_EQ(definition->record().typeInfoClass, described.typeInfoClass) << "its module is missing";
}

// Version 300 stored only the values of users' attributes. Version 310 also stored the classes of their type infos.
TEST_F(OldClassNodeTest, AttributesWithoutADescriptionGetADefinition) {
    for (const int version : {300, 310}) {
        SCOPED_TRACE(version);
        // Create an attribute of each kind that users can choose.
        CString guid;
        // Gives 32 digits, for example 29 zeros and 300. The ids of the two rounds thus differ.
        guid.Format(u"%032d", version);
        std::map<std::uint32_t, CString> filed;
        for (const auto& [kind, typeInfo] : getTypeInfoClassNames())
            filed[VyreAtom::findOrCreate(guid + typeInfo, kind).id()] = typeInfo;
        const std::uint32_t twice = VyreAtom::findOrCreate(guid + u"Twice", A::kEXPRESSION).id();
        filed[twice] = u"VyreAttributeTypeInfoExpression";

        VyreDbTreeNode former(VyreAtom::findOrCreate(u"VyreDbEntity", {}));
        for (const auto& [id, typeInfo] : filed) former.setAttribute(VyreAttribute(id));
        // Replaces the empty value that the loop has just set for this id.
        former.setAttribute(VyreAttributeExpr::makeAttribute(twice, u"GeneralDouble * 2"));
        DwgRecord record;
        DwgRecorder writer(record, OxDbDwgFiler::kFileFiler);
        former.dwgOutFieldsVersioned(&writer, version);
        writer.writeText(u"VyreDbEntity");
        // Version 300 has no such list, so the upgrade has to find a type info without it.
        if (version >= 307) {
            writer.writeUInt32(static_cast<std::uint32_t>(filed.size()));
            for (const auto& [id, typeInfo] : filed) VyreAtom(id).dwgOut(&writer, version), writer.writeText(typeInfo);
        }

        const auto node = nodeOf(classNode);
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        ASSERT_EQ(node->dwgInFieldsVersioned(&player, version), Quarn::eOk);
        node->upgradeAfterOpen();
        const VyreAttributeUDPFilter userDefined;
        KivULongFilterList ids(userDefined);
        node->ownAttributes()->getAttrIds(ids);
        std::map<CString, std::uint32_t> named;
        for (const std::uint32_t id : ids) named[A::getAttrNameText(id, true)] = id;
        // The ids are looked up by name. A lost attribute, or two with the same name, would make
        // the map smaller.
        ASSERT_EQ(named.size(), filed.size());
        for (const auto& [name, id] : named) EXPECT_FALSE(node->findDefinition(id).isNull()) << utf8Of(name);
        const SmartObject<VyreDbEntity> entity(addEntity(), OxDb::kForWrite);
        entity->setDouble(kGeneralDouble, 21);
        // Shows that the formula still works for objects of the class: 21 * 2 is 42.
        EXPECT_EQ(entity->VyreAttributeBin::getDouble(named[u"Twice"]), 42);

        // Repairs are switched on, so a second round of both passes also shows that the first one
        // hasn't spoiled anything.
        for (const int pass : {1, 2, 1, 2}) {
            OxDbAuditInfo audit(true);
            audit.setPass(pass);
            node->audit(&audit);
            VyreDbTreeOidList definitions;
            node->getDefinitions(definitions);
            for (const OxDbObjectId id : definitions) SmartObject<Definition>(id, OxDb::kForWrite)->audit(&audit);
            EXPECT_EQ(audit.numErrors(), 0) << "pass " << pass;
        }
        // Also clears the node for the next version.
        for (const auto& [name, id] : named) EXPECT_TRUE(node->removeUserDefinedAttribute(id));
    }
}
