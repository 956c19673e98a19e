#pragma once

#include <map>
#include <vector>

#include "dbobject/base/VyreDbObject.h"

// Which fields of a data source become which properties of entities, class by class.
//
// `VyreDbEntity::applyDataSourceMapping` takes the fields from the entity's property set. A field's value must be of
// the attribute's kind, or the attribute gets its default: lengths are 0 after a whole number.
class VyreDbMappingClass : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbMappingClass);

    struct Entry {
        CString sourceField;
        CString targetProperty;  // the attribute's global name
        bool operator==(const Entry&) const = default;
    };

    // The property set that holds the fields.
    void propertySetName(CString& name) const;
    void setPropertySetName(const CString& name);
    // In their order; those of parent classes don't count.
    void entriesOf(std::vector<Entry>& entries, const OxRxClass* oxClass) const;
    void addEntry(const OxRxClass* oxClass, const CString& sourceField, const CString& targetProperty);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    CString propertySetName_;
    // By name, so that classes whose module isn't loaded keep theirs.
    std::map<CString, std::vector<Entry>> entries_;
};
