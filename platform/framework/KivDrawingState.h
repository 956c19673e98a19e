#pragma once

#include <memory>
#include <unordered_set>

#include "framework/KivDatabaseData.h"
#include "framework/KivFollowers.h"
#include "framework/KivRelations.h"
#include "runtime/OxDbObjectId.h"

// Whether the framework prints what it leaves out. For support; off at the start.
extern bool kivPrintsDiagnostics;

// The framework's own data of a drawing: switches that entities ask when they are closed, and the objects of the
// running transform operation.
class KivDrawingState : public KivDatabaseData {
public:
    OXRX_DECLARE_MEMBERS(KivDrawingState);

    // Null for null and for a drawing that is closing.
    static KivDrawingState* of(OxDbDatabase* drawing);

    // Entities run no pending update at close. Set while the drawing is read or destroyed.
    bool updatesOff = false;
    // Objects are being copied. With `anchorsOff` clear, no pending update runs while PASTECLIP does.
    bool cloning = false;
    // Placed entities do no anchor work at close.
    bool anchorsOff = false;
    // Anchors don't react to changes of what they follow.
    bool anchorsSuspended = false;

    // Told once, when an object of the drawing is read with audit information.
    void noteAudited() { audited_ = true; }
    bool isAudited() const { return audited_; }

    // Filled and emptied by whoever transforms or copies a set of objects.
    std::unordered_set<OxDbObjectId> moved, copied;

    KivFollowers followers;
    KivRelations& relations() {
        if (!relations_) relations_ = std::make_unique<KivRelations>(database());
        return *relations_;
    }

private:
    bool audited_ = false;
    std::unique_ptr<KivRelations> relations_;
};

// Holds a switch for the scope's time.
class KivSwitchScope {
public:
    KivSwitchScope(KivDrawingState* state, bool KivDrawingState::*flag)
        : flag_(state ? &(state->*flag) : nullptr), before_(flag_ && *flag_) {
        if (flag_) *flag_ = true;
    }
    ~KivSwitchScope() {
        if (flag_) *flag_ = before_;
    }
    KivSwitchScope(const KivSwitchScope&) = delete;
    KivSwitchScope& operator=(const KivSwitchScope&) = delete;

private:
    bool* const flag_;
    const bool before_;
};
