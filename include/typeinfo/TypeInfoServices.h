#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class KivULongPtrList;

// Type infos for callers that have plain numbers instead of attribute values.

// As the object shows it. Empty without an object, and for an id whose type info isn't one of integers, or of doubles.
CString formatIntForObject(OxDbObjectId object, std::int32_t value, std::uint32_t id);
CString formatDoubleForObject(OxDbObjectId object, double value, std::uint32_t id);
// Reads and checks. `value` is only written when both succeed; otherwise `message`, which may be null, says why.
bool parseIntForObject(OxDbObjectId object, const CString& text, std::int32_t& value, CString* message,
                       std::uint32_t id);
// A station is also checked along the alignment that `equationSource` names.
bool parseDoubleForObject(OxDbObjectId object, const CString& text, double& value, CString* message, std::uint32_t id,
                          const OxDbObjectId* equationSource);

// The blocks of a drawing, or of the working one for null, in their order. `eInvalidInput` without any drawing.
Quarn::ErrorStatus getBlockNames(OxDbDatabase* drawing, std::vector<CString>& names);
Quarn::ErrorStatus getBlockIds(OxDbDatabase* drawing, KivULongPtrList& ids);
