#pragma once

#include "associative/VyreRelGraph.h"
#include "runtime/OxDbObjectId.h"

// Nodes of the relation graph (VyreRelGraph.h) that represent objects of drawings, and numbered parts of such objects.
// VyreOIDHandler creates them:
//
//     const VyreRelPath path = VyreOIDHandler::instance().path(pipe);

class VyreDbRelNode : public VyreRelNode {
public:
    // Return the result of the visitor's `query`, or `eNotImplementedYet` if this class of node doesn't support
    // queries. They are called by the host's relation library.
    virtual Quarn::ErrorStatus forwardQueryA(VyreRelVisitor&) const { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus forwardQueryB(VyreRelVisitor&) const { return Quarn::eNotImplementedYet; }
    // Returns the address of the path to the owner if the node is a part of an object. For all other nodes, returns an
    // address that is always the same.
    virtual const void* path() const { return relGraphEntryAddress(); }
    void notifyGraphicsModified() override {}
};

// The node of a whole object. The first `getObject` or `openObject` opens the object, and the last `closeObject` closes
// it.
class VyreIdRelNode : public VyreDbRelNode {
public:
    explicit VyreIdRelNode(OxDbObjectId id = {}) : id_(id) {}

    // Returns the object if it is an entity that is also a node of the graph. Fails with `eWrongObjectType` otherwise.
    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override;
    Quarn::ErrorStatus getObjectAlternate() override { return Quarn::eWrongObjectType; }
    Quarn::ErrorStatus openObject(OxDbObject*& object, std::int32_t mode) override;
    void closeObject() override;
    Quarn::ErrorStatus collectLinkPaths(VyreRelPathList&) const override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus addLink(VyreRelNode&) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus visitLinks(VyreRelVisitor&) const override { return Quarn::eNotImplementedYet; }
    void notifyGraphicsModified() override;
    Quarn::ErrorStatus forwardQueryA(VyreRelVisitor& visitor) const override { return visitor.query(); }
    Quarn::ErrorStatus forwardQueryB(VyreRelVisitor& visitor) const override { return visitor.query(); }

    // Makes the node use an object that the caller has opened and will close. Pass null to end this.
    virtual void setObject(OxDbObject* object, std::int32_t mode);
    // Makes the node release its object without closing it. Always returns `eOk`.
    virtual Quarn::ErrorStatus reset();
    virtual OxDbObjectId* objectIdPtr() { return &id_; }

private:
    static constexpr std::int32_t notOpen = -1;

    OxDbObjectId id_;
    OxDbObject* object_ = nullptr;
    std::uint32_t openCount_ = 0;
    std::int32_t mode_ = notOpen;
    bool isExternal_ = false, isOpenedHere_ = false;
};

// The node of a numbered part of an object, with links to other nodes. The part's owner must be a VyreGmContainer,
// which returns the part for the number.
class VyreSubentRelNode : public VyreDbRelNode {
public:
    VyreSubentRelNode() = default;
    VyreSubentRelNode(const VyreRelPath& owner, std::uint32_t index) : owner_(owner), index_(index) {}

    // Fails with `eWrongObjectType` if the owner isn't a VyreGmContainer, and with `ePermanentlyErased` if the owner
    // has no part with this number.
    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override;
    Quarn::ErrorStatus getObjectAlternate() override { return Quarn::eWrongObjectType; }
    Quarn::ErrorStatus openObject(OxDbObject*&, std::int32_t) override { return Quarn::eWrongObjectType; }
    void closeObject() override { owner_.release(); }
    Quarn::ErrorStatus collectLinkPaths(VyreRelPathList& paths) const override { return links_.collectPaths(paths); }
    Quarn::ErrorStatus addLink(VyreRelNode& node) override { return links_.add(node); }
    Quarn::ErrorStatus visitLinks(VyreRelVisitor& visitor) const override { return links_.visit(visitor); }
    void notifyGraphicsModified() override;
    const void* path() const override { return &owner_; }

    // Returns the null id if the owner's node doesn't represent an object of a drawing.
    const OxDbObjectId& ownerObjectId() const;

private:
    VyreRelPath owner_;
    std::uint32_t index_ = 0;
    VyreRelLinks links_;
};

// Creates the nodes for objects and their parts. The path for an object or a part is always the same. The nodes of a
// drawing are destroyed together with the drawing.
class VyreOIDHandler final : public VyreRelFactory {
public:
    // Returns an empty path for the null id.
    VyreRelPath path(const OxDbObjectId& object) override;
    VyreRelPath path(const OxDbObjectId& object, std::uint32_t index) override;

    static VyreOIDHandler& instance();

private:
    VyreOIDHandler() { registerFactory(*this); }
    ~VyreOIDHandler() override = default;
    static VyreOIDHandler only;
};
