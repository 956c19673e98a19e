/*
 * Answers whether a bin's parent supplies an attribute and whether an ancestor locks it. Both
 * checks start from the parent id, which the bin stores as an attribute of its own. The first
 * looks at the direct parent alone, while the lock check climbs from parent to parent.
 */
#include <algorithm>
#include <unordered_set>

#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBin.h"
#include "database/OxDbObject.h"

static OxDbObjectId parentOf(const IVyreAttributeBin& bin) {
    VyreAttribute parent(kGeneralParentId);
    return bin.getAttribute(parent) ? parent.value<OxDbObjectId>() : OxDbObjectId();
}

// A parent can't lock the name, the description, or the fields that say who created or changed the object and when.
bool VyreAttributeBin::isLockable(std::uint32_t id) const {
    static constexpr std::uint32_t neverLocked[] = {
        kGeneralName,       kGeneralParentName,  kGeneralDescription, kGeneralCreatedBy,
        kGeneralModifiedBy, kGeneralDisplayName, kGeneralDateCreated, kGeneralDateModified,
    };
    return supportsParentLookup(id) && !std::ranges::count(neverLocked, id);
}

bool VyreAttributeBin::isNotProvidedByParent(std::uint32_t id) const {
    if (!supportsParentLookup(id)) return true;
    const SmartObject<OxDbObject> parent(parentOf(*this));
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(parent.get());
    VyreAttribute provided(id);
    return !bin || !bin->getAttribute(provided);
}

bool VyreAttributeBin::isLockedByParent(std::uint32_t id) const {
    if (!isLockable(id)) return false;
    std::unordered_set<OxDbObjectId> visited;  // in a damaged drawing, the parents may form a cycle
    // An id seen before makes `insert` fail, which ends the climb with the result false.
    for (OxDbObjectId next = parentOf(*this); visited.insert(next).second;) {
        const SmartObject<OxDbObject> parent(next);
        const IVyreAttributeBin* const bin = vyreGetAttributeBin(parent.get());
        VyreAttribute provided(id);
        // The chain must be unbroken: if the parent lacks the attribute, a lock set by the
        // grandparent has no effect. If the parent has it unlocked, the grandparent's lock counts.
        if (!bin || !bin->getAttribute(provided)) return false;
        if (bin->getEntryFlag(id)) return true;
        next = parentOf(*bin);
    }
    return false;
}
