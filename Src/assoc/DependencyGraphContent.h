#pragma once

#include <boost/graph/adjacency_list.hpp>
#include <set>
#include <unordered_map>

#include "assoc/VyreDependencyGraph.h"

struct VyreDependencyGraph::Impl {
    // Labels and colours are for pictures alone.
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
        const auto [known, isNew] = vertices.try_emplace(id, num_vertices(graph));
        if (isNew) add_vertex({id, {}, {}}, graph);
        return known->second;
    }
    void addEdge(const Relation& relation) {
        if (relation.source == relation.target) return;
        const std::size_t source = addVertex(relation.source), target = addVertex(relation.target);
        add_edge(source, target, {{relation.kind}, {}}, graph);
    }

    Graph graph;
    std::unordered_map<OxDbObjectId, std::size_t> vertices;
};
