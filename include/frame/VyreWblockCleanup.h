#pragma once

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxEvent.h"

// Keeps the product's part of drawings whole while these are read, saved and attached to others.
//
// While a drawing is read, `VyreBaseServices::getProcessingDatabase` answers it; afterwards its objects are upgraded.
// Drawings may be read inside one another.
class VyreWblockCleanup final : public OxRxEventReactor {
    VYRE_DECLARE_CLASS(VyreWblockCleanup);

    VyreWblockCleanup();
    ~VyreWblockCleanup() override;
    VyreWblockCleanup(const VyreWblockCleanup&) = delete;
    VyreWblockCleanup& operator=(const VyreWblockCleanup&) = delete;

    // The only one, made when it is missing.
    static VyreWblockCleanup& instance();
    // Null while no drawing is being read.
    static OxDbDatabase* getProcessingDatabase();

    void dwgFileOpened(OxDbDatabase* drawing, const char16_t* fileName) override;
    void initialDwgFileOpenComplete(OxDbDatabase* drawing) override;
    void dwgFileOpenFailed(OxDbDatabase* drawing) override;
    void beginSave(OxDbDatabase* drawing, const char16_t* targetName) override;
    void saveComplete(OxDbDatabase* drawing, const char16_t* actualName) override;
    void abortSave(OxDbDatabase* drawing) override;
    void beginAttach(OxDbDatabase* to, const char16_t* path, OxDbDatabase* from) override;
};

// There is one at most. True when there is one afterwards.
bool createWblockCleanup();
bool hasWblockCleanup();
void destroyWblockCleanup();

// Keeps the name that the drawing is saved under and that of its source. 0 when there is no drawing with data; 1 when
// there was a source to record, which templates are not; else whether it is an automatic save.
int recordSaveNames(OxDbDatabase* drawing, const CString& fileName);
