#pragma once

#include "associative/VyreRelGraph.h"
#include "runtime/OxDbObjectId.h"

// The nodes that stand for objects of drawings, and for numbered parts of them, in the graph of relations. They are
// made by VyreOIDHandler:
//
//     const VyreRelPath path = VyreOIDHandler::instance().path(pipe);

class VyreDbRelNode : public VyreRelNode {
public:
    // For the relation library: what the visitor answers, where the node has something to say.
    virtual Quarn::ErrorStatus forwardQueryA(VyreRelVisitor&) const { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus forwardQueryB(VyreRelVisitor&) const { return Quarn::eNotImplementedYet; }
    // Marks a node's kind: a fixed address, or that of the path to its owner.
    virtual const void* path() const { return relGraphEntryAddress(); }
    void notifyGraphicsModified() override {}
};

// A whole object. It is opened when it is first asked for and closed with the last one who asked.
class VyreIdRelNode : public VyreDbRelNode {
public:
    explicit VyreIdRelNode(OxDbObjectId id = {}) : id_(id) {}

    // An entity that is part of the graph itself; `eWrongObjectType` for others.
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

    // Uses an object that somebody else has open and will close. Null ends that.
    virtual void setObject(OxDbObject* object, std::int32_t mode);
    // Forgets the object without closing it. Always 0.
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

// A part of an object by its number, with links to other nodes. It is found by way of its owner, which must be a
// VyreGmContainer.
class VyreSubentRelNode : public VyreDbRelNode {
public:
    VyreSubentRelNode() = default;
    VyreSubentRelNode(const VyreRelPath& owner, std::uint32_t index) : owner_(owner), index_(index) {}

    // `eWrongObjectType` without such an owner, `ePermanentlyErased` without the part.
    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override;
    Quarn::ErrorStatus getObjectAlternate() override { return Quarn::eWrongObjectType; }
    Quarn::ErrorStatus openObject(OxDbObject*&, std::int32_t) override { return Quarn::eWrongObjectType; }
    void closeObject() override { owner_.release(); }
    Quarn::ErrorStatus collectLinkPaths(VyreRelPathList& paths) const override { return links_.collectPaths(paths); }
    Quarn::ErrorStatus addLink(VyreRelNode& node) override { return links_.add(node); }
    Quarn::ErrorStatus visitLinks(VyreRelVisitor& visitor) const override { return links_.visit(visitor); }
    void notifyGraphicsModified() override;
    const void* path() const override { return &owner_; }

    // Null when the owner is no object of a drawing.
    const OxDbObjectId& ownerObjectId() const;

private:
    VyreRelPath owner_;
    std::uint32_t index_ = 0;
    VyreRelLinks links_;
};

// Gives each object, and each part of one, its node, and the same path to it each time. Nodes go with their drawing.
class VyreOIDHandler final : public VyreRelFactory {
public:
    // Empty for the null id.
    VyreRelPath path(const OxDbObjectId& object) override;
    VyreRelPath path(const OxDbObjectId& object, std::uint32_t index) override;

    static VyreOIDHandler& instance();

private:
    VyreOIDHandler() { registerFactory(*this); }
    ~VyreOIDHandler() override = default;
    static VyreOIDHandler only;
};
