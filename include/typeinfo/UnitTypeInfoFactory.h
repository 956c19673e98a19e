#pragma once

#include <cstdint>
#include <memory>

class VyreAttributeTypeInfoDouble;

// A type info for other modules, which know its class by a code. A plain double for codes without a class.
std::unique_ptr<VyreAttributeTypeInfoDouble> createDoubleTypeInfo(std::uint32_t kindCode);
