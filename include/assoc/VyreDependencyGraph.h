#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Shows which objects of a drawing depend on which. The graph is a snapshot: callers fill it from the drawing's actions
// or from the framework's relations, and then query it.
//
//     VyreDependencyGraph graph;
//     graph.addAssociativeRelations(pipe, {}, -1);
//     bool isAcyclic = false;
//     graph.topologicalSort(ids, isAcyclic);  // objects come after the objects that they depend on
//
// An edge leads from an object to an object that depends on it. Copies of a graph share their content.
class VyreDependencyGraph {
public:
    // Relations of the framework have the kinds 0 to 6 (KivRelations::Kind), relations of actions 10 to 12.
    enum RelationKind : std::int32_t {
        kAnyKind = -2,  // in a filter: any kind; in a relation: an unknown kind
        kNotApplicable = -1,
        kRead = 10,
        kWrite = 11,
        kReadWrite = 12
    };
    struct Relation {
        OxDbObjectId source, target;
        std::int32_t kind = kNotApplicable;
    };
    struct Filter {
        const OxRxClass* sourceClass = nullptr;
        const OxRxClass* targetClass = nullptr;
        std::int32_t kind = kAnyKind;
    };
    // Filters select relations, and classes select objects. A relation is selected if it passes at least one filter,
    // and an object if it has one of the classes. An empty list selects everything. With `matchDerived`, derived
    // classes match too.
    using Filters = std::vector<Filter>;
    using Classes = std::vector<const OxRxClass*>;
    using Ids = OxArray<OxDbObjectId>;

    VyreDependencyGraph();

    // Returns the vertex's index. Vertices are numbered from 0 in the order in which they are added.
    std::size_t addVertex(OxDbObjectId object);
    // Each call adds another edge, except that an edge from an object to itself is ignored.
    void addEdge(OxDbObjectId source, OxDbObjectId target, std::int32_t kind);
    void clear();

    // Adds the objects that are connected to an object by actions. The search follows the object's actions to the
    // objects that these read and write, then the actions on those objects, and so on. A level consists of one step to
    // actions and one step to their objects. The objects one step after the last level are added too. With 0 levels,
    // only the object itself is added. A negative number means no limit.
    void addAssociativeRelations(OxDbObjectId object, const Filters& filters, int levels, bool matchDerived = false);
    // Does the same for the framework's relations; here, `maxDepth` counts single steps. Always use a filter for one
    // kind. The relations include ownership, and each relation has an opposite. Without a filter, the search finds the
    // whole drawing, and all objects depend on each other in cycles.
    void addFrameworkRelations(OxDbObjectId object, bool incoming, const Filters& filters, int maxDepth,
                               bool matchDerived = false);

    // Returns all objects that the given objects depend on (`upstream`), or all objects that depend on them, sorted by
    // id. The given objects are only included if they are part of a cycle.
    Ids& collectConnected(Ids& ids, const Ids& from, bool upstream, const Classes& classes = {},
                          bool matchDerived = false) const;
    // Returns the objects so that each comes after the objects that it depends on. If the dependencies form a cycle,
    // this is impossible: then `isAcyclic` is false, and the objects are returned in the order in which they were
    // added.
    Ids& topologicalSort(Ids& ids, bool& isAcyclic, const Classes& classes = {}, bool matchDerived = false) const;

    // Exports the graph as a picture and opens the picture. If `dotProgram` is empty, uses the GraphViz program that is
    // installed with the product. If a file name is empty, uses a temporary file. Failures aren't reported.
    void exportGraphViz(const CString& dotProgram, const CString& dotFile, const CString& pictureFile);

    // Returns the object's class and name. For a picture, the name is on a second line, and special characters are
    // escaped as GraphViz requires.
    static CString describeObject(OxDbObjectId object, bool forPicture);
    // Prints the list on the command line.
    static void printIdList(const Ids& ids);
    // Returns an empty string if there is no such kind.
    static std::string relationKindName(std::int32_t kind);

    struct Impl;

private:
    std::shared_ptr<Impl> content_;
};
