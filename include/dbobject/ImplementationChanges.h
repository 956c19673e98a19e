#pragma once

#include <cstdint>

class KivImpObj;

// `implementation` contains the data of a database object. Asserts write access to this database object. If it is a
// VyreDbObject or a node of the settings tree, also records `changeCode`, which says what has changed
// (VyreDbChangeInformation.h).
void recordImplementationChange(KivImpObj& implementation, std::uint32_t changeCode, bool autoUndo,
                                bool recordModified);
