#pragma once

#include <concepts>
#include <optional>
#include <type_traits>
#include <vector>

#include "filers/FieldFiler.h"
#include "frame/base/ClassVersions.h"
#include "machine/Guid.h"

template <class T>
inline constexpr bool vyreIsPlainField = false;
#define VYRE_PLAIN_FIELD(Type, Name) \
    template <>                      \
    inline constexpr bool vyreIsPlainField<Type> = true;
OXDB_FIELD_TYPES(VYRE_PLAIN_FIELD)
#undef VYRE_PLAIN_FIELD

// Reads or writes the fields of a record. The base class is a FieldReader or FieldWriter (FieldFiler.h), which only
// supports plain values. The function `value` accepts these types:
//
// | numbers, booleans, strings, points, typed ids | filed as in FieldFiler.h |
// | enumerations, GUIDs | filed as they are in memory |
// | std::vector, std::optional | of any type in this table |
// | a struct with a function `fields` | described in the same way as the record that contains it |
// | a class with `dwgIn` or `dwgInFields` for a version | atoms, buckets, feature anchors, script parameters |
//
// `version` is the version of the product that wrote the record. It is passed to the types in the last row.
template <class Fields>
class VyreRecordFields : public Fields {
public:
    explicit VyreRecordFields(OxDbDwgFiler* filer, int version = vyreCurrentObjectVersion())
        : VyreRecordFields(filer, version, version) {}
    // `ownVersion` is passed to the function `fields`. It differs from `version` if a class has its own version number
    // for its part of the record.
    VyreRecordFields(OxDbDwgFiler* filer, int version, int ownVersion)
        : Fields(filer), version(version), ownVersion(ownVersion) {}

    template <class Field>
    Quarn::ErrorStatus value(Field&& field) {
        using T = std::remove_cvref_t<Field>;
        T& part = const_cast<T&>(field);  // the same code reads and writes; writing doesn't change the field
        if constexpr (vyreIsPlainField<T>) {
            return Fields::value(field);
        } else if constexpr (std::is_same_v<T, GUID>) {
            return Fields::bytes(field);
        } else if constexpr (std::is_enum_v<T>) {
            auto number = static_cast<std::underlying_type_t<T>>(field);
            value(number);
            if constexpr (Fields::reading) field = static_cast<T>(number);
        } else if constexpr (requires { part.fields(*this, ownVersion); }) {
            part.fields(*this, ownVersion);
        } else if constexpr (requires { part.dwgInFields(this->filer, version); }) {
            // This is checked before `dwgIn`, because a feature anchor also has the `dwgIn` of its base class, which
            // reads nothing but its attributes.
            if constexpr (Fields::reading)
                note(part.dwgInFields(this->filer, version));
            else
                note(part.dwgOutFields(this->filer, version));
        } else if constexpr (requires { part.dwgIn(this->filer, version); }) {
            if constexpr (Fields::reading) {
                // A bucket adds the attributes that it reads to its own. But undo must also remove attributes.
                if constexpr (requires { part.removeAll(); }) part.removeAll();
                note(part.dwgIn(this->filer, version));
            } else
                note(part.dwgOut(this->filer, version));
        } else if constexpr (requires { part.has_value(), part.emplace(); }) {
            bool isThere = part.has_value();
            value(isThere);
            if constexpr (Fields::reading) {
                part.reset();
                if (isThere && !this->status()) part.emplace();
            }
            if (part) value(*part);
        } else if constexpr (requires { part.push_back({}), part.clear(); }) {
            list(part);
        } else {
            static_assert(!sizeof(T),
                          "not a field: see the table in RecordFields.h. An id says what it means by its "
                          "type, such as OxDbHardPointerId.");
        }
        return this->status();
    }

    const int version, ownVersion;

private:
    template <class List>
    void list(List& items) {
        auto count = static_cast<std::uint32_t>(items.size());
        value(count);
        if constexpr (Fields::reading) {
            items.clear();
            for (; count && !this->status(); --count) {
                typename List::value_type item{};
                if (!value(item)) items.push_back(std::move(item));
            }
        } else {
            for (const typename List::value_type& item : items) value(item);
        }
    }
    // Stores an error in the filer, so that reading stops. After a field that can't be read, the position of the next
    // field is unknown.
    void note(Quarn::ErrorStatus status) {
        if (status && !this->status()) this->filer->setFilerStatus(status);
    }
};
