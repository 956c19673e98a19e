#pragma once

#include <map>

#include "utilities/VyreSubEntServices.h"

// An implementation of the service for tests. It is registered as long as it exists. Tests can check whether callers
// have released everything: records, locks, edits and the cursor.
class SubEntServicesStandIn final : public VyreSubEntServices {
public:
    SubEntServicesStandIn();
    ~SubEntServicesStandIn() override;
    SubEntServicesStandIn(const SubEntServicesStandIn&) = delete;
    SubEntServicesStandIn& operator=(const SubEntServicesStandIn&) = delete;

    SubEntRecord* findRecord(OxDbObjectId id, bool create) override;
    SubEntRecord* makeRecord(OxDbObjectId id) override { return findRecord(id, true); }
    void releaseRecord(OxDbObjectId id) override { records.erase(id); }

    std::uint32_t lockMode(OxDbObjectId id) override;
    Quarn::ErrorStatus lock(OxDbObjectId id, std::uint32_t mode, void*, void*, bool) override;
    Quarn::ErrorStatus unlock(OxDbObjectId id) override;
    void* lockState(OxDbObjectId id, std::uint16_t) override;

    std::uint64_t beginEdit(OxDbObjectId id) override;
    void endEdit(std::uint64_t token) override { edits.erase(token); }
    bool switchEditing(bool back) override;

    bool isServed(OxDbObjectId id) override { return !notServed.contains(id); }
    std::optional<CString> fileName(OxDbDatabase* drawing) override;
    OxDbObjectId currentViewport() override { return viewport; }

    bool installCursor(const CursorImage& image, std::int32_t) override;
    bool removeCursor(const CursorImage& image) override;

    std::map<OxDbObjectId, SubEntRecord> records;
    std::map<OxDbObjectId, std::uint32_t> locks;  // lock modes by object
    std::map<std::uint64_t, OxDbObjectId> edits;  // by token
    bool isEditing = false;
    const std::uint32_t* cursor = nullptr;  // pixels of the installed cursor

    // Values that a test sets and the service returns.
    Quarn::ErrorStatus lockStatus = Quarn::eOk;
    std::set<OxDbObjectId> notServed;
    std::map<OxDbDatabase*, CString> fileNames;
    OxDbObjectId viewport;

private:
    std::uint64_t lastToken_ = 0;
};
