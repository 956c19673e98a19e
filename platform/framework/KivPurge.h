#pragma once

#include <vector>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class KivAppMox;

// Removes the data of one product from a drawing. Don't reorder the virtual functions: other modules are compiled
// against this order.
class KivDataPurger {
public:
    virtual ~KivDataPurger() = default;
    // Looks for product data that is still in use in the drawing. Returns 0 if there is none, 1 if block definitions
    // use it, 2 if layouts use it, and 3 if there is no drawing.
    virtual int findBlockingContent(OxDbDatabase* drawing, int value, bool verbose) = 0;
    // Returns `eContainerNotEmpty` if some of the data couldn't be removed.
    virtual Quarn::ErrorStatus purgeDrawing(OxDbDatabase* drawing, int value, bool verbose) = 0;
    // Returns whether to purge even though data is in use. `content` is the result of `findBlockingContent`.
    virtual bool confirmPurge(OxDbDatabase* drawing, int content) = 0;
    // Appends the ids of the product's entities that are shown as faces.
    virtual bool collectFaceEntities(OxDbDatabase* drawing, OxArray<OxDbObjectId>& ids) = 0;
};

// Runs the purgers of all products on a drawing. It doesn't own them.
class KivPurgeManager {
public:
    Quarn::ErrorStatus add(KivDataPurger* purger);
    bool holds(const KivDataPurger* purger) const;
    void remove(KivDataPurger* purger);

    // Runs the purgers in the order in which they were added. A purger is skipped if its data is in use and it doesn't
    // confirm the purge. The first failure ends the purge.
    Quarn::ErrorStatus purge(OxDbDatabase* drawing, bool verbose = false);

private:
    friend void kivRemovePurgersOf(const KivAppMox& application);

    struct Entry {
        KivDataPurger* purger;
        const KivAppMox* application;
    };
    std::vector<Entry> purgers_;
};

// Returns null while the framework's services are off.
KivPurgeManager* kivPurgeManager();
// Removes the purgers that the application has added while it was handling host messages. This also works while the
// services are off.
void kivRemovePurgersOf(const KivAppMox& application);
