#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "text/CString.h"

class Clock;
class Desktop;
class Environment;
class GuidSource;
class Locale;
class ModuleTable;
class Registry;

// Everything around the process that the system looks at: registry, folders, clock, locale, names, modules, desktop.
//
// There is one current machine. A program starts with an empty one in a temporary folder, so nothing of the real user
// is read or changed by accident; the host program asks for the user's own with `useFolderOfUser`. Tests take a fresh
// one with `TestMachine` and change what they need.
//
// What a test can take away is optional: without a value, asking for it fails.
class Machine {
    struct Parts;
    std::unique_ptr<Parts> parts_;

public:
    // `dataFolder` is a folder of the real machine. It holds a folder for each drive: "C:\a" is dataFolder/C/a.
    explicit Machine(std::string dataFolder);
    ~Machine();

    static Machine& current();
    // Makes `machine` the current one and answers the one before.
    static Machine& replaceCurrent(Machine& machine);
    // From here on drives and registry are the user's own and outlive the process.
    static void useFolderOfUser();

    const std::string dataFolder;

    Registry& registry;
    Clock& clock;
    Locale& locale;
    Environment& environment;
    ModuleTable& modules;
    Desktop& desktop;
    GuidSource& guids;

    std::optional<CString> userName;
    std::optional<CString> computerName;  // at most 15 characters

    // An absolute path; relative paths begin here.
    CString currentFolder;
    // Folders of the shell, without a "\" at the end.
    std::optional<CString> roamingFolder;
    std::optional<CString> programDataFolder = u"C:\\ProgramData";
    std::optional<CString> programFilesFolder = u"C:\\Program Files";

    // Whether what is saved outlives a power cut. It takes most of the time, and tests save much that nobody needs.
    bool flushesFiles = true;

    // What went to the recycle bin, by its old path.
    std::vector<CString> recycled;
};
