#pragma once

#include "Utils/ModuleText.h"
#include "attributes/VyreAttribute.h"

// Functions for type infos that refuse typed text or a value. They return false and set `message` to the reason, unless
// `message` is null.

inline bool refuse(CString* message, const CString& reason) {
    if (message) *message = reason;
    return false;
}
template <class... T>
bool refuse(CString* message, std::uint32_t textId, const T&... arguments) {
    return message ? refuse(message, vyreFormattedText(textId, arguments...)) : false;
}

// Refuses a value whose kind isn't `expectedKind`, such as "kDOUBLE". The message isn't translated, because this is an
// error in the program and not the user's mistake.
inline bool refuseKind(CString* message, const char16_t* expectedKind, const VyreAttribute& value) {
    return refuse(message, CString(u"Error: attempting to validate non-'") + expectedKind +
                               u"' attribute type for attribute '" + value.getAttrNameText(true) + u"'");
}
