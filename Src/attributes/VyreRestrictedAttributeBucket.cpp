/*
 * Implements an attribute bucket that accepts only attributes from a set of allowed ids. When it
 * is constructed or assigned from another bin, the ids reported by that bin become the allowed
 * ones, and then the values are copied. That order matters, because `setAttribute` refuses an id
 * that isn't in the set yet.
 */
#include "attributes/VyreRestrictedAttributeBucket.h"

#include "Utils/KivULongList.h"
#include "attributes/RegistrationOrder.h"

static KivULongList idsOf(const IVyreAttributeBin& bin) {
    KivULongList ids;
    bin.getAttrIds(ids);
    return ids;
}

VyreRestrictedAttributeBucket::VyreRestrictedAttributeBucket(OxDbDatabase* drawing) : VyreAttributeBucket(drawing) {}

VyreRestrictedAttributeBucket::VyreRestrictedAttributeBucket(const std::list<std::uint32_t>& ids)
    : allowedIds_(ids.begin(), ids.end()) {}

VyreRestrictedAttributeBucket::VyreRestrictedAttributeBucket(const VyreAttributeBucket& other)
    : VyreAttributeBucket(other.database()) {
    // The qualified call makes it explicit that this class's own version runs, as virtual calls in
    // a constructor don't reach derived classes.
    VyreRestrictedAttributeBucket::setAllowedIds(idsOf(other));
    copyAttributesFrom(other);
}

VyreRestrictedAttributeBucket::VyreRestrictedAttributeBucket(const IVyreAttributeBin& bin, const Key& key)
    : VyreAttributeBucket(bin.database()) {
    VyreRestrictedAttributeBucket::setAllowedIds(idsOf(bin));
    copyFrom(bin, key);
}

VyreRestrictedAttributeBucket& VyreRestrictedAttributeBucket::operator=(const VyreAttributeBucket& other) {
    if (this == &other) return *this;
    setAllowedIds(idsOf(other));
    VyreAttributeBucket::operator=(other);
    return *this;
}

VyreRestrictedAttributeBucket& VyreRestrictedAttributeBucket::operator=(const VyreRestrictedAttributeBucket& other) {
    // The cast selects the overload for `VyreAttributeBucket`. Without it, this operator would
    // call itself endlessly.
    return *this = static_cast<const VyreAttributeBucket&>(other);
}

VyreRestrictedAttributeBucket& VyreRestrictedAttributeBucket::operator=(const IVyreAttributeBin& bin) {
    if (this == &bin) return *this;
    setAllowedIds(idsOf(bin));
    VyreAttributeBucket::operator=(bin);
    return *this;
}

// Replaces the whole set, but doesn't touch values that are already stored.
void VyreRestrictedAttributeBucket::setAllowedIds(const std::list<std::uint32_t>& ids) {
    allowedIds_ = {ids.begin(), ids.end()};
}

bool VyreRestrictedAttributeBucket::setAttribute(const VyreAttribute& attribute, const Key& key) {
    return allowedIds_.contains(attribute.id()) && VyreAttributeBucket::setAttribute(attribute, key);
}

// Reports all allowed ids, including those that have no value yet, and appends them to what `ids`
// already contains. For the key of a table, nothing is added.
void VyreRestrictedAttributeBucket::getAttrIds(KivULongList& ids, const Key& key) const {
    if (key.isTableKey()) return;
    std::vector<std::uint32_t> allowed(allowedIds_.begin(), allowedIds_.end());
    sortByRegistration(allowed, ownDatabase());
    ids.insert(ids.end(), allowed.begin(), allowed.end());
}
