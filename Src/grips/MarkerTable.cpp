#include "grips/MarkerTable.h"

#include "editor/CommandLine.h"

// Calls the default constructor first. If filling the table then throws an exception, the destructor frees the records.
VyreMarkerTable::VyreMarkerTable(VyreSelSet& selection) : VyreMarkerTable() {
    for (const auto& item : selection.items())
        if (const OxDbObjectId entity = item ? item->entityId() : OxDbObjectId(); !entity.isNull())
            addMarker(entity, item->path().subentId.index);
}

VyreSubentityIdSet* VyreMarkerTable::findOrMake(OxDbObjectId entity) {
    if (VyreSubentityIdSet* const present = find(entity)) return present;
    auto made = std::make_unique<VyreSubentityIdSet>();
    return add(entity.value(), made.get()) ? made.release() : nullptr;
}

VyreSubentityIdSet* VyreMarkerTable::addMarker(OxDbObjectId entity, std::int64_t marker) {
    VyreSubentityIdSet* const record = findOrMake(entity);
    if (record) record->markers.insert(marker);
    return record;
}

bool VyreMarkerTable::getMarkers(OxDbObjectId entity, VyreSubentityIdSet*& record, bool create) {
    VyreSubentityIdSet* const found = create ? findOrMake(entity) : find(entity);
    if (found) record = found;
    return found;
}

bool VyreMarkerTable::hasMarker(OxDbObjectId entity, std::int64_t marker) const {
    const VyreSubentityIdSet* const record = find(entity);
    return record && record->markers.contains(marker);
}

bool VyreMarkerTable::removeEntry(OxDbObjectId entity) {
    const std::unique_ptr<VyreSubentityIdSet> record(static_cast<VyreSubentityIdSet*>(rem(entity.value())));
    return record != nullptr;
}

bool VyreMarkerTable::removeMarker(OxDbObjectId entity, std::int64_t marker) {
    VyreSubentityIdSet* const record = find(entity);
    if (!record) return false;
    const bool wasThere = record->markers.erase(marker) != 0;
    if (record->markers.empty()) removeEntry(entity);
    return wasThere;
}

template <class Call>
void VyreMarkerTable::forEach(Call&& call) const {
    std::uint64_t key = 0;
    for (void* data = get_first(&key); data; data = get_next(false, &key))
        call(OxDbObjectId(key), static_cast<VyreSubentityIdSet*>(data));
}

VyreMarkerTable::~VyreMarkerTable() {
    forEach([](OxDbObjectId, VyreSubentityIdSet* record) { delete record; });
}

void VyreMarkerTable::clear() {
    std::vector<OxDbObjectId> entities;
    forEach([&](OxDbObjectId entity, VyreSubentityIdSet*) { entities.push_back(entity); });
    for (const OxDbObjectId entity : entities) removeEntry(entity);
}

VyreSubentityIdSet* VyreMarkerTable::getFirst(OxDbObjectId& entity) const {
    std::uint64_t key = 0;
    auto* const record = static_cast<VyreSubentityIdSet*>(get_first(&key));
    if (record) entity = OxDbObjectId(key);
    return record;
}

void VyreMarkerTable::dump() const {
    forEach([](OxDbObjectId entity, const VyreSubentityIdSet* record) {
        const OxRxClass* const oxClass = entity.objectClass();
        const char16_t* const name = !entity.isValid() ? u"Invalid Object Id"
                                     : oxClass         ? oxClass->name()
                                                       : u"Unknown Object";
        oxutPrintf(u"%s id = %p \n Subentity ids = ", name, reinterpret_cast<const void*>(entity.value()));
        for (const std::int64_t marker : record->markers) oxutPrintf(u"%I64d ", marker);
        oxutPrintf(u"\n");
    });
}

void indexSelection(VyreSelSet& selection, VyreULPtrHashTable& index) {
    for (const auto& item : selection.items())
        if (item) index.add(item->entityId().value(), item.get(), true);
}
