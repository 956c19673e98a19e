#pragma once

#include <filesystem>
#include <string>

// Returns the path of a file in the build folder of this program. It is determined at run time: if it was compiled in,
// the compiler cache couldn't be shared between folders.
inline std::string builtFile(const std::string& name) {
    return std::filesystem::canonical("/proc/self/exe").parent_path() / name;
}
