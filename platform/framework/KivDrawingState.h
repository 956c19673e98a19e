#pragma once

#include <memory>
#include <unordered_set>

#include "framework/KivDatabaseData.h"
#include "framework/KivFollowers.h"
#include "framework/KivRelations.h"
#include "runtime/OxDbObjectId.h"

// Whether anchored entities print a line when they ignore a notification. For support; off by default.
extern bool kivPrintsDiagnostics;

// The framework's own data of a drawing: switches that entities read when they are closed, the objects of the running
// operation, and the connections between objects.
class KivDrawingState : public KivDatabaseData {
public:
    OXRX_DECLARE_MEMBERS(KivDrawingState);

    // Returns null if the drawing is null or closing.
    static KivDrawingState* of(OxDbDatabase* drawing);

    // If set, entities don't run pending updates when they are closed. This is set while the drawing is read or
    // destroyed.
    bool updatesOff = false;
    // Set while objects are being copied. During the command PASTECLIP, entities then don't run pending updates, unless
    // `anchorsOff` is also set.
    bool cloning = false;
    // If set, entities don't update their place from their anchor when they are closed.
    bool anchorsOff = false;
    // If set, entities don't react to changes of the objects that they are anchored to.
    bool anchorsSuspended = false;

    // Whether an object of the drawing was read with audit information.
    void noteAudited() { audited_ = true; }
    bool isAudited() const { return audited_; }

    // Objects that the running operation transforms, and objects that it copies. The code that runs the operation fills
    // and clears both sets.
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

// Turns a switch on for the length of a scope.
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
