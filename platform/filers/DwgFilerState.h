#pragma once

#include <type_traits>

#include "filers/FieldFiler.h"

// The variable behind `read…` of a field type, and the argument of `write…`: all ids go as plain ids.
template <class T>
using DwgVariable = std::conditional_t<std::is_base_of_v<OxDbObjectId, T>, OxDbObjectId, T>;
template <class T>
using DwgArgument = std::conditional_t<std::is_scalar_v<T>, T, const DwgVariable<T>&>;

// What all record filers share: type, drawing, and a status that keeps the first error.
class DwgFilerState : public OxDbDwgFiler {
public:
    Type filerType() const final { return type_; }
    Quarn::ErrorStatus filerStatus() const final { return status_; }
    void setFilerStatus(Quarn::ErrorStatus status) final { fail(status); }
    OxDbDatabase* database() const final { return database_; }
    OxDbAuditInfo* getAuditInfo() const final { return audit_; }

    // For tests: the n-th call from now fails with the status; 0 = none.
    void failAt(int n, Quarn::ErrorStatus status = Quarn::eFileInternalErr) {
        callsToFailure_ = n;
        statusToCome_ = status;
        watched_ = watched_ || n > 0;
    }

protected:
    DwgFilerState(Type type, OxDbDatabase* database, OxDbAuditInfo* audit)
        : database_(database), audit_(audit), type_(type) {}

    // Only the first error counts; answers the status that stands.
    Quarn::ErrorStatus fail(Quarn::ErrorStatus status) {
        if (!status_) status_ = status;
        watched_ = watched_ || status_;
        return status_;
    }
    // The usual call pays for one test of one flag; here are the cases behind it.
    Quarn::ErrorStatus check() {
        if (watched_ && !status_ && callsToFailure_ > 0 && --callsToFailure_ == 0) fail(statusToCome_);
        return status_;
    }

    bool watched_ = false;  // an error stands or is to come

private:
    Quarn::ErrorStatus status_ = Quarn::eOk;
    Quarn::ErrorStatus statusToCome_ = Quarn::eOk;
    int callsToFailure_ = 0;
    OxDbDatabase* const database_;
    OxDbAuditInfo* const audit_;
    const Type type_;
};
