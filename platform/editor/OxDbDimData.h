#pragma once

#include <memory>
#include <vector>

#include "database/OxDbDimension.h"
#include "runtime/ScopedValue.h"

class KivGrip;
class KivValueHandler;

// A dimension that the host shows while the cursor is over a grip or drags it. The user may be able to type into it.
class OxDbDimData {
public:
    enum Flag : std::uint32_t { kEditable = 0x1, kGripState = 0x2, kHasFocus = 0x4, kReadOnly = 0x8 };

    std::unique_ptr<OxDbDimension> dimension;  // created for this record, in no drawing
    OxDbObjectId owner;
    std::uint32_t flags = 0;
    std::shared_ptr<KivValueHandler> handler;  // null: the user can't type into it
    KivGrip* grip = nullptr;                   // the grip that is dragged, or null
};

// Owns the records that are created while the cursor is over a grip or drags it, and deletes them afterwards. The edit
// dimensions that have created the records may be deleted before or after that.
class OxDbDimRecords {
public:
    // While a `Collecting` exists, new records are added to its list. Otherwise they are added to `unclaimed`, which
    // only tests clear.
    struct Collecting : ScopedValue<OxDbDimRecords*> {
        explicit Collecting(OxDbDimRecords& records) : ScopedValue(current_, &records) {}
    };

    static OxDbDimRecords& current() { return current_ ? *current_ : unclaimed(); }
    static OxDbDimRecords& unclaimed();

    std::weak_ptr<OxDbDimData> add(OxDbDimData record) {
        return records_.emplace_back(std::make_shared<OxDbDimData>(std::move(record)));
    }
    void clear() { records_.clear(); }
    std::size_t size() const { return records_.size(); }

private:
    static OxDbDimRecords* current_;

    std::vector<std::shared_ptr<OxDbDimData>> records_;
};
