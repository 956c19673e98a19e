#pragma once

#include <functional>
#include <map>
#include <vector>

#include "docmanagement/base/StovraRecords.h"

// One folder above, or of, a project.
struct VyreStovraPathNode {
    VyreFilename path;
    VyreFilename name;
    std::int32_t state = 0;  // 1 only leads to projects, 2 its entry is known
    StovraProjectEntry entry;
    std::vector<VyreFilename> children;  // paths, in the order of their making
};

// The folders on the document server that hold the user's projects, from the root "$" down to each project: "$\A\P1".
// Paths are exact, with case. Nodes are handed out as copies.
class VyreStovraProjectPathTree {
public:
    virtual ~VyreStovraProjectPathTree() = default;

    // Anew from a list of projects. Of two with the same path the first one counts.
    void build(const std::vector<StovraProjectEntry>& entries);
    void clear() { nodes_.clear(); }

    // False for a path that isn't there. The nodes are emptied even then, the paths aren't.
    bool getChildNodes(const VyreFilename& path, std::vector<VyreStovraPathNode>& children) const;
    bool getChildPaths(const VyreFilename& path, std::vector<VyreFilename>& children) const;
    bool getTreeNode(const VyreFilename& path, VyreStovraPathNode& node) const;
    void getRoot(VyreStovraPathNode& root) const { getTreeNode(VyreFilename(u"$"), root); }

    bool isPathInTree(const VyreFilename& path) const { return find(path) != nullptr; }
    // Whether the path's own entry is known.
    bool isFolder(const VyreFilename& path) const;
    // -1 is there as soon as one folder only leads to others.
    bool isFolderIdInTree(std::int64_t folderId) const;

    // Drops all but the way from the root to that folder. Its nodes still name the children that are gone. False, and
    // nothing changes, when there is no such folder.
    bool keepBranchTo(std::int64_t folderId);

private:
    struct ByText {
        using is_transparent = void;
        bool operator()(std::u16string_view a, std::u16string_view b) const { return compareText(a, b) < 0; }
    };
    using Nodes = std::map<VyreFilename, VyreStovraPathNode, ByText>;

    void addFolderEntry(const StovraProjectEntry& entry);
    const VyreStovraPathNode* find(std::u16string_view path) const;

    Nodes nodes_;
};
