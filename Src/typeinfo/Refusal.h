#pragma once

#include "Utils/ModuleText.h"
#include "attributes/VyreAttribute.h"

// How a type info refuses a text or a value: it answers false, and says why when somebody wants to know.

inline bool refuse(CString* message, const CString& reason) {
    if (message) *message = reason;
    return false;
}
template <class... T>
bool refuse(CString* message, std::uint32_t textId, const T&... arguments) {
    return message ? refuse(message, vyreFormattedText(textId, arguments...)) : false;
}

// A value of another kind than "kDOUBLE", "kINT", … That is a program's mistake, so the text isn't translated.
inline bool refuseKind(CString* message, const char16_t* expectedKind, const VyreAttribute& value) {
    return refuse(message, CString(u"Error: attempting to validate non-'") + expectedKind +
                               u"' attribute type for attribute '" + value.getAttrNameText(true) + u"'");
}
