#pragma once

#include <cstring>
#include <type_traits>
#include <utility>

#include "Utils/KivULongList.h"
#include "atoms/VyreAtom.h"
#include "attributes/AttributeExpr.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"
#include "graphics/OxCmColor.h"
#include "machine/Guid.h"
#include "machine/Times.h"
#include "palette/Decimal.h"
#include "text/CString.h"

// Gives access to the content of an attribute as an object of type T.
//
// The bytes in the attribute may not be aligned for T, so this class works on a copy of them. The copy is never
// destroyed, because the attribute still owns whatever the object owns. After a change, `keep` writes the bytes back.
template <class T>
class ContentAs {
public:
    explicit ContentAs(const std::byte* content) { std::memcpy(static_cast<void*>(&object_), content, sizeof(T)); }
    explicit ContentAs(T value) : object_(std::move(value)) {}
    ~ContentAs() {}
    ContentAs(const ContentAs&) = delete;
    ContentAs& operator=(const ContentAs&) = delete;

    const T& operator*() const { return object_; }
    T& change() { return object_; }
    void keep(std::byte* content) const {
        static_assert(sizeof(T) <= 24);
        std::memcpy(content, static_cast<const void*>(&object_), sizeof(T));
    }

private:
    union {
        T object_;
    };
};

class AttributeContent {
public:
    static const std::byte* of(const VyreAttribute& attribute) { return attribute.content_; }
    static std::byte* of(VyreAttribute& attribute) { return attribute.content_; }

    // Calls `action` with `std::type_identity<T>`, where T is the type of content that this kind of attribute has.
    // Returns a default value if the kind has no content.
    template <class Action>
    static auto withType(VyreAttribute::Kind kind, Action&& action) {
        switch (kind >> 24) {
#define VYRE_ATTRIBUTE_TYPE(code, name, type) \
    case code:                                \
        return action(std::type_identity<type>());
            VYRE_ATTRIBUTE_KINDS(VYRE_ATTRIBUTE_TYPE)
#undef VYRE_ATTRIBUTE_TYPE
            default:
                return decltype(action(std::type_identity<std::int32_t>()))();
        }
    }
};
