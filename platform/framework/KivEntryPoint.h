#pragma once

#include <cstdint>

class KivAppMox;

// Turns a host message (HostMessages.h) into calls of the application object: the module's `oxrxEntryPoint` passes
// everything through. Answers the host's result: 0, or the status that refuses.
//
// Load makes the classes of the module's records, parents first, and runs `init`; when that refuses, the classes are
// deleted again. Unload also withdraws what the module left registered. A message out of its turn is refused.
int kivEntryPoint(KivAppMox& application, std::uint32_t message, void* packet);

// The application whose call is running, or null.
const KivAppMox* kivCalledApplication();
