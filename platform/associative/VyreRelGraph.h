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

// The relation graph. Its nodes represent objects, or numbered parts of objects, and are connected by links.
//
// The graph itself knows nothing about drawings. Each node decides what it represents and how to open that.

// Refers to a node. A path can be kept after its node has been destroyed; it then leads to null.
class VyreRelPath {
public:
    VyreRelPath() = default;
    VyreRelPath(VyreRelNode& node);

    // Returns the node, or null. Doesn't open the node's object.
    VyreRelNode* resolve() const { return slot_ ? *slot_ : nullptr; }
    // Closes the object after one call of the node's `getObject` or `openObject`.
    void release() const;

    bool isNull() const { return !resolve(); }
    // Two paths are equal if they refer to the same node. This remains true after the node has been destroyed.
    friend bool operator==(const VyreRelPath&, const VyreRelPath&) = default;

private:
    std::shared_ptr<VyreRelNode*> slot_;
};

class VyreRelNode {
public:
    enum Mode : std::int32_t { Read = 0, Write = 1 };

    VyreRelNode() = default;
    // A copy is a separate node, so paths to the original don't lead to the copy.
    VyreRelNode(const VyreRelNode&) {}
    VyreRelNode& operator=(const VyreRelNode&) { return *this; }
    virtual ~VyreRelNode();

    // Returns the object that the node represents.
    virtual Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) = 0;
    virtual Quarn::ErrorStatus getObjectAlternate() = 0;
    virtual Quarn::ErrorStatus openObject(OxDbObject*& object, std::int32_t mode) = 0;
    // Must be called once for each `getObject` or `openObject`.
    virtual void closeObject() = 0;

    // Appends the paths of all links, the newest first.
    virtual Quarn::ErrorStatus collectLinkPaths(VyreRelPathList& paths) const = 0;
    virtual Quarn::ErrorStatus addLink(VyreRelNode& node) = 0;
    // Ends if the visitor returns a status other than `eOk`, and returns that status.
    virtual Quarn::ErrorStatus visitLinks(VyreRelVisitor& visitor) const = 0;

    virtual void notifyGraphicsModified() = 0;

private:
    friend class VyreRelPath;
    // Created for the first path to this node and shared by all of them. Cleared when the node is destroyed.
    std::shared_ptr<VyreRelNode*> slot_;
};

// An object that is also a node. It has no links, and doesn't have to be opened or closed.
//
// Entities can derive from this class in addition to their base class, so `dynamic_cast` is needed to find it.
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

// A list of paths with a maximum length. Paths can only be added at the end.
class VyreRelPathList {
public:
    explicit VyreRelPathList(std::size_t longest = 0x7FFFFFFF) : longest_(longest) {}

    // Throws `std::length_error` if the list already has its maximum length.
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

// Stores the links of a node, the newest first. A node with links uses this class to implement its functions.
class VyreRelLinks {
public:
    Quarn::ErrorStatus add(VyreRelNode& node);
    Quarn::ErrorStatus collectPaths(VyreRelPathList& paths) const;
    Quarn::ErrorStatus visit(VyreRelVisitor& visitor) const;

private:
    std::forward_list<VyreRelLink> links_;
};

// Creates nodes for objects of drawings. The path for an object is always the same.
class VyreRelFactory {
public:
    virtual ~VyreRelFactory() { unregisterFactory(*this); }
    virtual VyreRelPath path(const OxDbObjectId& object) = 0;
    virtual VyreRelPath path(const OxDbObjectId& object, std::uint32_t index) = 0;

    // A factory registers itself when its module is loaded, and unregisters itself in its destructor.
    static void registerFactory(VyreRelFactory& factory);
    static void unregisterFactory(VyreRelFactory& factory);
    // Returns the factory that was registered last, or null.
    static VyreRelFactory* factory();
};

// Returns a fixed address that nodes and constraints use to identify their kind.
const void* relGraphEntryAddress();
