#pragma once

#include "attributes/VyreAttributeBin.h"

class KivULongPtrList;

// Attribute access for callers that have an object's id. Each function opens the object, calls its attribute bin
// (VyreAttributeBin.h), and closes it.
//
//     const double scale = getObjectAttributeDouble(settings, kSettingsDrawingScale);
//     if (setObjectAttributeDouble(settings, kSettingsDrawingScale, 500)) …  // a status: 0 on success
//
// The status says why the object can't be opened, is `eWrongObjectType` if the object has no attributes, or comes from
// the bin. If it isn't 0, getters return 0 or an empty value.

// For each type: the ending of the function names here, the C++ type, and the ending of the bin's function names.
// clang-format off
#define VYRE_ATTRIBUTES_BY_ID(entry)                                              \
    entry(Int, std::int32_t, Int)              entry(Bool, bool, Bool)            \
    entry(String, CString, String)             entry(Atom, VyreAtom, Atom)        \
    entry(Id, OxDbObjectId, ObjectId)          entry(Int64, std::int64_t, Int64)  \
    entry(Double, double, Double)              entry(DoubleArray, OxArray<double>, DoubleArray) \
    entry(Point2d, OxGePoint2d, Point2d)       entry(Vector2d, OxGeVector2d, Vector2d) \
    entry(Point3d, OxGePoint3d, Point3d)       entry(Vector3d, OxGeVector3d, Vector3d) \
    entry(ULongList, KivULongList, ULongList)  entry(ULongPtrList, KivULongPtrList, ULongPtrList)
// clang-format on

#define VYRE_DECLARE_BY_ID(Name, Type, _)                                                                      \
    Type getObjectAttribute##Name(OxDbObjectId object, std::uint32_t id, Quarn::ErrorStatus* status = nullptr, \
                                  const VyreAttributeTableKey& key = vyreDefaultAttributeKey);                 \
    Quarn::ErrorStatus setObjectAttribute##Name(OxDbObjectId object, std::uint32_t id, const Type& value,      \
                                                const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
VYRE_ATTRIBUTES_BY_ID(VYRE_DECLARE_BY_ID)
#undef VYRE_DECLARE_BY_ID

// Get or set a value of any type. `attribute` contains the attribute's id.
bool getObjectAttribute(OxDbObjectId object, VyreAttribute& attribute,
                        const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
Quarn::ErrorStatus setObjectAttribute(OxDbObjectId object, const VyreAttribute& attribute,
                                      const VyreAttributeTableKey& key = vyreDefaultAttributeKey);

// Access to the flag that is stored with each value.
bool getObjectAttributeFlag(OxDbObjectId object, std::uint32_t id);
void setObjectAttributeFlag(OxDbObjectId object, std::uint32_t id, bool flag);

// These append ids: of all attributes, of those that can be shown in text, of those for name templates, and of the
// attributes of the object's collections.
void getObjectAttributes(OxDbObjectId object, KivULongList& ids,
                         const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
void getObjectAttributesEx(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key, bool flag);
void getObjectNameTemplateAttrIds(OxDbObjectId object, KivULongList& ids,
                                  const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
// Returns the number of ids added, or 0xFFFFFFFF if the object has no attributes.
std::uint32_t getObjectCollectionAttrIds(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key,
                                         bool flag);
// These call two functions of the bin that are reserved for other modules. They return false and 0xFFFFFFFF if the
// object has no attributes.
bool getObjectReserved25(OxDbObjectId object);
std::uint32_t getObjectReserved29(OxDbObjectId object);
