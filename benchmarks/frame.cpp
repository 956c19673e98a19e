// Loads, starts, stops and unloads the module. The reference only loads and unloads the library. This should take less
// than 50 ms.
#include <dlfcn.h>

#include "Pair.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "support/BuiltFile.h"

int main() {
    HostSession host;
    const std::string file = builtFile("VyrevBase.mox");
    const CString path = fromMachinePath(file);
    bool loaded = true;
    bench::pair(
        "load, start, stop and unload the module / only the library", 20,
        [&] { loaded = loaded && !host.loadModule(path) && !host.unloadNewestModule(); },
        [&] {
            void* library = dlopen(file.c_str(), RTLD_NOW);
            loaded = loaded && library && !dlclose(library);
        },
        bench::Clock::Wall);
    return loaded ? 0 : 1;
}
