#pragma once

#include <map>
#include <vector>

#include "geometry/OxArray.h"
#include "projects/base/VyreDataShortcutValue.h"
#include "runtime/OxDbObjectId.h"

// The parts of a synchronisation run (VyreDataShortcuts::synchronizeReferences).

struct VyreDataReferenceRecord {
    CString objectType;
    VyreDataShortcutValue* published;  // lives as long as the run
    OxDbHandle source;                 // the object to be read
    OxDbObjectId entity;
    // A reference to the published object in an attached drawing, which has its data: that one is read. Else null.
    OxDbObjectId attached;
};
// By the file of the source drawing.
using VyreDataReferenceMap = std::map<CString, std::vector<VyreDataReferenceRecord>>;

// How much the fingerprints of references count: 0 references aren't updated, 1 all are, 2 those that have changed.
std::uint32_t getFingerprintMode();

// Counts by object type, for performance measurements: all references as "DRefInfo", those whose source drawing is
// attached to the present one as "DRefInfoFromXRef". While nobody measures, nothing is counted.
void collectReferenceStatistics(const VyreDataReferenceMap& ordinary, const VyreDataReferenceMap& pipeNetworks);
void reportReferenceStatistics(const OxArray<OxDbObjectId>& ids);
