#pragma once

#include <cstdint>

class KivImpObj;

// Asserts write access to the object that owns the implementation. If this is an object or a tree node of the product,
// also records the kind of change (VyreDbChangeInformation).
void recordImplementationChange(KivImpObj& implementation, std::uint32_t changeCode, bool autoUndo,
                                bool recordModified);
