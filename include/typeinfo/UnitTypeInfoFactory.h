#pragma once

#include <cstdint>
#include <memory>

class VyreAttributeTypeInfoDouble;

// Creates a type info for other modules, which identify its class by a code. The code is a position in the table in
// UnitTypeInfoFactory.cpp. For an unknown code, the type info accepts all doubles.
std::unique_ptr<VyreAttributeTypeInfoDouble> createDoubleTypeInfo(std::uint32_t kindCode);
