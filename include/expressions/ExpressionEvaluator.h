#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "atoms/VyreAttributeTableKey.h"

class IVyreAttributeBin;

// Runs the programs of compiled expressions. The attributes that an expression uses are read from a bin, which is
// usually an object in the drawing.
class IVyreAttrExpressionEvaluator {
public:
    // Why a program failed. The code is `kNoCode` if the result isn't a number, the program is damaged, or reading an
    // attribute throws an exception.
    enum ErrorCode : std::uint32_t {
        kNoCode = 0,
        kOverflow = 1,
        kDivisionByZero = 2,
        kInvalidOperation = 3,
        kCircular = 4,
        kNoValue = 5  // the bin has no such attribute, or its value isn't a number
    };

    // If `bin` is null, all attributes are 0.
    static std::unique_ptr<IVyreAttrExpressionEvaluator> create(const IVyreAttributeBin* bin,
                                                                const VyreAttributeTableKey& key);
    virtual ~IVyreAttrExpressionEvaluator() = default;

    // `maxDepth` is the number that the compiler returned for the program. Returns false if the program fails. `result`
    // is then unchanged, or NaN if the program has calculated NaN.
    virtual bool evaluate(const std::vector<std::uint32_t>& program, const std::uint64_t& maxDepth, double& result) = 0;
    // Returns where the last run failed: the instruction, the error code, and the index of the last word of the program
    // that was read.
    virtual bool getErrorPosition(std::uint32_t& opcode, std::uint32_t& errorCode, std::uint32_t& wordIndex) const = 0;
};
