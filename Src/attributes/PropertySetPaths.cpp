/*
 * Translates between property set paths and their numbers in both directions, reading the
 * drawing's map anew on each call.
 */
#include "attributes/PropertySetPaths.h"

#include "settings/base/DrawingSettings.h"  // finds the paths

static std::map<CString, std::uint32_t> pathsOf(OxDbDatabase* drawing) {
    const auto read = settingsFinders().propertySetPaths;
    return drawing && read ? read(drawing) : std::map<CString, std::uint32_t>();
}

CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index) {
    // The map is keyed by path, so a number needs a linear search.
    for (const auto& [path, recorded] : pathsOf(drawing))
        if (recorded == index) return path;
    return {};
}

std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path) {
    const auto paths = pathsOf(drawing);
    const auto found = paths.find(path);
    // An unknown path gives 0.
    return found == paths.end() ? 0 : found->second;
}
