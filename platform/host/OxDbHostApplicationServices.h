#pragma once

#include "text/CString.h"

class OxDbDatabase;

// Settings and state of the host that all code may use.
class OxDbHostApplicationServices {
public:
    // Returns the drawing that the user works in. Callers must expect null.
    OxDbDatabase* workingDatabase() const { return workingDatabase_; }
    void setWorkingDatabase(OxDbDatabase* drawing) { workingDatabase_ = drawing; }

    // The product's registry keys below the user's root and below the machine's root. They must be equal except for
    // case, because some values below the machine's root are read with the user's key.
    CString userRegistryProductRootKey = u"Software\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";
    CString machineRegistryProductRootKey = u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";

    // The host's number for the language of its users. Languages with the code pages 932, 936, 949, 950 and 1361 have
    // the numbers 38 to 42.
    int language = 0;

private:
    OxDbDatabase* workingDatabase_ = nullptr;
};

// Returns null only if a test has hidden the services.
OxDbHostApplicationServices* oxdbHostApplicationServices();
void hideHostApplicationServices(bool hidden);

// Returns the drawing that the user works in, or null.
inline OxDbDatabase* oxdbWorkingDatabase() {
    const auto* const services = oxdbHostApplicationServices();
    return services ? services->workingDatabase() : nullptr;
}
