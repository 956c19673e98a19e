#pragma once

#include <array>
#include <boost/graph/adjacency_list.hpp>
#include <set>
#include <unordered_map>

#include "assoc/VyreDependencyGraph.h"

// Stores a value for each object id. The ids of a drawing are close together, so the values are stored in blocks of
// neighbouring ids. This needs far fewer look-ups and allocations than one table entry for each id.
template <class T>
class ValueById {
public:
    // Returns a zero-initialised value if none has been stored for the id.
    T& operator[](OxDbObjectId id) { return blocks_[id.value() / blockSize][id.value() % blockSize]; }
    T at(OxDbObjectId id) const {
        const auto block = blocks_.find(id.value() / blockSize);
        return block == blocks_.end() ? T() : block->second[id.value() % blockSize];
    }
    void clear() { blocks_.clear(); }

private:
    static constexpr std::uint64_t blockSize = 256;
    std::unordered_map<std::uint64_t, std::array<T, blockSize>> blocks_;
};

struct VyreDependencyGraph::Impl {
    // `label` and `color` are only set when the graph is exported as a picture.
    struct VertexData {
        OxDbObjectId id;
        std::string label, color;
    };
    struct EdgeData {
        std::set<std::int32_t> kinds;
        std::string label;
    };
    using Graph = boost::adjacency_list<boost::vecS, boost::vecS, boost::bidirectionalS, VertexData, EdgeData>;

    std::size_t addVertex(OxDbObjectId id) {
        std::size_t& number = vertices[id];
        if (!number) {
            number = add_vertex(graph) + 1;
            graph[number - 1].id = id;
        }
        return number - 1;
    }
    void addEdge(const Relation& relation) {
        if (relation.source == relation.target || relation.source.isNull() || relation.target.isNull()) return;
        const std::size_t source = addVertex(relation.source), target = addVertex(relation.target);
        add_edge(source, target, {{relation.kind}, {}}, graph);
    }

    Graph graph;
    ValueById<std::size_t> vertices;  // index of each object's vertex, plus 1; 0 if it has none
};
