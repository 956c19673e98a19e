/*
 * Keeps a registry of functions that fill new settings nodes. An initializer object enters itself
 * when it is constructed and leaves when it is destroyed. runFor looks up the initializer by the
 * node's name, asks whether it is enabled, and then runs its function; createRegisteredNodes uses
 * the same registry to create the nodes that have a path.
 */
#include "settings/tree/VyreSettingsNodeInitializer.h"

#include <map>

#include "attributes/GeneralAttributes.h"
#include "settings/tree/VyreDbSettingsNode.h"

using NodeInitializer = VyreSettingsNodeInitializer;

// Objects that set the default values of a new settings node, by the name of the node.
static std::map<CString, const NodeInitializer*>& registry() {
    // Created on first use, so that static initializer objects can register in whatever order they
    // are constructed.
    static std::map<CString, const NodeInitializer*> all;
    return all;
}

std::set<std::uint64_t>& NodeInitializer::values() {
    static std::set<std::uint64_t> all;
    return all;
}

NodeInitializer::VyreSettingsNodeInitializer(const CString& name, const CString& path, const CString& key,
                                             Enabled enabled, Initializer initializer)
    : name_(name), path_(path), key_(key), enabled_(enabled), initializer_(initializer) {
    // The first initializer for a key wins: try_emplace leaves an existing entry as it is.
    registry().try_emplace(key_, this);
}

NodeInitializer::~VyreSettingsNodeInitializer() {
    const auto found = registry().find(key_);
    // An initializer whose key was already taken has no entry of its own, and must not remove that
    // of the other one.
    if (found != registry().end() && found->second == this) registry().erase(found);
}

const NodeInitializer* NodeInitializer::find(const VyreDbSettingsNode* node) {
    if (!node) return nullptr;
    const auto found = registry().find(node->getAtom(kGeneralName).name(true));
    return found == registry().end() ? nullptr : found->second;
}

std::uint32_t NodeInitializer::isEnabledFor(const VyreDbSettingsNode* node) {
    const auto* const found = find(node);
    // A node without an initializer, or an initializer without an `enabled_` function, counts as
    // disabled.
    return found && found->enabled_ ? found->enabled_() : 0;
}

bool NodeInitializer::getInitializerFor(const VyreDbSettingsNode* node, Initializer& initializer) {
    // Once this check has passed, `find` can't return null in the next line. If it fails,
    // `initializer` is left unchanged.
    if (!isEnabledFor(node)) return false;
    initializer = find(node)->initializer_;
    return initializer;
}

bool NodeInitializer::runFor(VyreDbSettingsNode* node) {
    Initializer initializer = nullptr;
    return getInitializerFor(node, initializer) && initializer(node);
}

void NodeInitializer::createRegisteredNodes(OxDbDatabase* drawing) {
    if (!drawing) return;
    for (const auto& [key, announced] : registry())
        if (!announced->path_.IsEmpty())
            VyreDbSettingsNode::findSettingsNodeByPath(drawing, announced->path_, VyreDbSettingsNode::PathMode::Create);
}
