#pragma once

#include <vector>

#include "runtime/OxRxService.h"

class OxDbObject;

// What the product's user-interface module brings for the property palette. Without it, objects can only be read.
//
// ObjectProperties.mox publishes it while it is loaded:
//
//     auto* properties = dynamic_cast<ObjectProperties*>(oxrxServiceDictionary()->at(ObjectProperties::key));
class ObjectProperties : public OxRxService {
public:
    static constexpr char16_t key[] = u"ObjectProperties";

    // The editors show values as texts. References can be chosen from a list only while this is off.
    virtual void showValuesAsText(bool asText) = 0;
    // What the user was told last; empty when there was nothing since the last question.
    virtual CString takeMessage() = 0;

    virtual CString nameOf(OxDbObject& object) const = 0;
    // For what shows an object of another drawing: which drawing, and whether it is up to date. Empty for all else.
    virtual CString sourceOf(OxDbObject& object) const = 0;

    struct Setting {
        CString category, name, value;
    };
    // The settings of the drawing that say how the object's values are shown.
    virtual std::vector<Setting> settingsOf(OxDbObject& object) const = 0;
    // What the dialog of these settings does. False when the unit isn't one of a drawing's.
    virtual bool changeDrawingUnit(OxDbObject& object, const CString& unit) const = 0;
};
