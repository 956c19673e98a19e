/*
 * Measures the memory that a single attribute or a bucket takes.
 */
#pragma once

#include "Utils/MemoryUsage.h"
#include "attributes/VyreAttributeBucket.h"

std::uint64_t memoryUsage(const VyreAttribute& attribute, bool includeSelf);
std::uint64_t memoryUsage(const VyreAttributeBucket& bucket, bool includeSelf);
