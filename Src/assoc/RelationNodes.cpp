#include "assoc/RelationNodes.h"

#include <map>
#include <memory>

#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "grips/GmConstraints.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

// --- nodes of objects ---

ErrorStatus VyreIdRelNode::openObject(OxDbObject*& object, std::int32_t mode) {
    if (!isExternal_ && openCount_ == 0) {
        if (const ErrorStatus status = oxdbOpenObject(object_, id_, static_cast<OxDb::OpenMode>(mode))) return status;
        isOpenedHere_ = true;
        mode_ = mode;
    } else if (mode == Write && mode_ == Read) {
        if (const ErrorStatus status = object_->upgradeOpen()) return status;
        mode_ = Write;
    }
    ++openCount_;
    object = object_;
    return eOk;
}

void VyreIdRelNode::closeObject() {
    if (openCount_ == 0 || --openCount_ > 0 || !isOpenedHere_) return;
    OxDbObject* const object = object_;
    reset();
    object->close();
}

void VyreIdRelNode::setObject(OxDbObject* object, std::int32_t mode) {
    if (!object) {
        reset();
        return;
    }
    if (!isOpenedHere_) isExternal_ = true;
    object_ = object;
    mode_ = mode;
}

ErrorStatus VyreIdRelNode::reset() {
    isExternal_ = isOpenedHere_ = false;
    object_ = nullptr;
    openCount_ = 0;
    mode_ = notOpen;
    return eOk;
}

ErrorStatus VyreIdRelNode::getObject(VyreObject*& object, std::int32_t mode) {
    object = nullptr;
    OxDbObject* opened = nullptr;
    if (openObject(opened, mode)) return Quarn::eWrongObjectType;
    if (dynamic_cast<VyreDbEntity*>(opened)) object = dynamic_cast<VyreObject*>(opened);
    if (object) return eOk;
    closeObject();
    return Quarn::eWrongObjectType;
}

void VyreIdRelNode::notifyGraphicsModified() {
    auto* const entity = dynamic_cast<OxDbEntity*>(object_);
    if (entity && mode_ == Write) entity->recordGraphicsModified();
}

// --- nodes of parts ---

ErrorStatus VyreSubentRelNode::getObject(VyreObject*& object, std::int32_t mode) {
    object = nullptr;
    VyreRelNode* const owner = owner_.resolve();
    if (!owner) return Quarn::eWrongObjectType;
    VyreObject* opened = nullptr;
    if (const ErrorStatus status = owner->getObject(opened, mode)) return status;
    auto* const container = dynamic_cast<VyreGmContainer*>(opened);
    if (container) object = container->part(index_);
    if (object) return eOk;
    owner->closeObject();
    return container ? Quarn::ePermanentlyErased : Quarn::eWrongObjectType;
}

void VyreSubentRelNode::notifyGraphicsModified() {
    if (VyreRelNode* const owner = owner_.resolve()) owner->notifyGraphicsModified();
}

const OxDbObjectId& VyreSubentRelNode::ownerObjectId() const {
    static constexpr OxDbObjectId none;
    auto* const owner = dynamic_cast<VyreIdRelNode*>(owner_.resolve());
    return owner ? *owner->objectIdPtr() : none;
}

// --- creating nodes ---

namespace {

struct NodesOfDrawing {
    explicit NodesOfDrawing(VyreDatabaseDataVyreBase&) {}

    static NodesOfDrawing* of(OxDbObjectId object) {
        auto* const data = VyreDatabaseDataVyreBase::of(object.database());
        return data ? &data->parts.get<NodesOfDrawing>() : nullptr;
    }

    std::map<OxDbObjectId, VyreIdRelNode> objects;
    std::map<std::pair<OxDbObjectId, std::uint32_t>, VyreSubentRelNode> parts;
};

}  // namespace

VyreRelPath VyreOIDHandler::path(const OxDbObjectId& object) {
    NodesOfDrawing* const nodes = NodesOfDrawing::of(object);
    return nodes ? VyreRelPath(nodes->objects.try_emplace(object, object).first->second) : VyreRelPath();
}

VyreRelPath VyreOIDHandler::path(const OxDbObjectId& object, std::uint32_t index) {
    const VyreRelPath owner = path(object);
    if (owner.isNull()) return {};
    return NodesOfDrawing::of(object)->parts.try_emplace({object, index}, owner, index).first->second;
}

VyreOIDHandler VyreOIDHandler::only;
VyreOIDHandler& VyreOIDHandler::instance() {
    return only;
}
