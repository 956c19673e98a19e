/*
 * Generates the fields of host objects and their filing from one list per class.
 * `OXDB_DEFINE_FILING` turns the list into `fileFields`, which `dwgInFields` runs with a
 * `FieldReader` and `dwgOutFields` with a `FieldWriter`. `FieldRecord` chooses by a field's type
 * how its value reaches the filer. Since both directions share the list, they can't differ in
 * order, but reordering or inserting entries changes the sequence of the filed data.
 */
#pragma once

#include <type_traits>

#include "filers/FieldFiler.h"
#include "graphics/OxCmColor.h"

// Declares a simple field of a host object with its getter, setter and initial value. A single description then defines
// how all fields are filed:
//
//     class OxDbCircle : public OxDbCurve {
//     public:
//         OXRX_DECLARE_MEMBERS(OxDbCircle);
//         OXDB_FIELD(OxGePoint3d, center, setCenter);
//         OXDB_FIELD(double, radius, setRadius, 1.0);
//         OXDB_FILED_FIELDS;
//     };
//
//     OXDB_DEFINE_FILING(OxDbCircle, OxDbCurve, record(center_), record(radius_))
#define OXDB_FIELD(Type, getter, setter, ...) OXDB_GUARDED_FIELD(Type, getter, setter, Quarn::eOk, __VA_ARGS__)

// Declares a field whose setter may refuse a change. `refusal` is an expression for the status that the setter then
// returns; 0 allows the change.
#define OXDB_GUARDED_FIELD(Type, getter, setter, refusal, ...)          \
public:                                                                 \
    const Type& getter() const {                                        \
        assertReadEnabled();                                            \
        return getter##_;                                               \
    }                                                                   \
    Quarn::ErrorStatus setter(const Type& value) {                      \
        if (const Quarn::ErrorStatus refused = refusal) return refused; \
        assertWriteEnabled();                                           \
        getter##_ = value;                                              \
        return Quarn::eOk;                                              \
    }                                                                   \
                                                                        \
private:                                                                \
    Type getter##_ {                                                    \
        __VA_ARGS__                                                     \
    }

// Ends without a semicolon, which the class supplies. It leaves the class in a private section, so
// public members that follow need their own `public:`.
#define OXDB_FILED_FIELDS                                                \
public:                                                                  \
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;        \
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override; \
                                                                         \
private:                                                                 \
    template <class Record>                                              \
    void fileFields(const Record& record)

// The base class files its fields first, and if it fails, the class's own fields are left out. The
// commas between the `record(...)` calls become comma operators, so fields are filed from left to
// right. Errors in single fields aren't tested in between; the filer's status at the end reports
// them. The `const_cast` lets writing share the function that reading needs to be non-const.
#define OXDB_DEFINE_FILING(Class, Base, ...)                                   \
    template <class Record>                                                    \
    void Class::fileFields(const Record& record) {                             \
        __VA_ARGS__;                                                           \
    }                                                                          \
    Quarn::ErrorStatus Class::dwgInFields(OxDbDwgFiler* filer) {               \
        if (const auto status = Base::dwgInFields(filer)) return status;       \
        fileFields(FieldRecord<FieldReader>(filer));                           \
        return filer->filerStatus();                                           \
    }                                                                          \
    Quarn::ErrorStatus Class::dwgOutFields(OxDbDwgFiler* filer) const {        \
        if (const auto status = Base::dwgOutFields(filer)) return status;      \
        const_cast<Class*>(this)->fileFields(FieldRecord<FieldWriter>(filer)); \
        return filer->filerStatus();                                           \
    }

// Files a field of any type that host objects use.
template <class Fields>
class FieldRecord {
public:
    // Tells the direction to types that have separate functions for reading and writing.
    static constexpr bool reading = Fields::reading;

    explicit FieldRecord(OxDbDwgFiler* filer) : filer(filer) {}

    template <class T>
    void operator()(T& field) const {
        Fields fields(filer);
        // Enums are filed as 32-bit integers, whatever their underlying type. So the numbers of
        // the enumerators are part of the filed data and must stay the same. When writing, the
        // cast back gives the field the value it already had.
        if constexpr (std::is_enum_v<T>) {
            auto number = static_cast<std::int32_t>(field);
            fields.value(number);
            field = static_cast<T>(number);
        } else {
            fields.value(field);
        }
    }
    // Being no template, this overload and those below win over the general one for their types.
    void operator()(OxCmColor& color) const { reading ? color.dwgIn(filer) : color.dwgOut(filer); }
    void operator()(OxCmEntityColor& color) const {
        // One sequence serves both directions: reading replaces `bits` before the colour is
        // rebuilt, while writing rebuilds the colour from its own bits.
        std::uint32_t bits = color.bits();
        (*this)(bits);
        color = OxCmEntityColor::fromBits(bits);
    }
    void operator()(OxCmTransparency& transparency) const { (*this)(transparency.bits); }

    OxDbDwgFiler* const filer;
};
