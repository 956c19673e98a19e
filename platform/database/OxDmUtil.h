#pragma once

#include <optional>

#include "runtime/OxDbObjectId.h"

// Functions for arrowheads, which are blocks. Built-in arrowheads have names that begin with "_", and their blocks are
// created when they are first needed. An empty name stands for the default arrowhead, which is closed and filled.
namespace OxDmUtil {

// Returns the name of the arrowhead's block, or an empty string for the default arrowhead. Returns no value if the id
// doesn't belong to a block, or if the block is a layout.
std::optional<CString> arrowName(OxDbObjectId block);
// Returns the name that users see. For a built-in arrowhead, that is the block's name without "_".
std::optional<CString> globalArrowName(OxDbObjectId block);
bool isBuiltInArrow(const char16_t* name);

// Fails with `eKeyNotFound` if the drawing has no such block.
Quarn::ErrorStatus findArrowId(const char16_t* name, OxDbDatabase* drawing, OxDbObjectId& id);
// Creates the block of a built-in arrowhead if it is missing. Uses the working drawing if `drawing` is null.
Quarn::ErrorStatus getArrowId(const char16_t* name, OxDbObjectId& id, OxDbDatabase* drawing = nullptr);

}  // namespace OxDmUtil

// An object whose arrowhead is set by the name of a block.
class OxDbArrowheadOwner {
public:
    virtual Quarn::ErrorStatus setArrowhead(const char16_t* blockName) = 0;

protected:
    ~OxDbArrowheadOwner() = default;
};
