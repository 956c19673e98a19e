#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class KivULongPtrList;

// Functions for callers that have plain numbers instead of attributes. `id` is the id of the attribute whose type info
// formats, reads and checks the number. `object` is a node of the settings tree. Its settings determine the unit and
// the format. For the values of an entity, pass the result of `VyreDbEntity::getDrawingSettings`.

// Return the text of a number, formatted according to the object's settings. Return an empty string if `object` is
// null, or if the type info of `id` isn't for integers or doubles.
CString formatIntForObject(OxDbObjectId object, std::int32_t value, std::uint32_t id);
CString formatDoubleForObject(OxDbObjectId object, double value, std::uint32_t id);
// Read a number from text and check it. If the text or the number is refused, `value` is left unchanged and `message`
// is set to the reason. `message` may be null.
bool parseIntForObject(OxDbObjectId object, const CString& text, std::int32_t& value, CString* message,
                       std::uint32_t id);
// If `id` is the attribute for stations, also checks whether the alignment `equationSource` has this station.
bool parseDoubleForObject(OxDbObjectId object, const CString& text, double& value, CString* message, std::uint32_t id,
                          const OxDbObjectId* equationSource);

// Get the names or the ids of all blocks, in the order of the drawing's block table. If `drawing` is null, the working
// drawing is used. Fail with `eInvalidInput` if there is no working drawing.
Quarn::ErrorStatus getBlockNames(OxDbDatabase* drawing, std::vector<CString>& names);
Quarn::ErrorStatus getBlockIds(OxDbDatabase* drawing, KivULongPtrList& ids);
