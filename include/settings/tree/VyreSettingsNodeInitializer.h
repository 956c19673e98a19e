#pragma once

#include <set>

#include "text/CString.h"

class OxDbDatabase;
class VyreDbSettingsNode;

// Sets the default values of a settings node when the node is created. To add a setting to a module:
//
//     1. Choose an id for the setting: dbobject/VyreOwnAttributes.h says which ids are permitted. Register its name and
//        type info like those of any attribute (attributes/VyreAttributeInitializer.h).
//     2. Write a function that sets the default, and a static object that registers the function for a settings node:
//
//            static bool fillSigns(VyreDbSettingsNode* node) {
//                return node->hasAttribute(kSignHeight) || node->setDouble(kSignHeight, 2.5) == Quarn::eOk;
//            }
//            static VyreSettingsNodeInitializer signs(u"Signs", u"Roads\\Signs", u"Signs", [] { return 1u; },
//                                                     fillSigns);
//
//     3. Read the setting. The node is created when its path is first looked up with `Create`:
//
//            using Settings = VyreDbSettingsNode;  // settings/tree/VyreDbSettingsNode.h
//            const SmartObject<Settings> node(
//                Settings::findSettingsNodeByPath(drawing, u"Roads\\Signs", Settings::PathMode::Create));
//            const double height = node->getDouble(kSignHeight);
//
//     4. If a later release adds a setting to an existing node, call `runFor` for the nodes of older drawings. This is
//        why the function above keeps an existing value.
//
// The first argument of the constructor is a name that is only stored. The third one is the key: the last name of the
// path, as users see it. An initializer applies to every node with this name, whatever its path. If several
// initializers have the same key, only the first one is used.
class VyreSettingsNodeInitializer {
public:
    using Enabled = std::uint32_t (*)();  // returns 0 if the initializer is switched off
    using Initializer = bool (*)(VyreDbSettingsNode* node);

    VyreSettingsNodeInitializer(const CString& name, const CString& path, const CString& key, Enabled enabled,
                                Initializer initializer);
    ~VyreSettingsNodeInitializer();
    VyreSettingsNodeInitializer(const VyreSettingsNodeInitializer&) = delete;
    VyreSettingsNodeInitializer& operator=(const VyreSettingsNodeInitializer&) = delete;

    const CString& name() const { return name_; }

    // Sets the default values of a node, which must be open for write. Returns false if the node is null, if no
    // initializer is switched on for it, or if its initializer fails.
    static bool runFor(VyreDbSettingsNode* node);
    static std::uint32_t isEnabledFor(const VyreDbSettingsNode* node);
    // Sets `initializer` to the function that sets the node's default values. Returns false and leaves `initializer`
    // unchanged if there is none or it is switched off.
    static bool getInitializerFor(const VyreDbSettingsNode* node, Initializer& initializer);
    // Creates the missing settings nodes of a drawing: one for each registered initializer that has a path.
    static void createRegisteredNodes(OxDbDatabase* drawing);

    // Add a number to a set that all modules share, or remove it from there. The set is only for other modules: this
    // module neither fills nor reads it.
    static std::uint64_t addToValueSet(std::uint64_t value) { return *values().insert(value).first; }
    static std::size_t removeFromValueSet(std::uint64_t value) { return values().erase(value); }

private:
    static const VyreSettingsNodeInitializer* find(const VyreDbSettingsNode* node);
    static std::set<std::uint64_t>& values();

    const CString name_, path_, key_;
    const Enabled enabled_;
    const Initializer initializer_;
};
