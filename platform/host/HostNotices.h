#pragma once

#include "runtime/OxRxEvent.h"

// Notifies all listeners of the host.
template <class... Parameter, class... Argument>
void notifyHostReactors(void (OxRxEventReactor::*event)(Parameter...), Argument&&... arguments) {
    oxrxEvent()->reactors.notify([&](OxRxEventReactor& reactor) { (reactor.*event)(arguments...); });
}
