#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "atoms/VyreAtom.h"
#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class VyreAttributeTypeInfo;

struct UserAttributeBound {
    VyreAttribute value;
    bool isIncluded = false;
    bool operator==(const UserAttributeBound&) const = default;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const {
        return value.dwgOut(filer, version, isIncluded);
    }
};
struct UserAttributeRange {
    UserAttributeBound minimum, maximum;
    bool operator==(const UserAttributeRange&) const = default;
    void fields(auto& record, int /*version*/) {
        record.value(minimum);
        record.value(maximum);
    }
};

// The definition of an attribute that users have added, as it is stored in drawings. It contains everything that is
// needed to create the attribute's type info, which says how users see and change the value. The class of the type info
// is stored by name, so the definition is kept even if the module that contains this class isn't loaded.
struct UserAttributeRecord {
    UserAttributeRecord() = default;
    UserAttributeRecord(VyreAtom id, const VyreAttributeTypeInfo& info, OxDbDatabase* drawing);
    bool operator==(const UserAttributeRecord&) const = default;
    // Returns the default definition for the attribute's kind of value, such as text or number. In the result,
    // `typeInfoClass` is empty if users can't add attributes of this kind.
    static UserAttributeRecord plainOf(VyreAtom id);

    // Creates the type info that the record describes. Returns null if the class of the type info isn't loaded.
    std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() const;

    // Read and write the record. If `typeInfoClass` is empty, the members after it aren't stored.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const;

    VyreAtom id;
    CString typeInfoClass;
    CString resultClass;  // class of the type info that formats the result of an expression
    bool hasClassValue = true;
    std::optional<UserAttributeRange> range;
    std::vector<CString> valueNames;  // names of the values if this is an enumeration
    OxDbHardPointerId definition;
    bool isReadOnly = false;
    CString displayName, description;
    VyreAtom category;
    std::uint32_t subCategory = 0;  // for an expression: the kind of object that can use it

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);
};
