#pragma once

#include <cstdint>

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDatabase;
class OxDbObjectId;
class VyreAttribute;
class VyreAttributeTypeInfo;
class VyreFormatInfo;

// What values and bins ask of the type infos, which know them only by name. The registry of type infos sets itself as
// `registry`; while there is none, no id has a type info.
class AttributeTypeInfos {
public:
    virtual ~AttributeTypeInfos() = default;

    // Exactly that of the id: the drawing's, for a user-defined one, else the process's; or null.
    virtual VyreAttributeTypeInfo* find(std::uint32_t id, OxDbDatabase* drawing) const = 0;
    // Rises with each registration.
    virtual std::uint32_t registrationNumber(const VyreAttributeTypeInfo& info) const = 0;
    // One value more or fewer.
    virtual void countUse(VyreAttributeTypeInfo& info, int change) const = 0;
    // The caller owns it.
    virtual VyreAttributeTypeInfo* duplicate(const VyreAttributeTypeInfo& info) const = 0;
    virtual void format(const VyreAttributeTypeInfo& info, const VyreAttribute& value, const VyreFormatInfo* format,
                        OxDbDatabase* drawing, CString& text) const = 0;
    virtual void format(const VyreAttributeTypeInfo& info, const VyreAttribute& value, const OxDbObjectId& owner,
                        CString& text) const = 0;

    static const AttributeTypeInfos* registry;
};
