/*
 * Builds simulated machines and tracks which one is current. The constructor creates the
 * subsystems, reads the user name, computer name and working folder from the real system, and then
 * fills the environment and registry. `current` creates a machine in a temporary folder on first
 * need; `useFolderOfUser` and `TestMachine` switch to another one and copy the earlier module
 * table, so that handles already given out still find their modules.
 */
#include "machine/Machine.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "machine/Clock.h"
#include "machine/Desktop.h"
#include "machine/Environment.h"
#include "machine/Guid.h"
#include "machine/Locale.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/Registry.h"
#include "machine/TestMachine.h"
#include "text/Encodings.h"

namespace {

std::optional<CString> nameOfUser() {
    const passwd* user = getpwuid(getuid());
    if (!user || !user->pw_name || !*user->pw_name) return {};
    return textOfUtf8(user->pw_name).Left(256);
}

std::optional<CString> nameOfComputer() {
    char name[256] = {};
    if (gethostname(name, sizeof name - 1) != 0 || !*name) return {};
    const CString full = textOfUtf8(name);
    // Drops the domain, then cuts to 15 characters: "workstation-0042.lan" has its dot at 16 and
    // becomes "workstation-004". A dot at index 0 is ignored, since it would leave an empty name.
    const int dot = full.Find(u'.');
    return full.Left(dot > 0 ? dot : full.GetLength()).Left(15);
}

CString folderOfProcess() {
    // With a null buffer, getcwd allocates the result, which is why it is freed below. "/srv/data"
    // becomes "Z:\srv\data"; on failure the path is "Z:\".
    char* folder = getcwd(nullptr, 0);
    CString path = u"Z:" + textOfUtf8(folder ? folder : "/");
    free(folder);
    path.Replace(u'/', u'\\');
    return path;
}

// Creates the registry keys of an installed product.
void createInitialKeys(Registry& registry, const CString& hostFolder, const CString& roamingFolder) {
    const CString product = u"Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";
    const auto enter = [&](RegistryRoot root, const CString& key, TextView name, const CString& text) {
        registry.createKey(root, key).setText(name, text);
    };
    const CString machine = u"SOFTWARE\\" + product;
    enter(HKEY_LOCAL_MACHINE, machine, u"Location", hostFolder);
    enter(HKEY_LOCAL_MACHINE, machine, u"ProductNameShort", u"Geoforma");
    enter(HKEY_LOCAL_MACHINE, machine, u"LangAbbrev", u"enu");
    enter(HKEY_LOCAL_MACHINE, machine + u"\\Directories", u"INSTALLDIR", hostFolder);
    enter(HKEY_LOCAL_MACHINE, machine + u"\\KIV\\Directories", u"DataDir",
          u"C:\\ProgramData\\Vantoro\\Geoforma\\Data\\");

    const CString user = u"Software\\" + product;
    enter(HKEY_CURRENT_USER, user, u"RoamableRootFolder", roamingFolder + u"\\Vantoro\\Geoforma\\enu\\");
    enter(HKEY_CURRENT_USER, user + u"\\Profiles", u"", u"Geoforma");
}

Machine* currentMachine = nullptr;

}  // namespace

struct Machine::Parts {
    Registry registry;
    Clock clock;
    Locale locale;
    Environment environment;
    ModuleTable modules;
    Desktop desktop;
    GuidSource guids;
};

// `parts_` is declared first in the class, so it is initialized before the references that bind to
// its members. Declaring it after them would break this.
Machine::Machine(std::string folder)
    : parts_(std::make_unique<Parts>()),
      dataFolder(std::move(folder)),
      registry(parts_->registry),
      clock(parts_->clock),
      locale(parts_->locale),
      environment(parts_->environment),
      modules(parts_->modules),
      desktop(parts_->desktop),
      guids(parts_->guids),
      userName(nameOfUser()),
      computerName(nameOfComputer()),
      currentFolder(folderOfProcess()) {
    // Drive C must always exist.
    std::error_code ignored;
    std::filesystem::create_directories(dataFolder + "/C", ignored);

    // Computed once: clearing `userName` later doesn't move the home folder.
    const CString home = u"C:\\Users\\" + userName.value_or(u"User");
    roamingFolder = home + u"\\AppData\\Roaming";

    environment.set(u"USERPROFILE", home);
    environment.set(u"APPDATA", roamingFolder);
    environment.set(u"ProgramData", programDataFolder);
    environment.set(u"ProgramFiles", programFilesFolder);
    environment.set(u"TEMP", home + u"\\AppData\\Local\\Temp");
    environment.set(u"TMP", home + u"\\AppData\\Local\\Temp");

    const CString& host = modules.host().path;
    createInitialKeys(registry, host.Left(host.ReverseFind(u'\\')), *roamingFolder);
}

Machine::~Machine() = default;

Machine& Machine::current() {
    if (!currentMachine) {
        // This machine is never destroyed, since other code may use it while the process ends. Only its folder is
        // deleted then.
        static ScopedFolder folder;
        // The pointer is still null while this constructor runs, so nothing in it may call
        // `current`, which would construct machines without end.
        currentMachine = new Machine(folder.path);
    }
    return *currentMachine;
}

// Calls `current` first, so there is a previous machine to return even if none was used yet. The
// caller keeps ownership of `machine` and must keep it alive while it is current.
Machine& Machine::replaceCurrent(Machine& machine) {
    Machine& before = current();
    currentMachine = &machine;
    return before;
}

void Machine::useFolderOfUser() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // A relative path in either variable is passed over. With HOME=/home/u and no XDG_DATA_HOME,
    // the folder becomes /home/u/.local/share/quarnix.
    const std::filesystem::path base = data && *data == '/'   ? std::filesystem::path(data)
                                       : home && *home == '/' ? std::filesystem::path(home) / ".local/share"
                                                              : std::filesystem::path();
    if (base.empty()) return;  // a user without a home folder keeps the temporary folder
    const std::filesystem::path folder = base / "quarnix";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) return;

    static const Machine& before = current();  // never destroyed, since other code may refer to it
    // Created on the first call; a later call makes the same machine current again.
    static Machine& users = *new Machine(folder);
    users.modules = before.modules;
    currentMachine = &users;
    users.registry.storeIn(fromMachinePath((folder / "registry.json").native()));
}

ScopedFolder::ScopedFolder()
    : path([] {
          // mkdtemp replaces the X's in place, so it needs a writable string. Resolving symbolic
          // links afterwards makes `path` the real location.
          std::string name = std::filesystem::temp_directory_path() / "quarnix-XXXXXX";
          if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no temporary folder", name, {});
          return std::filesystem::canonical(name).native();
      }()) {}

ScopedFolder::~ScopedFolder() {
    // Errors go into a variable because an exception that leaves a destructor ends the process.
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

TestMachine::TestMachine() : machine_(folder_.path), before_(Machine::replaceCurrent(machine_)) {
    machine_.modules = before_.modules;
}

// Runs before the members are destroyed, so the pointer leaves `machine_` while it still exists.
// Nested test machines must end in reverse order.
TestMachine::~TestMachine() {
    Machine::replaceCurrent(before_);
}
