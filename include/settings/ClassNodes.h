#pragma once

#include "database/OxDbObjectId.h"

// The node of a class in the settings tree holds what all objects of the class share: defaults, attributes that users
// have defined, expressions.

// Null where the drawing has no node for the class, and for null. `create`: makes it then.
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);

// The settings tree installs what finds them when it starts. Before that, no class has a node. Answers the former one.
using VyreClassNodeFinder = OxDbObjectId (*)(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create);
VyreClassNodeFinder setClassNodeFinder(VyreClassNodeFinder finder);
