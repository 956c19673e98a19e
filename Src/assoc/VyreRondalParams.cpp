#include "assoc/VyreRondalParams.h"

#include "Utils/VyreFreeList.h"
#include "filers/OxDbDwgFiler.h"

using Param = VyreRondalScriptParam;
using Map = VyreRondalScriptParamMap;

VYRE_POOLED_CLASS(VyreRondalParams, 96)

namespace {

constexpr int pointCode = 5;

// The maps in the order in which they are filed. For the codes, see VyreRondalParams.h.
constexpr struct {
    int code;
    Param::Kind kind;
    int sinceVersion;
} filedMaps[] = {
    {1, Param::kBool, 0},   {2, Param::kInt, 0},    {3, Param::kDouble, 0},   {4, Param::kText, 0},
    {6, Param::kObject, 0}, {8, Param::kObject, 0}, {7, Param::kObject, 165}, {pointCode, Param::kPoint, 170}};

}  // namespace

Map* VyreRondalParams::getMap(int code) const {
    return code >= 1 && code <= 8 ? maps_[code - 1].get() : nullptr;
}

Map* VyreRondalParams::getOrCreateMap(int code) {
    for (const auto& map : filedMaps)
        if (map.code == code && !maps_[code - 1]) maps_[code - 1] = Map::createMap(map.kind);
    return getMap(code);
}

VyreRondalParams& VyreRondalParams::operator=(const VyreRondalParams& other) {
    if (this == &other) return *this;
    clear(kAllParams);
    mergeFrom(other, kAllParams);
    return *this;
}

void VyreRondalParams::mergeFrom(const VyreRondalParams& other, std::int32_t choice) {
    for (int code = 1; code <= 8; ++code)
        if (const Map* const map = other.getMap(code)) getOrCreateMap(code)->mergeFrom(*map, choice);
}

std::size_t VyreRondalParams::countOf(int code) const {
    const Map* const map = getMap(code);
    return map ? map->size() : 0;
}

std::size_t VyreRondalParams::count(bool includePoints) const {
    std::size_t sum = 0;
    for (int code = 1; code <= 8; ++code)
        if (includePoints || code != pointCode) sum += countOf(code);
    return sum;
}

void VyreRondalParams::clearMap(int code, std::int32_t choice) {
    Map* const map = getMap(code);
    if (!map) return;
    map->clear(choice);
    if (!map->size()) maps_[code - 1].reset();
}

void VyreRondalParams::clear(std::int32_t choice) {
    for (int code = 1; code <= 8; ++code) clearMap(code, choice);
}

bool VyreRondalParams::removeParam(const CString& name, int code) {
    Map* const map = getMap(code);
    return map && map->removeParam(name);
}

Param* VyreRondalParams::getOrCreateParam(const CString& name, int code) {
    Map* const map = getOrCreateMap(code);
    return map ? &map->getOrCreateParam(name) : nullptr;
}

Param* VyreRondalParams::findParam(const CString& name, int code) const {
    return findParamByDisplayName(name, code, nullptr);
}

Param* VyreRondalParams::findParamByDisplayName(const CString& name, int code, void* resourceModule) const {
    Map* const map = getMap(code);
    return map ? map->findParam(name, resourceModule) : nullptr;
}

// --- filing ---

Quarn::ErrorStatus VyreRondalParams::dwgOutFields(OxDbDwgFiler* filer, int version) const {
    for (const auto& [code, kind, sinceVersion] : filedMaps) {
        if (version < sinceVersion) continue;
        if (const Map* const map = getMap(code))
            map->dwgOutFields(filer, version);
        else
            filer->writeUInt32(0);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreRondalParams::dwgInFields(OxDbDwgFiler* filer, int version) {
    clear(kAllParams);
    for (const auto& [code, kind, sinceVersion] : filedMaps) {
        if (version < sinceVersion) continue;
        auto map = Map::createMap(kind);
        map->dwgInFields(filer, version);
        if (map->size()) maps_[code - 1] = std::move(map);
    }
    return filer->filerStatus();
}
