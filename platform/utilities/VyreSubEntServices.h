#pragma once

#include <cstdint>
#include <optional>
#include <set>

#include "runtime/OxDbObjectId.h"

// What is known of an object whose parts are being edited.
struct SubEntRecord {
    static constexpr std::uint32_t marked = 1;

    std::set<std::uint64_t> indices;  // of its parts; 0 may be one
    std::uint32_t flags = 0;
    std::set<std::uint64_t> collectedIds;
};

struct CursorImage {
    const std::uint32_t* pixels = nullptr;  // BGRA, row by row
    std::int32_t width = 0;
    std::int32_t height = 0;
};

// Edits parts of entities: one record for each object, locks, and the cursor meanwhile.
//
// Another product module enters the service in the system registry, under the key of its type name. Every caller works
// without it.
class VyreSubEntServices : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreSubEntServices);

    // A record stays where it is until it's released; null when there is none and none was to be made.
    virtual SubEntRecord* findRecord(OxDbObjectId id, bool create) = 0;
    virtual SubEntRecord* makeRecord(OxDbObjectId id) = 0;
    virtual void releaseRecord(OxDbObjectId id) = 0;

    // Modes are sets of bits.
    virtual std::uint32_t lockMode(OxDbObjectId id) = 0;
    virtual Quarn::ErrorStatus lock(OxDbObjectId id, std::uint32_t mode, void* = nullptr, void* = nullptr,
                                    bool = true) = 0;
    virtual Quarn::ErrorStatus unlock(OxDbObjectId id) = 0;
    virtual void* lockState(OxDbObjectId id, std::uint16_t flag) = 0;

    // A token to end the edit with; 0 for none.
    virtual std::uint64_t beginEdit(OxDbObjectId id) = 0;
    virtual void endEdit(std::uint64_t token) = 0;
    // On (false) or back (true); answers whether that changed anything.
    virtual bool switchEditing(bool back) = 0;

    virtual bool isServed(OxDbObjectId id) = 0;
    // Where a drawing comes from, when that isn't its own file.
    virtual std::optional<CString> fileName(OxDbDatabase* drawing) = 0;
    virtual OxDbObjectId currentViewport() = 0;

    virtual bool installCursor(const CursorImage& image, std::int32_t = 0) = 0;
    virtual bool removeCursor(const CursorImage& image) = 0;
};
