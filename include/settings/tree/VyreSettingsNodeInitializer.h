#pragma once

#include <set>

#include "text/CString.h"

class OxDbDatabase;
class VyreDbSettingsNode;

// Announces a settings node of a module, and fills it when it is made. It stands in the process while it lives:
//
//     static VyreSettingsNodeInitializer signs(u"Signs", u"Roads\\Signs", u"Signs", isLoaded, fillSigns);
//
// The node is made, and filled, when somebody first asks for its path with `PathMode::Create` (VyreDbSettingsNode.h).
// Its settings get names and types as all attributes do (attributes/VyreAttributeInitializer.h). Nodes of older
// drawings lack what a later release adds: `runFor` fills them again, so the initializer leaves alone what is there.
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
