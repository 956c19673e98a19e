#pragma once

#include <cstdint>

#include "text/CString.h"

// Script parameters carry the same few texts thousands of times. The process keeps one copy of each, so that all of
// them share its storage. There is a set of texts for each use; what has entered one stays until the process ends.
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
