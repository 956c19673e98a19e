#include <boost/graph/adjacency_list.hpp>
#include <boost/graph/strong_components.hpp>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "associative/AssocNotices.h"
#include "associative/OxDbAssoc.h"
#include "database/OxDbDatabase.h"
#include "runtime/ScopedValue.h"

using Ids = std::vector<OxDbObjectId>;

Ids OxDbAssocNetwork::actionsBelow(OxDbObjectId network) {
    Ids found;
    std::unordered_set<OxDbObjectId> visited{network};
    // The actions of a nested network directly follow that network, so the result is in the order in which actions were
    // added.
    std::vector<OxDbObjectIdArray> open;
    std::vector<int> next;
    const auto enter = [&](OxDbObjectId id) {
        const SmartObject<OxDbAssocNetwork> entered(id);
        if (!entered) return;
        open.push_back(entered->actions());
        next.push_back(0);
    };
    for (enter(network); !open.empty();) {
        if (next.back() == open.back().length()) {
            open.pop_back();
            next.pop_back();
            continue;
        }
        const OxDbObjectId id = open.back()[next.back()++];
        if (!visited.insert(id).second) continue;
        found.push_back(id);
        enter(id);
    }
    return found;
}

namespace {

OxDbAssocStatus statusOf(OxDbObjectId id) {
    const SmartObject<OxDbAssocAction> action(id);
    return action ? action->status() : kAssocUpToDate;
}

void setStatusOf(OxDbObjectId id, std::int32_t status) {
    if (const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite); action) action->setStatus(status, false);
}

// Sorts actions so that an action that writes an object runs before the actions that read it. Independent actions keep
// their order, and so do actions that depend on each other in a ring.
class EvaluationOrder {
public:
    explicit EvaluationOrder(const Ids& actions) : actionCount_(actions.size()), graph_(actions.size()) {
        for (std::size_t i = 0; i < actions.size(); ++i) addDependencies(i, actions[i]);
        ringOf_.resize(num_vertices(graph_));
        rings_.resize(strong_components(graph_, ringOf_.data()));
        for (std::size_t i = 0; i < ringOf_.size(); ++i) rings_[ringOf_[i]].members.push_back(i);
        forEachSuccessor([&](Ring& next) { ++next.waitsFor; });
    }

    // Returns the indexes of the actions in the order in which they must run. Can only be called once.
    std::vector<std::size_t> sorted() {
        for (Ring& ring : rings_)
            if (!ring.waitsFor) enter(ring);
        std::vector<std::size_t> order;
        while (!ready_.empty()) {
            // Vertices from `actionCount_` on are objects. They are processed first, because only the order of the
            // actions matters.
            const bool isObject = *ready_.rbegin() >= actionCount_;
            const std::size_t vertex = isObject ? *ready_.rbegin() : *ready_.begin();
            ready_.erase(vertex);
            if (!isObject) order.push_back(vertex);
            Ring& ring = rings_[ringOf_[vertex]];
            if (--ring.left) continue;
            for (const std::size_t member : ring.members)
                forEachSuccessor(member, [&](Ring& next) {
                    if (!--next.waitsFor) enter(next);
                });
        }
        return order;
    }

private:
    using Graph = boost::adjacency_list<boost::vecS, boost::vecS, boost::directedS>;
    // An object has two vertices in the graph. Actions that only write the object come before `written`, and actions
    // that only read it come after `rewritten`. Actions that do both are in between.
    struct WrittenObject {
        std::size_t written, rewritten;
    };

    // Vertices that depend on each other. Usually, this is only one vertex.
    struct Ring {
        std::vector<std::size_t> members;
        std::size_t left = 0, waitsFor = 0;
    };

    void enter(Ring& ring) {
        ring.left = ring.members.size();
        ready_.insert(ring.members.begin(), ring.members.end());
    }
    template <class Use>
    void forEachSuccessor(std::size_t vertex, Use&& use) {
        for (const auto edge : boost::make_iterator_range(out_edges(vertex, graph_)))
            if (const int next = ringOf_[target(edge, graph_)]; next != ringOf_[vertex]) use(rings_[next]);
    }
    template <class Use>
    void forEachSuccessor(Use&& use) {
        for (std::size_t i = 0; i < ringOf_.size(); ++i) forEachSuccessor(i, use);
    }

    void addDependencies(std::size_t action, OxDbObjectId id) {
        OxDbObjectIdArray dependencies;
        if (const SmartObject<OxDbAssocAction> open(id); open) open->dependencies(true, true, dependencies);
        for (const OxDbObjectId each : dependencies) {
            const SmartObject<OxDbAssocDependency> dependency(each);
            if (!dependency || dependency->dependsOn().isNull()) continue;
            const auto [found, isNew] = objects_.try_emplace(dependency->dependsOn());
            WrittenObject& object = found->second;
            if (isNew) {
                object = {add_vertex(graph_), add_vertex(graph_)};
                add_edge(object.written, object.rewritten, graph_);
            }
            if (!dependency->isWrite())
                add_edge(object.rewritten, action, graph_);
            else if (dependency->isRead())
                add_edge(object.written, action, graph_), add_edge(action, object.rewritten, graph_);
            else
                add_edge(action, object.written, graph_);
        }
    }

    const std::size_t actionCount_;
    Graph graph_;
    std::unordered_map<OxDbObjectId, WrittenObject> objects_;
    std::vector<int> ringOf_;
    std::vector<Ring> rings_;
    std::set<std::size_t> ready_;
};

// The callback of the running evaluation.
OxDbAssocEvaluationCallback idleCallback;
OxDbAssocEvaluationCallback* currentCallback = &idleCallback;

void evaluateAction(OxDbObjectId id) {
    const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite);
    if (!action) return;
    const SmartObject<OxDbAssocActionBody> body(action->actionBody(), OxDb::kForWrite);
    if (!body) {
        // If the module of the body is missing, the action stays changed until the module is loaded.
        if (body.status() != Quarn::eNotAllowedForThisProxy) action->setStatus(kAssocUpToDate);
        return;
    }
    currentCallback->actionStarts(action.get());
    {
        const AssocEvaluationScope evaluation(id);
        body->evaluate();
        evaluation.rememberChanges();
    }
    currentCallback->actionEnds(action.get());
}

}  // namespace

OxDbAssocEvaluationCallback* OxDbAssocActionBody::currentCallback() const {
    return ::currentCallback;
}

Quarn::ErrorStatus OxDbAssocManager::initialize() {
    watchAssocObjects();
    watchAssocCopies();
    return Quarn::eOk;
}

void OxDbAssocManager::evaluateTopLevel(OxDbDatabase* drawing, OxDbAssocEvaluationCallback* callback, int) {
    const OxDbObjectId top = OxDbAssocNetwork::topLevelNetwork(drawing, false);
    if (top.isNull()) return;
    const ScopedValue current(currentCallback, callback ? callback : &idleCallback);
    Ids networks{top}, actions;
    for (const OxDbObjectId id : OxDbAssocNetwork::actionsBelow(top))
        (id.isKindOf(OxDbAssocNetwork::desc()) ? networks : actions).push_back(id);

    const auto isChanged = [](OxDbObjectId id) { return isAssocChanged(statusOf(id)); };
    if (std::ranges::any_of(actions, isChanged))
        for (const std::size_t place : EvaluationOrder(actions).sorted()) {
            if (currentCallback->shouldStop()) break;
            if (!isChanged(actions[place]) || AssocEvaluationScope::isRunning(actions[place])) continue;
            try {
                evaluateAction(actions[place]);
            } catch (...) {
                for (const OxDbObjectId network : networks) setStatusOf(network, kAssocInError);
                throw;
            }
        }

    // Start with the innermost networks, because a changed network also makes the network above it changed.
    const auto isMissing = [](OxDbObjectId id) { return isProxyClass(id.objectClass()); };
    for (auto network = networks.rbegin(); network != networks.rend(); ++network) {
        OxDbObjectIdArray held;
        if (const SmartObject<OxDbAssocNetwork> open(*network); open) held = open->actions();
        if (std::ranges::any_of(held, isChanged))
            setStatusOf(*network, kAssocChanged);
        else if (std::ranges::none_of(held, isMissing))  // without its module, an action can't be up to date
            setStatusOf(*network, kAssocUpToDate);
    }
}
