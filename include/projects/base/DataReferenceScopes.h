#pragma once

#include "projects/base/VyreShortcutPair.h"

// Settings for as long as a piece of work on references takes. Each scope leaves what it found, so they nest.

class DataReferenceFlagScope {
public:
    virtual ~DataReferenceFlagScope() { flag_ = former_; }
    DataReferenceFlagScope(const DataReferenceFlagScope&) = delete;
    DataReferenceFlagScope& operator=(const DataReferenceFlagScope&) = delete;

protected:
    DataReferenceFlagScope(bool& flag, bool value) : flag_(flag), former_(flag) { flag = value; }

private:
    bool& flag_;
    const bool former_;
};

// References are being processed.
class VyreDataReferences : public DataReferenceFlagScope {
public:
    VyreDataReferences() : DataReferenceFlagScope(processing_, true) {}

    static bool isProcessing() { return processing_; }
    static bool isValidating() { return validating_; }
    // Whether a source drawing that is attached to the present one may be read through that.
    static bool isUseXRefDb() { return useXRefDb_; }

private:
    friend class VyreDataReferencesValidating;
    friend class VyreDataReferencesUseXRefDb;
    static bool processing_, validating_, useXRefDb_;
};

class VyreDataReferencesValidating : public DataReferenceFlagScope {
public:
    VyreDataReferencesValidating() : DataReferenceFlagScope(VyreDataReferences::validating_, true) {}
};

class VyreDataReferencesUseXRefDb : public DataReferenceFlagScope {
public:
    explicit VyreDataReferencesUseXRefDb(bool use) : DataReferenceFlagScope(VyreDataReferences::useXRefDb_, use) {}
};

// The shortcut that is being worked on, for those who are called meanwhile.
struct VyreShortcutPairContext {
    VyreDataSharing::VyreShortcutPair pair;
    std::int32_t state = 0;  // 1 while a scope is there
    bool flag = false;

    // Null gives an empty pair.
    void set(std::int32_t newState, const VyreDataSharing::VyreShortcutPair* newPair, bool newFlag);
};

// Unlike the others it leaves the context empty.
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
