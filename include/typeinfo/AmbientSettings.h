#pragma once

#include "atoms/VyreAtom.h"
#include "database/OxDbObjectId.h"

// Where type infos find the settings of a drawing when no object is given. They read them through the node's attribute
// bin (attributes/ObjectAttributeBin.h), like those of any object.

// The drawing whose settings count for this one: itself, or the working one for null. A drawing that is being saved
// gets no settings of its own meanwhile; without any, the working drawing's count.
OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing);

// That drawing's root settings node, made when it is missing. The null id when there is none to be had.
OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing);
// The given drawing's own root settings node and no other's, made when it is missing; the null id for null.
OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing);
// The node with what all entities of the drawing have in common.
OxDbObjectId getEntitySettingsNodeId(OxDbDatabase* drawing);
// The node of that key among the drawing's styles; none is made.
OxDbObjectId getStyleNodeId(OxDbDatabase* drawing, VyreAtom key);

// The settings tree installs what finds its nodes when it starts; the former finder comes back. Before that, no drawing
// has settings.
using VyreRootSettingsFinder = OxDbObjectId (*)(OxDbDatabase* drawing, bool create);
VyreRootSettingsFinder setRootSettingsFinder(VyreRootSettingsFinder finder);
VyreRootSettingsFinder setEntitySettingsFinder(VyreRootSettingsFinder finder);
using VyreStyleNodeFinder = OxDbObjectId (*)(OxDbDatabase* drawing, VyreAtom key);
VyreStyleNodeFinder setStyleNodeFinder(VyreStyleNodeFinder finder);
