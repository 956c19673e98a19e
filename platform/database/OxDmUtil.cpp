/*
 * Translates between arrowhead names and block ids. `findArrowId` only searches, and `getArrowId`
 * adds a block if the search for a built-in arrowhead finds nothing. `arrowName` and
 * `globalArrowName` go from the id to a name. Callers know the default arrowhead by an empty name,
 * but its block has a real one, so `blockNameOf` and `arrowName` convert between them.
 */
#include "database/OxDmUtil.h"

#include <algorithm>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "host/OxDbHostApplicationServices.h"

namespace {

constexpr const char16_t* defaultArrowBlock = u"_ClosedFilled";
// The empty first entry makes the default arrowhead count as built in, so that `getArrowId` can
// create its block.
constexpr const char16_t* builtInArrows[] = {
    u"",          u"_ClosedBlank", u"_Closed",     u"_Dot",         u"_ArchTick", u"_Oblique",  u"_Open",
    u"_Origin",   u"_Origin2",     u"_Open90",     u"_Open30",      u"_DotSmall", u"_DotBlank", u"_Small",
    u"_BoxBlank", u"_BoxFilled",   u"_DatumBlank", u"_DatumFilled", u"_Integral", u"_None",
};

const char16_t* blockNameOf(const char16_t* arrow) {
    return viewOf(arrow).empty() ? defaultArrowBlock : arrow;
}

}  // namespace

bool OxDmUtil::isBuiltInArrow(const char16_t* name) {
    return std::ranges::any_of(builtInArrows,
                               [&](const char16_t* known) { return !CString(known).CompareNoCase(viewOf(name)); });
}

std::optional<CString> OxDmUtil::arrowName(OxDbObjectId id) {
    const SmartObject<OxDbBlockTableRecord> block(id);
    if (!block || block->isLayout()) return {};
    // `CompareNoCase` returns 0 for equal names, so the default block takes the second branch and
    // gives an empty string.
    return block->getName().CompareNoCase(defaultArrowBlock) ? block->getName() : CString();
}

std::optional<CString> OxDmUtil::globalArrowName(OxDbObjectId id) {
    std::optional<CString> name = arrowName(id);
    // "_Dot" becomes "Dot", while a user's own block keeps its full name. The empty name also
    // counts as built in, so it is excluded here.
    if (name && !name->IsEmpty() && isBuiltInArrow(*name)) name = name->Mid(1);
    return name;
}

Quarn::ErrorStatus OxDmUtil::findArrowId(const char16_t* name, OxDbDatabase* drawing, OxDbObjectId& id) {
    id.setNull();
    if (!drawing) return Quarn::eNoDatabase;
    const SmartObject<OxDbSymbolTable> blocks(drawing->blockTableId());
    return blocks ? blocks->getAt(blockNameOf(name), id) : blocks.status();
}

Quarn::ErrorStatus OxDmUtil::getArrowId(const char16_t* name, OxDbObjectId& id, OxDbDatabase* drawing) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    const auto status = findArrowId(name, drawing, id);
    // Only a missing block leads to creation. Without a drawing, `findArrowId` has returned
    // `eNoDatabase`, so `drawing` isn't null below.
    if (status != Quarn::eKeyNotFound || !isBuiltInArrow(name)) return status;

    return addNewRecord<OxDbBlockTableRecord>(drawing->blockTableId(), blockNameOf(name), id);
}
