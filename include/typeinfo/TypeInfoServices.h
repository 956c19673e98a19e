#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class KivULongPtrList;

// Functions for callers that have plain numbers instead of attributes. They use the type info of an attribute id.

// Return the text of a number, formatted according to the object's settings. The text is empty if there is no object,
// or if the type info isn't one for integers or doubles.
CString formatIntForObject(OxDbObjectId object, std::int32_t value, std::uint32_t id);
CString formatDoubleForObject(OxDbObjectId object, double value, std::uint32_t id);
// Read and validate text. If this fails, `value` is left unchanged, and `message` is set to the reason unless it is
// null.
bool parseIntForObject(OxDbObjectId object, const CString& text, std::int32_t& value, CString* message,
                       std::uint32_t id);
// If `id` is that of a station, also checks whether the alignment `equationSource` has this station.
bool parseDoubleForObject(OxDbObjectId object, const CString& text, double& value, CString* message, std::uint32_t id,
                          const OxDbObjectId* equationSource);

// Get the blocks of a drawing in the order of its block table. A null `drawing` stands for the working drawing. Fail
// with `eInvalidInput` if there is none.
Quarn::ErrorStatus getBlockNames(OxDbDatabase* drawing, std::vector<CString>& names);
Quarn::ErrorStatus getBlockIds(OxDbDatabase* drawing, KivULongPtrList& ids);
