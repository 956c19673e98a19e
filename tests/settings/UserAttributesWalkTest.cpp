// Changes attributes that several classes share, in random order. Undo, files and copies must keep all of them, and
// audits must find no errors.
//
// To run another sequence and print each step, set the variables `WALK_SEED=7 WALK_TELL=1`.

#include <iostream>
#include <map>
#include <random>

#include "ClassNodeTest.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxTransactionManager.h"
#include "geometry/OxGeMatrix3d.h"
#include "support/RandomWalks.h"

namespace {

// A class derived from VyreDbEntity gives the walk a base class and a derived class, which can
// define, hold and exchange the same attributes.
class Fence : public VyreDbEntity {
    VYRE_DECLARE_CLASS(Fence);
};
VYRE_DEFINE_CLASS(Fence, VyreDbEntity, .creator = oxrxCreate<Fence>, .dxfName = u"FENCE")

// What users see: the type info of each attribute, and in each class, the attribute's value and the group
// (classification) that contains it.
using Shown = std::map<CString, CString>;

class UserAttributesWalkTest : public ClassNodeTest {
protected:
    static void SetUpTestSuite() {
        Fence::rxInit();
        oxrxBuildClassHierarchy();
    }

    // define picks an entry by its index, so below(3) and the list {0, 1, 2} in the test must
    // match the size of this table. A new kind also needs its own branch in define, because the
    // info would otherwise remain null.
    static constexpr std::pair<const char16_t*, A::Kind> attributes[] = {
        {u"Material", A::kENUM}, {u"Owner", A::kSTRING}, {u"Twice", A::kEXPRESSION}};
    static constexpr GUID guid{9, 5, 0, {}};

    // Returns a number from 0 to limit - 1, so limit must not be 0. Unlike
    // std::uniform_int_distribution, the remainder doesn't depend on the standard library, so a
    // seed gives the same numbers everywhere.
    int below(std::size_t limit) { return static_cast<int>(random() % limit); }
    CString word() { return CString(u"abcdefgh"[below(8)]); }
    VyreAtom anyCategory() { return key(std::array{u"Roads", u"Walls", u"Other"}[below(3)]); }
    std::uint32_t any() { return ids[below(ids.size())]; }
    static SmartObject<VyreDbClassNode> classNodeOf(OxDbDatabase& in, bool fences) {
        return nodeOf(VyreDbClassNode::getClassNode(&in, fences ? Fence::desc() : VyreDbEntity::desc(), true));
    }

    std::uint32_t define(VyreDbClassNode& node, int which) {
        const auto& [name, kind] = attributes[which];
        std::unique_ptr<VyreAttributeTypeInfo> info;
        if (kind == A::kSTRING) info = std::make_unique<VyreAttributeTypeInfoString>();
        if (kind == A::kEXPRESSION) info = std::make_unique<VyreAttributeTypeInfoExpression>();
        if (kind == A::kENUM) {
            info = std::make_unique<VyreAttributeTypeInfoUserDefinedEnum>();
            // The digits keep the two choices different even if both words are the same letter, as
            // in "c1" and "c2". A braced list is evaluated from left to right, so the random
            // numbers are used in a fixed order.
            const std::vector<CString> choices{word() + u"1", word() + u"2"};
            info->setEnumMap(std::make_unique<VyreEnumMapUserDefined>(choices));
        }
        info->setDisplayName(word());
        if (below(2)) info->setCategory(anyCategory().id());
        // The pointer is valid only during this call, because info is destroyed when the method
        // returns.
        return node.createUserDefinedAttribute(VyreAtom(kind), name, guid, info.get());
    }
    void setValue(VyreDbClassNode& node, std::uint32_t id) {
        if (!node.hasAttribute(id)) return;
        VyreAttribute value(id);
        if (value.kind() == A::kSTRING) value.setString(word());
        if (value.kind() == A::kENUM) value.setValue<std::uint64_t>(below(2));
        if (value.kind() == A::kEXPRESSION) value = VyreAttributeExpr::makeAttribute(id, word());
        node.setAttribute(value);
    }
    // Moves an attribute to another group of attributes (classification), in the same class or in another one. Then
    // removes the values of attributes that `node` doesn't define any more.
    void move(VyreDbClassNode& node, VyreDbClassNode& to, std::uint32_t id) {
        // If `node` defines the attribute, three of four calls move just this attribute. Otherwise
        // a whole group goes to the other class. In the classify step both nodes are the same, so
        // that second case moves nothing.
        if (const auto place = write(getTreeParentId(node.findDefinition(id))); place && below(4))
            node.moveUserDefinedAttribute(id, place.get(), write(to.getClassification(anyCategory())).get(), &to);
        else if (&node != &to)
            node.moveClassificationTo(anyCategory(), to);
        // The qualified name calls the version of VyreDbTreeNode even if the class node overrides
        // it. The remove step uses the unqualified call instead.
        for (const std::uint32_t each : ids)
            if (node.findDefinition(each).isNull()) node.VyreDbTreeNode::removeAttribute(each);
    }

    Shown shownIn(OxDbDatabase& in) const {
        Shown shown;
        for (const std::uint32_t id : ids) {
            const CString name = A::getAttrNameText(id, true);
            if (const auto* const info = A::lookupTypeInfo(id, &in)) {
                // This refers to the element in the map, so the choices appended below are stored
                // too. Display name "c", category "Roads" and choices "a1" and "d2" give "c in
                // Roads a1 d2".
                CString& text = shown[name];
                text = info->getDisplayName() + u" in " + VyreAtom(info->getCategory()).name(true);
                if (A::kindOf(id) == A::kENUM)
                    for (const std::uint64_t each : {0, 1}) text += u" " + info->getEnumMap()->getString(each);
            }
            for (const bool fences : {false, true}) {
                const auto node = classNodeOf(in, fences);
                const OxDbObjectId definition = node->findDefinition(id);
                VyreAttribute value(id);
                // A class that neither defines the attribute nor has a value for it gets no entry.
                // A value without a definition does get one, so a value that is left behind makes
                // the comparison fail.
                if (definition.isNull() && !node->hasAttribute(id)) continue;
                CString text;
                node->ownAttributes()->getAttribute(value);
                if (value.kind() == A::kSTRING) value.getString(text);
                if (value.kind() == A::kENUM) text.Format(u"%d", static_cast<int>(value.value<std::uint64_t>()));
                if (const auto* const formula = VyreAttributeExpr::of(value)) text = formula->source();
                shown[name + (fences ? u" of fences" : u" of entities")] =
                    text + u" in " + getTreeNodeKey(getTreeParentId(definition)).name(true);
            }
        }
        return shown;
    }
    void check(OxDbDatabase& in, const Shown& expected, const std::string& what) const {
        EXPECT_EQ(shownIn(in), expected) << what;
        // The second audit examines what the first one left, and the comparison after them shows
        // whether auditing changed an attribute.
        for (int i = 0; i < 2; ++i) EXPECT_EQ(auditDatabase(in, true).numErrors(), 0) << what << ", audit " << i;
        EXPECT_EQ(shownIn(in), expected) << what << ", after an audit";
    }

    // Until a walk seeds it, the generator has its fixed default seed. The first three definitions
    // are therefore the same in each run, even with another WALK_SEED.
    std::mt19937 random;
    std::vector<std::uint32_t> ids;
};

}  // namespace

TEST_F(UserAttributesWalkTest, AttributesOfSeveralClassesRemainConsistent) {
    const std::pair<const char*, std::function<void(VyreDbClassNode&, VyreDbClassNode&)>> steps[] = {
        {"define", [&](auto& node, auto&) { define(node, below(3)); }},
        {"value", [&](auto& node, auto&) { setValue(node, any()); }},
        {"classify", [&](auto& node, auto&) { move(node, node, any()); }},
        {"move", [&](auto& node, auto& other) { move(node, other, any()); }},
        {"remove", [&](auto& node, auto&) { node.removeAttribute(any()); }},
    };
    for (int which : {0, 1, 2}) ids.push_back(define(*classNodeOf(drawing, true), which));
    savedAndRead();  // saving creates some settings on demand, so do it before the first step
    runWalks(10, 30, [&](unsigned seed, int length) {
        random.seed(seed);
        undoMark(&drawing);
        // At the start of a step, the last entry is the current state, and undoing once leads to
        // the entry before it. The mark above keeps earlier changes out of the first undo. The
        // drawing itself isn't reset between walks.
        std::vector<Shown> states{shownIn(drawing)};
        OxDbDatabase other(true, true);
        for (int step = 0; step < length && !HasFailure(); ++step) {
            const auto& [name, change] = steps[below(std::size(steps))];
            const auto run = [&] {
                const bool fences = below(2);
                change(*classNodeOf(drawing, fences), *classNodeOf(drawing, !fences));
            };
            const std::string what = std::to_string(step) + " " + name;
            // One step in eight is aborted. It must leave the last state as it was, so it adds no
            // entry and skips undo, redo and copying.
            if (!below(8)) {
                OxTransactionManager& transactions = *drawing.transactionManager();
                transactions.startTransaction();
                run();
                transactions.abortTransaction();
                check(drawing, states.back(), what + " aborted");
                continue;
            }
            // A step can change nothing, for instance when it sets a value in a class that lacks
            // the attribute. An entry is added only if the log has moved, since `states` must
            // match what undo can take back.
            const std::size_t before = drawing.undoLog().position();
            run();
            undoMark(&drawing);
            if (drawing.undoLog().position() != before) states.push_back(shownIn(drawing));
            if (std::getenv("WALK_TELL")) std::cerr << what << ": " << testing::PrintToString(states.back()) << '\n';
            check(drawing, states.back(), what);

            std::size_t at = states.size() - 1;
            // At most three steps are undone, and never more than `states` holds. With three
            // entries `at` is 2, so even if below(4) gives 3, only two steps are undone and the
            // walk is back at states[0].
            const std::size_t back = std::min<std::size_t>(at, below(4));
            for (std::size_t i = 0; i < back; ++i) {
                EXPECT_TRUE(undo(&drawing));
                check(drawing, states[--at], what + " undone");
            }
            if (!below(3)) {  // don't redo, but continue from this state
                // The undone states are dropped, so that the last entry is the current state
                // again. With five entries and two steps undone, `at` is 2 and three entries
                // remain.
                states.resize(at + 1);
                continue;
            }
            for (std::size_t i = 0; i < back; ++i) {
                EXPECT_TRUE(redo(&drawing));
                check(drawing, states[++at], what + " redone");
            }
            if (!below(6)) check(*savedAndRead(), states[at], what + " filed");
            if (!below(6)) {  // the other drawing keeps the attributes that it already has
                Shown expected = shownIn(other);
                EXPECT_EQ(other.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
                const Shown now = shownIn(other);
                // Inserting into a map doesn't replace existing keys, so what the other drawing
                // showed before the copy stays expected. Only new names are taken from the result,
                // and the loop below checks that none of this drawing's names is absent.
                expected.insert(now.begin(), now.end());
                check(other, expected, what + " copied");
                for (const auto& [shown, text] : states[at]) EXPECT_TRUE(now.contains(shown)) << what << " copied";
            }
        }
    });
}
