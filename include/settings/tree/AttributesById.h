#pragma once

#include "attributes/VyreAttributeBin.h"

class KivULongPtrList;

// The attributes of any object for callers that hold its id: each opens the object, asks its bin (VyreAttributeBin.h),
// and closes it.
//
//     const double scale = getObjectAttributeDouble(settings, kSettingsDrawingScale);
//     if (setObjectAttributeDouble(settings, kSettingsDrawingScale, 500)) …  // a status: 0 when done
//
// The status is that of the open, `eWrongObjectType` for an object without attributes, else the bin's; then getters
// answer the type's zero.

// The name here, the type, and the bin's name for it.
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

// Of any type. The caller sets the id.
bool getObjectAttribute(OxDbObjectId object, VyreAttribute& attribute,
                        const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
Quarn::ErrorStatus setObjectAttribute(OxDbObjectId object, const VyreAttribute& attribute,
                                      const VyreAttributeTableKey& key = vyreDefaultAttributeKey);

// The flag beside the value.
bool getObjectAttributeFlag(OxDbObjectId object, std::uint32_t id);
void setObjectAttributeFlag(OxDbObjectId object, std::uint32_t id, bool flag);

// These append ids: of all attributes, of those for texts, for name templates, and of the object's collections.
void getObjectAttributes(OxDbObjectId object, KivULongList& ids,
                         const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
void getObjectAttributesEx(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key, bool flag);
void getObjectNameTemplateAttrIds(OxDbObjectId object, KivULongList& ids,
                                  const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
// Answers how many there were; 0xFFFFFFFF for an object without attributes.
std::uint32_t getObjectCollectionAttrIds(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key,
                                         bool flag);
// What the bin answers in its two places that are kept for other modules; false and 0xFFFFFFFF for an object without
// attributes.
bool getObjectReserved25(OxDbObjectId object);
std::uint32_t getObjectReserved29(OxDbObjectId object);
