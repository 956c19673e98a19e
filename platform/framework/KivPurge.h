#pragma once

#include <vector>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class KivAppMox;

// Removes one product's data from a drawing. The virtual operations keep their order.
class KivDataPurger {
public:
    virtual ~KivDataPurger() = default;
    // Content that a purge would tear out of drawings in use: 0 none, 1 in block definitions in use, 2 in layouts; 3
    // for no drawing.
    virtual int findBlockingContent(OxDbDatabase* drawing, int value, bool verbose) = 0;
    // `eContainerNotEmpty` when something was left over.
    virtual Quarn::ErrorStatus purgeDrawing(OxDbDatabase* drawing, int value, bool verbose) = 0;
    // Whether to purge in spite of blocking content.
    virtual bool confirmPurge(OxDbDatabase* drawing, int content) = 0;
    // Appends the ids of the product's entities that are shown as faces.
    virtual bool collectFaceEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids) = 0;
};

// Runs the purgers of all products over a drawing. It owns none of them.
class KivPurgeManager {
public:
    Quarn::ErrorStatus add(KivDataPurger* purger);
    bool holds(const KivDataPurger* purger) const;
    void remove(KivDataPurger* purger);

    // In the order of adding. A purger whose blocking content isn't confirmed is left out; the first failure ends it.
    Quarn::ErrorStatus purge(OxDbDatabase* drawing, bool verbose = false);

private:
    friend void kivForgetPurgers(const KivAppMox& application);

    struct Entry {
        KivDataPurger* purger;
        const KivAppMox* application;
    };
    std::vector<Entry> purgers_;
};

// Null while the framework's services are off.
KivPurgeManager* kivPurgeManager();
// Takes out the purgers that an application added while the host was calling it, whether services are on or off.
void kivForgetPurgers(const KivAppMox& application);
