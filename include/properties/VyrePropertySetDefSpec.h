#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "palette/OwnedVariant.h"
#include "runtime/OxDbObjectId.h"
#include "text/KivRmStringList.h"

class VyreAttribute;

// Flags of a property in a property set. `first` means that the framework computes the value, `second` that the
// property is visible, and `third` that it is locked.
struct VyrePropertyFlags {
    bool first = false, second = false, third = false;
};

// Makes values of product objects available to the platform's other programs. These programs can't read the product's
// attributes, but they can read property sets: named groups of values that are attached to an object.
//
// A specification defines the properties of a set and how their values are determined. `writePropertySet` creates the
// definition of the set if the drawing has none, and stores the values with the object:
//
//     VyrePropertySetDefSpec signs{.name = u"Signs", .formatObject = sign};
//     signs.addAppliesTo(u"VyreDbRoadSign");
//     signs.addDistanceProperty(u"Height", 0.5);
//     signs.writePropertySet(sign);
//
// The functions stop at the first failure. Values that were written before are kept.
class VyrePropertySetDefSpec {
public:
    using Flags = VyrePropertyFlags;
    // Types of properties that have a default value. A property can also have another type of the framework, but then
    // has no default value.
    enum DataType : std::int32_t { Integer, Real, Text, TrueFalse };
    // Determines the value of a property when `specification` is written. Returns false if the property has no value.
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
    // Add properties whose values are text. Numbers are formatted like the values of `formatObject`, which is an entity
    // or a settings node. The text of a distance or station is empty if there is no format object or if the number
    // isn't finite.
    void addDistanceProperty(const CString& name, double distance, Flags flags = {});
    void addStationProperty(const CString& name, OxDbObjectId alignment, double station, Flags flags = {});
    void addNameProperty(const CString& name, OxDbObjectId object, Flags flags = {});
    void addTextProperty(const CString& name, const CString& text, Flags flags = {});

    // Sets `definition` to the drawing's definition with this name. Creates the definition if it is missing, but
    // doesn't change an existing one.
    void ensureDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    // Changes the drawing's existing definition with this name to match this description. Objects keep the values that
    // they have. Sets `definition` to the null id if there is no such definition.
    void updateDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    void writePropertySet(OxDbObjectId object) const;

    CString name = {};
    OxDbObjectId formatObject = {};
    bool firstFlag = false, secondFlag = false;
    KivRmStringList appliesTo = {};
    std::vector<Property> properties = {};
};

// --- shortcuts for creating definitions ---

struct VyrePropertyWithFlag {
    CString name;
    bool flag;
    std::int32_t dataType;
};
struct VyrePlainProperty {
    CString name;
    std::int32_t dataType;
};
// Create or update a definition without a `VyrePropertySetDefSpec`. `VyrePropertyFlags::first` is set for all
// properties except the last `trailingCount` ones.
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
// Returns the names of the properties in the object's property set `setName`. Ignores the case of the set's name.
std::vector<CString> GetPropertyNames(OxDbObjectId object, const CString& setName);
// Sets `dataType` to the type of a property. `path` has the form "Definition:Property", and its case is ignored.
// Returns false if there is no such property.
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

// Stores the values in a property set of the object. Attaches the set to the object if it is missing. Integers that
// don't fit into 32 bits, VT_I1 and VT_I2 are stored as real numbers. Only numbers, strings and Booleans are written. A
// property called "Geometry" is never written.
void AttachPropertySetValues(OxDbObjectId object, OxDbObjectId definition,
                             const std::vector<VyrePropertyValue>& values);
// The object must be open for write.
void AttachPropertySetValues(OxDbObject* object, OxDbObjectId definition, const std::vector<VyrePropertyValue>& values);
// Adds the values of the object's property sets to `sets`, with one entry for each set. Values that the framework
// computes are left out.
void getPropertySetValues(const OxDbObject* object, std::vector<VyrePropertySetValues>& sets);
// Reads only the property set with this definition. `sets` receives its values, and `automatic` receives the names of
// the properties that have the flag `first`.
void getPropertySetValues(const OxDbObject* object, OxDbObjectId definition, std::vector<VyrePropertySetValues>& sets,
                          std::set<CString>& automatic);

// Return 0 if the value can't be converted to a number.
double getDouble(const VyreAttribute& attribute);
double getDouble(const VARIANT& value);
CString getString(const VyreAttribute& attribute);
// Throws `_com_error` if the value can't be converted to text.
CString getString(const VARIANT& value);

// --- paths of properties ---
// Text in a drawing can refer to a property by its path. VyreDbUsedPropertySetPathHost stores these paths in the
// drawing.

// Records the paths of all properties in the drawing, so that other modules can offer them to users who write text.
// Returns false if the paths can't be read or recorded.
bool updatePropertySetPaths(OxDbDatabase* drawing);
// Removes the recorded paths of properties that don't exist, except for paths that text refers to. Each drawing is
// checked only once, unless `force` is set. The remaining paths keep their numbers, because text refers to a path by
// its number. If a definition exists but can't be opened now, the paths of its properties are kept.
void refreshPropertySetDefinitionCache(OxDbDatabase* drawing, bool force);
// Determines whether the next file of the drawing contains the paths that `refreshPropertySetDefinitionCache` would
// remove. The drawing itself isn't changed, because undo may restore their properties after the drawing was saved.
void leaveUnusedPathsOutOfFile(OxDbDatabase* drawing, bool leaveOut);
