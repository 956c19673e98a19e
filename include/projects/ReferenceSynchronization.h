#pragma once

#include <map>
#include <vector>

#include "geometry/OxArray.h"
#include "projects/base/VyreDataShortcutValue.h"
#include "runtime/OxDbObjectId.h"

// Parts of `VyreDataShortcuts::synchronizeReferences`, which updates the data references of a drawing.

struct VyreDataReferenceRecord {
    CString objectType;
    VyreDataShortcutValue* published;  // valid until the end of the update
    OxDbHandle source;                 // the object from which the data are copied
    OxDbObjectId entity;
    // A reference in an attached drawing that already has the data of the published object, so that the data can be
    // copied from this reference. Null if there is none.
    OxDbObjectId attached;
};
// The references, grouped by the file of their source drawing.
using VyreDataReferenceMap = std::map<CString, std::vector<VyreDataReferenceRecord>>;

// Returns how fingerprints are used: with 0, references aren't updated; with 1, all references are updated, but
// surfaces only if they have changed; with 2, all references are updated that have changed.
std::uint32_t getFingerprintMode();

// Count references by object type, for performance measurements. All references are counted as "DRefInfo", and those
// whose source drawing is attached to the working drawing as "DRefInfoFromXRef". If no measurement is active, nothing
// is done.
void collectReferenceStatistics(const VyreDataReferenceMap& ordinary, const VyreDataReferenceMap& pipeNetworks);
void reportReferenceStatistics(const OxArray<OxDbObjectId>& ids);
