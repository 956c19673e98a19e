#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Which objects of a drawing depend on which: a picture of the moment, filled by walks over actions or over the
// framework's relations, and then asked.
//
//     VyreDependencyGraph graph;
//     graph.addAssociativeRelations(pipe, {}, -1);
//     bool isAcyclic = false;
//     graph.topologicalSort(ids, isAcyclic);  // who is needed comes before who needs it
//
// An edge leads from what is needed to what needs it. Copies of a graph share its content.
class VyreDependencyGraph {
public:
    // Frameworks relations are 0 to 6, those of actions 10 to 12.
    enum RelationKind : std::int32_t {
        kAnyKind = -2,  // in filters; of relations: an unknown one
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
    // With several, one that fits is enough; without any, everything does. `matchDerived`: classes count for those
    // derived from them.
    using Filters = std::vector<Filter>;
    using Classes = std::vector<const OxRxClass*>;
    using Ids = OxArray<OxDbObjectId>;

    VyreDependencyGraph();

    // Answers its number, which counts the objects in the order of adding.
    std::size_t addVertex(OxDbObjectId object);
    // Each call makes an edge of its own. An object doesn't depend on itself.
    void addEdge(OxDbObjectId source, OxDbObjectId target, std::int32_t kind);
    void clear();

    // Walks from an object to its actions, to what they read and write, and so on. Each level is a step to actions and
    // one to their objects; what lies one step behind is still shown. 0 levels add the object alone, a negative number
    // goes everywhere.
    void addAssociativeRelations(OxDbObjectId object, const Filters& filters, int levels, bool matchDerived = false);
    // The same along the framework's relations. Each has its opposite, and owners count: without a filter on the kind
    // the walk reaches the whole drawing, and nothing is in order.
    void addFrameworkRelations(OxDbObjectId object, bool incoming, const Filters& filters, int maxDepth,
                               bool matchDerived = false);

    // All that the objects need, or all that needs them, by id. They aren't among it unless a ring leads back.
    Ids& collectConnected(Ids& ids, const Ids& from, bool upstream, const Classes& classes = {},
                          bool matchDerived = false) const;
    // Where objects depend on each other in a ring there is no order: then they come as they were added.
    Ids& topologicalSort(Ids& ids, bool& isAcyclic, const Classes& classes = {}, bool matchDerived = false) const;

    // Draws the graph and shows the picture. Empty texts stand for the product's own program and for temporary files.
    // Nothing is said of failures.
    void exportGraphViz(const CString& dotProgram, const CString& dotFile, const CString& pictureFile);

    // Class and name. For a picture the name stands on a line of its own, in the picture program's notation.
    static CString describeObject(OxDbObjectId object, bool forPicture);
    // On the command line.
    static void printIdList(const Ids& ids);
    // Empty for a number that is none.
    static std::string relationKindName(std::int32_t kind);

    struct Impl;

private:
    std::shared_ptr<Impl> content_;
};
