#pragma once

#include "runtime/OxDbObjectId.h"

// Functions that connect the parts of the associative framework.

// Returns whether there are dependencies on the object. This is fast, because it is called for every modified object.
bool hasAssocDependencies(OxDbObjectId object);

// Exists while an action is evaluated. Changes that the action makes itself don't mark it as changed again, even if
// their notifications come later.
class AssocEvaluationScope {
public:
    explicit AssocEvaluationScope(OxDbObjectId action) : action_(action), outer_(innermost_) { innermost_ = this; }
    ~AssocEvaluationScope() { innermost_ = outer_; }
    AssocEvaluationScope(const AssocEvaluationScope&) = delete;
    AssocEvaluationScope& operator=(const AssocEvaluationScope&) = delete;

    // Must be called after the evaluation. Remembers changed objects that are still open, because their notifications
    // haven't been sent yet.
    void rememberChanges() const;
    static bool isRunning(OxDbObjectId action);
    static bool isOwnChange(const OxDbObject& object, OxDbObjectId action);
    // Must be called after the notification of the object's change.
    static void forget(OxDbObjectId object);

private:
    const OxDbObjectId action_;
    AssocEvaluationScope* const outer_;
    static AssocEvaluationScope* innermost_;
};

// Make the framework listen to changes of objects and to copies.
void watchAssocObjects();
void watchAssocCopies();
