/*
 * Formats and parses numbers the way an attribute of a given object does, and lists the blocks of
 * a drawing. The number functions look up the type info for the attribute id in the object's
 * drawing, and pass the number through a temporary attribute with that id. The parsing functions
 * change the caller's number only after every check has passed. The block functions empty their
 * output first and share one loop over the block table.
 */
#include "typeinfo/TypeInfoServices.h"

#include "Utils/KivULongList.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "host/OxDbHostApplicationServices.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"

// Returns the type info of the attribute `id`, or null if it isn't derived from `Info`.
template <class Info>
static const Info* infoFor(OxDbObjectId object, std::uint32_t id) {
    // A null object leads to no drawing. If the lookup finds nothing, the cast passes the null on,
    // so callers have a single case to test.
    return object.isNull() ? nullptr : dynamic_cast<const Info*>(VyreAttribute::getTypeInfo(id, object.database()));
}

template <class Info, class T>
static CString formatForObject(OxDbObjectId object, T number, std::uint32_t id) {
    // The class must fit the number: an id whose type info isn't an `Info` gives an empty text,
    // not an error.
    const Info* const info = infoFor<Info>(object, id);
    if (!info) return CString();
    VyreAttribute value(id);
    value.setValue<T>(number);
    return info->formatValueForObject(value, object);
}

CString formatIntForObject(OxDbObjectId object, std::int32_t value, std::uint32_t id) {
    return formatForObject<VyreAttributeTypeInfoInt>(object, value, id);
}
CString formatDoubleForObject(OxDbObjectId object, double value, std::uint32_t id) {
    return formatForObject<VyreAttributeTypeInfoDouble>(object, value, id);
}

static bool parseAndValidate(const VyreAttributeTypeInfo* info, OxDbObjectId object, const CString& text,
                             VyreAttribute& value, CString* message) {
    // The order matters, because validation needs the value that parsing has stored. Without a
    // type info the result is false and `message` stays as it was.
    return info && info->parseValue(text, value, object, message) &&
           info->validateValue(value, object, message, VyreAttributeTypeInfo::noTyping);
}

bool parseIntForObject(OxDbObjectId object, const CString& text, std::int32_t& value, CString* message,
                       std::uint32_t id) {
    VyreAttribute parsed(id);
    if (!parseAndValidate(infoFor<VyreAttributeTypeInfoInt>(object, id), object, text, parsed, message)) return false;
    value = parsed.value<std::int32_t>();
    return true;
}

bool parseDoubleForObject(OxDbObjectId object, const CString& text, double& value, CString* message, std::uint32_t id,
                          const OxDbObjectId* equationSource) {
    constexpr std::uint32_t stationId = 0x02004006;
    const auto* const info = infoFor<VyreAttributeTypeInfoDouble>(object, id);
    VyreAttribute parsed(id);
    if (!parseAndValidate(info, object, text, parsed, message)) return false;
    // Only this one attribute gets the additional station check, and only if its type info really
    // is a station.
    if (const auto* const station = id == stationId ? dynamic_cast<const VyreAttributeTypeInfoStation*>(info) : nullptr)
        if (!station->validateStation(parsed, object, equationSource ? *equationSource : OxDbObjectId(), message, true,
                                      0, OxDbObjectId()))
            return false;
    value = parsed.getNumber();
    return true;
}

// Calls `add` for each block that can be opened.
template <class Add>
static Quarn::ErrorStatus forEachBlock(OxDbDatabase* drawing, Add add) {
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    if (!drawing) return Quarn::eInvalidInput;
    const SmartObject<OxDbSymbolTable> blocks(drawing->blockTableId());
    if (!blocks) return blocks.status();
    for (const auto& entry : blocks->records())
        if (const SmartObject<OxDbSymbolTableRecord> block(entry.id); block) add(*block);
    // Blocks that couldn't be opened don't change the status, so the list may be shorter than the
    // block table.
    return Quarn::eOk;
}

Quarn::ErrorStatus getBlockNames(OxDbDatabase* drawing, std::vector<CString>& names) {
    names.clear();
    return forEachBlock(drawing, [&](const OxDbSymbolTableRecord& block) { names.push_back(block.getName()); });
}

Quarn::ErrorStatus getBlockIds(OxDbDatabase* drawing, KivULongPtrList& ids) {
    ids.rem_all();
    return forEachBlock(drawing, [&](const OxDbSymbolTableRecord& block) { ids.add_tail(block.objectId().value()); });
}
