#pragma once

#include "assoc/VyreRondalScriptParamEnumList.h"
#include "formats/Xml.h"

// Write the choices of a script parameter to an XML element, and read them from there:
//
//     <Enum>
//       <Left DisplayName="Left side">1</Left>
//     </Enum>
//
// `parent` is the element that contains `<Enum>`. Both functions return the first error, for example E_INVALIDARG if a
// name isn't allowed in XML. Choices that were written or read before the error are kept. `readXml` adds to the
// existing choices, and stops at the first node that isn't an element.
HRESULT writeXml(const VyreParameterEnum& choices, XmlNode parent);
HRESULT readXml(VyreParameterEnum& choices, const XmlNode& parent);
