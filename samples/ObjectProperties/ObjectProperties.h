#pragma once

#include <vector>

#include "runtime/OxRxService.h"

class OxDbObject;

// Objects as users see them, for hosts that know no class of the product: names, and attributes as text.
//
// ObjectProperties.mox publishes it while it is loaded:
//
//     auto* properties = dynamic_cast<ObjectProperties*>(oxrxServiceDictionary()->at(ObjectProperties::key));
class ObjectProperties : public OxRxService {
public:
    static constexpr char16_t key[] = u"ObjectProperties";

    struct Property {
        CString category, name, value;
        bool operator==(const Property&) const = default;
    };

    virtual CString nameOf(OxDbObject& object) const = 0;
    // Only those that have a value; none for objects without attributes.
    virtual std::vector<Property> propertiesOf(OxDbObject& object) const = 0;
    // The settings of the drawing that say how the object's values are shown.
    virtual std::vector<Property> settingsOf(OxDbObject& object) const = 0;
    // What the dialog of these settings does. False when the unit isn't one of a drawing's.
    virtual bool changeDrawingUnit(OxDbObject& object, const CString& unit) const = 0;
    // Reads, checks and sets what a user typed for an object that is open for write. Empty, or why it is refused.
    virtual CString type(OxDbObject& object, const CString& name, const CString& text) const = 0;
};
