// Expressions as values of attributes: their errors, copies and records.
#include "expressions/ExpressionAttribute.h"

#include <limits>

#include "expressions/ExpressionProgram.h"
#include "expressions/Formulas.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivFiling.h"

namespace {

// Registers the name of a built-in attribute, and returns the attribute's id.
std::uint32_t builtIn(std::uint32_t number, const char16_t* name) {
    const std::uint32_t id = VyreAttribute::kDOUBLE | 0xFF00 | number;
    VyreAtom(id).registerName(name, name, true);
    return id;
}

DwgRecord recordOf(const VyreAttributeExpr& expression, int version = 1214) {
    DwgRecord record;
    DwgRecorder filer(record);
    EXPECT_EQ(expression.dwgOut(&filer, version), Quarn::eOk);
    return record;
}
Quarn::ErrorStatus read(VyreAttributeExpr& expression, const DwgRecord& record, int version = 1214) {
    DwgPlayer filer(record);
    return expression.dwgIn(&filer, version);
}

}  // namespace

TEST(ExpressionAttribute, NamesTheOperationThatFailed) {
    VyreAttributeBucket bucket;
    const double noNumber = std::numeric_limits<double>::quiet_NaN();
    const struct {
        const char16_t* text;
        double a;
        std::uint32_t code, position;
        const char16_t* name;
    } cases[] = {
        {u"1 / a", 0, 2, 5, u"/"},        {u"2 * MIN(a, 1)", noNumber, 3, 5, u"MIN"},
        {u"a ~ 1", noNumber, 3, 5, u"~"}, {u"a >~ 1", noNumber, 3, 5, u">~"},
        {u"a + missing", 0, 5, 1, u""},
    };
    idOf(u"missing");
    for (const auto& [text, a, code, position, name] : cases) {
        bucket.setDouble(idOf(u"a"), a);
        VyreAttributeExpr formula(text);
        ASSERT_TRUE(formula.isValidSource()) << utf8Of(text);
        EXPECT_FALSE(formula.evaluate(&bucket, vyreDefaultAttributeKey));
        VyreAttribute::Expr::Error error;
        formula.getError(error);
        EXPECT_TRUE(error.code == code && error.position == position) << utf8Of(text) << ": " << error.position;
        EXPECT_EQ(CString(VyreAtom(error.atom).name(true)), name) << utf8Of(text);
        double value = 77;
        EXPECT_FALSE(formula.getValue(value));
    }
}

TEST(ExpressionAttribute, StartsWithoutProgramAndValue) {
    VyreAttributeBucket bucket;
    VyreAttributeExpr formula;
    double value = 0;
    EXPECT_FALSE(formula.evaluate(&bucket, vyreDefaultAttributeKey));
    EXPECT_TRUE(formula.getValue(value) && value == -1e20);

    // If a text can't be compiled, the program of the previous text is kept.
    formula.setSource(u"1 + 1");
    EXPECT_TRUE(formula.isValidSource());
    formula.setSource(u"1 +");
    EXPECT_FALSE(formula.isValidSource());
    EXPECT_EQ(outcomeOf(formula, bucket), 2);
    EXPECT_FALSE(formula.evaluate(nullptr, vyreDefaultAttributeKey));

    VyreAttributeExpr copy;
    EXPECT_EQ(copy.copyFrom(nullptr), Quarn::eNullObjectPointer);
    EXPECT_EQ(copy.copyFrom(VyreAttributeExpr::desc()), Quarn::eWrongObjectType);
    EXPECT_EQ(copy.copyFrom(&formula), Quarn::eOk);
    EXPECT_TRUE(copy.source() == u"1 +" && copy.getValue(value) && value == 2);
}

TEST(ExpressionAttribute, FilesBuiltInNamesAsAtoms) {
    const std::uint32_t w = builtIn(1, u"Reach"), w2 = builtIn(2, u"Reach2"), length = builtIn(3, u"Reach length");
    idOf(u"own name");
    // Two attributes now have the name "Reach" in this language. A look-up finds the one that was registered first.
    VyreAtom(VyreAttribute::kDOUBLE | 0xFF00).registerName(u"Inner reach", u"Reach", true);
    const auto line = [](std::uint32_t id) { return "UInt32 " + std::to_string(id) + "\n"; };
    const struct {
        const char16_t* text;
        std::string record;
    } cases[] = {
        {u"Reach2 + Reach", line(2) + line(w2) + line(w) + "Text \"[<[VyreAtom(1)]>] + [<[VyreAtom(2)]>]\"\n"},
        {u"sin({Reach length})*SIN(Reach)",
         line(3) + line(length) + line(w) + line(1943) +
             "Text \"sin([<[VyreAtom(1)]>])*[<[VyreAtom(3)]>]([<[VyreAtom(2)]>])\"\n"},
        {u"{Reach} + {own name}", line(1) + line(w) + "Text \"{Reach} + {own name}\"\n"},
        {u"{Inner reach} + Reach", line(1) + line(w) + "Text \"{Inner reach} + [<[VyreAtom(1)]>]\"\n"},
        {u"Reach", line(0) + "Text \"Reach\"\n"},
        {u"Reach +", line(0) + "Text \"Reach +\"\n"},
    };
    for (const auto& [text, record] : cases) {
        const DwgRecord filed = recordOf(VyreAttributeExpr(text));
        EXPECT_EQ(filed.toText(), record + "UInt32 0\nDouble -1e+20\nUInt32 0\n") << utf8Of(text);
        VyreAttributeExpr again(u"old");
        EXPECT_EQ(read(again, filed), Quarn::eOk);
        EXPECT_EQ(again.source(), text);
    }
    // Before version 564, names weren't filed as atoms.
    const DwgRecord old = recordOf(VyreAttributeExpr(u"Reach2 + Reach"), 563);
    EXPECT_EQ(old.toText(), "Text \"Reach2 + Reach\"\nUInt32 0\nDouble -1e+20\nUInt32 0\n");
    VyreAttributeExpr again;
    EXPECT_EQ(read(again, old, 563), Quarn::eOk);
    EXPECT_EQ(again.source(), u"Reach2 + Reach");

    // A record with a placeholder for a user-defined name is refused. Otherwise, a damaged record could repeat a long
    // name so often that the text fills the memory.
    DwgRecord grown;
    DwgRecorder filer(grown);
    filer.writeUInt32(1);
    VyreAtom(idOf(u"own name")).dwgOut(&filer, 1214);
    filer.writeText(u"[<[VyreAtom(1)]>]");
    EXPECT_EQ(read(again, grown), Quarn::eFileInternalErr);
}

// A name in a drawing can be unknown because its module isn't loaded, or ambiguous because two attributes have the same
// name in the user's language. The drawing must keep such names.
TEST(ExpressionAttribute, KeepsUnknownNames) {
    const std::uint32_t reach = builtIn(1, u"Reach"), unknown = VyreAttribute::kDOUBLE | 0xFFFF0;
    const std::uint32_t namesake = VyreAttribute::kDOUBLE | 0xFFFF1;
    VyreAtom(namesake).registerName(u"Outer reach", u"Reach", true);
    const struct {
        std::uint32_t second;
        const char16_t* shown;
    } cases[] = {{unknown, u"Reach - [<[VyreAtom(2)]>]"}, {namesake, u"Reach - Reach"}};
    for (const auto& [second, shown] : cases) {
        const DwgRecord filed({std::uint32_t{2}, reach, second, u"[<[VyreAtom(1)]>] - [<[VyreAtom(2)]>]",
                               std::uint32_t{0}, -1e20, std::uint32_t{0}});
        VyreAttributeExpr formula;
        ASSERT_EQ(read(formula, filed), Quarn::eOk);
        EXPECT_EQ(formula.source(), shown);
        EXPECT_EQ(VyreAttributeExpr(formula).isValidSource(), second == namesake)
            << "an unknown name must not mean another attribute";
        EXPECT_EQ(recordOf(VyreAttributeExpr(formula)), filed);

        formula.setSource(u"Reach");
        EXPECT_EQ(recordOf(formula), recordOf(VyreAttributeExpr(u"Reach"))) << "a new text is filed normally";
    }
}

// A user-defined attribute can have another id in each process. So after reading an expression from a drawing, the
// attribute is looked up by its name in the text, and the ids in the program aren't used.
TEST(ExpressionAttribute, FindsUserDefinedAttributesByName) {
    VyreAttributeBucket bucket;
    bucket.setDouble(idOf(u"own width"), 5);
    bucket.setDouble(idOf(u"own height"), 7);
    for (const auto& [text, result] : {std::pair{u"{own width} * 2", 10.0}, {u"{nobody's} * 2", -1e20}}) {
        VyreAttributeExpr formula(u"{own height} * 2"), again;
        ASSERT_TRUE(formula.isValidSource());
        formula.setSource(text);
        ASSERT_EQ(read(again, recordOf(formula)), Quarn::eOk);
        VyreAttributeExpr copy(again);
        EXPECT_EQ(outcomeOf(again, bucket), result);
        copy.setSource(u"{own height}");
        EXPECT_EQ(outcomeOf(copy, bucket), result) << "the program is that of the text that was read";
    }
}

// If the text also contains an unknown name, it can't be compiled again. The ids in the program may mean other
// attributes, so the program must not run.
TEST(ExpressionAttribute, HasNoValueIfItsIdsCannotBeUpdated) {
    VyreAttributeBucket bucket;
    bucket.setDouble(idOf(u"own height"), 7);
    VyreAttributeExpr formula(u"{own height} * 2"), again;
    ASSERT_TRUE(formula.isValidSource());
    auto fields = recordOf(formula).values();
    fields[0] = std::uint32_t{1};
    fields[1] = u"{own width} * 2 + [<[VyreAtom(1)]>] * 0";
    fields.insert(fields.begin() + 1, VyreAttribute::kDOUBLE | 0xFFFF0);
    const DwgRecord filed(fields);
    ASSERT_EQ(read(again, filed), Quarn::eOk);
    EXPECT_EQ(outcomeOf(again, bucket), -1e20);
    EXPECT_EQ(recordOf(again), filed);
}

TEST(ExpressionAttribute, FindsUsersAttributesThatAreDefinedLater) {
    VyreAttributeBucket bucket;
    VyreAttributeExpr formula(u"{own height} * 2"), again;
    ASSERT_TRUE(formula.isValidSource());
    formula.setSource(u"{later width} * 2");
    ASSERT_EQ(read(again, recordOf(formula)), Quarn::eOk);
    EXPECT_EQ(outcomeOf(again, bucket), -1e20);
    bucket.setDouble(idOf(u"later width"), 5);
    EXPECT_EQ(outcomeOf(again, bucket), 10);
}

TEST(ExpressionAttribute, DoesNotRunDamagedPrograms) {
    VyreAttributeBucket bucket;
    VyreAttributeExpr formula(u"2 * 3"), again;
    ASSERT_TRUE(formula.isValidSource());
    EXPECT_EQ(outcomeOf(formula, bucket), 6);
    const DwgRecord record = recordOf(formula);
    ASSERT_EQ(read(again, record), Quarn::eOk);
    EXPECT_EQ(again.code(), formula.code());
    double value = 0;
    EXPECT_TRUE(again.getValue(value) && value == 6);
    EXPECT_EQ(outcomeOf(again, bucket), 6);

    // Damage the record: the last field is the number of values that the program has to keep, and 0 is too small. Such
    // a program is read and kept, but doesn't run.
    auto fields = record.values();
    fields.back() = std::uint32_t{0};
    const DwgRecord damaged(fields);
    ASSERT_EQ(read(again, damaged), Quarn::eOk);
    EXPECT_FALSE(again.evaluate(&bucket, vyreDefaultAttributeKey));
    EXPECT_EQ(outcomeOf(again, bucket), -1e20);
    EXPECT_EQ(again.code(), formula.code());

    // According to these damaged records, the program or the list of atoms is longer than the record itself.
    fields[2] = std::uint32_t{0xFFFFFFFF};
    EXPECT_NE(read(again, DwgRecord(fields)), Quarn::eOk);
    fields[0] = std::uint32_t{0xFFFFFFFF};
    EXPECT_NE(read(again, DwgRecord(fields)), Quarn::eOk);
}
