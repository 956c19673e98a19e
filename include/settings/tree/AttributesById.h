#pragma once

#include "attributes/VyreAttributeBin.h"

class KivULongPtrList;

// Read and write the attributes of an object whose id is known. Each function opens the object, reads or writes the
// attribute, and closes the object.
//
//     const double scale = getObjectAttributeDouble(settings, kSettingsDrawingScale);
//     if (setObjectAttributeDouble(settings, kSettingsDrawingScale, 500)) …  // a status: 0 on success
//
// If the object can't be opened, the status says why. If the object has no attributes, the status is
// `eWrongObjectType`. Otherwise, it is the status of the object's own function (VyreAttributeBin.h). After a failure,
// getters return 0 or an empty value.

// Lists the types of values for which this header declares functions. For example, the entry (Id, OxDbObjectId,
// ObjectId) declares `getObjectAttributeId`, which returns an OxDbObjectId and calls `getObjectId` of the object.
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

// Get or set a value of any type. The caller must first set the attribute's id in `attribute`.
bool getObjectAttribute(OxDbObjectId object, VyreAttribute& attribute,
                        const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
Quarn::ErrorStatus setObjectAttribute(OxDbObjectId object, const VyreAttribute& attribute,
                                      const VyreAttributeTableKey& key = vyreDefaultAttributeKey);

// Get or set the flag that is stored with each value. In a settings node, the flag locks the value: nodes below this
// one can't change it.
bool getObjectAttributeFlag(OxDbObjectId object, std::uint32_t id);
void setObjectAttributeFlag(OxDbObjectId object, std::uint32_t id, bool flag);

// Append the ids of the object's attributes: all of them (`getObjectAttributes`), those that can be shown in text
// (`getObjectAttributesEx`), or those that can be part of the names of new objects (`getObjectNameTemplateAttrIds`).
void getObjectAttributes(OxDbObjectId object, KivULongList& ids,
                         const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
void getObjectAttributesEx(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key, bool flag);
void getObjectNameTemplateAttrIds(OxDbObjectId object, KivULongList& ids,
                                  const VyreAttributeTableKey& key = vyreDefaultAttributeKey);
// Calls the object's function `getCollectionAttrIds`, which other modules can override to append ids to `ids`. Objects
// of this module append none. Returns the number of ids that were added, or 0xFFFFFFFF if the object has no attributes.
std::uint32_t getObjectCollectionAttrIds(OxDbObjectId object, KivULongList& ids, const VyreAttributeTableKey& key,
                                         bool flag);
// Call the object's functions `reserved25` and `reserved29`, which are for other modules. If the object has no
// attributes, return false and 0xFFFFFFFF.
bool getObjectReserved25(OxDbObjectId object);
std::uint32_t getObjectReserved29(OxDbObjectId object);
