#pragma once

#include <functional>

#include "database/ObjectFields.h"
#include "framework/KivDict.h"
#include "palette/OwnedVariant.h"
#include "text/KivRmStringList.h"

class KivPropertySet;

// Properties that users give to objects. A definition says which properties a set has; each object that the set is
// attached to has its own values, in a dictionary of its extension dictionary.

// One property of a definition.
class KivPropertyDefinition {
public:
    enum DataType : std::int32_t { Integer, Real, Text, TrueFalse };  // others are kept

    CString name, description;
    std::int32_t dataType = Text;
    OwnedVariant defaultValue;
    bool isVisible = false, isLocked = false, isAutomatic = false;
    // Where it is shown, from 1 on.
    std::int32_t position = 0;

    // Unique in its definition and never given twice.
    std::int32_t id() const { return id_; }
    // Of properties that are worked out from the object itself; 2 where there is nothing to work out.
    Quarn::ErrorStatus computeValue(const OxDbObject& object, VARIANT& value) const {
        return compute ? compute(object, value) : Quarn::eNotApplicable;
    }
    std::function<Quarn::ErrorStatus(const OxDbObject&, VARIANT&)> compute;

private:
    friend class KivPropertySetDefinition;
    std::int32_t id_ = 0;
};

// A record of the dictionary "KIV_PROPERTY_SET_DEFS".
class KivPropertySetDefinition : public KivDbDictRecord {
public:
    OXRX_DECLARE_MEMBERS(KivPropertySetDefinition);

    int count() const { return static_cast<int>(properties_.size()); }
    // Null for a bad index.
    const KivPropertyDefinition* at(int index) const;
    // Whatever its case; null when there is none.
    const KivPropertyDefinition* find(const CString& name) const;
    // One of the same name, whatever its case, is replaced in its place and keeps its id: so an updated definition
    // finds the values that objects have. `eNullObjectPointer` for null.
    Quarn::ErrorStatus add(std::unique_ptr<KivPropertyDefinition> property);
    // Sets where the property is shown.
    Quarn::ErrorStatus setPosition(const KivPropertyDefinition& property, std::int32_t position);

    OXDB_FIELD(bool, appliesToObjects, setAppliesToObjects, true);
    OXDB_FIELD(bool, isLocked, setLocked, false);

public:
    // Names of classes, for the user's lists: attaching doesn't check them.
    const std::vector<CString>& appliesTo() const { return appliesTo_; }
    void setAppliesTo(const KivRmStringList& classNames, bool = false);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    std::vector<std::unique_ptr<KivPropertyDefinition>> properties_;
    std::vector<CString> appliesTo_;
    std::int32_t lastId_ = 0;
};

// Given with every value; it has no effect.
struct KivValueContext {
    KivValueContext(const void*, int) {}
};

// The value that an object has for one property. It is kept as it is given, whatever the property's data type.
class KivPropertyData {
public:
    KivPropertyData(KivPropertySet& set, std::int32_t propertyId, std::int32_t kind, OwnedVariant value)
        : set_(set), propertyId_(propertyId), kind_(kind), value_(std::move(value)) {}

    std::int32_t propertyId() const { return propertyId_; }
    // The data type; 6 and 7 mark values that are computed.
    std::int32_t kind() const { return kind_; }
    void prepare(const KivValueContext&) {}
    // `eInvalidInput` for what can't be filed: arrays, objects and exact decimals.
    Quarn::ErrorStatus set(const VARIANT& value, const KivValueContext&);
    Quarn::ErrorStatus get(VARIANT& value, const KivValueContext&) const;

private:
    friend class KivPropertySet;
    KivPropertySet& set_;
    std::int32_t propertyId_, kind_;
    OwnedVariant value_;
};

// The values of one object for one definition, in the order of its properties.
//
// A copy may come under a definition of the same name that its drawing had already. Its values then go to the
// properties of the same names, whatever the case; a value without such a property is dropped.
class KivPropertySet : public KivDbObject {
public:
    OXRX_DECLARE_MEMBERS(KivPropertySet);

    OxDbObjectId definitionId() const { return definition_; }
    void setDefinitionId(OxDbObjectId definition);
    // Gives each property that has no value yet its default.
    Quarn::ErrorStatus addMissingData();
    // Makes values that belong to another definition those of this one, in the way that copies need.
    Quarn::ErrorStatus takeOverFrom(const KivPropertySetDefinition& former);

    int count() const { return static_cast<int>(data_.size()); }
    // -1 without that property.
    int indexOf(std::int32_t propertyId) const;
    // Null for a bad index.
    KivPropertyData* at(int index) const;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    OxDbHardPointerId definition_;  // so the definition travels with a copied set
    std::vector<std::unique_ptr<KivPropertyData>> data_;
};

// Has copied sets take over their values, from now on.
void kivWatchPropertySetCopies();

// The object must be open for write. A set that is there stays, and gets data for newer properties.
Quarn::ErrorStatus kivAttachPropertySet(OxDbObject& object, OxDbObjectId definition);
// In the order of attaching; `eKeyNotFound` when there are none.
Quarn::ErrorStatus kivPropertySetIds(const OxDbObject& object, std::vector<OxDbObjectId>& ids);
// `eKeyNotFound` when the object has no set of that definition.
Quarn::ErrorStatus kivPropertySetOf(const OxDbObject& object, OxDbObjectId definition, OxDbObjectId& id);
