#pragma once

#include <cstdint>

class OxDbDatabase;

// Messages that the host sends to a loaded module by calling its exported function `oxrxEntryPoint`. The module returns
// 0 for success, or an error status.
enum class HostMessage : std::uint32_t {
    Load = 1,         // register the classes; first phase
    SecondPhase = 2,  // set up everything that needs services of other modules
    Drawing = 3,      // a document has been given its drawing; `packet` points to a HostDrawingPacket
    EndSecondPhase = 4,
    Unload = 5,
};

struct HostDrawingPacket {
    OxDbDatabase* drawing;
    int flag;  // 0 if the drawing was just read from a file, otherwise 1
};
