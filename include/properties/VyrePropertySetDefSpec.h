#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "palette/OwnedVariant.h"
#include "runtime/OxDbObjectId.h"
#include "text/KivRmStringList.h"

class VyreAttribute;

// Flags of the framework. `first` means that the framework computes the value, `second` that the property is visible,
// and `third` that it is locked.
struct VyrePropertyFlags {
    bool first = false, second = false, third = false;
};

// Passes values of product objects to the platform's other programs, which only know property sets.
//
// A specification defines the properties of a set and how their values are determined. Writing a property set creates
// its definition if the drawing has none, and stores the values with the object:
//
//     VyrePropertySetDefSpec signs{.name = u"Signs", .formatObject = settings};
//     signs.addAppliesTo(u"VyreDbRoadSign");
//     signs.addDistanceProperty(u"Height", 0.5);
//     signs.writePropertySet(sign);
//
// The functions stop at the first failure. Values that were written before are kept.
class VyrePropertySetDefSpec {
public:
    using Flags = VyrePropertyFlags;
    // Properties of other types have no default value.
    enum DataType : std::int32_t { Integer, Real, Text, TrueFalse };
    // Sets `value`, or returns false if there is none. `specification` is the one that is being written.
    using Getter = std::function<bool(const VyrePropertySetDefSpec& specification, VARIANT& value)>;

    struct Property {
        CString name;
        std::int32_t dataType = Text;
        Getter getter;
        Flags flags;
    };

    void addAppliesTo(const CString& className) { appliesTo.add(className, true); }
    void addAppliesTo(const OxRxClass* objectClass);
    void addProperty(const CString& name, std::int32_t dataType, Getter getter = {}, Flags flags = {});
    // Add properties whose values are text, formatted by the settings of `formatObject`. Distances and stations are
    // empty strings if there is no format object or if the number isn't finite.
    void addDistanceProperty(const CString& name, double distance, Flags flags = {});
    void addStationProperty(const CString& name, OxDbObjectId alignment, double station, Flags flags = {});
    void addNameProperty(const CString& name, OxDbObjectId object, Flags flags = {});
    void addTextProperty(const CString& name, const CString& text, Flags flags = {});

    // Returns the definition with this name. Creates it if it is missing, but doesn't change an existing one.
    void ensureDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    // Applies the specification to the existing definition, whose properties keep their values. Doesn't create a
    // definition.
    void updateDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    void writePropertySet(OxDbObjectId object) const;

    CString name = {};
    OxDbObjectId formatObject = {};
    bool firstFlag = false, secondFlag = false;
    KivRmStringList appliesTo = {};
    std::vector<Property> properties = {};
};

// --- shortcuts for properties without getters ---

// `first` is off for the last `trailingCount` properties, and on for all others.
struct VyrePropertyWithFlag {
    CString name;
    bool flag;
    std::int32_t dataType;
};
struct VyrePlainProperty {
    CString name;
    std::int32_t dataType;
};
void EnsurePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePropertyWithFlag>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag);
void EnsurePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePlainProperty>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag1, bool flag2);
void UpdatePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePropertyWithFlag>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag);

// --- queries ---

bool PropertySetDefExists(OxDbDatabase* drawing, const CString& displayName);
// Returns the properties of the object's first set with this name. Ignores case.
std::vector<CString> GetPropertyNames(OxDbObjectId object, const CString& setName);
// `path` is "Definition:Property". Ignores case.
bool getPropertyType(OxDbDatabase* drawing, const CString& path, std::int32_t& dataType);

// --- values ---

struct VyrePropertyValue {
    CString name;
    std::int32_t reserved = 0;
    OwnedVariant value;
};
struct VyrePropertySetValues {
    CString definition;
    std::vector<std::pair<CString, OwnedVariant>> values;
};

// Adds the property set to the object if it is missing, and stores the values. Integers that don't fit into 32 bits,
// VT_I1 and VT_I2 are stored as real numbers. Values of other types than numbers, strings and Booleans aren't written,
// nor is a property called "Geometry".
void AttachPropertySetValues(OxDbObjectId object, OxDbObjectId definition,
                             const std::vector<VyrePropertyValue>& values);
// The object must be open for write.
void AttachPropertySetValues(OxDbObject* object, OxDbObjectId definition, const std::vector<VyrePropertyValue>& values);
// Appends an entry for each property set. Values that the framework computes are left out.
void getPropertySetValues(const OxDbObject* object, std::vector<VyrePropertySetValues>& sets);
// Adds the names of the properties whose first flag is on to `automatic`.
void getPropertySetValues(const OxDbObject* object, OxDbObjectId definition, std::vector<VyrePropertySetValues>& sets,
                          std::set<CString>& automatic);

// Return 0 if the value can't be converted to a number.
double getDouble(const VyreAttribute& attribute);
double getDouble(const VARIANT& value);
CString getString(const VyreAttribute& attribute);
// Throws `_com_error` if the value can't be converted to text.
CString getString(const VARIANT& value);

// --- property paths that the text in a drawing can refer to: VyreDbUsedPropertySetPathHost ---

// Records the paths of all properties in the drawing, for modules that offer them to users who write text. Returns
// false if the paths can't be read or recorded.
bool updatePropertySetPaths(OxDbDatabase* drawing);
// Removes the paths of properties that no longer exist. Does this only once for each drawing, unless `force` is set.
// All other paths keep the numbers by which text refers to them, even if their definition can't be opened now.
void refreshPropertySetDefinitionCache(OxDbDatabase* drawing, bool force);
