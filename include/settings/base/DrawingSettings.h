#pragma once

#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"
#include "settings/base/SettingIds.h"
#include "text/CString.h"

class IVyreAttributeBin;

// Access to the settings of drawings, for the rooms below the settings tree.
//
// Settings are attributes of the nodes in a drawing's settings tree. They are read through the node's attribute bin,
// like the attributes of any other object:
//
//     readObjectSetting(getAmbientSettingsNodeId(drawing), kSettingsDrawingUnit)

// Return a setting as it applies to the object, which may inherit it. If there is no such setting, return the default
// value of its kind, such as 0.
VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id);
VyreAttribute readSetting(const IVyreAttributeBin* attributes, std::uint32_t id);

// Returns the drawing whose settings apply to `drawing`. Usually, this is `drawing` itself. It is the working drawing
// if `drawing` is null, or if `drawing` has no settings and is being saved, because no settings may be added during
// that time.
OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing);
// Returns the root settings node of the drawing that `getSettingsDatabase` returns, and creates the node if it is
// missing. Returns the null id if there is no drawing or the node can't be created.
OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing);
// Returns the root settings node of exactly this drawing, or the null id if there is none. If `create` is set, a
// missing node is created.
OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing, bool create = true);
// Returns the class node, which stores what all objects of a class share: default values, attributes defined by users,
// and expressions. Returns the null id if the drawing has none. If `create` is set, a missing node is created.
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
// Returns the child of the drawing's style root node that has this key, or the null id. Never creates a node.
OxDbObjectId findStyleNode(OxDbDatabase* drawing, VyreAtom key);

// The functions that find these nodes. The rooms that contain the nodes set them when the module starts; until then,
// the functions above find nothing. They are never called with a null drawing.
struct VyreSettingsFinders {
    OxDbObjectId (*rootNode)(OxDbDatabase* drawing, bool create) = nullptr;
    OxDbObjectId (*classNode)(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) = nullptr;
    OxDbObjectId (*styleNode)(OxDbDatabase* drawing, VyreAtom key) = nullptr;
};
VyreSettingsFinders& settingsFinders();
