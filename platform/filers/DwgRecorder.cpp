/*
 * Adds values of variable length, addresses and whole records to the end of a record. Each
 * function checks the status, reserves all the bytes it needs with one `extend` and then fills
 * them, so a failure never leaves half a value behind.
 */
#include "filers/DwgRecorder.h"

#include <limits>
#include <new>

Quarn::ErrorStatus DwgRecorder::failForMemory() {
    fail(Quarn::eOutOfMemory);
    if (filerType() != kUndoFiler) return filerStatus();
    // `record_` belongs to the caller, who finds it empty after the exception.
    record_.clear();
    throw std::bad_alloc();
}

Quarn::ErrorStatus DwgRecorder::putCounted(DwgKind kind, const void* content, std::size_t count, std::size_t size) {
    if (const auto status = check()) return status;
    // A larger count would be cut to 32 bits, and readers would then take the rest of the content
    // for tags.
    if (count > std::numeric_limits<std::uint32_t>::max()) return fail(Quarn::eInvalidInput);
    const auto filedCount = static_cast<std::uint32_t>(count);
    std::byte* to = record_.extend(1 + sizeof filedCount + size);
    if (!to) return failForMemory();
    *to++ = static_cast<std::byte>(kind);
    std::memcpy(to, &filedCount, sizeof filedCount);
    if (size) std::memcpy(to + sizeof filedCount, content, size);
    return Quarn::eOk;
}

Quarn::ErrorStatus DwgRecorder::writeBytes(const void* bytes, std::size_t length) {
    return putCounted(DwgKind::Bytes, bytes, length, length);
}

Quarn::ErrorStatus DwgRecorder::writeAddress(const void* value) {
    if (filerType() != kUndoFiler) return fail(Quarn::eNotImplementedYet);
    return put(DwgKind::Address, value);
}

// Session ids mean the same object throughout the process, but a handle does so only within its
// own drawing.
bool DwgRecorder::canCopyBytesOf(const DwgRecord& other, const OxDbDatabase* from) const {
    return other.ids() == record_.ids() && (other.ids() == DwgRecord::Ids::session || from == database());
}

// The bytes aren't examined, so the caller must ask `canCopyBytesOf` first. They must not lie in
// this recorder's own record, because `extend` may release that block.
Quarn::ErrorStatus DwgRecorder::writeRecord(std::span<const std::byte> bytes) {
    if (const auto status = check()) return status;
    std::byte* to = record_.extend(bytes.size());
    if (!to) return failForMemory();
    if (!bytes.empty()) std::memcpy(to, bytes.data(), bytes.size());
    return Quarn::eOk;
}
