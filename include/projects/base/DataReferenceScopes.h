#pragma once

#include "projects/base/VyreShortcutPair.h"
#include "runtime/ScopedValue.h"

// Settings that apply while data references are processed. Scopes can be nested.

// While any object of this class exists, data references are being processed. These objects are counted, because
// callers may keep one of them (see VyreObjectAccess.h), so that they end in any order.
class VyreDataReferences {
public:
    VyreDataReferences() { ++processing_; }
    virtual ~VyreDataReferences() { --processing_; }
    VyreDataReferences(const VyreDataReferences&) = delete;
    VyreDataReferences& operator=(const VyreDataReferences&) = delete;

    static bool isProcessing() { return processing_ > 0; }
    static bool isValidating() { return validating_; }
    // Returns whether a source drawing that is attached to the working drawing may be used instead of reading its file.
    static bool isUseXRefDb() { return useXRefDb_; }

private:
    friend class VyreDataReferencesValidating;
    friend class VyreDataReferencesUseXRefDb;
    static int processing_;
    static bool validating_, useXRefDb_;
};

class VyreDataReferencesValidating {
public:
    virtual ~VyreDataReferencesValidating() = default;

private:
    const ScopedMark validating_{VyreDataReferences::validating_};
};

class VyreDataReferencesUseXRefDb {
public:
    explicit VyreDataReferencesUseXRefDb(bool use) : useXRefDb_(VyreDataReferences::useXRefDb_, use) {}
    virtual ~VyreDataReferencesUseXRefDb() = default;

private:
    const ScopedValue<bool> useXRefDb_;
};

// The shortcut that is currently being processed. Functions that are called during this time can read it.
struct VyreShortcutPairContext {
    VyreDataSharing::VyreShortcutPair pair;
    std::int32_t state = 0;  // 1 while a scope exists
    bool flag = false;

    // If `newPair` is null, the context gets an empty pair.
    void set(std::int32_t newState, const VyreDataSharing::VyreShortcutPair* newPair, bool newFlag);
};

// Unlike the scopes above, this one doesn't restore the former values, but clears the context.
class VyreShortcutPairScope {
public:
    VyreShortcutPairScope(VyreShortcutPairContext& context, const VyreDataSharing::VyreShortcutPair* pair, bool flag)
        : context_(context) {
        context.set(1, pair, flag);
    }
    ~VyreShortcutPairScope() { context_.set(0, nullptr, false); }
    VyreShortcutPairScope(const VyreShortcutPairScope&) = delete;
    VyreShortcutPairScope& operator=(const VyreShortcutPairScope&) = delete;

private:
    VyreShortcutPairContext& context_;
};
