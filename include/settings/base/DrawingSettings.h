#pragma once

#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"
#include "settings/base/SettingIds.h"
#include "text/CString.h"

class IVyreAttributeBin;

// Access to the settings of drawings, for code that must not depend on the classes of the settings tree.
//
// Settings are attributes of the nodes in a drawing's settings tree. They are read like the attributes of any other
// object:
//
//     readObjectSetting(getAmbientSettingsNodeId(drawing), kSettingsDrawingUnit)

// Return the value that a setting has for an object. This is the value that the object stores, or one that it inherits
// from its parent. If there is neither, return an empty value, such as 0.
VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id);
VyreAttribute readSetting(const IVyreAttributeBin* attributes, std::uint32_t id);

// Returns the drawing whose settings are used for `drawing`. Usually, this is `drawing` itself. Returns the working
// drawing if `drawing` is null. Also returns the working drawing if `drawing` has no settings and is being saved,
// because settings can't be added then.
OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing);
// Returns the root settings node that is used for a drawing: the node with the settings for the drawing as a whole.
// Creates the node if it is missing. The node may be in another drawing: see `getSettingsDatabase`. Returns the null id
// if there is no drawing or the node can't be created.
OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing);
// Returns the root settings node that is stored in this drawing: the node with the settings for the drawing as a whole.
// Returns the null id if there is none. If `create` is set, a missing node is created.
OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing, bool create = true);
// Returns the class node of a class. This node stores what all objects of the class share in a drawing: default values,
// attributes that users have added, and expressions. Returns the null id if the drawing has no such node. If `create`
// is set, a missing node is created.
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
// Returns the node that contains the styles for one kind of object. `key` is the key of this node, which is a child of
// the drawing's node "styles". Returns the null id if there is no such node, and never creates one.
OxDbObjectId findStyleNode(OxDbDatabase* drawing, VyreAtom key);

// Pointers to the functions that search a drawing for settings nodes. They are set when the module starts. Until then,
// `findClassNode` and similar functions return the null id. The functions are never called with a null drawing.
struct VyreSettingsFinders {
    OxDbObjectId (*rootNode)(OxDbDatabase* drawing, bool create) = nullptr;
    OxDbObjectId (*classNode)(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) = nullptr;
    OxDbObjectId (*styleNode)(OxDbDatabase* drawing, VyreAtom key) = nullptr;
};
VyreSettingsFinders& settingsFinders();
