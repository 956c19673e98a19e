#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "palette/OwnedVariant.h"
#include "runtime/OxDbObjectId.h"
#include "text/KivRmStringList.h"

class VyreAttribute;

// What they mean is the framework's: worked out by it, shown, and locked.
struct VyrePropertyFlags {
    bool first = false, second = false, third = false;
};

// Takes values of product objects to the platform's other programs, which know property sets alone.
//
// A specification says what a property set has and where its values come from. Writing it gives the drawing the
// definition, where it is missing, and the object its values:
//
//     VyrePropertySetDefSpec signs{.name = u"Signs", .formatObject = settings};
//     signs.addAppliesTo(u"VyreDbRoadSign");
//     signs.addDistanceProperty(u"Height", 0.5);
//     signs.writePropertySet(sign);
//
// Failures end the operation; values that were written stay.
class VyrePropertySetDefSpec {
public:
    using Flags = VyrePropertyFlags;
    // Values of other types have no default.
    enum DataType : std::int32_t { Integer, Real, Text, TrueFalse };
    // Fills the value, or answers false for none. It gets the definition that is being written.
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
    // These are texts, as the format object's settings show them. Numbers are empty texts without one, and where they
    // aren't finite.
    void addDistanceProperty(const CString& name, double distance, Flags flags = {});
    void addStationProperty(const CString& name, OxDbObjectId alignment, double station, Flags flags = {});
    void addNameProperty(const CString& name, OxDbObjectId object, Flags flags = {});
    void addTextProperty(const CString& name, const CString& text, Flags flags = {});

    // The definition of that name, made where it is missing. One that is there stays as it is.
    void ensureDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    // Applies all this to the definition that is there; its properties keep their values. None is made.
    void updateDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const;
    void writePropertySet(OxDbObjectId object) const;

    CString name = {};
    OxDbObjectId formatObject = {};
    bool firstFlag = false, secondFlag = false;
    KivRmStringList appliesTo = {};
    std::vector<Property> properties = {};
};

// --- short ways, for properties without getters ---

// The first flag of the last `trailingCount` properties is off; of all others it is on.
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

// --- questions ---

bool PropertySetDefExists(OxDbDatabase* drawing, const CString& displayName);
// Of the object's first set of that name, whatever its case.
std::vector<CString> GetPropertyNames(OxDbObjectId object, const CString& setName);
// By "Definition:Property", whatever its case.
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

// Gives the object the set, where it has none. Integers are stored as such where they fit into 32 bits, else as reals;
// reals, texts and truths as they are. Other types aren't written, nor is a property called "Geometry".
void AttachPropertySetValues(OxDbObjectId object, OxDbObjectId definition,
                             const std::vector<VyrePropertyValue>& values);
// The object is open for write.
void AttachPropertySetValues(OxDbObject* object, OxDbObjectId definition, const std::vector<VyrePropertyValue>& values);
// Appends one entry for each set; values that the framework computes are left out.
void getPropertySetValues(const OxDbObject* object, std::vector<VyrePropertySetValues>& sets);
// `automatic`: the names of properties whose first flag is on.
void getPropertySetValues(const OxDbObject* object, OxDbObjectId definition, std::vector<VyrePropertySetValues>& sets,
                          std::set<CString>& automatic);

// 0 for what is no number.
double getDouble(const VyreAttribute& attribute);
double getDouble(const VARIANT& value);
CString getString(const VyreAttribute& attribute);
// Throws `_com_error` for what has no text.
CString getString(const VARIANT& value);

// --- the paths that a drawing's texts use: VyreDbUsedPropertySetPathHost ---

// Enters all paths of the drawing's definitions, for modules that offer them to users who write texts. False when they
// can't be read or kept.
bool updatePropertySetPaths(OxDbDatabase* drawing);
// Removes those that are no more, once for each drawing unless `force` is set. The others keep their numbers. So do the
// paths of a definition that can't be opened now.
void refreshPropertySetDefinitionCache(OxDbDatabase* drawing, bool force);
