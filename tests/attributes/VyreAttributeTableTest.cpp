/*
 * Checks tables that store one attribute for each key. `tableOf` picks the class by the kind of
 * the value and the kind of the key; `setAttribute` and `getAttribute` then convert between the
 * attribute and the type that the class stores. Tables are also written and created again by class
 * name, so the names are tested as well. The last test reads hand-made records, with repeated keys
 * and with too large a count.
 */
#include "attributes/VyreAttributeTable.h"

#include "attributes/AttributeExpr.h"
#include "attributes/ObjectByClassName.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

namespace {

using Key = VyreAttributeTableKey;
using Table = VyreAttributeTableBase;

// The caller names the type, since it can't be deduced. It has to fit the kind in the id.
template <class T>
VyreAttribute attribute(std::uint32_t id, const std::type_identity_t<T>& value) {
    VyreAttribute attribute(id);
    attribute.setValue<T>(value);
    return attribute;
}
VyreAttribute text(const char16_t* value) {
    VyreAttribute attribute(VyreAttribute::kSTRING);
    attribute.setString(value);
    return attribute;
}
// Starts from a new attribute, so that the value can only come from the table or be the initial
// one.
VyreAttribute read(const Table& table, std::uint32_t id, const Key& key) {
    VyreAttribute attribute(id);
    EXPECT_TRUE(table.getAttribute(attribute, key));
    return attribute;
}
// Only the kind of the key matters for the choice of the class. The table starts without entries.
std::unique_ptr<Table> tableOf(std::uint32_t id, const Key& key = Key(1)) {
    return Table::create(id, key);
}

// An expression that has a fixed result or fails.
class FixedExpression : public VyreAttribute::Expr {
public:
    explicit FixedExpression(bool valid) : valid_(valid) {}
    // This class isn't registered, so it gives the class of its base.
    OxRxClass* isA() const override { return VyreAttribute::Expr::desc(); }
    Expr* clone() const override { return new FixedExpression(valid_); }
    Expr& operator=(const Expr&) override { return *this; }
    bool evaluate(IVyreAttributeBin*, const Key&) override { return valid_; }
    bool getValue(double& value) const override {
        // Set even if the expression fails. A table that ignored the return value would store 7.5
        // where 0 is expected.
        value = 7.5;
        return valid_;
    }
    void invalidate() override {}
    void getError(Error&) const override {}

private:
    const bool valid_;
};

// A key for an atom refers to it by address, so the atom must live as long as `keys` does.
const VyreAtom someAtom = 2;
// One key for each of the four kinds that a table can have.
const Key keys[] = {Key(5), Key(5.0), Key(u"five"), Key(&someAtom)};

// Returns one attribute for each type of value.
std::vector<VyreAttribute> samples() {
    // Shared by the transient id and the four pointer and owner types, which then differ in type
    // only.
    const auto id = OxDbObjectId(0x1000);
    // Each value differs from the initial one, so a lost value is noticed. The 64-bit sample, 1 <<
    // 40, would become 0 if it were cut to 32 bits.
    return {
        attribute<std::int32_t>(VyreAttribute::kINT, -3),
        attribute<double>(VyreAttribute::kDOUBLE, 2.5),
        attribute<VyreAttribute::Truth>(VyreAttribute::kBOOL, VyreAttribute::kTrue),
        attribute<std::int64_t>(VyreAttribute::kINT64, std::int64_t{1} << 40),
        attribute<VyreAtom>(VyreAttribute::kATOM, 3),
        text(u"wide"),
        attribute<OxDbObjectId>(VyreAttribute::kTRANSIENTID, id),
        attribute<OxDbSoftPointerId>(VyreAttribute::kSOFTPOINTER, id),
        attribute<OxDbHardPointerId>(VyreAttribute::kHARDPOINTER, id),
        attribute<OxDbSoftOwnershipId>(VyreAttribute::kSOFTOWNER, id),
        attribute<OxDbHardOwnershipId>(VyreAttribute::kHARDOWNER, id),
        attribute<OxGePoint2d>(VyreAttribute::k2DPOINT, {1, 2}),
        attribute<OxGeVector2d>(VyreAttribute::k2DVECTOR, {3, 4}),
        attribute<OxGePoint3d>(VyreAttribute::k3DPOINT, {1, 2, 3}),
        attribute<OxGeVector3d>(VyreAttribute::k3DVECTOR, {4, 5, 6}),
        attribute<std::uint64_t>(VyreAttribute::kCURRENCY, 12345),
    };
}

class AttributeTableTest : public DrawingTest {};

}  // namespace

TEST(AttributeTableKeyTest, ComparesKindValueAndOtherFields) {
    // `copy` is made from the characters to get a buffer of its own. Keys compare texts by
    // address, so equal text in another buffer gives another key. The two atoms below show the
    // same.
    const CString text = u"text", copy(text.GetString());
    const VyreAtom atom = 2, sameAtom = 2;
    // Makes a key from 64 bits. It equals a 32-bit key for 5 but not for -5, because the shorter
    // number isn't extended by its sign: FFFFFFFB differs from FFFFFFFFFFFFFFFB.
    const auto wide = [](std::int64_t value) { return Key(value); };
    Key marked(5);
    // A field besides kind and value, which must count in the comparison too.
    marked.word2 = 1;
    const struct {
        Key a, b;
        bool equal;
    } cases[] = {
        {Key(5), Key(5), true},
        {Key(5), Key(6), false},
        {Key(5), Key(5.0), false},
        {Key(5), wide(5), true},
        {Key(-5), wide(-5), false},
        {wide(1LL << 32), wide(0), false},
        {Key(0.0), Key(-0.0), true},
        {Key(text), Key(text), true},
        {Key(text), Key(copy), false},
        {Key(&atom), Key(&atom), true},
        {Key(&atom), Key(&sameAtom), false},
        {Key(5), marked, false},
        {Key(), Key(), true},
        {Key(), Key(0), false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.a == c.b, c.equal) << &c - cases;
        // Compares in the other direction as well, as equality has to be symmetric.
        EXPECT_EQ(c.b == c.a, c.equal) << &c - cases;
    }
}

// Tests all 64 classes: stores each type of value under each type of key, writes the table, and reads it into a table
// that is created by the name of its class.
TEST_F(AttributeTableTest, StoresAndFilesEveryTypeOfKeyAndValue) {
    std::set<const OxRxClass*> classes;
    for (const VyreAttribute& value : samples())
        for (const Key& key : keys) {
            SCOPED_TRACE(testing::Message() << "kind " << (value.kind() >> 24) << ", key " << key.kind());
            const auto table = tableOf(value.id(), key);
            EXPECT_TRUE(table->setAttribute(value, key));
            EXPECT_EQ(read(*table, value.id(), key), value);
            // Fails if two combinations share a class.
            EXPECT_TRUE(classes.insert(table->isA()).second);
            EXPECT_TRUE(table->isA()->isDerivedFrom(Table::desc()));

            // Reading back also shows that a table finds texts and atoms by content: the new table
            // has its own copies, yet the old key finds them.
            for (const auto type : {OxDbDwgFiler::kFileFiler, OxDbDwgFiler::kUndoFiler}) {
                DwgRecord record;
                DwgRecorder recorder(record, type);
                writeObjectByClassName(table.get(), &recorder, 1214);
                DwgPlayer player(record, type);
                std::unique_ptr<VyreSerializableRxObject> object;
                ASSERT_EQ(readObjectByClassName(object, &player, 1214), Quarn::eOk);
                EXPECT_EQ(player.remaining(), 0);
                // Throws if the name led to an object that isn't a table, which ends the test.
                const auto& again = dynamic_cast<Table&>(*object);
                EXPECT_EQ(again.isA(), table->isA());
                // A transient id isn't kept in a file. The entry is still there, but its value is
                // the initial one.
                const bool isLost = value.kind() == VyreAttribute::kTRANSIENTID && type == OxDbDwgFiler::kFileFiler;
                EXPECT_EQ(read(again, value.id(), key), isLost ? VyreAttribute(value.id()) : value);
            }
        }
    // 16 types of value times 4 types of key.
    EXPECT_EQ(classes.size(), 64);
}

// Drawings hold tables under these names, and a reader creates them by name. If a name changes,
// existing tables can't be read any more.
TEST_F(AttributeTableTest, ClassNamesMatchExistingDrawings) {
    // The key type comes first, then the value type. The DXF name is the name in upper case with
    // each angle bracket replaced by two underscores, followed by both types again, each after one
    // underscore. So `<int,int>` becomes `__INT,INT__` and then `_INT_INT`.
    const struct {
        std::uint32_t kind;
        Key key;
        const char16_t *name, *dxfName;
    } cases[] = {
        {VyreAttribute::kENUM, Key(1), u"class VyreAttributeTable<int,int>",
         u"CLASS VYREATTRIBUTETABLE__INT,INT___INT_INT"},
        {VyreAttribute::kINT64, Key(1.0), u"class VyreAttributeTable<double,__int64>",
         u"CLASS VYREATTRIBUTETABLE__DOUBLE,__INT64___DOUBLE___INT64"},
        {VyreAttribute::kHARDOWNER, Key(&someAtom),
         u"class VyreAttributeTable<class VyreAtom,class OxDbHardOwnershipId>",
         u"CLASS VYREATTRIBUTETABLE__CLASS VYREATOM,CLASS OXDBHARDOWNERSHIPID___CLASS VYREATOM_CLASS "
         u"OXDBHARDOWNERSHIPID"},
        {VyreAttribute::kINT, Key(u""),
         u"class VyreAttributeTable<class std::basic_string<wchar_t,struct std::char_traits<wchar_t>,class "
         u"std::allocator<wchar_t> >,int>",
         u"CLASS VYREATTRIBUTETABLE__CLASS STD::BASIC_STRING__WCHAR_T,STRUCT STD::CHAR_TRAITS__WCHAR_T__,CLASS "
         u"STD::ALLOCATOR__WCHAR_T__ __,INT___CLASS STD::BASIC_STRING__WCHAR_T,STRUCT "
         u"STD::CHAR_TRAITS__WCHAR_T__,CLASS STD::ALLOCATOR__WCHAR_T__ ___INT"},
    };
    for (const auto& c : cases) {
        // The table itself is gone after this statement, but its class description remains.
        const OxRxClass* const oxClass = tableOf(c.kind, c.key)->isA();
        EXPECT_EQ(CString(oxClass->name()), c.name);
        EXPECT_EQ(CString(oxClass->dxfName()), c.dxfName);
        EXPECT_EQ(CString(oxClass->appName()), u"VyrevBase130");
        EXPECT_EQ(oxClass->proxyFlags(), 129);
    }
}

TEST_F(AttributeTableTest, FindsEntriesByEqualKeysOnly) {
    const auto number = attribute<std::int32_t>(VyreAttribute::kINT, 8);
    // A table with 32-bit keys uses the lower half of a longer number, so 4294967301 finds the
    // entry for 5, although such keys aren't equal by themselves. A key of another kind, an empty
    // key or a null pointer finds nothing, not even an entry for an empty text.
    const struct {
        Key stored, asked;
        bool found;
    } cases[] = {
        {Key(5), Key((std::int64_t{1} << 32) + 5), true},
        {Key(5), Key(5.0), false},
        {Key(5), Key(), false},
        {Key(0.0), Key(-0.0), true},
        {Key(u""), Key(u""), true},
        {Key(u""), Key(static_cast<const char16_t*>(nullptr)), false},
        {Key(&someAtom), Key(static_cast<const VyreAtom*>(nullptr)), false},
    };
    for (const auto& c : cases) {
        const auto table = createIntAttributeTable(c.stored);
        table->setAttribute(number, c.stored);
        VyreAttribute asked(number.id());
        EXPECT_EQ(table->getAttribute(asked, c.asked), c.found);
        // If nothing was found, the attribute keeps its initial value, which isn't 8.
        EXPECT_EQ(asked == number, c.found);
        EXPECT_EQ(table->setAttribute(number, c.asked), c.found) << "the result says whether the value was stored";
        // Still one entry: a key that is found replaces the value, and one that doesn't fit is
        // refused.
        EXPECT_EQ(table->numEntries(), 1);
    }
    // There is no table for a 64-bit or an empty key. The result is null then, so callers must
    // check it.
    EXPECT_EQ(createIntAttributeTable(Key(std::int64_t{5})), nullptr);
    EXPECT_EQ(createIntAttributeTable(Key()), nullptr);
}

// Reads from a table into attributes of another kind, and stores such attributes in the table.
TEST_F(AttributeTableTest, AttributesOfOtherKindsReadNothingAndStoreZero) {
    const Key key(1);
    const auto doubles = tableOf(VyreAttribute::kDOUBLE);
    doubles->setAttribute(attribute<double>(VyreAttribute::kDOUBLE, 2.5), key);
    // The entry exists, so `getAttribute` returns true, but a double isn't converted to an int.
    EXPECT_EQ(read(*doubles, VyreAttribute::kINT, key), VyreAttribute(VyreAttribute::kINT));
    // The text isn't parsed, even though it looks like a number. The 2.5 stored before is
    // overwritten with 0.
    doubles->setAttribute(text(u"2.5"), key);
    EXPECT_EQ(read(*doubles, VyreAttribute::kDOUBLE, key).value<double>(), 0);
    // The failing expression comes second, so the 0 must have replaced the 7.5 of the first.
    for (const auto& [valid, value] : {std::pair{true, 7.5}, {false, 0.0}}) {
        doubles->setAttribute(attribute<VyreAttribute::Expr*>(VyreAttribute::kEXPRESSION, new FixedExpression(valid)),
                              key);
        EXPECT_EQ(read(*doubles, VyreAttribute::kDOUBLE, key).value<double>(), value);
    }

    const auto texts = tableOf(VyreAttribute::kSTRING);
    texts->setAttribute(attribute<VyreAtom>(VyreAttribute::kATOM, 1), key);
    CString name;
    read(*texts, VyreAttribute::kMTEXTWITHPROPERTIES, key).getString(name);
    EXPECT_EQ(name, u"Root") << "the text is the name of the atom";

    // This table stores whole attributes, so reading replaces both the id and the kind of `asked`:
    // the text becomes an int. Without an entry, it stays as it was.
    const auto whole = tableOf(VyreAttribute::kCURRENCY);
    VyreAttribute asked = text(u"as it was");
    EXPECT_FALSE(whole->getAttribute(asked, key)) << "there is no entry";
    EXPECT_EQ(asked, text(u"as it was"));
    whole->setAttribute(attribute<std::int32_t>(0x01000123, 4), key);
    EXPECT_TRUE(whole->getAttribute(asked, key));
    EXPECT_EQ(asked.id(), 0x01000123) << "the id is stored too";
}

TEST_F(AttributeTableTest, KeepsTheFirstOfEqualKeysAndStopsAtDamage) {
    // The types matter: a record starts with an unsigned count, followed by signed keys, each with
    // its value.
    const std::uint32_t two = 2, far = 4'000'000'000;
    const std::int32_t key = 7;
    // Takes the table by reference, so that the test can see what is left in it after an error.
    const auto play = [](const DwgRecord& record, VyreAttributeTable<std::int32_t, double>& table) {
        DwgPlayer player(record);
        return table.dwgIn(&player, 1214);
    };
    VyreAttributeTable<std::int32_t, double> table;
    // This entry must vanish: reading replaces the content and doesn't add to it.
    table[1] = 1;
    // Both entries have the key 7. The first one, 1.5, is kept, and the second is read but ignored
    // without an error.
    EXPECT_EQ(play(DwgRecord({two, key, 1.5, key, 2.5}), table), Quarn::eOk);
    EXPECT_EQ(table.size(), 1);
    EXPECT_EQ(table[7], 1.5);
    // The count promises four billion entries, but the record ends after the second key. Reading
    // fails there, and the one whole entry remains.
    EXPECT_NE(play(DwgRecord({far, key, 1.5, key}), table), Quarn::eOk);
    EXPECT_EQ(table.size(), 1) << "the complete entries are kept";
}
