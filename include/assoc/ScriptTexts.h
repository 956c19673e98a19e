#pragma once

#include <cstdint>

#include "text/CString.h"

// Thousands of script parameters have the same few strings. The functions below return the process's own copy of a
// string, so that equal strings share their memory. There is a separate set of copies for each value of
// `VyreScriptText`. The copies are kept until the process ends.
enum class VyreScriptText : std::uint8_t { DisplayName, Description, ExtraText, ParameterName };

const CString& vyreInternScriptText(VyreScriptText use, const CString& text);

inline const CString& vyreInternScriptSecondaryName(const CString& text) {
    return vyreInternScriptText(VyreScriptText::DisplayName, text);
}
inline const CString& vyreInternScriptDescription(const CString& text) {
    return vyreInternScriptText(VyreScriptText::Description, text);
}
inline const CString& vyreInternScriptExtraText(const CString& text) {
    return vyreInternScriptText(VyreScriptText::ExtraText, text);
}
inline const CString& vyreInternScriptParameterName(const CString& text) {
    return vyreInternScriptText(VyreScriptText::ParameterName, text);
}
