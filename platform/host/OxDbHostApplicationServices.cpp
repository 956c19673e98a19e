#include "host/OxDbHostApplicationServices.h"

namespace {
bool isHidden = false;
}

OxDbHostApplicationServices* oxdbHostApplicationServices() {
    static auto& only = *new OxDbHostApplicationServices;
    return isHidden ? nullptr : &only;
}

void hideHostApplicationServices(bool hidden) {
    isHidden = hidden;
}
