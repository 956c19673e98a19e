#include <unordered_map>

#include "dbobject/VyreDbEntity.h"
#include "projects/ReferenceSynchronization.h"
#include "projects/VyreObjectAccess.h"
#include "references/GlobalCaches.h"
#include "text/Encodings.h"

namespace {

using Counts = std::unordered_map<CString, std::int64_t>;

// Parts of a pipe network have the same object type as the network itself, but aren't counted.
void countReference(OxDbObjectId entity, const CString& objectType, Counts& counts) {
    constexpr char16_t network[] = u"VyreDbNetwork";
    if (objectType.CompareNoCase(network) == 0) {
        const OxRxClass* const objectClass = entity.objectClass();
        if (!objectClass || CString(objectClass->name()) != network) return;
    }
    ++counts[objectType];
}

void countGroups(const VyreDataReferenceMap& groups, Counts& all, Counts& attached) {
    for (const auto& [path, records] : groups) {
        if (records.empty()) continue;
        const bool isAttached = VyreObjectAccess(path, records[0].source).isXRefed();
        for (const VyreDataReferenceRecord& record : records) {
            countReference(record.entity, record.objectType, all);
            if (isAttached) countReference(record.entity, record.objectType, attached);
        }
    }
}

void write(const Counts& counts, const char16_t* name, IVyreCache& records) {
    zel::Dom list = zel::Dom::array();
    for (const auto& [type, count] : counts) {
        zel::Dom entry = zel::Dom::object();
        entry.set("Type", std::string_view(utf8Of(type)));
        entry.set("Count", count);
        list.append(entry);
    }
    records.put(name, list);
}

}  // namespace

void collectReferenceStatistics(const VyreDataReferenceMap& ordinary, const VyreDataReferenceMap& pipeNetworks) {
    const auto records = getGlobalCache<VyreWaypointGlobalCache>();
    if (!records->isActive()) return;
    Counts all, attached;
    countGroups(ordinary, all, attached);
    countGroups(pipeNetworks, all, attached);
    write(all, u"DRefInfo", *records);
    write(attached, u"DRefInfoFromXRef", *records);
}

void reportReferenceStatistics(const OxArray<OxDbObjectId>& ids) {
    const auto records = getGlobalCache<VyreWaypointGlobalCache>();
    if (!records->isActive()) return;
    Counts counts;
    for (const OxDbObjectId id : ids)
        if (const SmartObject<VyreDbEntity> entity(id); entity && entity->isDataReference())
            countReference(id, entity->getBaseClassName(), counts);
    write(counts, u"DRefInfo", *records);
}
