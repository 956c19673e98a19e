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

// The tables are written in the order of their ids, so that equal content always produces the same record.
Quarn::ErrorStatus VyreAttributeDatabase::dwgOut(OxDbDwgFiler* filer, int version) const {
    filer->writeUInt32(static_cast<std::uint32_t>(tables_.size()));
    std::vector<std::pair<std::uint32_t, const VyreAttributeTableBase*>> sorted;
    for (const auto& [id, table] : tables_) sorted.emplace_back(id, table.get());
    std::ranges::sort(sorted);
    for (const auto& [id, table] : sorted) {
        VyreAtom(id).dwgOut(filer, version);
        if (writeObjectByClassName(table, filer, version)) break;
    }
    return filer->filerStatus();
}

// Returns whether the table can hold values of the attribute. A filed table is identified by the name of its attribute,
// and in this process that name may belong to an attribute of another kind. The type of the keys doesn't matter.
static bool isTableFor(const VyreAttributeTableBase& table, VyreAtom attribute) {
    if (!attribute.isRuntime()) return true;
    using Key = VyreAttributeTableKey;
    const VyreAtom any;
    for (const Key& key : {Key(0), Key(0.0), Key(u""), Key(&any)})
        if (const auto made = VyreAttributeTableBase::create(attribute.id(), key); made && made->isA() == table.isA())
            return true;
    return false;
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
        // Two filed ids may have become the same id in this process. In that case, keep the first table.
        if (auto* const table = oxrxCast<VyreAttributeTableBase>(object.get())) {
            object.release();
            std::unique_ptr<VyreAttributeTableBase> read(table);
            if (isTableFor(*read, id)) tables_.try_emplace(id.id(), std::move(read));
        }
    }
    return filer->filerStatus();
}
