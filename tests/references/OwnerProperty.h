/*
 * Writes a property by going from its definition to the set attached to the object and then to the
 * value, and reads it back by its qualified name.
 */
#pragma once

#include <gtest/gtest.h>

#include "VyreDbRoadSign.h"
#include "framework/KivDict.h"
#include "framework/KivPropertySets.h"
#include "palette/ComObject.h"

// Sets the property "Roads:Owner" of an object, and creates its definition if necessary.
inline void setOwner(OxDbObject& object, const CString& owner) {
    KivDict definitions(u"KIV_PROPERTY_SET_DEFS", KivPropertySetDefinition::desc(), 0, false, object.database());
    OxDbObjectId roads, set;
    // A status other than zero means that the drawing has no such definition yet. A second object
    // in the same drawing reuses the first one's.
    if (definitions.idOf(u"Roads", roads)) {
        auto* const definition = static_cast<KivPropertySetDefinition*>(definitions.newRecord());
        ASSERT_EQ(definitions.add(u"Roads", definition), Quarn::eOk);
        auto property = std::make_unique<KivPropertyDefinition>();
        property->name = u"Owner";
        EXPECT_EQ(definition->add(std::move(property)), Quarn::eOk);
        roads = definition->objectId();
        definition->close();
    }
    EXPECT_EQ(kivAttachPropertySet(object, roads), Quarn::eOk);
    EXPECT_EQ(kivPropertySetOf(object, roads, set), Quarn::eOk);
    OwnedVariant value;
    putText(*value.out(), owner);
    // Index 0 is Owner, the one property that the definition gets above.
    EXPECT_EQ(SmartObject<KivPropertySet>(set, OxDb::kForWrite)->at(0)->set(*value, {nullptr, 0}), Quarn::eOk);
}

inline CString ownerOf(OxDbObjectId entity) {
    VyreAttribute value;
    CString owner;  // found although the name has another case
    // The string stays empty if no value is found.
    if (OpenedObject<VyreDbRoadSign>(entity)->impForRead()->getPropertySetValue(u"roads:OWNER", value))
        value.getString(owner);
    return owner;
}
