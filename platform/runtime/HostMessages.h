#pragma once

#include <cstdint>

class OxDbDatabase;

// What the host tells a loaded module through its exported `oxrxEntryPoint`. The answer is 0 for done; anything else
// refuses.
enum class HostMessage : std::uint32_t {
    Load = 1,         // make the classes; first phase
    SecondPhase = 2,  // everything that needs the services of other modules
    Drawing = 3,      // a document has its drawing; the packet is a `HostDrawingPacket`
    EndSecondPhase = 4,
    Unload = 5,
};

struct HostDrawingPacket {
    OxDbDatabase* drawing;
    int flag;  // 0: just read from a file, 1: any other way
};
