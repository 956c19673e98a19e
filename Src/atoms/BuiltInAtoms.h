#pragma once

#include <span>

#include "atoms/VyreAtom.h"

// The module's fixed vocabulary but for atom 1, the root, by id.
std::span<const VyreAtomDefinition> builtInAtoms();
