#pragma once

#include <functional>

#include "database/ObjectFields.h"
#include "framework/KivDict.h"
#include "palette/OwnedVariant.h"
#include "text/KivRmStringList.h"

class KivPropertySet;

// Property sets are properties that users add to objects. A definition lists the properties of a set. Each object that
// the set is attached to has its own values, which are stored in a dictionary within the object's extension dictionary.

// One property of a definition.
class KivPropertyDefinition {
public:
    enum DataType : std::int32_t { Integer, Real, Text, TrueFalse };  // other numbers are stored unchanged

    CString name, description;
    std::int32_t dataType = Text;
    OwnedVariant defaultValue;
    bool isVisible = false, isLocked = false, isAutomatic = false;
    // Position in lists, counted from 1.
    std::int32_t position = 0;

    // Unique in its definition, and never used again for another property.
    std::int32_t id() const { return id_; }
    // Computes the value of a property that is derived from the object itself. Returns `eNotApplicable` for all other
    // properties.
    Quarn::ErrorStatus computeValue(const OxDbObject& object, VARIANT& value) const {
        return compute ? compute(object, value) : Quarn::eNotApplicable;
    }
    std::function<Quarn::ErrorStatus(const OxDbObject&, VARIANT&)> compute;

private:
    friend class KivPropertySetDefinition;
    std::int32_t id_ = 0;
};

// The definition of a property set. Definitions are records of the dictionary "KIV_PROPERTY_SET_DEFS".
class KivPropertySetDefinition : public KivDbDictRecord {
public:
    OXRX_DECLARE_MEMBERS(KivPropertySetDefinition);

    int count() const { return static_cast<int>(properties_.size()); }
    // Returns null if the index is out of range.
    const KivPropertyDefinition* at(int index) const;
    // Ignores case. Returns null if there is no such property.
    const KivPropertyDefinition* find(const CString& name) const;
    // Adds a property. If there is one of the same name, ignoring case, the new one replaces it and gets its id. So
    // objects keep their values when a definition is updated. Returns `eNullObjectPointer` if `property` is null.
    Quarn::ErrorStatus add(std::unique_ptr<KivPropertyDefinition> property);
    // Called after this definition has replaced another one. Adds that definition's properties in their former order
    // and with their former ids, so that objects keep their values.
    void takeOver(const KivPropertySetDefinition& replaced);
    // Sets the position of the property in lists.
    Quarn::ErrorStatus setPosition(const KivPropertyDefinition& property, std::int32_t position);

    OXDB_FIELD(bool, appliesToObjects, setAppliesToObjects, true);
    OXDB_FIELD(bool, isLocked, setLocked, false);

public:
    // Names of the classes that this set is meant for. They only affect the lists from which users choose: a set can be
    // attached to any object.
    const std::vector<CString>& appliesTo() const { return appliesTo_; }
    void setAppliesTo(const KivRmStringList& classNames, bool = false);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    std::vector<std::unique_ptr<KivPropertyDefinition>> properties_;
    std::vector<CString> appliesTo_;
    std::int32_t lastId_ = 0;
};

// An argument of all functions that access values. It has no effect.
struct KivValueContext {
    KivValueContext(const void*, int) {}
};

// An object's value for one property. It is stored exactly as it was set, whatever the data type of the property is.
class KivPropertyData {
public:
    KivPropertyData(KivPropertySet& set, std::int32_t propertyId, std::int32_t kind, OwnedVariant value)
        : set_(set), propertyId_(propertyId), kind_(kind), value_(std::move(value)) {}

    std::int32_t propertyId() const { return propertyId_; }
    // The data type of the property. 6 and 7 mark computed values.
    std::int32_t kind() const { return kind_; }
    void prepare(const KivValueContext&) {}
    // Returns `eInvalidInput` for values that can't be filed: arrays, objects and exact decimals.
    Quarn::ErrorStatus set(const VARIANT& value, const KivValueContext&);
    Quarn::ErrorStatus get(VARIANT& value, const KivValueContext&) const;

private:
    friend class KivPropertySet;
    KivPropertySet& set_;
    std::int32_t propertyId_, kind_;
    OwnedVariant value_;
};

// The values of one object for one definition, in the order of the definition's properties.
//
// If a set is copied into a drawing that already has a definition of the same name, it uses that definition from then
// on. Its values are assigned to the properties with the same names, ignoring case. Missing properties are added to the
// definition, but other objects that have the set don't get values for them.
class KivPropertySet : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivPropertySet);

    OxDbObjectId definitionId() const { return definition_; }
    void setDefinitionId(OxDbObjectId definition);
    // Adds the default value of each property that has no value yet.
    Quarn::ErrorStatus addMissingData();
    // Assigns the values, which belong to the definition `former`, to the properties of the set's present definition.
    Quarn::ErrorStatus adaptValuesFrom(const KivPropertySetDefinition& former);

    int count() const { return static_cast<int>(data_.size()); }
    // Returns -1 if the set has no value for that property.
    int indexOf(std::int32_t propertyId) const;
    // Returns null if the index is out of range.
    KivPropertyData* at(int index) const;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    OxDbHardPointerId definition_;  // a hard pointer, so that the definition is copied with the set
    std::vector<std::unique_ptr<KivPropertyData>> data_;
};

// Starts the listener that adapts the values of property sets when they are copied.
void kivAdaptCopiedPropertySets();

// Attaches a property set to an object, which must be open for write. If the object already has the set, this only adds
// the values that are missing.
Quarn::ErrorStatus kivAttachPropertySet(OxDbObject& object, OxDbObjectId definition);
// Returns the object's property sets in the order in which they were attached, or `eKeyNotFound` if there are none.
Quarn::ErrorStatus kivPropertySetIds(const OxDbObject& object, std::vector<OxDbObjectId>& ids);
// Finds the object's property set with that definition. Returns `eKeyNotFound` if there is none.
Quarn::ErrorStatus kivPropertySetOf(const OxDbObject& object, OxDbObjectId definition, OxDbObjectId& id);
