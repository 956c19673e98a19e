#pragma once

#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"
#include "settings/base/SettingIds.h"
#include "text/CString.h"

class IVyreAttributeBin;

// The settings of drawings, for the rooms below the settings tree.
//
// Settings are attributes of the tree's nodes. They are read through a node's attribute bin, like those of any object:
//
//     readObjectSetting(getAmbientSettingsNodeId(drawing), kSettingsDrawingUnit)

// A single setting of an object, as it applies there; the kind's default when there is none.
VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id);
VyreAttribute readSetting(const IVyreAttributeBin* attributes, std::uint32_t id);

// The drawing whose settings count for this one: itself, or the working one for null. A drawing that is being saved
// gets no settings of its own meanwhile; without any, the working drawing's count.
OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing);
// That drawing's root settings node, made when it is missing. The null id when there is none to be had.
OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing);
// The given drawing's own root settings node and no other's; the null id for null. `create`: made when it is missing.
OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing, bool create = true);
// The node with what all objects of a class share: defaults, attributes that users have defined, expressions. Null
// where the drawing has none, and for null. `create`: makes it then.
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
// The node of that key among the drawing's styles; none is made.
OxDbObjectId findStyleNode(OxDbDatabase* drawing, VyreAtom key);

// What finds them. The rooms above put their functions in when they start; until then no drawing has settings. None is
// asked without a drawing.
struct VyreSettingsFinders {
    OxDbObjectId (*rootNode)(OxDbDatabase* drawing, bool create) = nullptr;
    OxDbObjectId (*classNode)(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) = nullptr;
    OxDbObjectId (*styleNode)(OxDbDatabase* drawing, VyreAtom key) = nullptr;
};
VyreSettingsFinders& settingsFinders();
