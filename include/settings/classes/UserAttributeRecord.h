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

// An attribute defined by users, as it is stored in drawings. The record contains the content of the attribute's type
// info as names and strings. This way, it can be kept even while the class of the type info isn't loaded.
struct UserAttributeRecord {
    UserAttributeRecord() = default;
    UserAttributeRecord(VyreAtom id, const VyreAttributeTypeInfo& info, OxDbDatabase* drawing);
    bool operator==(const UserAttributeRecord&) const = default;
    // Returns a record that contains only what follows from the attribute's kind. `typeInfoClass` is empty if users
    // can't choose this kind.
    static UserAttributeRecord plainOf(VyreAtom id);

    // Returns null if the class of the type info isn't loaded.
    std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() const;

    // If `typeInfoClass` is empty, the fields after it aren't filed.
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
    std::uint32_t subCategory = 0;  // for an expression: the kind of object that it is for

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);
};
