/*
 * Keeps the project folders as a tree inside one map from path to node; a node refers to its
 * children by path, not by pointer. `build` empties the map and adds the entries one by one in any
 * order. A folder known only as the parent of another gets state 1, and state 2 once its own entry
 * arrives. Only adding brings paths into the common form; the lookups pass their path to the map
 * as it is.
 */
#include "docmanagement/VyreStovraProjectPathTree.h"

#include <algorithm>

namespace {

// Returns the part before the last backslash, as a view into the same text: "$\A\B" gives "$\A",
// and "$" gives an empty view. The text must outlive the result.
std::u16string_view above(std::u16string_view path) {
    const std::size_t separator = path.rfind(u'\\');
    return path.substr(0, separator == path.npos ? 0 : separator);
}

// Returns the elements of a document path, joined by "\".
VyreFilename keyOf(std::u16string_view documentPath) {
    CString key(documentPath);
    key.Replace(u'/', u'\\');
    const std::u16string_view text = key;
    // A text without empty elements is used unchanged. One such as "$/A/" becomes "$\A\" first and
    // is then split and joined again because of the separator at its end.
    const bool isClean = !text.starts_with(u'\\') && !text.ends_with(u'\\') && text.find(u"\\\\") == text.npos;
    VyreFilename joined(isClean ? key : CString());
    if (!isClean)
        for (const CString& element : VyreFilename(key).split()) joined.append(element);
    return joined;
}

}  // namespace

void VyreStovraProjectPathTree::build(const std::vector<StovraProjectEntry>& entries) {
    clear();
    for (const StovraProjectEntry& entry : entries) addFolderEntry(entry);
}

// Adds the folder's node, and nodes for all folders above it that are missing. Usually the parent already exists.
void VyreStovraProjectPathTree::addFolderEntry(const StovraProjectEntry& entry) {
    VyreFilename path = keyOf(entry.folder.path);
    if (path.isEmpty()) return;
    const auto [own, isNew] = nodes_.try_emplace(path);
    // The first entry for a path wins and later duplicates are ignored. A node that was created
    // only as a parent still takes over the entry here.
    if (own->second.state < 2) {
        own->second.state = 2;
        own->second.entry = entry;
    }
    // A node that already existed is already in its parent's list, so going on would add it there
    // a second time.
    if (!isNew) return;

    // Climbs one level per round until a parent exists or the top is reached. Adding "$\A\B" to an
    // empty map creates "$\A\B", then "$\A" and then "$", the last two with state 1.
    for (VyreStovraPathNode* node = &own->second;;) {
        const std::u16string_view parentPath = above(path);
        node->path = path;
        node->name = VyreFilename(path.text().Mid(parentPath.empty() ? 0 : parentPath.size() + 1));
        if (parentPath.empty()) return;

        const auto place = nodes_.lower_bound(parentPath);
        const bool isThere = place != nodes_.end() && sameText(place->first, parentPath);
        // The copy must be made before `path` is moved below, because `parentPath` points into the
        // text of `path`. An existing parent supplies its own spelling.
        VyreFilename parent = isThere ? place->first : VyreFilename(TextView(parentPath));
        node = isThere ? &place->second : &nodes_.try_emplace(place, parent)->second;
        node->children.push_back(std::move(path));
        if (isThere) return;
        node->state = 1;
        path = std::move(parent);
    }
}

const VyreStovraPathNode* VyreStovraProjectPathTree::find(std::u16string_view path) const {
    const auto found = nodes_.find(path);
    return found == nodes_.end() ? nullptr : &found->second;
}

bool VyreStovraProjectPathTree::getChildNodes(const VyreFilename& path,
                                              std::vector<VyreStovraPathNode>& children) const {
    const VyreStovraPathNode* const node = find(path);  // first, because `path` may belong to an entry of `children`
    children.clear();
    if (!node) return false;
    // Children without a node are skipped. `keepBranchTo` erases nodes but does not shorten the
    // child lists, so such paths can occur, and `getChildPaths` still returns them.
    for (const VyreFilename& child : node->children)
        if (const VyreStovraPathNode* const there = find(child)) children.push_back(*there);
    return true;
}

bool VyreStovraProjectPathTree::getChildPaths(const VyreFilename& path, std::vector<VyreFilename>& children) const {
    const VyreStovraPathNode* const node = find(path);
    if (node) children = node->children;
    return node;
}

bool VyreStovraProjectPathTree::getTreeNode(const VyreFilename& path, VyreStovraPathNode& node) const {
    const VyreStovraPathNode* const found = find(path);
    if (found) node = *found;
    return found;
}

bool VyreStovraProjectPathTree::isFolder(const VyreFilename& path) const {
    const VyreStovraPathNode* const node = find(path);
    return node && node->state == 2;
}

bool VyreStovraProjectPathTree::isFolderIdInTree(std::int64_t folderId) const {
    return std::ranges::any_of(nodes_, [&](const auto& node) { return node.second.entry.folder.id == folderId; });
}

bool VyreStovraProjectPathTree::keepBranchTo(std::int64_t folderId) {
    // Search depth first, in the order of the children.
    std::vector<VyreFilename> waiting = {VyreFilename(u"$")};
    while (!waiting.empty()) {
        const VyreFilename path = std::move(waiting.back());
        waiting.pop_back();
        const VyreStovraPathNode* const node = find(path);
        if (!node) continue;
        if (node->entry.folder.id == folderId) {
            // Keeps the folder found and those above it; its own subfolders go too. The character
            // after the shared beginning must be a backslash: for "$\AB\C" the node "$\AB" stays,
            // but "$\A" is erased because "B" follows.
            std::erase_if(nodes_, [&](const auto& other) {
                const std::u16string_view key = other.first, end = path;
                return !end.starts_with(key) || (end.size() > key.size() && end[key.size()] != u'\\');
            });
            return true;
        }
        // Added in reverse, because the loop takes paths from the back and the first child must
        // come next.
        waiting.insert(waiting.end(), node->children.rbegin(), node->children.rend());
    }
    return false;
}
