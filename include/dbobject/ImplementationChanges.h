#pragma once

#include <cstdint>

class KivImpObj;

// Asserts write access to the database object that owns `implementation`. If this database object is a VyreDbObject or
// a tree node, also records `changeCode`, which says what has changed (VyreDbChangeInformation.h).
void recordImplementationChange(KivImpObj& implementation, std::uint32_t changeCode, bool autoUndo,
                                bool recordModified);
