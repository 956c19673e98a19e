// Compares script parameters with plain structs, and the search for dependent objects with a loop over a list of them.
#include <boost/graph/adjacency_list.hpp>
#include <map>
#include <optional>
#include <set>

#include "Pair.h"
#include "assoc/VyreDbAssocActionBody.h"
#include "assoc/VyreDependencyGraph.h"
#include "assoc/VyreRondalParams.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbXrecord.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "support/BuiltFile.h"

void* moduleInstanceHandle = nullptr;

namespace {

// --- 5,000 sets of 20 parameters: 5 booleans, 5 integers, 5 doubles and 5 strings each ---

constexpr int setCount = 5000, ofEachKind = 5, version = 1214;

// A parameter as a simple program would write it, with the same fields that our parameters file.
template <class T>
struct PlainParam {
    // Serves for both directions: a FieldWriter stores the fields and a FieldReader fills them.
    // The order of the calls is therefore the layout of the record, and can't differ between
    // writing and reading.
    template <class Fields>
    void file(Fields& record) {
        record.value(flags);
        record.value(displayName), record.value(description), record.value(extraText);
        record.value(displayType);
        record.value(value);
        record.value(hasLink), record.value(hasChoices);
        record.value(tag);
    }
    std::uint32_t flags = 0x1010;
    CString displayName, description, extraText;
    std::int32_t displayType = 0;
    T value{};
    bool hasLink = false, hasChoices = false;
    std::uint16_t tag = 0;
};

struct PlainSet {
    template <class T>
    using Map = std::map<CString, PlainParam<T>>;

    template <class T>
    static void write(FieldWriter& record, const Map<T>& map) {
        // The number of entries comes first, because the reader has no other way to tell where a
        // map ends.
        record.value(static_cast<std::uint32_t>(map.size()));
        for (const auto& [name, param] : map) {
            record.value(name);
            // file can't be const, because the same function fills the fields when reading.
            const_cast<PlainParam<T>&>(param).file(record);
        }
    }
    template <class T>
    static void read(FieldReader& record, Map<T>& map) {
        std::uint32_t count = 0;
        // The count is read in the loop's first clause and then counted down, so an empty map
        // reads nothing more.
        for (record.value(count); count; --count) {
            CString name;
            record.value(name);
            // Indexing creates the parameter with default values, and file then overwrites them.
            map[name].file(record);
        }
    }
    // Nothing in the record marks which map follows, so read must use the same order of maps as
    // write.
    void write(FieldWriter record) const {
        write(record, truths), write(record, integers), write(record, numbers), write(record, texts);
    }
    void read(FieldReader record) {
        read(record, truths), read(record, integers), read(record, numbers), read(record, texts);
    }

    Map<bool> truths;
    Map<std::int32_t> integers;
    Map<double> numbers;
    Map<CString> texts;
};

// Fills both sides with the same names, descriptions and values, and measures writing before
// reading, because the readers play back what the writers left in the records.
void measureParameters() {
    std::vector<VyreRondalParams> sets(setCount);
    std::vector<PlainSet> plain(setCount);
    for (int i = 0; i < setCount; ++i)
        for (int n = 0; n < ofEachKind; ++n) {
            CString name;
            // The four kinds share the names Parameter 0 to Parameter 4, so a script parameter is
            // requested by its name together with its type code.
            name.Format(u"Parameter %d", n);
            const CString description = u"What the parameter says of a part";
            // Stores one value on both sides. The code must suit the type T, which also has to
            // match the value type of the map.
            const auto set = [&]<class T>(int code, auto& map, const T& value) {
                VyreRondalScriptParam& param = *sets[i].getOrCreateParam(name, code);
                param.setDescription(description);
                param.setValue(value);
                map[name].displayName = name;
                map[name].description = description;
                map[name].value = value;
            };
            set(1, plain[i].truths, n % 2 == 0);
            set(2, plain[i].integers, std::int32_t{i});
            set(3, plain[i].numbers, i * 0.5);
            set(4, plain[i].texts, CString(u"Asphalt"));
        }

    DwgRecord record, plainRecord;
    bench::pair(
        "write 5,000 sets of 20 script parameters / plain structs", 20,
        [&] {
            // Without this, each round would append to the previous one. As it is, the record ends
            // up with exactly one copy of all sets for the reading below.
            record.clear();
            DwgRecorder filer(record);
            for (const auto& set : sets) set.dwgOutFields(&filer, version);
        },
        [&] {
            plainRecord.clear();
            DwgRecorder filer(plainRecord);
            for (const auto& set : plain) set.write(FieldWriter(&filer));
        });
    bench::pair(
        "read 5,000 sets of 20 script parameters / plain structs", 20,
        [&] {
            DwgPlayer filer(record);
            std::vector<VyreRondalParams> read(setCount);
            for (auto& set : read) set.dwgInFields(&filer, version);
            // Checks the last set, because fields misread in an earlier one would shift everything
            // after it. It must hold 4 * 5 = 20 parameters.
            if (filer.filerStatus() || read.back().count(true) != 4 * ofEachKind) std::puts("parameters are missing");
        },
        [&] {
            DwgPlayer filer(plainRecord);
            std::vector<PlainSet> read(setCount);
            for (auto& set : read) set.read(FieldReader(&filer));
        });
}

// --- dependency graphs ---

OxDbObjectId add(OxDbDatabase& drawing, OxDbObject* object) {
    OxDbObjectId id;
    bench::keep(drawing.addOxDbObject(id, object));
    object->close();
    return id;
}

// A drawing with `count` objects. Each one except the first depends on an earlier object: on the one before it if
// `isChain` is true, otherwise ten objects depend on the same one.
struct Features {
    Features(int count, bool isChain, bool withUndo = false) {
        drawing.disableUndoRecording(!withUndo);
        OxDbObjectId network;
        VyreDbAssocManager::getModelSpaceNetwork(network, &drawing, true);
        // The network stays open until the constructor ends, while the loop adds actions that it
        // owns.
        const OpenedObject<OxDbAssocNetwork> open(network, OxDb::kForWrite);
        objects.push_back(add(drawing, new OxDbXrecord));
        for (int i = 1; i < count; ++i) {
            objects.push_back(add(drawing, new OxDbXrecord));
            auto* const action = new VyreDbAssocAction;
            auto* const body = new VyreDbAssocActionBody;
            OxDbObjectId id;
            bench::keep(drawing.addOxDbObject(id, action));
            action->setOwnerId(network);
            action->setActionBody(body);
            // Object 25 depends on object 24 in a chain and on object 2 otherwise. The index is
            // below i in both cases, so the object already exists. Object 0 gets only nine direct
            // dependents, 1 to 9.
            body->attachDependency(objects[isChain ? i - 1 : i / 10], true, false, 0);
            // The action writes the new object, which links it to the object that the action
            // reads.
            body->attachDependency(objects[i], false, true, 0);
            // The body and the action are closed because the graphs open them again through their
            // ids.
            body->close();
            action->close();
        }
    }

    OxDbDatabase drawing;
    std::vector<OxDbObjectId> objects;
};

// The reference for the dependency graph: builds the same graph from a complete list of the objects, so it doesn't have
// to search for them.
struct PlainGraph {
    struct Vertex {
        OxDbObjectId id;
        std::string label, color;
    };
    struct Edge {
        std::set<std::int32_t> kinds;
        std::string label;
    };

    // Returns the index of the vertex for an id and adds the vertex if it is new. With vecS,
    // vertices are numbered consecutively, so the count before adding is the index of the new one.
    // Indexes stay valid because no vertex is ever removed.
    std::size_t vertexOf(OxDbObjectId id) {
        const auto [known, isNew] = vertices.try_emplace(id, num_vertices(graph));
        if (isNew) add_vertex({id, {}, {}}, graph);
        return known->second;
    }
    void enter(const std::vector<OxDbObjectId>& objects) {
        for (const OxDbObjectId id : objects) {
            const SmartObject<OxDbObject> object(id);
            vertexOf(id);
            OxDbObjectIdArray dependencies;
            OxDbAssocDependency::dependenciesOnObject(id, true, true, dependencies);
            for (const OxDbObjectId each : dependencies) {
                const SmartObject<OxDbAssocDependency> dependency(each);
                // A dependency is owned by its action, and the action leads to the body, which is
                // what becomes the vertex.
                const SmartObject<OxDbAssocAction> action(dependency->ownerId());
                const SmartObject<OxDbAssocActionBody> body(action->actionBody());
                const std::size_t from = vertexOf(id), to = vertexOf(body->objectId());
                // Edges follow the flow of data: from an object to the body that reads it, and
                // from a body to the object that it writes.
                if (dependency->isWrite())
                    add_edge(to, from, {{11}, {}}, graph);
                else
                    add_edge(from, to, {{10}, {}}, graph);
            }
        }
    }

    boost::adjacency_list<boost::vecS, boost::vecS, boost::bidirectionalS, Vertex, Edge> graph;
    std::map<OxDbObjectId, std::size_t> vertices;
};

void measureGraph(int count, bool isChain) {
    // The drawing is built once, outside the measurement, and both sides only read it.
    const Features features(count, isChain);
    bench::pair(
        std::string(isChain ? "graph of a chain of " : "graph of a bush of ") + std::to_string(count) + " / a loop", 7,
        [&] {
            VyreDependencyGraph graph;
            // Gets only the first object, so all others have to be found by following
            // dependencies.
            graph.addAssociativeRelations(features.objects[0], {}, -1);
            VyreDependencyGraph::Ids ids;
            // There are `count` objects and `count` - 1 action bodies. The index of one more
            // vertex equals the number of those before it: 19,999 for 10,000 objects.
            if (graph.addVertex({}) != 2u * count - 1) std::puts("objects are missing");
        },
        [&] {
            PlainGraph graph;
            graph.enter(features.objects);
            // Each of the `count` - 1 actions has one edge for reading and one for writing, which
            // makes 19,998 for 10,000 objects.
            if (num_edges(graph.graph) != 2u * count - 2) std::puts("edges are missing");
        });
}

// Creates actions, and copies them together with the objects that they write.
void measureGrowth() {
    struct Actions {
        explicit Actions(int count) : count(count) {}
        const int count;
        // Stays empty until the first step, so that creating the actions falls within the measured
        // time of that step.
        std::optional<Features> features;
    };
    bench::growth<Actions>({{"create 100,000 associative actions",
                             [](Actions& actions) { actions.features.emplace(actions.count, false, true); }},
                            {"copy them", [](Actions& actions) {
                                 // Relies on the drawing from the first step. bench::growth makes
                                 // new subjects for each round, so each drawing is copied into
                                 // only once.
                                 OxArray<OxDbObjectId> ids;
                                 for (const OxDbObjectId id : actions.features->objects) ids.append(id);
                                 OxDbIdMapping map;
                                 OxDbDatabase& drawing = actions.features->drawing;
                                 // Stops the program if the copy fails, because the measured time
                                 // would then mean nothing.
                                 if (drawing.deepCloneObjects(ids, drawing.namedObjectsDictionaryId(), map))
                                     std::abort();
                             }}});
}

}  // namespace

int main() {
    HostSession host;
    // The module must be loaded before the measurements create any of its objects. If that fails,
    // the program ends with 1 and prints no figures.
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    measureParameters();
    measureGrowth();
    // The two sizes show how the time grows with the number of objects, for a deep graph and for a
    // wide one.
    for (const bool isChain : {true, false})
        for (const int count : {10'000, 100'000}) measureGraph(count, isChain);
}
