#pragma once

#include <vector>

#include "runtime/OxRxService.h"

class OxDbObject;

// A service for the property palette, which the product's user-interface module provides. Without that module, users
// can't edit the properties of objects.
//
// The service is published while ObjectProperties.mox is loaded:
//
//     auto* properties = dynamic_cast<ObjectProperties*>(oxrxServiceDictionary()->at(ObjectProperties::key));
class ObjectProperties : public OxRxService {
public:
    static constexpr char16_t key[] = u"ObjectProperties";

    // Sets whether property values are shown as text. While they are, there is no list to choose a referenced object
    // from.
    virtual void showValuesAsText(bool asText) = 0;
    // Returns the last message to the user and forgets it. Returns an empty string if there was none since the last
    // call.
    virtual CString takeMessage() = 0;

    virtual CString nameOf(OxDbObject& object) const = 0;
    // If the object shows an object of another drawing, returns the name of that drawing and whether the data are up to
    // date. Otherwise, returns an empty string.
    virtual CString sourceOf(OxDbObject& object) const = 0;

    struct Setting {
        CString category, name, value;
    };
    // Returns the drawing's settings that determine how the object's values are shown, such as units and precision.
    virtual std::vector<Setting> settingsOf(OxDbObject& object) const = 0;
    // Sets the unit in which the drawing is measured. Returns false if `unit` isn't the name of a drawing unit.
    virtual bool changeDrawingUnit(OxDbObject& object, const CString& unit) const = 0;
};
