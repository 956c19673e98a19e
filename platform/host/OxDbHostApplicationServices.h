#pragma once

#include "text/CString.h"

class OxDbDatabase;

// What the host offers to all code that runs in it.
class OxDbHostApplicationServices {
public:
    // The drawing that the user works in. Null is a normal case.
    OxDbDatabase* workingDatabase() const { return workingDatabase_; }
    void setWorkingDatabase(OxDbDatabase* drawing) { workingDatabase_ = drawing; }

    // The product's keys in the registry: below the user's root and below the machine's. Some values are read below the
    // machine's root by the user's text, so the two may differ in case only.
    CString userRegistryProductRootKey = u"Software\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";
    CString machineRegistryProductRootKey = u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";

    // The host's number for its users' language: 38 to 42 for those of the code pages 932, 936, 949, 950 and 1361.
    int language = 0;

private:
    OxDbDatabase* workingDatabase_ = nullptr;
};

// Null only where a test takes it away.
OxDbHostApplicationServices* oxdbHostApplicationServices();
void hideHostApplicationServices(bool hidden);

// The drawing that the user works in, or null.
inline OxDbDatabase* oxdbWorkingDatabase() {
    const auto* const services = oxdbHostApplicationServices();
    return services ? services->workingDatabase() : nullptr;
}
