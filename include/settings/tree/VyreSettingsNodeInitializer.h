#pragma once

#include <set>

#include "text/CString.h"

class OxDbDatabase;
class VyreDbSettingsNode;

// Fills a settings node of a module with its first values, when the node is made:
//
//     static bool fillSigns(VyreDbSettingsNode* node) {
//         return node->hasAttribute(kSignHeight) || node->setDouble(kSignHeight, 2.5);
//     }
//     static VyreSettingsNodeInitializer signs(u"Signs", u"Roads\\Signs", u"Signs", [] { return 1u; }, fillSigns);
//
// A node is made when somebody first asks for its path:
//
//     using Settings = VyreDbSettingsNode;
//     const SmartObject<Settings> node(
//         Settings::findSettingsNodeByPath(drawing, u"Roads\\Signs", Settings::PathMode::Create));
//     const double height = node->getDouble(kSignHeight);
//
// Settings get names and types as all attributes do (attributes/VyreAttributeInitializer.h). Where a later release has
// more of them, the module calls `runFor` for nodes of older drawings, so the initializer leaves alone what is there.
//
// The key is the last name of the path, as users see it. It alone leads from the node to its initializer, and the first
// one of a key counts.
class VyreSettingsNodeInitializer {
public:
    using Enabled = std::uint32_t (*)();  // not 0: it counts now
    using Initializer = bool (*)(VyreDbSettingsNode* node);

    VyreSettingsNodeInitializer(const CString& name, const CString& path, const CString& key, Enabled enabled,
                                Initializer initializer);
    ~VyreSettingsNodeInitializer();
    VyreSettingsNodeInitializer(const VyreSettingsNodeInitializer&) = delete;
    VyreSettingsNodeInitializer& operator=(const VyreSettingsNodeInitializer&) = delete;

    const CString& name() const { return name_; }

    // Fills the node, which is open for write. False when nobody does, and for null.
    static bool runFor(VyreDbSettingsNode* node);
    static std::uint32_t isEnabledFor(const VyreDbSettingsNode* node);
    // `initializer` stays without an enabled one.
    static bool getInitializerFor(const VyreDbSettingsNode* node, Initializer& initializer);
    // Makes the nodes of all that have a path; those that are there stay as they are.
    static void createRegisteredNodes(OxDbDatabase* drawing);

    // Values that other modules leave for each other.
    static std::uint64_t addToValueSet(std::uint64_t value) { return *values().insert(value).first; }
    static std::size_t removeFromValueSet(std::uint64_t value) { return values().erase(value); }

private:
    static const VyreSettingsNodeInitializer* find(const VyreDbSettingsNode* node);
    static std::set<std::uint64_t>& values();

    const CString name_, path_, key_;
    const Enabled enabled_;
    const Initializer initializer_;
};
