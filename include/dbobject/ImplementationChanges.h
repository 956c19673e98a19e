#pragma once

#include <cstdint>

class KivImpObj;

// Asserts write access on the object that owns the implementation, and says what kind of change begins
// (VyreDbChangeInformation); only objects and tree nodes of the product are told that.
void recordImplementationChange(KivImpObj& implementation, std::uint32_t changeCode, bool autoUndo,
                                bool recordModified);
