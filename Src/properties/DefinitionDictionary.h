#pragma once

#include "database/OxDbObject.h"
#include "framework/KivPropertySets.h"

// Returns the dictionary that contains the property set definitions of a drawing.
inline KivDict propertySetDefinitionsOf(OxDbDatabase* drawing) {
    return KivDict(u"KIV_PROPERTY_SET_DEFS", KivPropertySetDefinition::desc(), 0, false, drawing);
}

// Calls `call` with the path ("Definition:Property") and the definition of each property in the drawing. Stops when a
// call returns true. Returns false if no call did.
template <class Call>
bool forEachPropertyPath(OxDbDatabase* drawing, Call&& call) {
    const KivDict definitions = propertySetDefinitionsOf(drawing);
    std::vector<OxDbObjectId> ids;
    if (!definitions.isUsable() || definitions.ids(ids)) return false;
    for (const OxDbObjectId id : ids) {
        const SmartObject<KivPropertySetDefinition> definition(id);
        for (int i = 0; definition && i < definition->count(); ++i)
            if (call(definition->name() + u":" + definition->at(i)->name, *definition->at(i))) return true;
    }
    return false;
}
