#pragma once

#include <optional>

#include "runtime/OxDbObjectId.h"

// Arrowheads are blocks. The built-in ones have names that begin with "_" and are made when first asked for; the
// default one, closed and filled, goes by the empty name.
namespace OxDmUtil {

// The arrow's block name, "" for the default one; nothing when the id is no block, or that of a layout.
std::optional<CString> arrowName(OxDbObjectId block);
// The name shown to users: a built-in one without its "_".
std::optional<CString> globalArrowName(OxDbObjectId block);
bool isBuiltInArrow(const char16_t* name);

// `eKeyNotFound` when the drawing has no such block.
Quarn::ErrorStatus findArrowId(const char16_t* name, OxDbDatabase* drawing, OxDbObjectId& id);
// Makes the block of a built-in arrow when it is missing. Without a drawing the working one is meant.
Quarn::ErrorStatus getArrowId(const char16_t* name, OxDbObjectId& id, OxDbDatabase* drawing = nullptr);

}  // namespace OxDmUtil

// An object that has an arrowhead, by the name of its block.
class OxDbArrowheadOwner {
public:
    virtual Quarn::ErrorStatus setArrowhead(const char16_t* blockName) = 0;

protected:
    ~OxDbArrowheadOwner() = default;
};
