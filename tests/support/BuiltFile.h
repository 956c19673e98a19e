#pragma once

#include <filesystem>
#include <string>

// What was built beside this program. Found as it runs: compiled-in paths would keep folders from sharing their caches.
inline std::string builtFile(const std::string& name) {
    return std::filesystem::canonical("/proc/self/exe").parent_path() / name;
}
