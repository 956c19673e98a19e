#pragma once

#include <map>
#include <vector>

#include "dbobject/base/VyreDbObject.h"

// Maps fields of a data source to properties of entities, separately for each class of entities.
//
// `VyreDbEntity::applyDataSourceMapping` reads the fields from a property set of the entity. If a value doesn't have
// the type of the attribute, the attribute gets its default value. For example, a string sets a length to 0. A name can
// come from a string or a whole number.
class VyreDbMappingClass : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbMappingClass);

    struct Entry {
        CString sourceField;
        CString targetProperty;  // global name of the attribute
        bool operator==(const Entry&) const = default;
    };

    // The name of the property set that contains the fields.
    void propertySetName(CString& name) const;
    void setPropertySetName(const CString& name);
    // Returns the entries of the class in the order in which they were added. Entries of base classes aren't included.
    void entriesOf(std::vector<Entry>& entries, const OxRxClass* oxClass) const;
    void addEntry(const OxRxClass* oxClass, const CString& sourceField, const CString& targetProperty);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    CString propertySetName_;
    // The key is the name of the class, so that entries of classes whose module isn't loaded are kept.
    std::map<CString, std::vector<Entry>> entries_;
};
