#include "references/VyreDbReferencedTemplateHost.h"

#include <stdexcept>

#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "dbobject/base/RecordFields.h"

#define VYRE_DEFINE_REFERENCE_CLASS(Class, name)                                                                      \
    VYRE_DEFINE_CLASS(Class, OxDbObject, .creator = oxrxCreate<Class>, .dxfName = name, .module = vyreResourceModule) \
    template class VyreVersionedFiling<Class, OxDbObject>;
VYRE_DEFINE_REFERENCE_CLASS(VyreDbReferencedTemplateHost, u"VYRE_REFERENCED_TEMPLATE_HOST")
VYRE_DEFINE_REFERENCE_CLASS(VyreDbReferencedTemplateSetDefaultsHost, u"VYRE_REFERENCED_TEMPLATE_SET_DEFAULTS_HOST")
VYRE_DEFINE_REFERENCE_CLASS(VyreDbReferencedStyleInfoHost, u"VYRE_REFERENCED_STYLE_INFO_HOST")
VYRE_DEFINE_REFERENCE_CLASS(VyreDbReferencedTemplateRecord, u"VYRE_REFERENCED_TEMPLATE_RECORD")
#undef VYRE_DEFINE_REFERENCE_CLASS

using Quarn::ErrorStatus;

// --- the hosts of a drawing ---

ErrorStatus VyreDbReferencedTemplateHost::getHostId(OxDbObjectId& id, OxDbDatabase* drawing, std::int32_t kind,
                                                    bool create) {
    id.setNull();
    if (!drawing) return Quarn::eNoDatabase;
    const char16_t* const name = kind ? u"VyreDbReferencedTemplateSetDefaultsHost_998baa4b-2985-4db4-89e7-f513102f67bb"
                                      : u"VyreDbReferencedTemplateHost_51e7ff0b-b588-458c-adf3-03d89840dbcd";
    const OxDbObjectId named = drawing->namedObjectsDictionaryId();
    if (!create) return findEntry(named, name, id);
    if (kind) return findOrMakeEntry<VyreDbReferencedTemplateSetDefaultsHost>(named, name, id);
    if (const auto status = findOrMakeEntry<VyreDbReferencedTemplateHost>(
            named, name, id, [](VyreDbReferencedTemplateHost& host) { host.makeItemHosts(); }))
        return status;
    const SmartObject<VyreDbReferencedTemplateHost> host(id);
    if (host && host->lacksItemHosts()) {
        const accessOxDbObjectForWrite writing(host.get());
        host->makeItemHosts();
    }
    return Quarn::eOk;
}

// Returns a new host that is in the drawing, but isn't in the list of hosts yet.
template <class Host>
static NewObject<Host> newHostBelow(const OxDbObject& owner) {
    NewObject host(std::make_unique<Host>());
    host->setOwnerId(owner.objectId());
    OxDbObjectId id;
    if (owner.database()->addOxDbObject(id, host.get())) throw std::logic_error("a new object is refused");
    return host;
}

// If the host program has copied this object while this module wasn't loaded, the copy has null ids instead of item
// hosts.
bool VyreDbReferencedTemplateHost::lacksItemHosts() const {
    for (std::size_t kind = 0; kind < VyreDbReferencedItemHost::kindCount; ++kind)
        if (hostAt(kind).isNull()) return true;
    return false;
}

void VyreDbReferencedTemplateHost::makeItemHosts() {
    assertWriteEnabled();
    constexpr std::size_t count = VyreDbReferencedItemHost::kindCount;
    if (hosts_.size() < count) hosts_.resize(count);
    std::vector<NewObject<VyreDbReferencedItemHost>> made;  // if one fails, this deletes the others
    for (std::size_t kind = 0; kind < count; ++kind)
        if (hosts_[kind].isNull()) made.push_back(newHostBelow<VyreDbReferencedItemHost>(*this));
    auto next = made.begin();
    for (std::size_t kind = 0; kind < count; ++kind) {
        if (!hosts_[kind].isNull()) continue;
        hosts_[kind] = (*next)->objectId();
        next++->keep();
    }
}

void VyreDbReferencedTemplateHost::createStyleInfoHost(bool) {
    constexpr std::size_t place = VyreDbReferencedItemHost::kindCount;
    if (hosts_.size() < place || !hostAt(place).isNull()) return;
    assertWriteEnabled();
    if (hosts_.size() == place) hosts_.emplace_back();
    NewObject styles(newHostBelow<VyreDbReferencedStyleInfoHost>(*this));
    if (const SmartObject<VyreDbReferencedItemHost> items(hosts_.front(), OxDb::kForWrite); items)
        styles->records = items->takeStyleRecords();
    hosts_[place] = styles->objectId();
    styles.keep();
}

// --- filing ---

// Also files the ids of erased hosts, because the kind of a host is determined by its position in the list.
ErrorStatus VyreDbReferencedTemplateHost::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return VyreRecordFields<FieldWriter>(filer).value(hosts_);
}
ErrorStatus VyreDbReferencedTemplateHost::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return VyreRecordFields<FieldReader>(filer).value(hosts_);
}

ErrorStatus VyreDbReferencedStyleInfoHost::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return VyreRecordFields<FieldWriter>(filer).value(records);
}
ErrorStatus VyreDbReferencedStyleInfoHost::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return VyreRecordFields<FieldReader>(filer).value(records);
}

static ErrorStatus fileTexts(auto record, auto& name, auto& path) {
    record.value(name);
    return record.value(path);
}
ErrorStatus VyreDbReferencedTemplateRecord::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return fileTexts(FieldWriter(filer), name, path);
}
ErrorStatus VyreDbReferencedTemplateRecord::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return fileTexts(FieldReader(filer), name, path);
}

// --- templates of objects ---

bool isReferencedItem(OxDbObjectId object) {
    return object.database() && VyreDbReferencedItemHost::findReferencedItem(object, nullptr, 0);
}

void getReferencedTemplatePath(CString& path, OxDbObjectId object) {
    path.Empty();
    OxDbObjectId mapped;
    if (!object.database() || !VyreDbReferencedItemHost::findReferencedItem(object, &mapped, 0)) return;
    if (const SmartObject<VyreDbReferencedTemplateRecord> record(mapped); record) path = record->path + record->name;
}
