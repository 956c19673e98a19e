#pragma once

#include <span>

#include "atoms/VyreAtom.h"

// Returns all built-in atoms except atom 1, the root, sorted by id.
std::span<const VyreAtomDefinition> builtInAtoms();
