#pragma once

#include <cstdint>

class KivAppMox;

// Turns a host message (HostMessages.h) into calls of the application object. The module's `oxrxEntryPoint` passes all
// messages on to this function. Returns 0, or the status with which the message is refused.
//
// `HostMessage::Load` creates the classes that the module has records for (KivClassRecord.h) and calls `init`. If
// `init` fails, the classes are deleted again. `HostMessage::Unload` also removes everything that the module has left
// registered. A message that doesn't fit the application's phase is refused.
int kivEntryPoint(KivAppMox& application, std::uint32_t message, void* packet);

// Returns the application that is handling a host message now, or null.
const KivAppMox* kivCalledApplication();
