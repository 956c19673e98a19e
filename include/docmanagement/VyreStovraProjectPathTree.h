#pragma once

#include <functional>
#include <map>
#include <vector>

#include "docmanagement/base/StovraRecords.h"

// The folder of a project, or a folder above a project's folder.
struct VyreStovraPathNode {
    VyreFilename path;
    VyreFilename name;
    std::int32_t state = 0;  // 1 if only folders below this one are projects, 2 if `entry` is set
    StovraProjectEntry entry;
    std::vector<VyreFilename> children;  // paths, in the order in which they were added
};

// The folders on the document server that contain the user's projects, from the root "$" down to each project's folder,
// such as "$\A\P1". Upper and lower case must match in paths. The functions return copies of nodes.
class VyreStovraProjectPathTree {
public:
    virtual ~VyreStovraProjectPathTree() = default;

    // Replaces the tree by the folders of a list of projects. If a path occurs twice, the first entry is used.
    void build(const std::vector<StovraProjectEntry>& entries);
    void clear() { nodes_.clear(); }

    // Return false if the tree doesn't contain the path. `getChildNodes` then returns an empty list; the other
    // functions leave the result unchanged.
    bool getChildNodes(const VyreFilename& path, std::vector<VyreStovraPathNode>& children) const;
    bool getChildPaths(const VyreFilename& path, std::vector<VyreFilename>& children) const;
    bool getTreeNode(const VyreFilename& path, VyreStovraPathNode& node) const;
    void getRoot(VyreStovraPathNode& root) const { getTreeNode(VyreFilename(u"$"), root); }

    bool isPathInTree(const VyreFilename& path) const { return find(path) != nullptr; }
    // Returns whether the path is the folder of a project, and not just a folder above projects.
    bool isFolder(const VyreFilename& path) const;
    // Returns whether the tree contains a folder with this id. All folders that aren't projects have the id -1 here.
    bool isFolderIdInTree(std::int64_t folderId) const;

    // Removes all nodes except those on the path from the root to the given folder. The remaining nodes still list the
    // children that were removed. Returns false and changes nothing if there is no such folder.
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
