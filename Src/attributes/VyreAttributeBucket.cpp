/*
 * Keeps attributes in memory as entries, which hold a value, a flag or both, and forwards table
 * keys to an attribute database that is created when first needed. An entry may exist for its flag
 * alone, so `hasValue` tells whether its attribute counts as present. The uses of user-defined
 * attributes are counted per drawing, so code that adds or drops a value or changes `drawing_`
 * must also adjust that count.
 */
#include "attributes/VyreAttributeBucket.h"

#include <new>
#include <utility>

#include "Utils/KivULongList.h"
#include "attributes/RegistrationOrder.h"
#include "attributes/ThrowOnMemoryShortage.h"
#include "attributes/VyreAttributeDatabase.h"

VyreAttributeBucket::VyreAttributeBucket(OxDbDatabase* drawing) : drawing_(drawing) {}

// The delegated constructor has finished before copying starts. If copying throws, the destructor
// therefore runs and takes back the uses counted so far.
VyreAttributeBucket::VyreAttributeBucket(const VyreAttributeBucket& other) : VyreAttributeBucket(other.ownDatabase()) {
    copyAttributesFrom(other);
}

VyreAttributeBucket::VyreAttributeBucket(const IVyreAttributeBin& bin, const Key& key)
    : VyreAttributeBucket(bin.database()) {
    copyFrom(bin, key);
}

VyreAttributeBucket& VyreAttributeBucket::operator=(const VyreAttributeBucket& other) {
    if (this == &other) return *this;
    // The old values must go while `drawing_` is still the old drawing, because their uses were
    // counted there.
    removeAll();
    drawing_ = other.ownDatabase();
    copyAttributesFrom(other);
    return *this;
}

VyreAttributeBucket& VyreAttributeBucket::operator=(const IVyreAttributeBin& bin) {
    // Without this check, the bucket would empty itself before copying from itself.
    if (this == &bin) return *this;
    removeAll();
    drawing_ = bin.database();
    copyFrom(bin, vyreDefaultAttributeKey);
    return *this;
}

VyreAttributeBucket::~VyreAttributeBucket() {
    removeAll();
}

OxDbDatabase* VyreAttributeBucket::database() const {
    return drawing_ ? drawing_ : VyreAttributeBin::database();
}

void VyreAttributeBucket::enterDrawing(OxDbDatabase* drawing) {
    if (drawing == drawing_) return;
    for (const Entry& entry : entries_)
        if (entry.hasValue) countUse(entry.attribute.id(), -1);
    // `countUse` works on `drawing_`, so the old uses are subtracted before this line and the new
    // ones added after it.
    drawing_ = drawing;
    for (const Entry& entry : entries_)
        if (entry.hasValue) countUse(entry.attribute.id(), 1);
}

// --- values ---

// Updates the number of values that a user-defined attribute has. Its definition can't be removed while it is in use.
void VyreAttributeBucket::countUse(std::uint32_t id, int change) const {
    if (VyreAttribute::isUserDefined(id)) AttributeTypeInfos::countUse(id, drawing_, change);
}

std::uint32_t VyreAttributeBucket::getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                                 const Key& key) const {
    // Without tables, `getAttribute` would look for a table key in the bucket's own entries.
    // Returning 0 here avoids that.
    return key.isTableKey() && !tables_ ? 0 : VyreAttributeBin::getAttributes(ids, found, key);
}

bool VyreAttributeBucket::getAttribute(VyreAttribute& attribute, const Key& key) const {
    if (key.isTableKey() && tables_) return tables_->getAttribute(attribute, key);
    const VyreAttribute* const found = find(attribute.id());
    if (found) attribute = *found;
    return found;
}

bool VyreAttributeBucket::setAttribute(const VyreAttribute& attribute, const Key& key) try {
    if (key.isTableKey()) {
        if (tables_) return tables_->setAttribute(attribute, key);
        auto tables = std::make_unique<VyreAttributeDatabase>(drawing_);
        if (!tables->setAttribute(attribute, key)) return false;
        // The tables are only kept once they have accepted a value, so a refused one doesn't leave
        // empty tables behind.
        tables_ = std::move(tables);
        return true;
    }
    if (Entry* const present = entries_.find(attribute.id())) {
        present->attribute = attribute;
        // Replacing a value doesn't change the number of uses. An entry that only had a flag gains
        // its first value here and is counted below.
        if (std::exchange(present->hasValue, true)) return true;
    } else {
        entries_.add(attribute, true);
    }
    countUse(attribute.id(), 1);
    return true;
} catch (const std::bad_alloc&) {
    if (ThrowOnMemoryShortage::mustThrow()) throw;
    return false;
}

// Appends to `ids` without clearing it: first the bucket's own values in the order of
// registration, whatever the key, and then the ids from the tables.
void VyreAttributeBucket::getAttrIds(KivULongList& ids, const Key& key) const {
    std::vector<std::uint32_t> own;
    own.reserve(entries_.size());
    for (const Entry& entry : entries_)
        if (entry.hasValue) own.push_back(entry.attribute.id());
    sortByRegistration(own, drawing_);
    for (const std::uint32_t id : own) ids.add_tail(id);
    if (tables_) tables_->getAttrIds(ids, key);
}

bool VyreAttributeBucket::hasAttribute(std::uint32_t id) const {
    return find(id);
}

// Also returns true for an entry that only had a flag, but such an entry was never counted as a
// use.
bool VyreAttributeBucket::removeAttribute(std::uint32_t id) {
    Entry* const entry = entries_.find(id);
    if (!entry) return false;
    if (entry->hasValue) countUse(id, -1);
    entries_.remove(entry);
    return true;
}

void VyreAttributeBucket::removeAll() {
    for (const Entry& entry : entries_)
        if (entry.hasValue) countUse(entry.attribute.id(), -1);
    // Flags disappear along with the values, but the tables stay.
    entries_ = {};
}

// Entries that only have a flag are included, so this can exceed the number of ids from
// `getAttrIds`.
std::uint32_t VyreAttributeBucket::numAttributes() const {
    return static_cast<std::uint32_t>(entries_.size());
}

bool VyreAttributeBucket::isEmpty() const {
    return entries_.size() == 0 && (!tables_ || tables_->allTablesEmpty());
}

// --- flags ---

void VyreAttributeBucket::dropEmptyEntries() {
    entries_.removeWhere([](const Entry& entry) { return !entry.hasValue && !entry.flag; });
}

void VyreAttributeBucket::clearValuesKeepFlags() {
    for (Entry& entry : entries_) {
        // Only entries that still had a value are subtracted, so calling this twice doesn't count
        // them down twice.
        if (std::exchange(entry.hasValue, false)) countUse(entry.attribute.id(), -1);
        entry.attribute.changeAttrIdTo(entry.attribute.id());
    }
    dropEmptyEntries();
}

bool VyreAttributeBucket::getEntryFlag(std::uint32_t id) const {
    const Entry* const entry = entries_.find(id);
    return entry && entry->flag;
}

// Setting a flag for an unknown id adds an entry without a value, which isn't counted as a use.
// Clearing the flag removes such an entry again, while an entry with a value stays.
void VyreAttributeBucket::setEntryFlag(std::uint32_t id, bool flag) {
    Entry* entry = entries_.find(id);
    if (!entry && flag) entry = &entries_.add(VyreAttribute(id), false);
    if (!entry) return;
    if (flag || entry->hasValue)
        entry->flag = flag;
    else
        entries_.remove(entry);
}

void VyreAttributeBucket::clearEntryFlags() {
    for (Entry& entry : entries_) entry.flag = false;
    // Entries that existed only for their flag have no purpose now.
    dropEmptyEntries();
}

// --- copies and lists ---

void VyreAttributeBucket::copyFrom(const IVyreAttributeBin& bin, const Key& key) {
    const ThrowOnMemoryShortage all;
    KivULongList ids;
    // The key only selects what is read from `bin`. The values are stored here without it.
    bin.getAttrIds(ids, key);
    for (const std::uint32_t id : ids)
        if (VyreAttribute attribute(id); bin.getAttribute(attribute, key)) setAttribute(attribute);
}

void VyreAttributeBucket::copyAttributesFrom(const VyreAttributeBucket& other) {
    other.copyTo(*this);
}

// Copies only the bucket's own values. Flags and tables are left out, so a copied bucket has
// neither.
void VyreAttributeBucket::copyTo(IVyreAttributeBin& target, const Key& key) const {
    const ThrowOnMemoryShortage all;
    for (const Entry& entry : entries_)
        if (entry.hasValue) target.setAttribute(entry.attribute, key);
}

void VyreAttributeBucket::copyTo(IVyreAttributeBin& target) const {
    copyTo(target, vyreDefaultAttributeKey);
}

void VyreAttributeBucket::removeAttributes(const KivULongList& ids) {
    for (const std::uint32_t id : ids) removeAttribute(id);
}

// Unlike `getAttrIds`, this includes entries that only have a flag, keeps the order of the entries
// and leaves out the tables.
void VyreAttributeBucket::appendAllIds(KivULongList& ids) const {
    for (const Entry& entry : entries_) ids.add_tail(entry.attribute.id());
}
