#pragma once

#include <sys/wait.h>

#include <cstdio>
#include <string>
#include <utility>

#include "support/BuiltFile.h"

// Runs a shell command in a folder. Returns its exit code, or -1 if it crashed, and all its output.
inline std::pair<int, std::string> runCommand(const std::string& folder, const std::string& command) {
    FILE* const output = popen(("cd '" + folder + "' && " + command + " 2>&1").c_str(), "r");
    std::string said;
    for (int c; (c = std::fgetc(output)) != EOF;) said += static_cast<char>(c);
    const int status = pclose(output);
    return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, said};
}
// Runs the program that ./run starts, with the folder as the user's home folder.
inline std::pair<int, std::string> runHost(const std::string& folder, const std::string& drawing) {
    return runCommand(folder, "HOME=$PWD XDG_DATA_HOME= '" + builtFile("quarnhost") + "' " + drawing);
}
