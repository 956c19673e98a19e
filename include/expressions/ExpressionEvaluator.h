#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "atoms/VyreAttributeTableKey.h"

class IVyreAttributeBin;

// Runs the programs of attribute expressions. The attributes that they name are read from a bin.
class IVyreAttrExpressionEvaluator {
public:
    // Why a program failed. A result that is no number, a damaged program and a bin that throws have no code.
    enum ErrorCode : std::uint32_t {
        kNoCode = 0,
        kOverflow = 1,
        kDivisionByZero = 2,
        kInvalidOperation = 3,
        kCircular = 4,
        kNoValue = 5  // the bin has no such attribute, or it is no number
    };

    // Without a bin, attributes are 0.
    static std::unique_ptr<IVyreAttrExpressionEvaluator> create(const IVyreAttributeBin* bin,
                                                                const VyreAttributeTableKey& key);
    virtual ~IVyreAttrExpressionEvaluator() = default;

    // False when it fails; `result` stays then, but for one that is no number. `maxDepth`: as the compiler said.
    virtual bool evaluate(const std::vector<std::uint32_t>& program, const std::uint64_t& maxDepth, double& result) = 0;
    // Where the last run failed: at which instruction, and the last word that it read.
    virtual bool getErrorPosition(std::uint32_t& opcode, std::uint32_t& errorCode, std::uint32_t& wordIndex) const = 0;
};
