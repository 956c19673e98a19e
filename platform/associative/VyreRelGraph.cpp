#include "associative/VyreRelGraph.h"

#include <stdexcept>

#include "runtime/UnloadingModule.h"

using namespace Quarn;

VyreRelPath::VyreRelPath(VyreRelNode& node) {
    if (!node.slot_) node.slot_ = std::make_shared<VyreRelNode*>(&node);
    slot_ = node.slot_;
}

void VyreRelPath::release() const {
    if (VyreRelNode* const node = resolve()) node->closeObject();
}

VyreRelNode::~VyreRelNode() {
    if (slot_) *slot_ = nullptr;
}

ErrorStatus VyreObject::getObject(VyreObject*& object, std::int32_t) {
    object = this;
    return eOk;
}

void VyreRelPathList::append(VyreRelPath path) {
    if (paths_.size() >= longest_) throw std::length_error("list too long");
    paths_.push_back(std::move(path));
}

ErrorStatus VyreRelLinks::add(VyreRelNode& node) {
    links_.push_front({node, 1});
    return eOk;
}

ErrorStatus VyreRelLinks::collectPaths(VyreRelPathList& paths) const {
    for (const VyreRelLink& link : links_) paths.append(link.target);
    return eOk;
}

ErrorStatus VyreRelLinks::visit(VyreRelVisitor& visitor) const {
    for (const VyreRelLink& link : links_)
        if (const ErrorStatus status = visitor.visitLink(link.target)) return status;
    return eOk;
}

namespace {

std::vector<VyreRelFactory*>& factories() {
    static std::vector<VyreRelFactory*> entered;
    return entered;
}

// Unregisters the factories of a module that is being unloaded, except static ones, which unregister themselves in
// their destructor. If a program is linked to the module, a static factory continues to exist, and no one would
// register it again.
const OnModuleUnload forget([&entered = factories()](const UnloadingModule& module) {
    std::erase_if(entered,
                  [&](const VyreRelFactory* factory) { return !module.holds(factory) && module.has(factory); });
});

}  // namespace

void VyreRelFactory::registerFactory(VyreRelFactory& factory) {
    factories().push_back(&factory);
}

void VyreRelFactory::unregisterFactory(VyreRelFactory& factory) {
    std::erase(factories(), &factory);
}

VyreRelFactory* VyreRelFactory::factory() {
    return factories().empty() ? nullptr : factories().back();
}

const void* relGraphEntryAddress() {
    static constexpr char entry = 0;
    return &entry;
}
