#include "assoc/VyreDependencyGraph.h"

#include <boost/graph/topological_sort.hpp>
#include <numeric>

#include "assoc/DependencyGraphContent.h"
#include "associative/OxDbAssoc.h"
#include "editor/CommandLine.h"
#include "framework/KivRelations.h"
#include "settings/tree/TreeById.h"

using Graph = VyreDependencyGraph;
using Relations = std::vector<Graph::Relation>;

Graph::VyreDependencyGraph() : content_(std::make_shared<Impl>()) {}

std::size_t Graph::addVertex(OxDbObjectId object) {
    return content_->addVertex(object);
}

void Graph::addEdge(OxDbObjectId source, OxDbObjectId target, std::int32_t kind) {
    content_->addEdge({source, target, kind});
}

void Graph::clear() {
    content_->graph.clear();
    content_->vertices.clear();
}

// --- walks ---

namespace {

bool fitsClass(const OxRxClass* objectClass, const OxRxClass* wanted, bool matchDerived) {
    return objectClass == wanted || (matchDerived && objectClass && objectClass->isDerivedFrom(wanted));
}

bool passes(const Graph::Relation& relation, const Graph::Filters& filters, bool matchDerived) {
    return filters.empty() || std::ranges::any_of(filters, [&](const Graph::Filter& filter) {
               return (filter.kind == Graph::kAnyKind || filter.kind == relation.kind) &&
                      fitsClass(relation.source.objectClass(), filter.sourceClass, matchDerived) &&
                      fitsClass(relation.target.objectClass(), filter.targetClass, matchDerived);
           });
}

// Visits all objects that can be reached from `start`, each only once and depth first. `collect` returns the relations
// of an open object.
template <class Collect>
void walk(Graph::Impl& content, OxDbObjectId start, const Graph::Filters& filters, int maxDepth, bool matchDerived,
          Collect&& collect) {
    // An object on the current path. For each of its relations, the source is visited first and then the target.
    struct Visit {
        OxDbObjectId id;
        int depth;
        Relations relations;
        std::size_t next = 0;
        bool isAtTarget = false;
    };
    std::vector<Visit> way;
    ValueById<bool> visited;
    const auto visit = [&](OxDbObjectId id, int depth) {
        if (std::exchange(visited[id], true)) return;
        const SmartObject<OxDbObject> object(id);
        if (!object) return;
        content.addVertex(id);
        if (maxDepth != 0 && (maxDepth < 0 || depth <= maxDepth)) way.push_back({id, depth, collect(*object)});
    };
    for (visit(start, 0); !way.empty();) {
        Visit& at = way.back();
        if (at.next == at.relations.size()) {
            way.pop_back();
            continue;
        }
        const Graph::Relation relation = at.relations[at.next];
        const OxDbObjectId id = at.id;
        const int depth = at.depth + 1;
        if (at.isAtTarget) {
            at.isAtTarget = false;
            // An object without further relations isn't needed on the path any more. Removing it before its last target
            // is visited keeps the path short, however long a chain of objects is.
            if (++at.next == at.relations.size()) way.pop_back();
            if (relation.target != id) visit(relation.target, depth);
        } else if (passes(relation, filters, matchDerived)) {
            at.isAtTarget = true;
            content.addEdge(relation);
            if (relation.source != id) visit(relation.source, depth);
        } else {
            ++at.next;
        }
    }
}

// Returns the dependencies of an action or of an action body. For any other object, returns the dependencies that are
// attached to the object.
OxDbObjectIdArray dependenciesOf(const OxDbObject& object) {
    OxDbObjectIdArray ids;
    if (const auto* const action = dynamic_cast<const OxDbAssocAction*>(&object))
        action->dependencies(true, true, ids);
    else if (const auto* const body = dynamic_cast<const OxDbAssocActionBody*>(&object))
        body->dependencies(true, true, ids);
    else
        OxDbAssocDependency::dependenciesOnObject(object.objectId(), true, true, ids);
    return ids;
}

// In the graph, an action is represented by its body. Returns no relation if the action can't be opened.
std::optional<Graph::Relation> relationOf(const OxDbAssocDependency& dependency) {
    const SmartObject<OxDbAssocAction> action(dependency.ownerId());
    if (!action) return {};
    const OxDbObjectId body = action->actionBody(), node = body.isValid() ? body : dependency.ownerId();
    const OxDbObjectId object = dependency.dependsOn();
    if (!dependency.isWrite()) return Graph::Relation{object, node, Graph::kRead};
    return Graph::Relation{node, object, dependency.isRead() ? Graph::kReadWrite : Graph::kWrite};
}

}  // namespace

void Graph::addAssociativeRelations(OxDbObjectId start, const Filters& filters, int levels, bool matchDerived) {
    if (!start.isValid()) return;
    ValueById<bool> handled;
    walk(*content_, start, filters, 2 * levels, matchDerived, [&](const OxDbObject& object) {
        Relations relations;
        for (const OxDbObjectId id : dependenciesOf(object)) {
            if (std::exchange(handled[id], true)) continue;
            const SmartObject<OxDbAssocDependency> dependency(id);
            if (const auto relation = dependency ? relationOf(*dependency) : std::nullopt)
                relations.push_back(*relation);
        }
        return relations;
    });
}

void Graph::addFrameworkRelations(OxDbObjectId start, bool incoming, const Filters& filters, int maxDepth,
                                  bool matchDerived) {
    const KivRelationManager* const manager = start.isValid() ? KivRelationManager::instance() : nullptr;
    const KivRelations* const known = manager ? manager->of(start.database()) : nullptr;
    if (!known) return;
    walk(*content_, start, filters, maxDepth, matchDerived, [&](const OxDbObject& object) {
        std::vector<OxDbObjectId> ids;
        std::vector<int> kinds;
        known->related(object.objectId(), incoming, ids, kinds);
        Relations relations;
        for (std::size_t i = 0; i < std::min(ids.size(), kinds.size()); ++i) {
            const std::int32_t kind = kinds[i] >= 0 && kinds[i] <= KivRelations::TwoWay ? kinds[i] : kAnyKind;
            relations.push_back(incoming ? Relation{ids[i], object.objectId(), kind}
                                         : Relation{object.objectId(), ids[i], kind});
        }
        return relations;
    });
}

// --- queries ---

static bool isWanted(OxDbObjectId id, const Graph::Classes& classes, bool matchDerived) {
    return classes.empty() || std::ranges::any_of(classes, [&](const OxRxClass* wanted) {
               return fitsClass(id.objectClass(), wanted, matchDerived);
           });
}

Graph::Ids& Graph::collectConnected(Ids& ids, const Ids& from, bool upstream, const Classes& classes,
                                    bool matchDerived) const {
    const Impl::Graph& graph = content_->graph;
    std::set<OxDbObjectId> reached;
    std::vector<std::size_t> open;
    for (const OxDbObjectId id : from)
        if (const std::size_t number = content_->vertices.at(id)) open.push_back(number - 1);
    const auto reach = [&](std::size_t vertex) {
        if (reached.insert(graph[vertex].id).second) open.push_back(vertex);
    };
    while (!open.empty()) {
        const std::size_t vertex = open.back();
        open.pop_back();
        if (upstream)
            for (const auto edge : boost::make_iterator_range(in_edges(vertex, graph))) reach(source(edge, graph));
        else
            for (const auto edge : boost::make_iterator_range(out_edges(vertex, graph))) reach(target(edge, graph));
    }
    ids.removeAll();
    for (const OxDbObjectId id : reached)
        if (isWanted(id, classes, matchDerived)) ids.append(id);
    return ids;
}

Graph::Ids& Graph::topologicalSort(Ids& ids, bool& isAcyclic, const Classes& classes, bool matchDerived) const {
    const Impl::Graph& graph = content_->graph;
    std::vector<std::size_t> order;
    order.reserve(num_vertices(graph));
    try {
        topological_sort(graph, std::back_inserter(order));
        std::ranges::reverse(order);
        isAcyclic = true;
    } catch (const boost::not_a_dag&) {
        order.resize(num_vertices(graph));
        std::iota(order.begin(), order.end(), std::size_t{0});
        isAcyclic = false;
    }
    ids.removeAll();
    for (const std::size_t vertex : order)
        if (isWanted(graph[vertex].id, classes, matchDerived)) ids.append(graph[vertex].id);
    return ids;
}

// --- text output ---

static CString nameOf(OxDbObjectId id) {
    const CString name = getTreeNodeKey(id).name(true);
    return name.IsEmpty() ? u"#" + id.handle().text() : name;
}

CString Graph::describeObject(OxDbObjectId id, bool forPicture) {
    const OxRxClass* const objectClass = id.objectClass();
    const CString className = objectClass ? objectClass->name() : u"";
    CString name = nameOf(id);
    if (!forPicture) return className + u": " + name;
    // Escape characters that have a meaning in GraphViz files.
    name.Replace(u"\\", u"\\\\");
    name.Replace(u"\"", u"\\\"");
    return className + u":\\n" + name;
}

void Graph::printIdList(const Ids& ids) {
    oxutPrint(u"\r\nID LIST:");
    for (const OxDbObjectId id : ids) oxutPrint(u"\r\n\t" + describeObject(id, false));
    oxutPrint(u"\r\n");
}

std::string Graph::relationKindName(std::int32_t kind) {
    static constexpr struct {
        std::int32_t kind;
        const char* name;
    } names[] = {{kAnyKind, "Unknown"}, {kNotApplicable, "kNotApplicable"},
                 {0, "kDisplayRefOf"},  {1, "kDisplayRefFor"},
                 {2, "kLocationRefOf"}, {3, "kLocationRefRor"},
                 {4, "kOwnerOf"},       {5, "kOwnedBy"},
                 {6, "kTwoWayRef"},     {kRead, "Read"},
                 {kWrite, "Write"},     {kReadWrite, "ReadWrite"}};
    for (const auto& known : names)
        if (known.kind == kind) return known.name;
    return {};
}
