#pragma once

#include <memory>
#include <vector>

#include "database/OxDbDimension.h"
#include "runtime/ScopedValue.h"

class KivGrip;
class KivValueHandler;

// A dimension that the host shows while the cursor stands over a grip or drags it, and that the user may type into.
class OxDbDimData {
public:
    enum Flag : std::uint32_t { kEditable = 0x1, kGripState = 0x2, kHasFocus = 0x4, kReadOnly = 0x8 };

    std::unique_ptr<OxDbDimension> dimension;  // made for the record, in no drawing
    OxDbObjectId owner;
    std::uint32_t flags = 0;
    std::shared_ptr<KivValueHandler> handler;  // null: nobody can type into it
    KivGrip* grip = nullptr;                   // that is dragged meanwhile
};

// The records of one hover or drag: they go with it, before or after the edit dimensions that have made them.
class OxDbDimRecords {
public:
    // While it lives, new records go into the list. Outside of any they go into `unclaimed`, which tests clear.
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
