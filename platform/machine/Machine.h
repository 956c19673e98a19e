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

// Everything outside the process that the system uses: registry, folders, clock, locale, names, modules and desktop.
//
// There is one current machine. A program starts with an empty machine in a temporary folder, so that it doesn't read
// or change the real user's data by accident. The host program calls `useFolderOfUser` to work with the user's own
// data. Tests create a fresh machine with `TestMachine` and change what they need.
//
// A test can clear the optional members. Code that asks the machine for their values then gets a failure.
class Machine {
    struct Parts;
    std::unique_ptr<Parts> parts_;

public:
    // `dataFolder` is a folder on the real machine. It contains a folder for each drive: "C:\a" is dataFolder/C/a.
    explicit Machine(std::string dataFolder);
    ~Machine();

    static Machine& current();
    // Makes `machine` the current machine and returns the previous one.
    static Machine& replaceCurrent(Machine& machine);
    // Makes a machine current that keeps its drives and registry in the user's data folder, where they outlive the
    // process.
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

    // The folder that relative paths start from. This path itself is always absolute.
    CString currentFolder;
    // The user's and the system's standard folders, without a "\" at the end.
    std::optional<CString> roamingFolder;
    std::optional<CString> programDataFolder = u"C:\\ProgramData";
    std::optional<CString> programFilesFolder = u"C:\\Program Files";

    // Whether saved files are flushed to the disk, so that they survive a power failure. Flushing takes most of the
    // time of saving, so tests switch it off.
    bool flushesFiles = true;

    // Original paths of what was moved to the recycle bin.
    std::vector<CString> recycled;
};
