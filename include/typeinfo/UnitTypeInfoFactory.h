#pragma once

#include <cstdint>
#include <memory>

class VyreAttributeTypeInfoDouble;

// Creates a type info for other modules, which identify its class by a code. For an unknown code, returns a type info
// for all doubles.
std::unique_ptr<VyreAttributeTypeInfoDouble> createDoubleTypeInfo(std::uint32_t kindCode);
