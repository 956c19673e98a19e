#include "attributes/PropertySetPaths.h"

#include <algorithm>
#include <utility>

static VyrePropertySetPathsReader pathsReader = nullptr;

VyrePropertySetPathsReader setPropertySetPathsReader(VyrePropertySetPathsReader reader) {
    return std::exchange(pathsReader, reader);
}

static VyrePropertySetPaths pathsOf(OxDbDatabase* drawing) {
    return drawing && pathsReader ? pathsReader(drawing) : VyrePropertySetPaths();
}

CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index) {
    const auto paths = pathsOf(drawing);
    const auto found = std::ranges::find(paths, index, &VyrePropertySetPaths::value_type::second);
    return found == paths.end() ? CString() : found->first;
}

std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path) {
    const auto paths = pathsOf(drawing);
    const auto found = paths.find(path);
    return found == paths.end() ? 0 : found->second;
}
