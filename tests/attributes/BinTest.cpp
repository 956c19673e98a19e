/*
 * Tests typed access to attribute values, where the kind in an id decides which setters accept it.
 * It starts with a bucket in memory, then links objects of a drawing as parents to see when a
 * value is locked, and then saves and undoes an object that reaches a bucket through an object id.
 * The last test covers initializers, which register themselves when constructed and wait for
 * runAll.
 */
#include "Utils/KivULongList.h"
#include "attributes/Samples.h"
#include "attributes/VyreAttributeBucket.h"
#include "attributes/VyreAttributeInitializer.h"
#include "attributes/fields/VyreDbAttributeBucket.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "support/DrawingTest.h"

using A = VyreAttribute;

namespace {

class BinTest : public DrawingTest {
protected:
    VyreAttributeBucket bin{&drawing};
};
class DbAttributeBucketTest : public DrawingTest {};

// An object in the drawing that is also a bucket, so it can hold values and name its parent in one
// of them. It supports the parent lookup for each id, so a missing lock must have another reason.
class SettingsNode : public OxDbObject, public VyreAttributeBucket {
public:
    OXRX_DECLARE_MEMBERS(SettingsNode);
    bool supportsParentLookup(std::uint32_t) const override { return true; }
};
OXRX_DEFINE_MEMBERS(SettingsNode)

}  // namespace

// Stores a value and reads it back. Then tries an id of another kind and an id without a value.
template <class T, class Set, class Get>
static void roundTrip(VyreAttributeBucket& bin, std::uint32_t id, const T& value, Set set, Get get) {
    // Names the kind in failure messages, because one test calls this for many kinds.
    SCOPED_TRACE(A::kindOf(id) >> 24);
    // Starts as neither of the expected results, so the check fails if a getter doesn't set it.
    Quarn::ErrorStatus status = 99;
    const std::uint32_t otherKind = A::kVOIDPOINTER;
    EXPECT_EQ((bin.*set)(id, value, vyreDefaultAttributeKey), Quarn::eOk);
    EXPECT_TRUE((bin.*get)(id, &status, vyreDefaultAttributeKey) == value);
    EXPECT_EQ(status, Quarn::eOk);
    // A setter that doesn't fit the kind must refuse the value without leaving an entry behind.
    EXPECT_EQ((bin.*set)(otherKind, value, vyreDefaultAttributeKey), Quarn::eNotApplicable);
    EXPECT_FALSE(bin.hasAttribute(otherKind));
    (bin.*get)(id + 1, &status, vyreDefaultAttributeKey);
    EXPECT_EQ(status, Quarn::eNotApplicable);
}

TEST_F(BinTest, HasAGetterAndASetterForEachType) {
    using Bin = VyreAttributeBin;
    using Get = double (Bin::*)(std::uint32_t, Quarn::ErrorStatus*, const Bin::Key&) const;
    const OxDbObjectId layer = drawing.layerZero();
    OxArray<double> array;
    array.append(2.5);
    // setInt serves four kinds. Even the BOOL id gives back 7, so the number isn't reduced to 0 or
    // 1 when it is stored.
    for (const auto kind : {A::kINT, A::kATOM, A::kENUM, A::kBOOL}) roundTrip(bin, kind, 7, &Bin::setInt, &Bin::getInt);
    roundTrip(bin, A::kBOOL, true, &Bin::setBool, &Bin::getBool);
    roundTrip(bin, A::kSTRING, CString(u"Road"), &Bin::setString, &Bin::getString);
    roundTrip(bin, A::kMTEXTWITHPROPERTIES, CString(u"Road"), &Bin::setString, &Bin::getString);
    roundTrip(bin, A::kATOM, VyreAtom(5), &Bin::setAtom, &Bin::getAtom);
    for (const auto kind : {A::kTRANSIENTID, A::kSOFTPOINTER, A::kHARDOWNER})
        roundTrip(bin, kind, layer, &Bin::setObjectId, &Bin::getObjectId);
    roundTrip(bin, A::kHARDPOINTER, OxDbHardPointerId(layer), &Bin::setHardPointerId, &Bin::getObjectId);
    roundTrip(bin, A::kINT64, std::int64_t{1} << 40, &Bin::setInt64, &Bin::getInt64);
    roundTrip(bin, A::kDOUBLE, 0.1, &Bin::setDouble, static_cast<Get>(&Bin::getDouble));
    roundTrip(bin, A::kGUID, GUID{1, 2, 3, {4}}, &Bin::setGuid, &Bin::getGuid);
    roundTrip(bin, A::k2DPOINT, OxGePoint2d(1, 2), &Bin::setPoint2d, &Bin::getPoint2d);
    roundTrip(bin, A::k3DVECTOR, OxGeVector3d(1, 2, 3), &Bin::setVector3d, &Bin::getVector3d);
    roundTrip(bin, A::kDOUBLEARRAY, array, &Bin::setDoubleArray, &Bin::getDoubleArray);
    roundTrip(bin, A::kULONGLIST, listOf<KivULongList>({1, 2}), &Bin::setULongList, &Bin::getULongList);
    roundTrip(bin, A::kATTRIBUTEVECTOR, std::vector{A(A::kINT)}, &Bin::setAttributeVector, &Bin::getAttributeVector);

    // A missing 64-bit integer is read as -1, not 0, so the status is needed to tell it from a
    // stored -1.
    EXPECT_EQ(bin.getInt64(A::kINT64 | 9), -1);
    EXPECT_EQ(bin.setInt(A::kDOUBLE | 9, 1), Quarn::eNotApplicable);
    // The low byte of 256 is zero. getBool must compare the whole number with zero, because
    // cutting it to one byte would give false.
    bin.setInt(A::kBOOL, 256);
    EXPECT_TRUE(bin.getBool(A::kBOOL));
}

TEST_F(BinTest, ReadsExpressionsAndAtoms) {
    Quarn::ErrorStatus status = 99;
    bin.setAttribute(expression(A::kEXPRESSION, 2.5));
    EXPECT_EQ(bin.getDouble(A::kEXPRESSION, &status), 2.5);
    EXPECT_EQ(status, Quarn::eOk);
    // Three ways to fail: an expression made with true as its last argument, a result of -1e20,
    // and an attribute without an expression. Each gives 0, so only the status tells a failure
    // from a real zero.
    for (const VyreAttribute& failing :
         {expression(A::kEXPRESSION, 2.5, true), expression(A::kEXPRESSION, -1e20), A(A::kEXPRESSION)}) {
        bin.setAttribute(failing);
        EXPECT_EQ(bin.getDouble(A::kEXPRESSION, &status), 0);
        EXPECT_EQ(status, Quarn::eUnknownFailure);
    }
    // An atom can also be read as text, which gives its name.
    bin.setAtom(A::kATOM, VyreAtom::findOrCreate(u"Side road", 0));
    EXPECT_EQ(bin.getString(A::kATOM), u"Side road");
}

TEST_F(BinTest, FindsUserDefinedAttributesByTheNameThatUsersSee) {
    // The 32 digits in front belong to the stored name only. Users see "Slope", and the search
    // compares just this part, including its case.
    const std::uint32_t slope = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefSlope", A::kDOUBLE).id();
    bin.setDouble(slope, 1);
    EXPECT_EQ(bin.findUserAttrIdByName(u"Slope"), slope);
    EXPECT_EQ(bin.findUserAttrIdByName(u"slope"), 0u);
    EXPECT_TRUE(bin.isValidName(u"Side slope"));
    EXPECT_FALSE(bin.isValidName(u"a|b"));
}

// A parent can only lock a value if all parents between it and the object have this value.
TEST_F(BinTest, ParentsCanLockValues) {
    newOxRxClass(u"SettingsNode", u"OxDbObject", 0, nullptr);
    constexpr std::uint32_t parentId = 0x05001016, name = 0x0A001003, width = A::kDOUBLE | 5, depth = A::kDOUBLE | 6;
    const OxDbObjectId root = add(new SettingsNode), middle = add(new SettingsNode), leaf = add(new SettingsNode);
    // Each call opens a node for one statement only. The temporary object is gone at its end, so
    // the next statement can open the same node for writing again.
    const auto open = [](OxDbObjectId id) { return SmartObject<SettingsNode>(id, OxDb::kForWrite); };
    // Builds the chain from leaf to middle to root. Each node stores its parent's id as an
    // ordinary attribute.
    for (const auto& [node, parent] : {std::pair{leaf, middle}, {middle, root}})
        open(node)->setObjectId(parentId, parent);
    // Width is present in both parents, depth only in the root, and name in neither. The flags
    // that lock are set in the root alone.
    for (const OxDbObjectId node : {root, middle}) open(node)->setDouble(width, 1);
    open(root)->setDouble(depth, 1);
    for (const std::uint32_t id : {width, depth, name}) open(root)->setEntryFlag(id, true);

    EXPECT_TRUE(open(leaf)->isLockedByParent(width));
    EXPECT_FALSE(open(leaf)->isNotProvidedByParent(width));
    EXPECT_FALSE(open(leaf)->isLockedByParent(depth)) << "the middle node has no such value";
    EXPECT_TRUE(open(leaf)->isNotProvidedByParent(depth));
    // The middle node asks the root directly, so no node without a value lies between them, as it
    // does for the leaf.
    EXPECT_TRUE(open(middle)->isLockedByParent(depth));
    // A node's own flag locks the value for its children, not for itself.
    EXPECT_FALSE(open(root)->isLockedByParent(width));
    EXPECT_FALSE(open(leaf)->isLockable(name));

    // Now the root's parent is the leaf. All three nodes have a width and none has its flag set,
    // so neither a gap nor a lock ends the search; it has to stop by itself.
    open(root)->setEntryFlag(width, false);
    open(root)->setObjectId(parentId, leaf);
    open(leaf)->setDouble(width, 1);
    EXPECT_FALSE(open(leaf)->isLockedByParent(width)) << "the parents form a cycle";

    // A plain bucket has no parent that could provide or lock a value.
    EXPECT_FALSE(bin.isLockable(width));
    EXPECT_TRUE(bin.isNotProvidedByParent(width));
}

TEST_F(DbAttributeBucketTest, CanBeSavedAndUndoneAndOpensItselfById) {
    const OxDbObjectId id = add(new VyreDbAttributeBucket);
    const auto open = [&](OxDb::OpenMode mode) { return SmartObject<VyreDbAttributeBucket>(id, mode); };
    {
        const auto object = open(OxDb::kForWrite);
        // The object's own setters work on the bucket of the object whose id was set. Before that
        // they have nowhere to store a value and refuse it.
        EXPECT_EQ(object->setInt(A::kINT, 5), Quarn::eNotApplicable);
        object->setBinObjectId(id);
        EXPECT_EQ(object->setInt(A::kINT, 5), Quarn::eOk);
        EXPECT_EQ(object->prepareForWrite({}), Quarn::eOk);
    }
    // The block above has closed the object. Its integer was set before the mark and must survive
    // the undo, while the value set after the mark must vanish.
    undoMark(&drawing);
    open(OxDb::kForWrite)->setInt(A::kENUM, 6);
    undo(&drawing);
    EXPECT_FALSE(open(OxDb::kForRead)->bucket().hasAttribute(A::kENUM));
    EXPECT_EQ(open(OxDb::kForRead)->getInt(A::kINT), 5);

    const auto again = savedAndRead();
    const SmartObject<VyreDbAttributeBucket> read(in(*again, id));
    // bucket() reaches the values directly, without the object id that the getters of the object
    // itself need.
    EXPECT_EQ(read->bucket().getInt(A::kINT), 5);
    EXPECT_EQ(read->getInt(A::kINT), 0);  // setBinObjectId hasn't been called for this object
    EXPECT_EQ(static_cast<const VyreAttributeBin&>(*read).database(), again.get());
}

TEST_F(DbAttributeBucketTest, RefusesVersionsItCannotRead) {
    // 127 and the current version are the ends of the accepted range. One below or one above gives
    // eMakeMeProxy instead of an attempt to read the rest.
    for (const auto& [version, status] : {std::pair{126, Quarn::eMakeMeProxy},
                                          {127, Quarn::eOk},
                                          {int{vyreCurrentObjectVersion()}, Quarn::eOk},
                                          {vyreCurrentObjectVersion() + 1, Quarn::eMakeMeProxy}}) {
        DwgRecord record;
        DwgRecorder writer(record);
        VyreDbAttributeBucket object;
        object.OxDbObject::dwgOutFields(&writer);
        // After the fields of the base class come the version and an empty bucket: no entries and
        // no tables. Only the status is checked, not whether everything was read.
        writer.writeInt16(static_cast<std::int16_t>(version));
        writer.writeUInt32(0);
        writer.writeBool(false);
        DwgPlayer reader(record);
        EXPECT_EQ(object.dwgInFields(&reader), status) << version;
    }
}

TEST(VyreAttributeInitializer, RunsOnceInTheOrderOfRegistration) {
    struct Initializer : VyreAttributeInitializer {
        Initializer(char name, std::string& log) : VyreAttributeInitializer(u"Test"), name(name), log(log) {}
        void initialize() override { log += name; }
        char name;
        std::string& log;
    };
    std::string log;
    const Initializer first('1', log);
    // Held by a pointer so that it can be destroyed before the run. It must then be skipped, which
    // is why "2" never appears in the log.
    auto gone = std::make_unique<Initializer>('2', log);
    const Initializer third('3', log);
    gone.reset();
    // Only initializers registered under the given name run, so the log stays empty here.
    VyreAttributeInitializer::runAll(u"Other");
    EXPECT_EQ(log, "");
    VyreAttributeInitializer::runAll(u"Test");
    // Registering after a run doesn't start anything. The next runAll calls just this one, because
    // the first and third have had their turn: "13" becomes "134".
    const Initializer late('4', log);
    EXPECT_EQ(log, "13");
    VyreAttributeInitializer::runAll(u"Test");
    EXPECT_EQ(log, "134");
}
