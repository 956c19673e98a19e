#pragma once

#include "assoc/VyreRondalScriptParamEnumList.h"
#include "formats/Xml.h"

// Write the choices of a script parameter as XML below a given element, and read them:
//
//     <Enum>
//       <Left DisplayName="Left side">1</Left>
//     </Enum>
//
// Both functions return the first error, for example E_INVALIDARG if a name isn't allowed in XML. Choices that were
// written or read before the error are kept. `readXml` appends to the choices, and stops at the first node that isn't
// an element.
HRESULT writeXml(const VyreParameterEnum& choices, XmlNode parent);
HRESULT readXml(VyreParameterEnum& choices, const XmlNode& parent);
