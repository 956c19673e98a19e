#include "typeinfo/TypeInfoServices.h"

#include "Utils/KivULongList.h"
#include "Utils/NameValidation.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "host/OxDbHostApplicationServices.h"

bool isValidObjectName(const CString& name) {
    return !name.IsEmpty() && name.GetLength() <= 128 && name.FindOneOf(getInvalidNameCharacters()) < 0;
}

// Runs `add` for each block that can be opened.
template <class Add>
static Quarn::ErrorStatus forEachBlock(OxDbDatabase* drawing, Add add) {
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    if (!drawing) return Quarn::eInvalidInput;
    const SmartObject<OxDbSymbolTable> blocks(drawing->blockTableId());
    if (!blocks) return blocks.status();
    for (const auto& entry : blocks->records())
        if (const SmartObject<OxDbSymbolTableRecord> block(entry.id); block) add(*block);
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
