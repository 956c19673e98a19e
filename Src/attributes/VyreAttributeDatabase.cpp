#include "attributes/VyreAttributeDatabase.h"

#include <algorithm>

#include "Utils/KivULongList.h"
#include "attributes/ObjectByClassName.h"
#include "filers/OxDbDwgFiler.h"

bool VyreAttributeDatabase::getAttribute(VyreAttribute& attribute, const Key& key) const {
    const auto table = tables_.find(attribute.id());
    return table != tables_.end() && table->second->getAttribute(attribute, key);
}

bool VyreAttributeDatabase::setAttribute(const VyreAttribute& attribute, const Key& key) {
    if (const auto table = tables_.find(attribute.id()); table != tables_.end())
        return table->second->setAttribute(attribute, key);
    auto table = VyreAttributeTableBase::create(attribute.id(), key);
    return table && table->setAttribute(attribute, key) && tables_.emplace(attribute.id(), std::move(table)).second;
}

void VyreAttributeDatabase::getAttrIds(KivULongList& ids, const Key&) const {
    for (const auto& [id, table] : tables_) ids.add_tail(id);
}

bool VyreAttributeDatabase::allTablesEmpty() const {
    return std::ranges::all_of(tables_, [](const auto& entry) { return entry.second->numEntries() == 0; });
}

Quarn::ErrorStatus VyreAttributeDatabase::dwgOut(OxDbDwgFiler* filer, int version) const {
    filer->writeUInt32(static_cast<std::uint32_t>(tables_.size()));
    for (const auto& [id, table] : tables_) {
        VyreAtom(id).dwgOut(filer, version);
        if (writeObjectByClassName(table.get(), filer, version)) break;
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreAttributeDatabase::dwgIn(OxDbDwgFiler* filer, int version) {
    tables_.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count; --count) {
        VyreAtom id;
        id.dwgIn(filer, version);
        std::unique_ptr<VyreSerializableRxObject> object;
        if (readObjectByClassName(object, filer, version)) break;
        // Two ids may have got the same name here: the first table stays.
        if (auto* const table = oxrxCast<VyreAttributeTableBase>(object.get())) {
            object.release();
            tables_.try_emplace(id.id(), std::unique_ptr<VyreAttributeTableBase>(table));
        }
    }
    return filer->filerStatus();
}
