#include "references/VyreDbReferencedItemHost.h"

#include "Utils/ModuleText.h"
#include "dbobject/base/RecordFields.h"
#include "references/VyreDbReferencedTemplateHost.h"

VYRE_DEFINE_CLASS(VyreDbReferencedItemHost, OxDbObject, .creator = oxrxCreate<VyreDbReferencedItemHost>,
                  .dxfName = u"VYRE_REFERENCED_ITEM_HOST", .proxyFlags = VyreProxyFlags::other,
                  .module = vyreResourceModule)
template class VyreVersionedFiling<VyreDbReferencedItemHost, OxDbObject>;

// Returns the null id if there is no such kind.
static OxDbObjectId hostFor(OxDbObjectId item, std::int32_t kind, bool create) {
    OxDbObjectId id;
    if (kind < 0 || kind >= VyreDbReferencedItemHost::kindCount) return id;
    if (VyreDbReferencedTemplateHost::getHostId(id, item.database(), 0, create)) return {};
    const SmartObject<VyreDbReferencedTemplateHost> templates(id);
    return templates ? templates->hostAt(static_cast<std::size_t>(kind)) : OxDbObjectId();
}

bool VyreDbReferencedItemHost::findReferencedItem(OxDbObjectId item, OxDbObjectId* mapped, std::int32_t kind) {
    const SmartObject<VyreDbReferencedItemHost> host(hostFor(item, kind, false));
    if (!host) return false;
    const auto found = host->items_.find(item);
    if (found == host->items_.end()) return false;
    if (mapped) *mapped = found->second;
    return true;
}

bool VyreDbReferencedItemHost::addReferencedItem(OxDbObjectId item, OxDbObjectId mapped, std::int32_t kind) {
    const SmartObject<VyreDbReferencedItemHost> host(hostFor(item, kind, true), OxDb::kForWrite);
    if (!host) return false;
    host->assertWriteEnabled();
    host->items_[item] = mapped;
    return true;
}

void VyreDbReferencedItemHost::addStyleRecord(OxDbObjectId style, OxDbObjectId record) {
    assertWriteEnabled();
    styleRecords_.push_back({style, record});
}

std::vector<VyreDbReferencedItemHost::StyleRecord> VyreDbReferencedItemHost::takeStyleRecords() {
    assertWriteEnabled();
    return std::exchange(styleRecords_, {});
}

Quarn::ErrorStatus VyreDbReferencedItemHost::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    filer->writeUInt32(static_cast<std::uint32_t>(items_.size()));
    for (const auto& [item, mapped] : items_) {
        filer->writeSoftPointerId(item);
        filer->writeSoftPointerId(mapped);
    }
    return VyreRecordFields<FieldWriter>(filer).value(styleRecords_);
}

Quarn::ErrorStatus VyreDbReferencedItemHost::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    items_.clear();
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count && !filer->filerStatus(); --count) {
        OxDbSoftPointerId item, mapped;
        filer->readSoftPointerId(item);
        if (!filer->readSoftPointerId(mapped) && !item.isNull()) items_[item] = mapped;  // null: object was erased
    }
    const auto status = VyreRecordFields<FieldReader>(filer).value(styleRecords_);
    std::erase_if(styleRecords_, [](const StyleRecord& each) { return each.style.isNull(); });
    return status;
}
