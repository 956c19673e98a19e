#include "assoc/VyreRondalScriptParamMap.h"

#include <algorithm>

#include "assoc/ScriptParamRecord.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"

using Map = VyreRondalScriptParamMap;

static bool isOneGroup(std::int32_t choice) {
    return choice == kFirstGroup || choice == kSecondGroup;
}

void Map::clear(std::int32_t choice) {
    if (!isOneGroup(choice)) return entries_.clear();
    std::erase_if(entries_, [&](const auto& entry) { return static_cast<int>(entry.second.group()) == choice; });
}

void Map::mergeFrom(const VyreRondalScriptParamMap& other, std::int32_t choice) {
    if (this == &other) return;
    constexpr std::uint32_t bothGroups = 3;
    for (const auto& [name, param] : other.entries_)
        if (!isOneGroup(choice) || param.group() == bothGroups || static_cast<int>(param.group()) == choice)
            entries_.insert_or_assign(name, param);
}

VyreRondalScriptParam& Map::getOrCreate(const CString& name, Kind kind) {
    const auto [entry, isNew] = entries_.try_emplace(vyreInternScriptParameterName(name), kind);
    if (isNew) entry->second.setDisplayName(name);
    return entry->second;
}

Map::const_iterator Map::find(const CString& name, void* resourceModule) const {
    if (!resourceModule) return entries_.find(name);
    return std::ranges::find_if(
        entries_, [&](const auto& entry) { return entry.second.resolveResourceText(resourceModule) == name; });
}

VyreRondalScriptParam* Map::findParam(const CString& name, void* resourceModule) {
    const auto found = find(name, resourceModule);
    return found == end() ? nullptr : const_cast<VyreRondalScriptParam*>(&found->second);
}

bool Map::isLinkedTo(OxDbObjectId object) const {
    return std::ranges::any_of(entries_, [&](const auto& entry) {
        const VyreRondalScriptParamLink* const link = entry.second.link();
        return link && link->isLinked && link->objectId == object;
    });
}

std::unique_ptr<Map> Map::createMap(std::int32_t paramType) {
    switch (paramType) {
        case VyreRondalScriptParam::kBool:
            return std::make_unique<VyreRondalScriptParamBoolMap>();
        case VyreRondalScriptParam::kInt:
            return std::make_unique<VyreRondalScriptParamIntMap>();
        case VyreRondalScriptParam::kDouble:
            return std::make_unique<VyreRondalScriptParamDoubleMap>();
        case VyreRondalScriptParam::kText:
            return std::make_unique<VyreRondalScriptParamStringMap>();
        case VyreRondalScriptParam::kObject:
            return std::make_unique<VyreRondalScriptParamObjectMap>();
        case VyreRondalScriptParam::kPoint:
            return std::make_unique<VyreRondalScriptParamPointMap>();
        case VyreRondalScriptParam::kObjectList:
            return std::make_unique<VyreRondalScriptParamMultipleObjectsMap>();
        default:
            return nullptr;
    }
}

// --- filing ---

Quarn::ErrorStatus Map::dwgOutFields(OxDbDwgFiler* filer, int version) const {
    const ScriptParamTexts texts(filer, version);
    VyreRecordFields<FieldWriter> record(filer, version);
    record.value(static_cast<std::uint32_t>(entries_.size()));
    for (const auto& [name, param] : entries_) {
        texts.file(record, VyreScriptText::ParameterName, name);
        ScriptParamRecord::file(record, const_cast<VyreRondalScriptParam&>(param), texts);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus Map::dwgInFields(OxDbDwgFiler* filer, int version) {
    entries_.clear();
    const ScriptParamTexts texts(filer, version);
    VyreRecordFields<FieldReader> record(filer, version);
    std::uint32_t count = 0;
    for (record.value(count); count && !record.status(); --count) {
        CString name;
        texts.file(record, VyreScriptText::ParameterName, name);
        VyreRondalScriptParam param;
        if (ScriptParamRecord::file(record, param, texts)) break;
        // Files list the parameters sorted by name, so a new one usually belongs at the end.
        entries_.emplace_hint(entries_.end(), std::move(name), std::move(param));
    }
    return filer->filerStatus();
}

// --- string pool of the working drawing ---

static OxDbObjectId workingPoolId() {
    const auto* const data = VyreDatabaseDataVyreBase::of(oxdbWorkingDatabase());
    return data ? data->getScriptStringPoolId() : OxDbObjectId();
}

std::int32_t Map::scriptNameIndexInWorkingPool(const CString& name) {
    if (name.IsEmpty()) return -1;
    const SmartObject<VyreDbScriptStringPool> pool(workingPoolId());
    return pool ? pool->indexOf(VyreScriptText::ParameterName, name) : -1;
}

CString Map::scriptNameFromWorkingPool(std::int32_t index) {
    if (index < 0) return {};
    const SmartObject<VyreDbScriptStringPool> pool(workingPoolId());
    return pool ? pool->textAt(VyreScriptText::ParameterName, index) : CString();
}
