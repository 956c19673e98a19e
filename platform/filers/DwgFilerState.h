#pragma once

#include <type_traits>

#include "filers/FieldFiler.h"

// The type of the variable that a filer's `read…` function fills for a field of type T, and the type of the argument of
// `write…`. All kinds of ids are passed as `OxDbObjectId`.
template <class T>
using DwgVariable = std::conditional_t<std::is_base_of_v<OxDbObjectId, T>, OxDbObjectId, T>;
template <class T>
using DwgArgument = std::conditional_t<std::is_scalar_v<T>, T, const DwgVariable<T>&>;

// The common part of filers that use records: type, drawing, and a status that keeps the first error.
class DwgFilerState : public OxDbDwgFiler {
public:
    Type filerType() const final { return type_; }
    Quarn::ErrorStatus filerStatus() const final { return status_; }
    void setFilerStatus(Quarn::ErrorStatus status) final { fail(status); }
    OxDbDatabase* database() const final { return database_; }
    OxDbAuditInfo* getAuditInfo() const final { return audit_; }

    // For tests: makes the n-th call from now fail with this status. 0 turns this off.
    void failAt(int n, Quarn::ErrorStatus status = Quarn::eFileInternalErr) {
        callsToFailure_ = n;
        statusToCome_ = status;
        watched_ = watched_ || n > 0;
    }

protected:
    DwgFilerState(Type type, OxDbDatabase* database, OxDbAuditInfo* audit)
        : database_(database), audit_(audit), type_(type) {}

    // Sets the status unless there already is an error. Returns the resulting status.
    Quarn::ErrorStatus fail(Quarn::ErrorStatus status) {
        if (!status_) status_ = status;
        watched_ = watched_ || status_;
        return status_;
    }
    // Handles errors and `failAt`. Most calls don't need this: they only test `watched_`.
    Quarn::ErrorStatus check() {
        if (watched_ && !status_ && callsToFailure_ > 0 && --callsToFailure_ == 0) fail(statusToCome_);
        return status_;
    }

    bool watched_ = false;  // there may be an error, or a call that has to fail

private:
    Quarn::ErrorStatus status_ = Quarn::eOk;
    Quarn::ErrorStatus statusToCome_ = Quarn::eOk;
    int callsToFailure_ = 0;
    OxDbDatabase* const database_;
    OxDbAuditInfo* const audit_;
    const Type type_;
};
