#include "assoc/VyreDbScriptStringPool.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivFiling.h"

VYRE_DEFINE_CLASS(VyreDbScriptStringPool, VyreDbObject, .creator = oxrxCreate<VyreDbScriptStringPool>,
                  .dxfName = u"VYRE_STRINGPOOL", .proxyFlags = VyreProxyFlags::entity, .module = u"VyreLand130",
                  .dwgVersion = 26)

CString VyreDbScriptStringPool::textAt(VyreScriptText use, std::int32_t index) const {
    assertReadEnabled();
    const auto& texts = texts_[static_cast<int>(use)].byIndex;
    return index >= 0 && static_cast<std::size_t>(index) < texts.size() ? texts[index] : CString();
}

std::int32_t VyreDbScriptStringPool::indexOf(VyreScriptText use, const CString& text) const {
    assertReadEnabled();
    const auto& indexes = texts_[static_cast<int>(use)].indexes;
    const auto found = indexes.find(text);
    return found == indexes.end() ? -1 : found->second;
}

// Strings that are already in the pool keep their numbers.
Quarn::ErrorStatus VyreDbScriptStringPool::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    for (Texts& texts : texts_) {
        std::int32_t count = 0;
        filer->readInt32(count);
        for (std::int32_t index = 0; index < count; ++index) {
            CString text;
            if (const auto status = filer->readText(text)) return status;
            texts.indexes.try_emplace(text, index);
            if (texts.byIndex.size() <= static_cast<std::size_t>(index)) texts.byIndex.push_back(text);
        }
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreDbScriptStringPool::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    for (const Texts& texts : texts_) {
        filer->writeInt32(static_cast<std::int32_t>(texts.byIndex.size()));
        for (const CString& text : texts.byIndex) filer->writeText(text);
    }
    return filer->filerStatus();
}

OxDbObjectId VyreDatabaseDataVyreBase::getScriptStringPoolId() const {
    static constexpr char16_t entry[] = u"SCRIPT_STRING_POOL";
    OxDbObjectId id;
    const OxDbObjectId named = database()->namedObjectsDictionaryId();
    const VyreUndoDisabler undisturbed(database());
    // While the drawing is being read, it can't be changed, so don't create the pool.
    const bool isBeingRead = database()->objects().loader();
    const auto status =
        isBeingRead ? findEntry(named, entry, id) : findOrMakeEntry<VyreDbScriptStringPool>(named, entry, id);
    return status ? OxDbObjectId() : id;
}
