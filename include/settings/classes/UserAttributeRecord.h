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

// A user's attribute as drawings keep it: what its type info says, by names and texts. So it outlives a session in
// which the class of the type info isn't loaded.
struct UserAttributeRecord {
    UserAttributeRecord() = default;
    UserAttributeRecord(VyreAtom id, const VyreAttributeTypeInfo& info, OxDbDatabase* drawing);
    bool operator==(const UserAttributeRecord&) const = default;
    // What can be said of an attribute by its kind alone. Without the name of a class when users can't choose the kind.
    static UserAttributeRecord plainOf(VyreAtom id);

    // Null while its class isn't loaded.
    std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() const;

    // Without the name of a class, only id and name are filed.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const;

    VyreAtom id;
    CString typeInfoClass;
    CString resultClass;  // of the type info that shows what an expression gives
    bool hasClassValue = true;
    std::optional<UserAttributeRange> range;
    std::vector<CString> valueNames;  // of an enumeration
    OxDbHardPointerId definition;
    bool isReadOnly = false;
    CString displayName, description;
    VyreAtom category;
    std::uint32_t subCategory = 0;  // of an expression: the kind of object that it is for

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);
};
