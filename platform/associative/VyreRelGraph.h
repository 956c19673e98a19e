#pragma once

#include <cstddef>
#include <cstdint>
#include <forward_list>
#include <memory>
#include <vector>

#include "runtime/ErrorStatus.h"

class OxDbObject;
class OxDbObjectId;
class VyreObject;
class VyreRelNode;
class VyreRelPathList;
class VyreRelVisitor;

// The relation graph: nodes that stand for objects, or for numbered members of objects, and links between them.
//
// The graph knows nothing of drawings. What a node stands for, and how that is opened, is the node's own business.

// Names a node. It stays valid for as long as anybody keeps it: once its node is gone, it resolves to null.
class VyreRelPath {
public:
    VyreRelPath() = default;
    VyreRelPath(VyreRelNode& node);

    // Opens nothing.
    VyreRelNode* resolve() const { return slot_ ? *slot_ : nullptr; }
    // Closes what was opened through the node that the path names: one `getObject` or `openObject`.
    void release() const;

    bool isNull() const { return !resolve(); }
    // The same node. A path outlives its node without becoming equal to others.
    friend bool operator==(const VyreRelPath&, const VyreRelPath&) = default;

private:
    std::shared_ptr<VyreRelNode*> slot_;
};

class VyreRelNode {
public:
    enum Mode : std::int32_t { Read = 0, Write = 1 };

    VyreRelNode() = default;
    // A copy is a node of its own: paths to the first one don't lead to it.
    VyreRelNode(const VyreRelNode&) {}
    VyreRelNode& operator=(const VyreRelNode&) { return *this; }
    virtual ~VyreRelNode();

    // The object behind the node.
    virtual Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) = 0;
    virtual Quarn::ErrorStatus getObjectAlternate() = 0;
    virtual Quarn::ErrorStatus openObject(OxDbObject*& object, std::int32_t mode) = 0;
    // Ends one `getObject` or `openObject`.
    virtual void closeObject() = 0;

    // Appends the path of each link, the newest first.
    virtual Quarn::ErrorStatus collectLinkPaths(VyreRelPathList& paths) const = 0;
    virtual Quarn::ErrorStatus addLink(VyreRelNode& node) = 0;
    // Ends at the first answer that isn't 0, and gives it back.
    virtual Quarn::ErrorStatus visitLinks(VyreRelVisitor& visitor) const = 0;

    virtual void notifyGraphicsModified() = 0;

private:
    friend class VyreRelPath;
    // Made for the first path, shared by all, cleared when the node goes.
    std::shared_ptr<VyreRelNode*> slot_;
};

// An object that is its own node: it has no links, and nothing has to be opened or closed.
//
// Entities may implement it too, which is why it's found by `dynamic_cast`.
class VyreObject : public VyreRelNode {
public:
    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override;
    Quarn::ErrorStatus getObjectAlternate() override { return Quarn::eWrongObjectType; }
    Quarn::ErrorStatus openObject(OxDbObject*&, std::int32_t) override { return Quarn::eWrongObjectType; }
    void closeObject() override {}
    Quarn::ErrorStatus collectLinkPaths(VyreRelPathList&) const override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus addLink(VyreRelNode&) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus visitLinks(VyreRelVisitor&) const override { return Quarn::eNotImplementedYet; }
    void notifyGraphicsModified() override {}
};

// Grows at its end, up to a longest length.
class VyreRelPathList {
public:
    explicit VyreRelPathList(std::size_t longest = 0x7FFFFFFF) : longest_(longest) {}

    // Throws std::length_error at the longest length.
    void append(VyreRelPath path);

    std::size_t size() const { return paths_.size(); }
    const VyreRelPath& operator[](std::size_t index) const { return paths_[index]; }
    auto begin() const { return paths_.begin(); }
    auto end() const { return paths_.end(); }

private:
    std::vector<VyreRelPath> paths_;
    std::size_t longest_;
};

class VyreRelVisitor {
public:
    virtual ~VyreRelVisitor() = default;
    virtual Quarn::ErrorStatus visitLink(VyreRelPath path) = 0;
    virtual Quarn::ErrorStatus query() { return Quarn::eOk; }
};

struct VyreRelLink {
    VyreRelPath target;
    std::int32_t flag = 0;
};

// The links that a node keeps, the newest first. Its operations are those of `VyreRelNode`, for nodes that have links.
class VyreRelLinks {
public:
    Quarn::ErrorStatus add(VyreRelNode& node);
    Quarn::ErrorStatus collectPaths(VyreRelPathList& paths) const;
    Quarn::ErrorStatus visit(VyreRelVisitor& visitor) const;

private:
    std::forward_list<VyreRelLink> links_;
};

// Makes the nodes of objects in drawings, and answers the same path for the same object each time.
class VyreRelFactory {
public:
    virtual ~VyreRelFactory() { unregisterFactory(*this); }
    virtual VyreRelPath path(const OxDbObjectId& object) = 0;
    virtual VyreRelPath path(const OxDbObjectId& object, std::uint32_t index) = 0;

    // A factory enters itself while its module is loaded. One that ends is out.
    static void registerFactory(VyreRelFactory& factory);
    static void unregisterFactory(VyreRelFactory& factory);
    // The one that was entered last, or null.
    static VyreRelFactory* factory();
};

// One fixed address, which nodes and constraints answer as a mark of their kind.
const void* relGraphEntryAddress();
