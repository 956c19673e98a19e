#pragma once

#include "assoc/VyreRondalScriptParamEnumList.h"
#include "formats/Xml.h"

// The choices of a script parameter as XML, below a given element:
//
//     <Enum>
//       <Left DisplayName="Left side">1</Left>
//     </Enum>
//
// Both answer the first failure, such as a name that XML doesn't allow (E_INVALIDARG); what was done until then stays.
// Reading appends, and ends at the first node that is no element.
HRESULT writeXml(const VyreParameterEnum& choices, XmlNode parent);
HRESULT readXml(VyreParameterEnum& choices, const XmlNode& parent);
