/*
 * Builds dependency graphs over objects in a test drawing and checks the order, the reachability
 * and the text they give. Edges are added directly, or collected by following action bodies or the
 * framework's relations from a start object. Either way the graph is read back through `sorted`
 * and `connected`. All steps of a test share one graph, so it has to be cleared before the next
 * collection. The last tests cover labels, printed lists and the GraphViz file, including the
 * programs started to draw and show it.
 */
#include "assoc/VyreDependencyGraph.h"

#include "assoc/VyreDbAssocActionBody.h"
#include "database/OxDbXrecord.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "editor/CommandLine.h"
#include "framework/KivDrawingState.h"
#include "machine/Desktop.h"
#include "machine/Environment.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

using Graph = VyreDependencyGraph;
using Ids = std::vector<OxDbObjectId>;

namespace {

class Post : public VyreDbBridgeImpl<VyreDbEntity, VyreImpEnt> {
    VYRE_DECLARE_CLASS(Post);
};
VYRE_DEFINE_CLASS(Post, VyreDbEntity, .creator = oxrxCreate<Post>, .dxfName = u"POST")

class DependencyGraphTest : public DrawingTest {
protected:
    // The class has to be registered before a test creates a `Post`.
    DependencyGraphTest() { Post::rxInit(); }

    OxDbObjectId object() { return add(new OxDbXrecord); }
    OxDbObjectId post(const char16_t* name) {
        auto* const post = new Post;
        post->setName(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
        return add(post);
    }
    // Returns an action body that reads one object and writes the other.
    OxDbObjectId feature(OxDbObjectId read, OxDbObjectId written, bool alsoReads = false) {
        OxDbObjectId id;
        // Each call passes a new object, so no earlier body can be found and every feature gets
        // its own. That extra object never shows up in the expected lists.
        VyreDbAssocManager::findOrCreateActionBody(id, object(), VyreDbAssocActionBody::desc(), true);
        const OpenedObject<VyreDbAssocActionBody> body(id, OxDb::kForWrite);
        // The two flags stand for reading and writing. With `alsoReads`, the second dependency
        // does both.
        body->attachDependency(read, true, false, 0);
        body->attachDependency(written, alsoReads, true, 0);
        return id;
    }

    Ids sorted(bool acyclic = true, const Graph::Classes& classes = {}, bool matchDerived = false) {
        Graph::Ids ids;
        // Starts with the opposite of the expected answer, so a sort that forgets to set the flag
        // fails the check.
        bool isAcyclic = !acyclic;
        graph.topologicalSort(ids, isAcyclic, classes, matchDerived);
        EXPECT_EQ(isAcyclic, acyclic);
        return Ids(ids.begin(), ids.end());
    }
    Ids connected(OxDbObjectId from, bool upstream, const Graph::Classes& classes = {}, bool matchDerived = false) {
        Graph::Ids ids, start;
        start.append(from);
        graph.collectConnected(ids, start, upstream, classes, matchDerived);
        return Ids(ids.begin(), ids.end());
    }
    // Exports the graph and returns the content of the GraphViz file.
    std::string dotText() {
        const CString path = u"C:\\graph.dot";
        graph.exportGraphViz({}, path, {});
        return readWholeFile(path).value_or("");
    }

    Graph graph;
};

}  // namespace

TEST_F(DependencyGraphTest, SortsObjectsByTheirDependencies) {
    const OxDbObjectId a = object(), b = object(), c = object();
    // The edges are added back to front, so returning the vertices in insertion order (b, c, a)
    // would fail.
    graph.addEdge(b, c, 4);
    graph.addEdge(a, b, 4);
    // An edge from an object to itself and an edge to a null id are both ignored: the graph stays
    // free of cycles and no null id is listed.
    graph.addEdge(a, a, 4);
    graph.addEdge(a, {}, 4);
    EXPECT_EQ(sorted(), Ids({a, b, c}));
    // The start object isn't part of the result unless a cycle leads back to it, as it does
    // further down.
    EXPECT_EQ(connected(a, false), Ids({b, c}));
    EXPECT_EQ(connected(c, true), Ids({a, b}));
    EXPECT_EQ(connected(a, true), Ids());
    // Without `matchDerived` a class has to match exactly. The objects are of a class derived from
    // `OxDbObject`, so they are only listed once derived classes count too.
    EXPECT_EQ(sorted(true, {OxDbObject::desc()}), Ids());
    EXPECT_EQ(sorted(true, {OxDbObject::desc()}, true), Ids({a, b, c}));
    EXPECT_EQ(connected(a, false, {Post::desc()}), Ids());

    const Graph shared = graph;
    // The new edge closes the cycle a, b, c, a. The sort then reports the cycle but still lists
    // all vertices.
    graph.addEdge(c, a, 4);
    EXPECT_EQ(sorted(false), Ids({b, c, a}));
    EXPECT_EQ(connected(a, false), Ids({a, b, c}));
    // The first edge gave b and c the indexes 0 and 1, and a got 2 from the second. Adding a again
    // to a copy returns that index instead of making a new vertex.
    EXPECT_EQ(Graph(shared).addVertex(a), 2u);
    graph.clear();
    EXPECT_EQ(sorted(), Ids());
}

TEST_F(DependencyGraphTest, FollowsActions) {
    const OxDbObjectId a = object(), b = object(), c = object();
    // This makes the chain a, first, b, second, c. Although `second` also reads c, the graph has
    // to stay acyclic, so such a dependency only counts as an edge from the action to the object.
    const OxDbObjectId first = feature(a, b), second = feature(b, c, true);
    // The last argument limits the search: 0 adds only the start object and -1 sets no limit. The
    // search runs in both directions, as the start from c shows, which finds everything before it.
    graph.addAssociativeRelations(a, {}, 0);
    EXPECT_EQ(sorted(), Ids({a}));
    graph.clear();
    graph.addAssociativeRelations(c, {}, -1);
    EXPECT_EQ(sorted(), Ids({a, first, b, second, c}));
    graph.clear();
    graph.addAssociativeRelations(a, {}, 1);
    EXPECT_EQ(sorted(), Ids({a, first, b, second}));

    // With a filter, only one kind of relation is followed.
    graph.clear();
    // A filter names the classes at both ends of an edge and the kind of relation. The step from a
    // to `first` is a read and passes; the step from `first` to b is a write, so the search ends
    // there.
    graph.addAssociativeRelations(a, {{OxDbXrecord::desc(), VyreDbAssocActionBody::desc(), Graph::kRead}}, -1);
    EXPECT_EQ(sorted(), Ids({a, first}));
    graph.clear();
    // Nothing matches `OxDbObject` exactly, so only the start object is added. With derived
    // classes and no kind given, the next filter finds all three objects and both actions.
    graph.addAssociativeRelations(a, {{OxDbObject::desc(), OxDbObject::desc(), Graph::kRead}}, -1);
    EXPECT_EQ(sorted(), Ids({a}));
    graph.clear();
    graph.addAssociativeRelations(a, {{OxDbObject::desc(), OxDbObject::desc()}}, -1, true);
    EXPECT_EQ(sorted().size(), 5u);
}

TEST_F(DependencyGraphTest, FollowsTheFrameworksRelations) {
    const OxDbObjectId a = object(), b = object(), c = object();
    KivRelations& relations = KivDrawingState::of(&drawing)->relations();
    relations.addRelation(a, b, KivRelations::DisplayReferenceOf);
    relations.addRelation(b, c, KivRelations::DisplayReferenceOf);
    const Graph::Filters filters{{OxDbXrecord::desc(), OxDbXrecord::desc(), 0}};
    graph.addFrameworkRelations(a, false, filters, -1);
    EXPECT_EQ(sorted(), Ids({a, b, c}));
    graph.clear();
    // Follows the relations backwards from c. The edges keep their direction, so the order is the
    // same as before. A limit of 1 still reaches a, two relations away, so it must not be read as
    // a number of edges.
    graph.addFrameworkRelations(c, true, filters, 1);
    EXPECT_EQ(sorted(), Ids({a, b, c}));
}

TEST_F(DependencyGraphTest, HandlesLongChainsWithoutRecursion) {
    // Nothing is undone here, and recording 100,000 objects and relations would only cost time and
    // memory.
    drawing.disableUndoRecording(true);
    constexpr int length = 100'000;
    KivRelations& relations = KivDrawingState::of(&drawing)->relations();
    Ids ids{object()};
    for (int i = 1; i < length; ++i) {
        ids.push_back(object());
        relations.addRelation(ids[i - 1], ids[i], KivRelations::DisplayReferenceOf);
    }
    // Collecting, sorting and searching each have to walk the whole chain. One nested call per
    // object could exhaust the stack.
    graph.addFrameworkRelations(ids[0], false, {{OxDbXrecord::desc(), OxDbXrecord::desc(), 0}}, -1);
    EXPECT_EQ(sorted(), ids);
    EXPECT_EQ(connected(ids[0], false).size(), ids.size() - 1);
}

// --- text output ---

TEST_F(DependencyGraphTest, DescribesObjects) {
    const OxDbObjectId named = post(u"Gate \"A\"\\"), plain = object();
    EXPECT_EQ(Graph::describeObject(named, false), u"Post: Gate \"A\"\\");
    // For a GraphViz label, quotes and backslashes each get a backslash in front, and the line
    // break is written as the two characters `\n`.
    EXPECT_EQ(Graph::describeObject(named, true), u"Post:\\nGate \\\"A\\\"\\\\");
    // An object without a name is described by its handle instead.
    EXPECT_EQ(Graph::describeObject(plain, false), u"OxDbXrecord: #" + plain.handle().text());
    EXPECT_EQ(Graph::relationKindName(12), "ReadWrite");
    EXPECT_EQ(Graph::relationKindName(7), "");

    // Being static, the string can be used by the lambda without a capture.
    static CString printed;
    const CommandLineSink before = setCommandLineSink([](const CString& text) { printed += text; });
    Graph::Ids ids;
    Graph::printIdList(ids);
    ids.append(plain);
    Graph::printIdList(ids);
    // The sink is shared by the whole program, so the previous one is put back before the check.
    setCommandLineSink(before);
    EXPECT_EQ(printed, u"\r\nID LIST:\r\n\r\nID LIST:\r\n\t" + Graph::describeObject(plain, false) + u"\r\n");
}

TEST_F(DependencyGraphTest, ExportsAPictureAndOpensIt) {
    // Unescaped, the backslash at the end of this name would swallow the closing quote of the
    // label.
    const OxDbObjectId a = post(u"End\\"), b = post(u"Say \"so\"");
    graph.addEdge(a, b, 4);
    const std::string text = dotText();
    // The colour is taken from the output, as `#` and six digits. The test doesn't fix its value,
    // only that both posts have the same one.
    const std::string color = text.substr(text.find('#'), 7);
    EXPECT_EQ(text, "digraph G {\n0 [color=\"" + color + "\", label=\"Post:\\nEnd\\\\\"];\n1 [color=\"" + color +
                        "\", label=\"Post:\\nSay \\\"so\\\"\"];\n0->1 [label=\"kOwnerOf\"];\n}\n");

    Machine& machine = Machine::current();
    Desktop& desktop = machine.desktop;
    EXPECT_TRUE(desktop.started.empty());  // the `dot` program isn't known yet
    // The folder lies four levels below `C:\Vyre`, so the four `..` in the expected program path
    // lead back there.
    machine.environment.set(u"VyreBinDir", u"C:\\Vyre\\a\\b\\c\\d");
    // Spaces, quotes and semicolons mean something to a shell. The name must reach both programs
    // as one unchanged argument.
    const CString odd = u"C:\\a; rm \"b\".png";
    graph.exportGraphViz({}, {}, odd);
    ASSERT_EQ(desktop.started.size(), 2u);
    const Desktop::Start& dot = desktop.started[0];
    EXPECT_EQ(dot.program, u"C:\\Vyre\\a\\b\\c\\d\\..\\..\\..\\..\\3rdParty\\GraphViz\\graphviz\\bin\\dot.exe");
    // The name of the temporary file can't be known in advance, so it is compared with itself;
    // only its position counts.
    EXPECT_EQ(dot.arguments, (std::vector<CString>{u"-Tpng", dot.arguments[1], u"-o", odd}));
    EXPECT_TRUE(dot.hidden);
    EXPECT_EQ(dot.waitAtMost, 5000);
    EXPECT_FALSE(exists(dot.arguments[1]));  // the temporary file has been deleted
    EXPECT_EQ(desktop.started[1].arguments, std::vector<CString>{odd});
    // The machine is shared between tests, and this one expects no started programs and no known
    // `dot` at its beginning.
    machine.environment.set(u"VyreBinDir", {});
    desktop.started.clear();
}
