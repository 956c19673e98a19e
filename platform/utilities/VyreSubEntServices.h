#pragma once

#include <cstdint>
#include <optional>
#include <set>

#include "runtime/OxDbObjectId.h"

// Data about an object whose parts are being edited.
struct SubEntRecord {
    static constexpr std::uint32_t marked = 1;

    std::set<std::uint64_t> indices;  // indices of its parts; 0 is a valid index
    std::uint32_t flags = 0;
    std::set<std::uint64_t> collectedIds;
};

struct CursorImage {
    const std::uint32_t* pixels = nullptr;  // BGRA, row by row
    std::int32_t width = 0;
    std::int32_t height = 0;
};

// A service for editing parts of entities. It has a record for each edited object, locks objects, and sets the cursor
// during editing.
//
// Another product module provides this service and registers it in the system registry, under the key of its type name
// (see `oxrxTypeKey`). All callers must also work without it.
class VyreSubEntServices : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreSubEntServices);

    // Returns null if there is no record and `create` is false. A record keeps its address until it is released.
    virtual SubEntRecord* findRecord(OxDbObjectId id, bool create) = 0;
    virtual SubEntRecord* makeRecord(OxDbObjectId id) = 0;
    virtual void releaseRecord(OxDbObjectId id) = 0;

    // A mode is a set of bits.
    virtual std::uint32_t lockMode(OxDbObjectId id) = 0;
    virtual Quarn::ErrorStatus lock(OxDbObjectId id, std::uint32_t mode, void* = nullptr, void* = nullptr,
                                    bool = true) = 0;
    virtual Quarn::ErrorStatus unlock(OxDbObjectId id) = 0;
    virtual void* lockState(OxDbObjectId id, std::uint16_t flag) = 0;

    // Returns a token for `endEdit`, or 0 if editing can't begin.
    virtual std::uint64_t beginEdit(OxDbObjectId id) = 0;
    virtual void endEdit(std::uint64_t token) = 0;
    // Switches editing on if `back` is false, and off again if it is true. Returns whether this changed anything.
    virtual bool switchEditing(bool back) = 0;

    virtual bool isServed(OxDbObjectId id) = 0;
    // Returns the original file of a drawing if that isn't the drawing's own file.
    virtual std::optional<CString> fileName(OxDbDatabase* drawing) = 0;
    virtual OxDbObjectId currentViewport() = 0;

    virtual bool installCursor(const CursorImage& image, std::int32_t = 0) = 0;
    virtual bool removeCursor(const CursorImage& image) = 0;
};
