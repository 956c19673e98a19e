#pragma once

#include "filers/OxDbDwgFiler.h"

// A single description of a record serves both reading and writing:
//
//     template <class Fields>
//     void fields(Fields& record, int version) {
//         record.value(start_);
//         if (version >= 470) record.value(snapped_);
//     }
//     … FieldWriter writer(filer);  fields(writer, 1214);  return filer->filerStatus();
//
// `value` calls the filer's function for the type of the variable. For ids, the type also says whether the object is
// owned or only referred to, as with `OxDbHardPointerId`.
#define OXDB_FIELD_TYPES(entry)                                                                             \
    entry(bool, Bool) entry(std::uint8_t, UInt8) entry(std::int16_t, Int16) entry(std::uint16_t, UInt16)    \
        entry(std::int32_t, Int32) entry(std::uint32_t, UInt32) entry(std::int64_t, Int64)                  \
            entry(std::uint64_t, UInt64) entry(double, Double) entry(OxGePoint2d, Point2d)                  \
                entry(OxGeVector2d, Vector2d) entry(OxGePoint3d, Point3d) entry(OxGeVector3d, Vector3d)     \
                    entry(CString, Text) entry(OxDbSoftPointerId, SoftPointerId)                            \
                        entry(OxDbHardPointerId, HardPointerId) entry(OxDbSoftOwnershipId, SoftOwnershipId) \
                            entry(OxDbHardOwnershipId, HardOwnershipId)

class FieldWriter {
public:
    static constexpr bool reading = false;

    explicit FieldWriter(OxDbDwgFiler* filer) : filer(filer) {}
    Quarn::ErrorStatus status() const { return filer->filerStatus(); }

#define OXDB_WRITE_FIELD(Type, Name)              \
    Quarn::ErrorStatus value(const Type& field) { \
        return filer->write##Name(field);         \
    }
    OXDB_FIELD_TYPES(OXDB_WRITE_FIELD)
#undef OXDB_WRITE_FIELD
    // Writes the variable as it is in memory. Used for GUIDs.
    template <class T>
    Quarn::ErrorStatus bytes(const T& field) {
        return filer->writeBytes(&field, sizeof field);
    }

    OxDbDwgFiler* const filer;
};

class FieldReader {
public:
    static constexpr bool reading = true;

    explicit FieldReader(OxDbDwgFiler* filer) : filer(filer) {}
    Quarn::ErrorStatus status() const { return filer->filerStatus(); }

#define OXDB_READ_FIELD(Type, Name)         \
    Quarn::ErrorStatus value(Type& field) { \
        return filer->read##Name(field);    \
    }
    OXDB_FIELD_TYPES(OXDB_READ_FIELD)
#undef OXDB_READ_FIELD
    template <class T>
    Quarn::ErrorStatus bytes(T& field) {
        return filer->readBytes(&field, sizeof field);
    }

    OxDbDwgFiler* const filer;
};
