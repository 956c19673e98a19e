/*
 * Keeps the service's state in maps and fields that tests can read and preset. The constructor
 * puts the object into the system registry under the key of the service's type name, and the
 * destructor takes it out. Whatever callers don't release stays in the maps, where a test can find
 * it.
 */
#include "utilities/SubEntServicesStandIn.h"

#include "runtime/HostRuntime.h"
#include "runtime/OxRxDictionary.h"

OXRX_DEFINE_MEMBERS(VyreSubEntServices)

namespace {

const HostClasses classes{{u"VyreSubEntServices", u"OxRxObject"}};

CString registryKey() {
    return oxrxTypeKey(u"VyreSubEntServices");
}

}  // namespace

SubEntServicesStandIn::SubEntServicesStandIn() {
    oxrxSysRegistry()->atPut(registryKey(), this);
}

SubEntServicesStandIn::~SubEntServicesStandIn() {
    // Removes the entry only if it is still this object, so that one registered later under the
    // same key stays.
    if (oxrxSysRegistry()->at(registryKey()) == this) oxrxSysRegistry()->remove(registryKey());
}

SubEntRecord* SubEntServicesStandIn::findRecord(OxDbObjectId id, bool create) {
    if (create) return &records[id];
    const auto found = records.find(id);
    return found == records.end() ? nullptr : &found->second;
}

std::uint32_t SubEntServicesStandIn::lockMode(OxDbObjectId id) {
    const auto found = locks.find(id);
    return found == locks.end() ? 0 : found->second;
}

Quarn::ErrorStatus SubEntServicesStandIn::lock(OxDbObjectId id, std::uint32_t mode, void*, void*, bool) {
    // Modes add up: locking with 1 and then with 2 stores 3, and a single `unlock` removes both.
    if (lockStatus == Quarn::eOk) locks[id] |= mode;
    return lockStatus;
}

Quarn::ErrorStatus SubEntServicesStandIn::unlock(OxDbObjectId id) {
    return locks.erase(id) ? Quarn::eOk : Quarn::eKeyNotFound;
}

void* SubEntServicesStandIn::lockState(OxDbObjectId id, std::uint16_t) {
    const auto found = locks.find(id);
    // This points into the map, so it is valid only until the object is unlocked.
    return found == locks.end() ? nullptr : &found->second;
}

std::uint64_t SubEntServicesStandIn::beginEdit(OxDbObjectId id) {
    // The first token is 1, because 0 means that editing can't begin.
    edits[++lastToken_] = id;
    return lastToken_;
}

bool SubEntServicesStandIn::switchEditing(bool back) {
    // The state that is asked for is `!back`, so the call changes something only if `isEditing`
    // still equals `back`.
    const bool changed = isEditing == back;
    isEditing = !back;
    return changed;
}

std::optional<CString> SubEntServicesStandIn::fileName(OxDbDatabase* drawing) {
    const auto found = fileNames.find(drawing);
    return found == fileNames.end() ? std::nullopt : std::optional(found->second);
}

bool SubEntServicesStandIn::installCursor(const CursorImage& image, std::int32_t) {
    cursor = image.pixels;
    return true;
}

bool SubEntServicesStandIn::removeCursor(const CursorImage& image) {
    if (cursor != image.pixels) return false;
    cursor = nullptr;
    return true;
}
