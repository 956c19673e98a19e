#pragma once

#include "runtime/OxDbObjectId.h"

// What the parts of the associative framework tell each other.

// Quick: asked for every modified object.
bool hasAssocDependencies(OxDbObjectId object);

// While a body is evaluated. What it changes doesn't mark its own action, however late the notices come.
class AssocEvaluationScope {
public:
    explicit AssocEvaluationScope(OxDbObjectId action) : action_(action), outer_(innermost_) { innermost_ = this; }
    ~AssocEvaluationScope() { innermost_ = outer_; }
    AssocEvaluationScope(const AssocEvaluationScope&) = delete;
    AssocEvaluationScope& operator=(const AssocEvaluationScope&) = delete;

    // Afterwards: what is still open then hasn't told of its changes yet.
    void rememberChanges() const;
    static bool isRunning(OxDbObjectId action);
    static bool isOwnChange(const OxDbObject& object, OxDbObjectId action);
    // The notice of the object has come.
    static void forget(OxDbObjectId object);

private:
    const OxDbObjectId action_;
    AssocEvaluationScope* const outer_;
    static AssocEvaluationScope* innermost_;
};

// Fills the database's hooks, and listens to copies.
void watchAssocObjects();
void watchAssocCopies();
